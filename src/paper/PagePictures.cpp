/*
 * Decodes pictures on the threads of a pool and keeps them as shared futures. Both get() and
 * expect() go through entry(), which finds a picture or starts its decoding; prepare() runs a
 * page's drawing with a collecting PagePainter to start them early. The list and its byte count
 * have no lock, so calls must come from one thread; the workers touch neither.
 */
#include "PagePictures.h"

#include "Images.h"
#include "PagePainter.h"
#include "basFileTime.h"

#include <QPainter>

#include <algorithm>
#include <chrono>

PagePictures::PagePictures(qint64 mostBytes) : m_mostBytes(mostBytes) {}

PagePictures::~PagePictures() {
    m_threads.clear();
    m_threads.waitForDone();
}

const PagePictures::Entry& PagePictures::entry(const Wanted& wanted) {
    const auto known =
        std::find_if(m_entries.begin(), m_entries.end(), [&](const Entry& e) { return e.wanted == wanted; });
    if (known != m_entries.end()) {
        m_entries.splice(m_entries.begin(), m_entries, known);
        return m_entries.front();
    }
    auto work = std::make_shared<std::packaged_task<Picture()>>([wanted] {
        // The time is read before the picture: if the file is written in between, forgetChanged()
        // sees a newer time and drops the entry.
        return Picture{basFileTime::LastWrite(wanted.file),
                       Images::load(wanted.file, wanted.box, wanted.quarterTurns)};
    });
    m_entries.push_front(
        {wanted, work->get_future().share(), qint64(wanted.box.width()) * wanted.box.height() * 4});
    m_threads.start([work, came = m_came] {
        (*work)();
        if (came) came();
    });
    m_bytes += m_entries.front().bytes;
    // The newest entry stays even when it alone exceeds the limit, since the caller gets a
    // reference to it.
    while (m_bytes > m_mostBytes && m_entries.size() > 1) {
        m_bytes -= m_entries.back().bytes;
        m_entries.pop_back();
    }
    return m_entries.front();
}

bool PagePictures::Entry::isThere() const {
    return picture.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

QImage PagePictures::get(const Wanted& wanted) {
    const Entry& found = entry(wanted);
    if (!m_came || found.isThere()) return found.picture.get().image;
    ++m_missing;
    for (const Entry& other : m_entries) {
        const bool isSame =
            other.wanted.file == wanted.file && other.wanted.quarterTurns == wanted.quarterTurns;
        if (isSame && other.isThere()) return other.picture.get().image;
    }
    return {};
}

void PagePictures::forget(const QString& file) {
    m_entries.remove_if([&](const Entry& entry) {
        if (entry.wanted.file != file) return false;
        entry.picture.wait();
        m_bytes -= entry.bytes;
        return true;
    });
}

bool PagePictures::forgetChanged() {
    return m_entries.remove_if([&](const Entry& entry) {
        // An entry still being decoded is kept, because asking for its time would wait for the
        // decoding.
        if (!entry.isThere() || entry.picture.get().written == basFileTime::LastWrite(entry.wanted.file))
            return false;
        m_bytes -= entry.bytes;
        return true;
    }) > 0;
}

void PagePictures::prepare(double dotsPerTwip, const std::function<void(PagePainter&)>& draw) {
    QImage nothing(1, 1, QImage::Format_RGB32);
    QPainter painter(&nothing);
    painter.scale(dotsPerTwip, dotsPerTwip);
    PagePainter collector(painter, *this);
    draw(collector);
}
