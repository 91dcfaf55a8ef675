#include "NewPhotos.h"

#include "Database.h"
#include "JobChanges.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QThread>
#include <QThreadPool>

#include <algorithm>
#include <cerrno>
#include <deque>
#include <future>
#include <memory>

using namespace NewPhotos;
using mdlLXCommon::FileCopy;
using Row = QList<std::pair<QString, QVariant>>;

// --- rows ------------------------------------------------------------------------------------------------

static void complete(const Database& job, PicInfo3& photo, Captions captions) {
    if (photo.SerialNo.isEmpty()) photo.SerialNo = QString::number(photo.picid);
    if (photo.ViewNo == 0)
        photo.ViewNo =
            job.number("SELECT max(ViewNo) FROM tPicInfo WHERE FolderID2 = ?", {photo.FolderID2}) + 1;
    if (captions == Captions::Plain) return;
    for (const PhotoColumns::Caption& caption : PhotoColumns::captions)
        if (const QString& text = photo.*caption.text; !text.isEmpty() && (photo.*caption.richText).isEmpty())
            photo.*caption.richText = mdlLXCommon::MakeRtfText(caption.item, text);
}

void NewPhotos::addDrawing(const Database& job, int photo, int number, const PicInfo3Dra& drawing,
                           Captions captions) {
    const bool lacksRichText =
        captions == Captions::Rich && drawing.DraFileTitleRTF.isEmpty() && !drawing.DraFileTitle.isEmpty();
    job.insert("tPicInfoDra",
               {{"PicInfoID", photo},
                {"ViewNo", number},
                {"DraFileName", drawing.DraFileName},
                {"DraFileNameJP", drawing.DraFileNameJP},
                {"DraFileTitle", drawing.DraFileTitle},
                {"DraFileTitleRTF",
                 lacksRichText ? mdlLXCommon::MakeRtfText(PhotoItem::DraFileTitle, drawing.DraFileTitle)
                               : drawing.DraFileTitleRTF},
                {"DraFileMIME", drawing.DraFileMIME},
                {"DraFilePrint1", drawing.DraFilePrint1},
                {"DraFilePrint2", drawing.DraFilePrint2},
                {"DraFilePrint3", drawing.DraFilePrint3}});
    PhotoNotes::write(job, "tPicInfoDraNote", photo, drawing.DraFileNote, number);
}

void NewPhotos::addRows(const Database& job, PicInfo3 photo, Captions captions) {
    Transaction transaction(job);
    complete(job, photo, captions);
    Row row;
    for (const auto& field : PhotoColumns::numbers)
        row << std::pair(field.column, photo.*field.member);
    for (const auto& field : PhotoColumns::texts)
        row << std::pair(field.column, photo.*field.member);
    job.insert("tPicInfo", row);
    for (const PhotoColumns::Note& note : PhotoColumns::notes)
        PhotoNotes::write(job, note.table, photo.picid, photo.*note.member);
    for (int i = 0; i < photo.DraFiles.size(); ++i)
        addDrawing(job, photo.picid, i + 1, photo.DraFiles[i], captions);
    transaction.commit();
}

// --- files -----------------------------------------------------------------------------------------------

constexpr int photosAtOnce = 4;
constexpr int photosAhead = 12;         // they wait, so that none of the threads has to
constexpr qint64 roomForRows = 8 << 20; // left free on the disk, so that a batch can always be completed

namespace {

// What came of a photo's files, in their order: how many were made, and why not all.
struct Copied {
    qsizetype count = 0;
    std::optional<Failure> failure;
};

} // namespace

static void copy(const Files& photo, qsizetype& count) {
    mdlLXCommon::DeleteThumbnailFiles(photo.copies.first().target); // of an earlier photo of that number
    qint64 needed = roomForRows;
    for (const FileCopy& file : photo.copies)
        needed += QFileInfo(file.source).size();
    const QString place = QFileInfo(photo.copies.first().target).path();
    if (basFileIO::GetAvailableDiskSpace(place).value_or(needed) < needed)
        throw Failure::fromErrno(ENOSPC, {});
    if (photo.copy) {
        photo.copy();
        count = photo.copies.size();
    }
    for (; count < photo.copies.size(); ++count)
        mdlLXCommon::CopyMember(photo.copies[count]);
}

// On another thread.
static Copied copied(const Files& photo) {
    Copied result;
    try {
        copy(photo, result.count);
    } catch (...) {
        result.failure = basErrTrap::CurrentFailure();
    }
    return result;
}

static std::shared_future<Copied> start(ProjectDatabase& job, const Files& photo, QThreadPool& threads) {
    for (const FileCopy& file : photo.copies) {
        mdlLXCommon::MakeFolderOf(file.target);
        job.FileAdded(file.target);
    }
    const auto task = std::make_shared<std::packaged_task<Copied()>>([&photo] { return copied(photo); });
    threads.start([task] { (*task)(); });
    return task->get_future();
}

static void takeBack(ProjectDatabase& job, const Files& photo, const std::shared_future<Copied>& copy) {
    const qsizetype count = attemptOr(qsizetype(0), [&] { return copy.get().count; }); // it may never begin
    for (const FileCopy& file : photo.copies.first(count))
        job.TakeFileBack(file.target);
    for (const FileCopy& file : photo.copies.sliced(count))
        job.FileNotAdded(file.target);
}

bool NewPhotos::copyFiles(ProjectDatabase& job, const QList<Files>& photos, Progress& progress,
                          const Arrived& arrived) {
    using namespace std::chrono_literals;
    QThreadPool threads;
    threads.setMaxThreadCount(photosAtOnce);
    std::deque<std::shared_future<Copied>> copies; // they are waited for before the caller's transaction ends
    qsizetype next = 0, started = 0;
    const auto goesOn = [&](const QString& what) {
        return progress.step(double(next) / double(photos.size()), what);
    };
    // Windows paint and the user may give up meanwhile.
    const auto waitForFirst = [&] {
        while (copies.front().wait_for(50ms) != std::future_status::ready)
            if (!goesOn(photos[next].what)) return false;
        return true;
    };

    QStringList made;
    bool isWhole = true;
    while (isWhole && next < photos.size()) {
        while (started < photos.size() && int(copies.size()) < photosAhead)
            copies.push_back(start(job, photos[started++], threads));
        if (!waitForFirst()) {
            isWhole = false;
            break;
        }
        const std::optional<Failure>& failure = copies.front().get().failure;
        if (failure) takeBack(job, photos[next], copies.front());
        isWhole = arrived(next, failure);
        if (!isWhole) break;
        for (const FileCopy& file : photos[next].copies)
            if (!failure) made << file.target;
        copies.pop_front();
        ++next;
        isWhole = goesOn(photos[next - 1].what);
    }
    threads.clear(); // those that haven't begun
    for (const auto& copy : copies)
        copy.wait();
    for (const auto& copy : copies)
        takeBack(job, photos[next++], copy);
    job.RequireConnection().requireHeld(); // else what failed on the way isn't worth telling
    if (!photos.isEmpty()) Paths::flushDrive(job.GetPhotoFolder(), made);
    return isWhole;
}

// --- batches ---------------------------------------------------------------------------------------------

namespace {

// Batches on their way into the job, one at a time.
class Intake {
public:
    explicit Intake(ProjectDatabase& job) : m_job(job) {}

    // Returns how many photos are in the job now.
    qsizetype bring(const std::function<Batch()>& take) {
        JobTransaction transaction(m_job);
        const Database& rows = m_job.RequireConnection();
        // A server that was away may have stored the last one without being able to say so.
        if (!m_batch || !JobChanges::hasMark(rows, m_mark)) {
            m_batch.reset();
            const Batch batch = take();
            m_mark = QRandomGenerator::global()->bounded(1, 0x7fffffff);
            JobChanges::leaveMark(rows, m_mark);
            m_batch = batch;
            transaction.commit();
        }
        const Batch stored = *std::exchange(m_batch, {});
        stored.stored();
        return stored.count;
    }

private:
    ProjectDatabase& m_job;
    std::optional<Batch> m_batch; // until it is certain that it is stored
    int m_mark = 0;
};

} // namespace

Taken NewPhotos::inBatches(ProjectDatabase& job, qsizetype count, Progress& progress, const Take& take) {
    constexpr qint64 wanted = 1500; // milliseconds for a batch
    constexpr int mostRefusals = 6; // one after the other
    Intake intake(job);
    Taken taken;
    qsizetype size = 4;
    int refusals = 0;
    // After a refusal there is a pause, in which the user can read why.
    const auto goesOn = [&](const QString& waitsFor) {
        const QDeadlineTimer pause(waitsFor.isEmpty() ? 0 : 1000);
        while (progress.step(double(taken.count) / double(count), waitsFor)) {
            if (pause.hasExpired()) return true;
            QThread::msleep(20);
        }
        return false;
    };
    while (taken.count < count) {
        QString waitsFor;
        QElapsedTimer timer;
        timer.start();
        try {
            const qsizetype stored =
                intake.bring([&] { return take(taken.count, std::min(size, count - taken.count)); });
            taken.count += stored;
            size =
                std::clamp<qsizetype>(stored * wanted / std::max<qint64>(timer.elapsed(), 1), 1, batchSize);
            refusals = 0;
        } catch (...) {
            const Failure failure = basErrTrap::CurrentFailure();
            const bool isAway = failure.number() == Failure::DeviceError;
            if (!(isAway || failure.number() == Failure::DatabaseLocked) || ++refusals == mostRefusals) {
                taken.failure = failure;
                break;
            }
            waitsFor =
                isAway ? "サーバーの応答を待っています..." : "ほかの人の保存が終わるのを待っています...";
        }
        if (taken.count < count && !goesOn(waitsFor)) break;
    }
    return taken;
}
