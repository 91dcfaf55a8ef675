#include "PictureLoader.h"

#include "Failure.h"

#include <QSemaphore>
#include <QTimer>

#include <sys/resource.h>
#include <unistd.h>

static constexpr qint64 FirstBudget = 64 << 20;

// Painting must not wait for a processor that decodes: Qt fills large areas on threads of its own.
static void stepBack() {
    thread_local const int done = setpriority(PRIO_PROCESS, id_t(gettid()), 5);
    Q_UNUSED(done)
}

struct PictureLoader::Job {
    qint64 id;
    QSize size;
    Work work;
    QImage image;
    QSemaphore done;
};

PictureLoader::PictureLoader(QObject* parent) : QObject(parent) {
    // One processor stays free for the window.
    m_threads.setMaxThreadCount(std::max(1, QThread::idealThreadCount() - 1));
    setBudget(FirstBudget);
}

PictureLoader::~PictureLoader() {
    forgetAll();
}

void PictureLoader::setSource(Source source) {
    forgetAll();
    m_source = std::move(source);
}

void PictureLoader::setBudget(qint64 bytes) {
    m_budget = bytes / 1024;
    m_pictures.setMaxCost(m_budget);
}

QPixmap PictureLoader::picture(qint64 id) const {
    const QPixmap* picture = m_pictures.object(id);
    return picture ? *picture : QPixmap();
}

bool PictureLoader::isUnderWay(qint64 id) const {
    return std::any_of(m_running.begin(), m_running.end(),
                       [&](const auto& job) { return job->id == id && job->size == m_size; });
}

void PictureLoader::want(const QList<qint64>& ids, QSize size, double ratio) {
    size *= ratio;
    if (size.isEmpty()) return;
    if (size != m_size) {
        m_size = size;
        m_ratio = ratio;
        m_pictures.clear();
    }
    // Room for all of these, else they would push each other out.
    const qint64 each = std::max<qint64>(1, qint64(size.width()) * size.height() * 4 / 1024);
    m_pictures.setMaxCost(std::max(m_budget, each * (ids.size() + 1)));
    m_waiting.clear();
    for (qint64 id : ids) {
        if (!m_pictures.object(id) && !isUnderWay(id))
            m_waiting << id; // looking at a picture keeps it longer
    }
    if (!m_waiting.isEmpty()) QTimer::singleShot(0, this, &PictureLoader::startNext); // not while painting
}

void PictureLoader::startNext() {
    while (!m_waiting.isEmpty() && m_running.size() <= m_threads.maxThreadCount() && m_source) {
        auto job = std::make_shared<Job>();
        job->id = m_waiting.takeFirst();
        job->size = m_size;
        job->work = attemptOr(Work(), [&] { return m_source(job->id, m_size); });
        m_running << job;
        if (!job->work) {
            job->done.release();
            finish(job);
            return;
        }
        m_threads.start([this, job] {
            stepBack();
            job->image = attemptOr(QImage(), job->work);
            job->work = nullptr;
            job->done.release();
            QMetaObject::invokeMethod(
                this, [this, job] { finish(job); }, Qt::QueuedConnection);
        });
    }
}

void PictureLoader::finish(const std::shared_ptr<Job>& job) {
    const bool known = m_running.removeOne(job); // else it was forgotten
    if (known && job->size == m_size) {
        keep(job->id, job->image);
        emit ready(job->id);
    }
    startNext();
}

// "No picture" is kept too, so that a file that can't be read isn't tried at every repaint.
void PictureLoader::keep(qint64 id, const QImage& image) {
    auto picture = std::make_unique<QPixmap>(QPixmap::fromImage(image));
    picture->setDevicePixelRatio(m_ratio);
    m_pictures.insert(id, picture.release(), std::max<qsizetype>(1, image.sizeInBytes() / 1024));
}

void PictureLoader::forget(qint64 id) {
    m_waiting.removeAll(id);
    m_pictures.remove(id);
    m_running.removeIf([id](const auto& job) {
        if (job->id != id) return false;
        job->done.acquire();
        return true;
    });
}

void PictureLoader::forgetAll() {
    stopReading();
    m_pictures.clear();
}

void PictureLoader::stopReading() {
    m_waiting.clear();
    m_running.clear();
    m_threads.clear(); // what hasn't begun
    m_threads.waitForDone();
}
