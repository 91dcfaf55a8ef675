#include "PhotoImport.h"

#include "Exif.h"
#include "Failure.h"
#include "FreeFileNumbers.h"
#include "Images.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "PhotoFolders.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "basRegCtrlEx.h"
#include "mdlLXCommon.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>

#include <deque>
#include <filesystem>
#include <future>

using namespace PhotoImport;
using Row = QList<std::pair<QString, QVariant>>;

namespace {

constexpr size_t copiesAtOnce = 4;
constexpr qsizetype batchSize = 100;       // photos that are brought to the disk together
constexpr uintmax_t roomForRows = 8 << 20; // left free on the disk, so that a batch can always be completed

// --- on the other threads --------------------------------------------------------------------------------

struct Copy {
    Images::Info picture;
    int quarterTurns = 0;
    QDate written; // the day of the source file
    QDate shot;    // the day that the camera tells
};

// Cameras without a set clock tell dates of zeros or blanks.
QDate shootingDate(const Exif::Data& data) {
    for (const QString& text : {data.DateTimeOriginal, data.DateTime, data.DateTimeDigitized})
        if (const QDate date = QDate::fromString(text.left(10), "yyyy:MM:dd"); date.isValid()) return date;
    return {};
}

Copy copyPhoto(const QString& source, const QString& target) {
    const QFileInfo file(source);
    const std::filesystem::path place(QFile::encodeName(QFileInfo(target).path()).toStdString());
    if (std::filesystem::space(place).available < uintmax_t(file.size()) + roomForRows)
        throw Failure::fromErrno(ENOSPC, {});
    Copy copy;
    copy.written = file.lastModified().date();
    copy.picture = mdlLXCommon::CopyPhotoFile(source, target);
    if (const auto exif = Exif::read(target)) {
        copy.quarterTurns = Images::quarterTurnsOf(exif->Orientation);
        copy.shot = shootingDate(*exif);
    }
    return copy;
}

// --- on the job's thread ---------------------------------------------------------------------------------

struct Settings {
    bool title = basRegCtrlEx::GetAppSettingLong("Options", "AutoTitleInput", 1) != 0;
    bool date = basRegCtrlEx::GetAppSettingLong("Options", "AutoDateInput", 1) != 0;
    enum DateType { FileTime, Shooting, Today };
    int dateType = basRegCtrlEx::GetAppSettingLong("Options", "AutoDateInputType", Shooting);
};

// Without the name of the file, which stands beside it.
QString reasonOf(const Failure& failure) {
    return failure.description().section(u'\n', 0, 0);
}

// The numbers that neither a photo nor a file has.
FreeFileNumbers freeNumbers(const ProjectDatabase& job) {
    FreeFileNumbers numbers(job.GetPicFolder(), u'P');
    Query photo(job.RequireConnection(), "SELECT PicInfoID FROM tPicInfo");
    while (photo.next())
        numbers.take(photo.number(0));
    return numbers;
}

class Import {
public:
    Import(ProjectDatabase& job, const QStringList& files, int folder, Kind kind, const Progress& progress)
        : m_job(job),
          m_files(files),
          m_kind(kind),
          m_progress(progress),
          m_folder(folder),
          m_folderColumns(PhotoFolders::ColumnsOf(job, folder)),
          m_folderNote(job.GetFolderNoteNames(folder)),
          m_picFolder(job.GetPicFolder()) {}

    Outcome run();

private:
    struct Photo {
        int id;
        QString source;
        QString target;
        std::future<Copy> copy;
    };

    void takeBatch();
    Photo start(const QString& source, int id);
    bool waitFor(const Photo& photo) const;
    void addRow(const Photo& photo, const Copy& copy, int viewNo);
    QString title(const QString& source) const;
    QDate date(const Copy& copy) const;
    double fraction() const { return double(m_next) / double(m_files.size()); }

    ProjectDatabase& m_job;
    const QStringList& m_files;
    const Kind m_kind;
    const Progress& m_progress;
    const Settings m_settings;
    const int m_folder;
    const Row m_folderColumns;
    const QString m_folderNote;
    const QString m_picFolder;

    qsizetype m_next = 0; // the first file that isn't dealt with
    QString m_obstacle;   // why no further file can be taken in
    Outcome m_outcome;
};

Outcome Import::run() {
    while (m_next < m_files.size() && !m_outcome.stopped && m_obstacle.isEmpty()) {
        const qsizetype first = m_next;
        try {
            takeBatch();
        } catch (...) {
            m_next = first;
            m_obstacle = reasonOf(basErrTrap::CurrentFailure());
        }
    }
    if (!m_obstacle.isEmpty())
        for (const QString& file : m_files.sliced(m_next))
            m_outcome.missing << Missing{file, m_obstacle};
    return std::move(m_outcome);
}

// Files and rows of a batch are there together: whatever happens, what was taken in before stays.
void Import::takeBatch() {
    JobTransaction transaction(m_job);
    FreeFileNumbers numbers = freeNumbers(m_job);
    int viewNo =
        m_job.RequireConnection().number("SELECT max(ViewNo) FROM tPicInfo WHERE FolderID2 = ?", {m_folder});
    Outcome batch;
    std::deque<Photo> photos; // goes before the transaction does, and waits for the copies
    qsizetype started = m_next;
    const qsizetype end = std::min(m_next + batchSize, m_files.size());

    while (m_next < end && !batch.stopped && m_obstacle.isEmpty()) {
        while (started < end && photos.size() < copiesAtOnce)
            photos.push_back(start(m_files[started++], numbers.next()));
        if (!waitFor(photos.front())) {
            batch.stopped = true;
            break;
        }
        Photo photo = std::move(photos.front());
        photos.pop_front();
        Copy copy;
        try {
            copy = photo.copy.get();
        } catch (...) {
            const Failure failure = basErrTrap::CurrentFailure();
            const QString reason = reasonOf(failure);
            if (failure.number() == Failure::DiskFull) {
                m_obstacle = reason;
                break;
            }
            batch.missing << Missing{photo.source, reason};
            ++m_next;
            continue;
        }
        addRow(photo, copy, ++viewNo);
        batch.photos << photo.id;
        ++m_next;
        batch.stopped = !m_progress(photo.source, fraction());
    }
    for (Photo& photo : photos) {
        photo.copy.wait();
        QFile::remove(photo.target);
    }
    Paths::flushDrive(m_picFolder);
    transaction.commit();
    m_outcome.photos += batch.photos;
    m_outcome.missing += batch.missing;
    m_outcome.stopped = batch.stopped;
}

Import::Photo Import::start(const QString& source, int id) {
    const QString target = m_picFolder + u'/' + mdlLXCommon::GetNumberedFileName(u'P', id);
    mdlLXCommon::DeleteThumbnailFiles(target); // of an earlier photo of that number
    m_job.FileAdded(target);
    return {id, source, target, std::async(std::launch::async, copyPhoto, source, target)};
}

// False when the user gives up meanwhile.
bool Import::waitFor(const Photo& photo) const {
    using namespace std::chrono_literals;
    while (photo.copy.wait_for(50ms) != std::future_status::ready)
        if (!m_progress(photo.source, fraction())) return false;
    return true;
}

QString Import::title(const QString& source) const {
    if (!m_settings.title || m_kind == Kind::Scan) return {};
    return m_kind == Kind::Placeholder ? QStringLiteral("(仮写真)") : basFileIO::GetFileBaseName(source);
}

QDate Import::date(const Copy& copy) const {
    if (m_kind == Kind::Placeholder || m_settings.dateType == Settings::Today) return QDate::currentDate();
    const bool asShot = m_kind == Kind::Photo && m_settings.dateType == Settings::Shooting;
    return asShot && copy.shot.isValid() ? copy.shot : copy.written;
}

void Import::addRow(const Photo& photo, const Copy& copy, int viewNo) {
    if (m_kind == Kind::Placeholder) {
        const QDateTime now = QDateTime::currentDateTime();
        basFileTime::SetFileTimes(photo.target, {now, now, now});
    }
    const QString text = title(photo.source);
    const Row row{{"PicInfoID", photo.id},
                  {"SerialNo", QString::number(photo.id)},
                  {"PicFileName", basFileIO::GetFileName(photo.target)},
                  {"PicFileOrg", basFileIO::GetFileName(photo.source)},
                  {"PicFileTitle", text},
                  {"PicFileTitleRTF", mdlLXCommon::MakeRtfText(PhotoItem::PicFileTitle, text)},
                  {"ShootDate", m_settings.date ? date(copy).toString("yyyyMMdd") : QString("")},
                  {"PicFileSize", int(QFileInfo(photo.target).size())},
                  {"PicFileWidth", copy.picture.size.width()},
                  {"PicFileHeight", copy.picture.size.height()},
                  {"PicFileRotate", copy.quarterTurns},
                  {"ViewNo", viewNo}};
    const Database& database = m_job.RequireConnection();
    database.insert("tPicInfo", row + m_folderColumns);
    if (!m_folderNote.isEmpty())
        PhotoNotes::write(database, PhotoColumns::folderNote.table, photo.id, m_folderNote);
}

} // namespace

Outcome PhotoImport::run(ProjectDatabase& job, const QStringList& files, int folder, Kind kind,
                         const Progress& progress) {
    basFileIO::CreateFolderPath(job.GetPicFolder());
    return Import(job, files, folder, kind, progress).run();
}
