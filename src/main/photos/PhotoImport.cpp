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
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "mdlLXCommon.h"

#include <QDateTime>
#include <QFileInfo>

using namespace PhotoImport;

namespace {

// --- on the other threads --------------------------------------------------------------------------------

struct Copy {
    Images::Info picture;
    int quarterTurns = 0;
    QDate written; // the day of the source file
    QDate shot;    // the day that the camera tells
};

Copy copyPhoto(const mdlLXCommon::FileCopy& file) {
    Copy copy;
    copy.written = basFileTime::LastWrite(file.source).date();
    copy.picture = mdlLXCommon::CopyPhotoFile(file.source, file.target);
    if (const auto exif = Exif::read(file.target)) {
        copy.quarterTurns = Images::quarterTurnsOf(exif->Orientation);
        copy.shot = ShootingDay::of(*exif);
    }
    return copy;
}

// --- on the job's thread ---------------------------------------------------------------------------------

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

class Import {
public:
    Import(ProjectDatabase& job, const QStringList& files, int folder, Kind kind, Progress& progress)
        : m_job(job), m_files(files), m_folder(folder), m_kind(kind), m_progress(progress) {}

    Outcome run();

private:
    NewPhotos::Batch takeBatch(qsizetype done, qsizetype next);
    PicInfo3 record(int id, const mdlLXCommon::FileCopy& file, const Copy& copy);
    QString title(const QString& source);
    QDate date(const Copy& copy) const;

    ProjectDatabase& m_job;
    const QStringList& m_files;
    const int m_folder;
    const Kind m_kind;
    Progress& m_progress;
    const Settings m_settings;

    PhotoPlace m_place; // of this batch: others may rename the folder between two
    Outcome m_outcome;
};

Outcome Import::run() {
    const NewPhotos::Taken taken =
        NewPhotos::inBatches(m_job, m_files.size(), m_progress,
                             [this](qsizetype done, qsizetype next) { return takeBatch(done, next); });
    m_outcome.stopped = taken.count < m_files.size() && !taken.failure;
    if (taken.failure)
        for (const QString& file : m_files.sliced(taken.count))
            m_outcome.missing << Missing{file, reasonOf(*taken.failure)};
    return std::move(m_outcome);
}

// Files and rows of a batch are there together: whatever happens, what was taken in before stays.
NewPhotos::Batch Import::takeBatch(qsizetype done, qsizetype next) {
    m_place = PhotoFolders::PlaceIn(m_job, m_folder);
    FreeFileNumbers numbers = freeNumbers(m_job);
    const QStringList sources = m_files.mid(done, next);
    QList<int> ids;
    std::vector<Copy> copies(size_t(sources.size()));
    QList<NewPhotos::Files> batch;
    for (const QString& source : sources) {
        ids << numbers.next();
        const mdlLXCommon::FileCopy file{source, m_job.GetPicFolder() + u'/' +
                                                     mdlLXCommon::GetNumberedFileName(u'P', ids.last())};
        Copy& copy = copies[size_t(batch.size())];
        batch << NewPhotos::Files{{file},
                                  QString("'%1' を取り込んでいます...").arg(basFileIO::GetFileName(source)),
                                  [file, &copy] { copy = copyPhoto(file); }};
    }

    Outcome taken;
    std::optional<Failure> fullDisk;
    const double all = double(m_files.size());
    PartProgress progress(m_progress, double(done) / all, double(done + next) / all);
    NewPhotos::copyFiles(m_job, batch, progress, [&](qsizetype index, const std::optional<Failure>& failure) {
        if (failure && failure->number() == Failure::DiskFull) {
            fullDisk = failure;
            return false;
        }
        if (failure) {
            taken.missing << Missing{sources[index], reasonOf(*failure)};
        } else {
            NewPhotos::addRows(m_job.RequireConnection(),
                               record(ids[index], batch[index].copies.first(), copies[size_t(index)]));
            taken.photos << ids[index];
            if (copies[size_t(index)].picture.pages > 1) taken.firstPages << sources[index];
        }
        return true;
    });
    const qsizetype stored = taken.photos.size() + taken.missing.size();
    if (fullDisk && stored == 0) throw *fullDisk;
    return {stored, [this, taken] {
                m_outcome.photos += taken.photos;
                m_outcome.missing += taken.missing;
                m_outcome.firstPages += taken.firstPages;
            }};
}

QString Import::title(const QString& source) {
    if (!m_settings.title || m_kind == Kind::Scan) return {};
    if (m_kind == Kind::Placeholder) return NewPhotos::placeholderTitle;
    const ConvertedText title =
        PhotoInput::convert(m_job, PhotoItem::PicFileTitle, basFileIO::GetFileBaseName(source));
    m_outcome.changes += title.changes;
    return title.text;
}

QDate Import::date(const Copy& copy) const {
    if (m_kind == Kind::Placeholder || m_settings.dateType == ShootingDay::Today) return QDate::currentDate();
    const bool asShot = m_kind == Kind::Photo && m_settings.dateType == ShootingDay::Shooting;
    return asShot && copy.shot.isValid() ? copy.shot : copy.written;
}

PicInfo3 Import::record(int id, const mdlLXCommon::FileCopy& file, const Copy& copy) {
    if (m_kind == Kind::Placeholder) {
        const QDateTime now = QDateTime::currentDateTime();
        basFileTime::SetFileTimes(file.target, {now, now, now});
    }
    PicInfo3 photo;
    static_cast<PhotoPlace&>(photo) = m_place;
    photo.picid = id;
    photo.PicFileName = basFileIO::GetFileName(file.target);
    photo.PicFileOrg = basFileIO::GetFileName(file.source);
    photo.PicFileTitle = title(file.source);
    if (m_settings.date) photo.ShootDate = date(copy).toString("yyyyMMdd");
    photo.PicFileSize = int(QFileInfo(file.target).size());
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
    Outcome outcome = Import(job, photos, folder, kind, progress).run();
    outcome.missing += others;
    return outcome;
}
