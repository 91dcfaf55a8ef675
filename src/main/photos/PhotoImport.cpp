/*
 * Brings files into a folder of the job as new photos. PhotoImport::run sets aside what is no
 * photo and gives the others to an Import, which NewPhotos::takeIn calls back: copy makes the copy
 * of a file and notes what it learned in m_copies, goesOnWithout notes a fault there, and store
 * makes numbers, names and rows of a range of copies. The outcome grows only through the function
 * that store returns.
 */
#include "PhotoImport.h"

#include "Exif.h"
#include "FreeFileNumbers.h"
#include "Images.h"
#include "NewPhotos.h"
#include "Options.h"
#include "PhotoFolders.h"
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "ShootingDay.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "mdlLXCommon.h"

#include <QDateTime>
#include <QFileInfo>

#include <vector>

using namespace PhotoImport;

namespace {

struct Copy {
    QString path;
    int size = 0;
    Images::Info picture;
    int quarterTurns = 0;
    QDate written; // the day of the source file
    QDate shot;    // the day that the camera tells
    QString fault; // why there is none
};

struct Settings {
    bool title = Options::isOn(Option::AutoTitleInput);
    bool date = Options::isOn(Option::AutoDateInput);
    int dateType = Options::value(Option::AutoDateInputType);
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

// Good for a single run, since the outcome is moved out at its end. The list of files is held by
// reference and has to outlive the object.
class Import : private NewPhotos::Intake {
public:
    Import(ProjectDatabase& job, const QStringList& files, int folder, Kind kind)
        : m_job(job), m_files(files), m_folder(folder), m_kind(kind), m_copies(size_t(files.size())) {}

    Outcome run(Progress& progress);

private:
    QString what(qsizetype photo) const override;
    QStringList copy(qsizetype photo, const QString& path) override;
    bool goesOnWithout(qsizetype photo, const Failure& failure) override;
    NewPhotos::Batch store(qsizetype first, qsizetype count, const std::function<void()>& next) override;

    PicInfo3 record(const QString& source, const Copy& copy, TextChanges& changes) const;
    QString title(const QString& source, TextChanges& changes) const;
    QDate date(const Copy& copy) const;

    ProjectDatabase& m_job;
    const QStringList& m_files;
    const int m_folder;
    const Kind m_kind;
    const Settings m_settings;

    // One slot for each file, at the index that it has in m_files. A file that fails keeps its
    // slot, so that the two stay in step.
    std::vector<Copy> m_copies;
    Outcome m_outcome;
};

Outcome Import::run(Progress& progress) {
    const NewPhotos::Taken taken = NewPhotos::takeIn(m_job, m_files.size(), progress, *this);
    // With 5 of 8 files taken and no failure the user has stopped. After a failure the last three
    // are listed as missing instead, all for the same reason.
    m_outcome.stopped = taken.count < m_files.size() && !taken.failure;
    if (taken.failure)
        for (const QString& file : m_files.sliced(taken.count))
            m_outcome.missing << Missing{file, reasonOf(*taken.failure)};
    return std::move(m_outcome);
}

QString Import::what(qsizetype photo) const {
    return QString("'%1' を取り込んでいます...").arg(basFileIO::GetFileName(m_files[photo]));
}

QStringList Import::copy(qsizetype photo, const QString& path) {
    const QString& source = m_files[photo];
    // Asked before anything is written.
    NewPhotos::requireRoom({{source, path}});
    Copy copy{.path = path, .written = basFileTime::LastWrite(source).date()};
    copy.picture = mdlLXCommon::CopyPhotoFile(source, path);
    copy.size = int(QFileInfo(path).size());
    // Without Exif data there is no turn and no day of the camera, and date falls back on the day
    // of the file.
    if (const auto exif = Exif::read(path)) {
        copy.quarterTurns = Images::quarterTurnsOf(exif->Orientation);
        copy.shot = ShootingDay::of(*exif);
    }
    if (m_kind == Kind::Placeholder) {
        const QDateTime now = QDateTime::currentDateTime();
        basFileTime::SetFileTimes(path, {now, now, now});
    }
    // Filled only at the end: a failure on the way leaves the slot empty but for the fault that
    // goesOnWithout adds.
    m_copies[size_t(photo)] = copy;
    return {path};
}

bool Import::goesOnWithout(qsizetype photo, const Failure& failure) {
    m_copies[size_t(photo)].fault = reasonOf(failure);
    // A full disk would fail the next files too, so it ends the import; any other fault costs only
    // its own file.
    return failure.number() != Failure::DiskFull;
}

NewPhotos::Batch Import::store(qsizetype first, qsizetype count, const std::function<void()>& next) {
    const PhotoPlace place = PhotoFolders::PlaceIn(m_job, m_folder); // others may have renamed the folder
    // Gathered anew for each range, since numbers may have been taken in the meantime.
    FreeFileNumbers numbers = freeNumbers(m_job);
    Outcome taken;
    for (qsizetype i = first; i < first + count; ++i) {
        const Copy& copy = m_copies[size_t(i)];
        // Skipped before a number is drawn, so that a failed file leaves no gap.
        if (!copy.fault.isEmpty()) {
            taken.missing << Missing{m_files[i], copy.fault};
            continue;
        }
        PicInfo3 photo = record(m_files[i], copy, taken.changes);
        // Sets only the PhotoPlace part of the record. It has to follow record(), which makes a
        // whole new one.
        static_cast<PhotoPlace&>(photo) = place;
        photo.picid = numbers.next();
        photo.PicFileName = mdlLXCommon::GetNumberedFileName(u'P', photo.picid);
        // The copy gets its final name before its row is added, so that the row names a file that
        // exists.
        NewPhotos::giveName(m_job, {copy.path}, m_job.GetPicFolder() + u'/' + photo.PicFileName);
        NewPhotos::addRows(m_job.RequireConnection(), photo);
        taken.photos << photo.picid;
        if (copy.picture.pages > 1) taken.firstPages << m_files[i];
        next();
    }
    // The count includes files with a fault, as they are dealt with too. Results wait in taken,
    // and m_outcome stays untouched until the returned function is called.
    return {count, [this, taken] {
                m_outcome.photos += taken.photos;
                m_outcome.missing += taken.missing;
                m_outcome.firstPages += taken.firstPages;
                m_outcome.changes += taken.changes;
            }};
}

QString Import::title(const QString& source, TextChanges& changes) const {
    // Empty when the option is off, and for scans in any case.
    if (!m_settings.title || m_kind == Kind::Scan) return {};
    if (m_kind == Kind::Placeholder) return NewPhotos::placeholderTitle;
    const ConvertedText title =
        PhotoInput::convert(m_job, PhotoItem::PicFileTitle, basFileIO::GetFileBaseName(source));
    changes += title.changes;
    return title.text;
}

QDate Import::date(const Copy& copy) const {
    if (m_kind == Kind::Placeholder || m_settings.dateType == ShootingDay::Today) return QDate::currentDate();
    // The camera's day needs a photo, the matching option and a valid day in the Exif data. A scan
    // gets the day of its source file under the same option.
    const bool asShot = m_kind == Kind::Photo && m_settings.dateType == ShootingDay::Shooting;
    return asShot && copy.shot.isValid() ? copy.shot : copy.written;
}

PicInfo3 Import::record(const QString& source, const Copy& copy, TextChanges& changes) const {
    PicInfo3 photo;
    photo.PicFileOrg = basFileIO::GetFileName(source);
    photo.PicFileTitle = title(source, changes);
    if (m_settings.date) photo.ShootDate = date(copy).toString("yyyyMMdd");
    photo.PicFileSize = copy.size;
    photo.PicFileWidth = copy.picture.size.width();
    photo.PicFileHeight = copy.picture.size.height();
    photo.PicFileRotate = copy.quarterTurns;
    return photo;
}

// What phones and cameras keep beside their photos gets no number: those of the photos follow one another.
bool isNoPhoto(const QString& file) {
    static const QStringList jpeg{"jpg", "jpeg", "jpe"}; // not worth a look, on a slow card
    const QFileInfo info(file);
    if (jpeg.contains(info.suffix(), Qt::CaseInsensitive)) return false;
    // A file that is missing or can't be read doesn't count as "no photo": it goes into the
    // import, where its failure tells the real reason.
    return info.isDir() ||
           (info.isFile() && info.isReadable() && Images::kindOf(file) == Images::Kind::Unknown);
}

} // namespace

Outcome PhotoImport::run(ProjectDatabase& job, const QStringList& files, int folder, Kind kind,
                         Progress& progress) {
    QStringList photos;
    QList<Missing> others;
    for (const QString& file : files)
        if (isNoPhoto(file))
            others << Missing{file, Images::whyUnknown(file)};
        else
            photos << file;
    Outcome outcome = Import(job, photos, folder, kind).run(progress);
    // Files set aside come after those that failed, and don't count towards the progress or a
    // stop.
    outcome.missing += others;
    return outcome;
}
