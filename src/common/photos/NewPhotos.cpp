#include "NewPhotos.h"

#include "Database.h"
#include "FileAccess.h"
#include "FileHandle.h"
#include "FileNotes.h"
#include "JobChanges.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QScopeGuard>
#include <QThread>
#include <QThreadPool>

#include <cerrno>
#include <deque>
#include <future>
#include <memory>
#include <vector>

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

// --- several at once -------------------------------------------------------------------------------------

constexpr int photosAtOnce = 4;
constexpr int photosAhead = 24; // they wait, so that none of the threads has to

namespace {

// What is done for one photo on another thread, and what the user reads meanwhile.
struct Work {
    std::function<void()> run;
    QString what;
};

struct Running {
    std::shared_future<std::optional<Failure>> outcome;
    QString what;
};

} // namespace

static Running start(const Work& work, QThreadPool& threads) {
    const auto task = std::make_shared<std::packaged_task<std::optional<Failure>()>>(
        [run = work.run]() -> std::optional<Failure> {
            try {
                run();
                return {};
            } catch (...) {
                return basErrTrap::CurrentFailure();
            }
        });
    threads.start([task] { (*task)(); });
    return {task->get_future(), work.what};
}

// Begins the work for the photos from "first" on, and hears of them in their order. Ends early when the user
// gives up, or "arrived" is false; in any case nothing is on its way any more then.
static bool eachInOrder(qsizetype first, qsizetype count, Progress& progress,
                        const std::function<Work(qsizetype)>& begin, const Arrived& arrived) {
    using namespace std::chrono_literals;
    QThreadPool threads;
    threads.setMaxThreadCount(photosAtOnce);
    const auto end = qScopeGuard([&] { threads.clear(); }); // waits for those only that have begun
    std::deque<Running> running;
    qsizetype next = first, begun = first;
    while (next < count) {
        while (begun < count && int(running.size()) < photosAhead)
            running.push_back(start(begin(begun++), threads));
        const auto [outcome, what] = running.front();
        const auto goesOn = [&] { return progress.step(double(next) / double(count), what); };
        // Windows paint and the user may give up meanwhile.
        while (outcome.wait_for(50ms) != std::future_status::ready)
            if (!goesOn()) return false;
        if (!arrived(next, outcome.get())) return false;
        running.pop_front();
        ++next;
        if (!goesOn()) return false;
    }
    return true;
}

void NewPhotos::requireRoom(const QList<FileCopy>& copies) {
    constexpr qint64 roomForRows = 8 << 20; // left free on the disk, so that they can always be completed
    qint64 needed = roomForRows;
    for (const FileCopy& file : copies)
        needed += QFileInfo(file.source).size();
    const QString place = QFileInfo(copies.first().target).path();
    if (basFileIO::GetAvailableDiskSpace(place).value_or(needed) < needed)
        throw Failure::fromErrno(ENOSPC, {});
}

// --- into a job that is open alone -----------------------------------------------------------------------

static void copy(const Files& photo, qsizetype& count) {
    mdlLXCommon::DeleteThumbnailFiles(photo.copies.first().target); // of an earlier photo of that number
    requireRoom(photo.copies);
    if (photo.copy) {
        photo.copy();
        count = photo.copies.size();
    }
    for (; count < photo.copies.size(); ++count)
        mdlLXCommon::CopyMember(photo.copies[count]);
}

bool NewPhotos::copyFiles(ProjectDatabase& job, const QList<Files>& photos, Progress& progress,
                          const Arrived& arrived) {
    std::vector<qsizetype> made(size_t(photos.size())); // how many of each photo's files
    qsizetype begun = 0, done = 0;
    const auto begin = [&](qsizetype index) {
        for (const FileCopy& file : photos[index].copies) {
            mdlLXCommon::MakeFolderOf(file.target);
            job.FileAdded(file.target);
        }
        begun = index + 1;
        return Work{[&, index] { copy(photos[index], made[size_t(index)]); }, photos[index].what};
    };
    const auto takeBack = [&](qsizetype index) {
        const auto& copies = photos[index].copies;
        const qsizetype count = made[size_t(index)];
        for (const FileCopy& file : copies.first(count))
            job.TakeFileBack(file.target);
        for (const FileCopy& file : copies.sliced(count))
            job.FileNotAdded(file.target);
    };
    QStringList files;
    const bool isWhole = eachInOrder(0, photos.size(), progress, begin,
                                     [&](qsizetype index, const std::optional<Failure>& failure) {
                                         if (failure) takeBack(index);
                                         if (!arrived(index, failure)) return false;
                                         for (const FileCopy& file : photos[index].copies)
                                             if (!failure) files << file.target;
                                         done = index + 1;
                                         return true;
                                     });
    while (done < begun)
        takeBack(done++);
    job.RequireConnection().requireHeld(); // else what failed on the way isn't worth telling
    if (!photos.isEmpty()) Paths::flushDrive(job.GetPhotoFolder(), files);
    return isWhole;
}

// --- into a job in which others work ---------------------------------------------------------------------

// Waits for it.
static bool isOnDisk(const QString& path) {
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    return file && fsync(file.get()) == 0;
}

namespace {

// Where copies wait for their names in the job. Backups leave out folders whose names begin with a point.
class WaitingCopies {
public:
    explicit WaitingCopies(const ProjectDatabase& job)
        : m_notes(job.GetPhotoFolder()),
          m_folder(job.GetPicFolder() + QString("/.new%1").arg(QRandomGenerator::global()->generate())) {
        mdlLXCommon::MakeFolderOf(m_folder);
        m_notes.touched(m_folder);
        if (!basFileIO::CreateFolderPath(m_folder)) throw Failure::fromErrno(errno, m_folder);
    }
    ~WaitingCopies() {
        if (!Paths::removeFolder(m_folder)) m_notes.leave();
    }
    WaitingCopies(const WaitingCopies&) = delete;
    WaitingCopies& operator=(const WaitingCopies&) = delete;

    // A colleague clears them up when this computer was away for long.
    bool areThere() const { return QFileInfo(m_folder).isDir(); }
    QString pathOf(qsizetype photo) const { return m_folder + QString("/%1.JPG").arg(photo); }

private:
    FileNotes m_notes;
    const QString m_folder;
};

class TakingIn {
public:
    TakingIn(ProjectDatabase& job, qsizetype count, Progress& progress, Intake& intake)
        : m_job(job), m_count(count), m_progress(progress), m_intake(intake) {}

    Taken run() {
        while (m_taken.count < m_count && !m_isOver) {
            try {
                copyAndStore();
            } catch (...) {
                waitAfter(basErrTrap::CurrentFailure());
            }
        }
        return m_taken;
    }

private:
    // Throws when the copies are lost: all that has no rows yet is copied anew.
    void copyAndStore() {
        const WaitingCopies copies(m_job);
        qsizetype ready = m_taken.count;
        std::optional<Failure> obstacle;
        const auto begin = [&](qsizetype photo) {
            return Work{[this, photo, path = copies.pathOf(photo)] {
                            for (const QString& file : m_intake.copy(photo, path))
                                if (!isOnDisk(file)) throw Failure::fromErrno(errno, file);
                        },
                        m_intake.what(photo)};
        };
        const auto arrived = [&](qsizetype photo, const std::optional<Failure>& failure) {
            if (failure && !copies.areThere()) throw Failure::fromErrno(ESTALE, {});
            if (failure && !m_intake.goesOnWithout(photo, *failure)) {
                obstacle = failure;
                return false;
            }
            ready = photo + 1;
            if (ready - m_taken.count >= batchSize) store(copies, ready);
            return !m_isOver;
        };
        const bool isWhole = eachInOrder(ready, m_count, m_progress, begin, arrived);
        store(copies, ready);
        if (obstacle) throw *obstacle;
        if (!isWhole) m_isOver = true; // the user gave up
    }

    // When the job can't be changed now only this is done again.
    void store(const WaitingCopies& copies, qsizetype ready) {
        while (m_taken.count < ready && !m_isOver) {
            try {
                const Batch batch = bring(ready);
                m_taken.count += batch.count;
                batch.stored();
                m_refusals = 0;
            } catch (...) {
                if (!QFileInfo::exists(copies.pathOf(m_taken.count))) throw;
                waitAfter(basErrTrap::CurrentFailure());
            }
        }
    }

    Batch bring(qsizetype ready) {
        JobTransaction transaction(m_job);
        const Database& rows = m_job.RequireConnection();
        // A server that was away may have stored the last one without being able to say so.
        if (!m_batch || !JobChanges::hasMark(rows, m_mark)) {
            m_batch.reset();
            const double share = double(ready) / double(m_count);
            const Batch batch =
                m_intake.store(m_taken.count, ready - m_taken.count, [&] { m_progress.step(share); });
            for (const NamedFiles::Kind& kind : NamedFiles::kinds)
                isOnDisk(m_job.GetPhotoFolder() + u'/' + kind.folder); // with its new names, where drives can
            m_mark = QRandomGenerator::global()->bounded(1, 0x7fffffff);
            JobChanges::leaveMark(rows, m_mark);
            m_batch = batch;
            transaction.commit();
        }
        return *std::exchange(m_batch, {});
    }

    // While a colleague saves much at once, or a server is away, there is a pause, in which the user can read
    // why, and may give up. Any other failure ends the work.
    void waitAfter(const Failure& failure) {
        constexpr int mostRefusals = 6; // one after the other
        const bool isAway = failure.number() == Failure::DeviceError;
        if (!(isAway || failure.number() == Failure::DatabaseLocked) || ++m_refusals == mostRefusals) {
            m_taken.failure = failure;
            m_isOver = true;
        }
        const QString reason =
            isAway ? "サーバーの応答を待っています..." : "ほかの人の保存が終わるのを待っています...";
        for (const QDeadlineTimer pause(1000); !m_isOver && !pause.hasExpired(); QThread::msleep(20))
            m_isOver = !m_progress.step(double(m_taken.count) / double(m_count), reason);
    }

    ProjectDatabase& m_job;
    const qsizetype m_count;
    Progress& m_progress;
    Intake& m_intake;

    Taken m_taken;
    bool m_isOver = false;
    int m_refusals = 0;
    std::optional<Batch> m_batch; // until it is certain that it is stored
    int m_mark = 0;
};

} // namespace

Taken NewPhotos::takeIn(ProjectDatabase& job, qsizetype count, Progress& progress, Intake& intake) {
    return TakingIn(job, count, progress, intake).run();
}

void NewPhotos::giveName(ProjectDatabase& job, const QStringList& copies, const QString& path) {
    for (const QString& copy : copies) {
        const QString name = copy == copies.first()
                                 ? path
                                 : basFileIO::GetParentPath(path) + u'/' + basFileIO::GetFileBaseName(path) +
                                       u'.' + basFileIO::GetExtension(copy);
        job.FileAdded(name);
        if (!FileAccess::addName(copy, name)) {
            const int reason = errno == ENOENT ? ESTALE : errno;
            job.RequireConnection().requireHeld(); // else colleagues use the names
            throw Failure::fromErrno(reason, name);
        }
        job.OnCommit([copy] { QFile::remove(copy); });
    }
    job.OnCommit([path] { mdlLXCommon::DeleteThumbnailFiles(path); }); // of an earlier photo of that number
}
