#include "OpenMedium.h"

#include "CXMLImport.h"
#include "Failure.h"
#include "Images.h"
#include "ImportUnit.h"
#include "UnpackedProgram.h"
#include "basErrTrap.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QDir>
#include <QPointer>

using basErrTrap::reported;

OpenMedium::OpenMedium(QWidget* window)
    : m_window(window), m_prompts(window, MediaWindows::Work::View), m_job(ProjectDatabase::Owner::Library) {}

OpenMedium::~OpenMedium() {
    close();
}

// What was unpacked from a medium is removed, whatever ended the viewer.
static QString workPlace() {
    const QString& unpacked = UnpackedProgram::folder();
    return unpacked.isEmpty() ? QDir::tempPath() : unpacked;
}

// The folder's name can't be guessed, and only this user can look into it.
bool OpenMedium::open(const QString& path) {
    auto work = std::make_unique<QTemporaryDir>(workPlace() + "/lxvwdt-XXXXXX");
    if (!work->isValid())
        return reported([&]() -> bool { throw Failure(Failure::AccessDenied, work->errorString()); });
    CXMLImport import;
    import.FileName = work->filePath("picinfo.pvw");
    if (!import.StartWizard(m_window, path)) return false;
    m_work = std::move(work);
    if (!reported([&] { m_job.OpenAlone(import.FileName); })) {
        close();
        return false;
    }
    m_folder = import.MediaDir();
    m_version = import.Medium();
    const QString files = ImportUnit::FilesFolder(import.Medium());
    m_delivery = QString::fromLatin1(StandardVersion::DeliveryOf(files).toHex());
    m_files = std::make_unique<MediaFinder>(files, m_prompts, StandardVersion::OtherJobsThan(files));
    reported([this] { // discs that lie side by side, each in a folder
        for (Query photo(database(), "SELECT MediaNo, PicFileOrg FROM tPicInfo WHERE PicFileName <> ''");
             photo.next();)
            m_files->addPhoto(photo.number(0), photo.text(1));
        for (Query disc(database(), "SELECT DISTINCT MediaNo FROM tPicInfo"); disc.next();)
            lookForDisc(disc.number(0));
    });
    return true;
}

void OpenMedium::close() {
    emit closing();
    m_job.CloseProjectDatabase(false);
    m_files.reset();
    m_marks.clear();
    m_missingDiscs.clear();
    m_askedFor.clear();
    m_toAskFor.clear();
    m_folder.clear();
    m_work.reset();
}

QString OpenMedium::findPhoto(int photo) {
    return attemptOr(QString(), [&] {
        Query row(database(), "SELECT PicFileOrg, MediaNo FROM tPicInfo WHERE PicInfoID = ?", {photo});
        return row.next() ? find(row.number(1), row.text(0)) : QString();
    });
}

int OpenMedium::wantDiscOf(int photo) {
    const int disc = attemptOr(
        0, [&] { return database().number("SELECT MediaNo FROM tPicInfo WHERE PicInfoID = ?", {photo}); });
    if (!m_missingDiscs.contains(disc)) return 0;
    if (!m_askedFor.contains(disc)) {
        m_askedFor << disc;
        m_toAskFor << disc;
        m_ask.request();
    }
    return disc;
}

// One after the other, also when photos of others come into view meanwhile.
void OpenMedium::askForDiscs() {
    if (std::exchange(m_isAsking, true)) return;
    while (!m_toAskFor.isEmpty())
        if (const int disc = m_toAskFor.takeFirst(); m_missingDiscs.contains(disc))
            reported([&] { askForDisc(disc, nullptr); });
    m_isAsking = false;
}

// Drawings lie beside the photos in a folder of their own; those of building works beside their photo.
static QString placeOf(const PicInfo3& photo, const PicInfo3Dra& drawing) {
    if (photo.PicFileOrg.startsWith(u"PIC/")) return "DRA/" + drawing.DraFileName;
    return photo.PicFileOrg.left(photo.PicFileOrg.lastIndexOf(u'/') + 1) + drawing.DraFileName;
}

PicInfo3 OpenMedium::readPhoto(int id, QWidget* reader) {
    PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(m_job, id);
    if (photo.picid == 0) return photo;
    const int disc = photo.MediaNo.toInt();
    if (find(disc, photo.PicFileOrg).isEmpty()) askForDisc(disc, reader);
    photo.PicFullFileName = find(disc, photo.PicFileOrg);
    photo.PicFileRotate = Images::quarterTurnsOf(photo.PicFullFileName);
    for (PicInfo3Dra& drawing : photo.DraFiles) // which may lie on several discs, and tell none
        drawing.DraFullFileName = m_files->find(disc, placeOf(photo, drawing));
    return photo;
}

// Any of these files tells that the disc is in. They come from all over it: who had no room on one disc may
// have parted its photos without a word in their list.
QStringList& OpenMedium::marksOf(int disc) {
    constexpr int enough = 20;
    QStringList& marks = m_marks[disc];
    if (!marks.isEmpty()) return marks;
    for (Query row(database(),
                   "SELECT PicFileOrg FROM (SELECT PicFileOrg, row_number() OVER (ORDER BY PicInfoID) - 1 AS "
                   "place, count(*) OVER () AS whole FROM tPicInfo WHERE MediaNo = ? AND PicFileName <> '') "
                   "WHERE place % (1 + whole / ?) = 0",
                   {QString::number(disc), enough});
         row.next();)
        marks << row.text(0);
    return marks;
}

// The user may change discs without being asked: their folder tells it, and the first file that is found or
// no longer there.
QString OpenMedium::find(int disc, const QString& name) {
    if (!m_files->isUnchanged(disc)) lookForDisc(disc);
    const bool isMissing = m_missingDiscs.contains(disc);
    const bool isThere =
        !m_files->find(disc, name).isEmpty() || (!isMissing && m_files->isAtHand(disc, {name}));
    if (isThere && isMissing) marksOf(disc) << name;
    if (isThere == isMissing) lookForDisc(disc);
    return m_files->find(disc, name);
}

void OpenMedium::lookForDisc(int disc) {
    const QStringList marks = marksOf(disc); // photos without any have no disc
    const bool isOther = !m_files->isUnchanged(disc);
    if (!marks.isEmpty() && !m_files->isAtHand(disc, marks))
        m_missingDiscs << disc;
    else if (m_missingDiscs.remove(disc) || isOther) // who looks for a file now isn't disturbed
        QMetaObject::invokeMethod(this, &OpenMedium::discChanged, Qt::QueuedConnection);
}

// A photo that its disc lacks is no reason to ask.
void OpenMedium::askForDisc(int disc, QWidget* reader) {
    const QStringList marks = marksOf(disc);
    m_askedFor << disc;
    if (!marks.isEmpty() && !m_files->isAtHand(disc, marks)) {
        const QPointer<QWidget> front = reader ? reader : QApplication::activeWindow();
        m_files->require(disc, marks);
        if (front) front->activateWindow();
    }
    lookForDisc(disc);
}
