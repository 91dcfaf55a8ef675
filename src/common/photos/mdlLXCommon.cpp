/*
 * Finds, copies, renames and deletes the files of photos with their relatives, and loads their
 * pictures by way of thumbnails. Families are copied, renamed or deleted after RequireInJob has
 * seen their paths, so that no link leads the work out of the job. FileFamily lists what the disk
 * holds under one base name, and those operations start from its list. Deleting and renaming leave
 * their last steps to ProjectDatabase::OnCommit, so old names vanish once the rows have changed.
 * LoadPicture stores thumbnails that later calls read again, unless the photo has changed since.
 */
#include "mdlLXCommon.h"

#include "Failure.h"
#include "FileHandle.h"
#include "FolderNames.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "Text.h"
#include "UnfinishedFile.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "basShell.h"
#include "mdlFontSetting.h"
#include "mdlLX6App.h"

#include <QClipboard>
#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>

#include <algorithm>
#include <cerrno>
#include <unistd.h>

// What belongs to a family besides the file asked for. An extension added here is copied, renamed
// and deleted along with the photo. TNM and TNS have functions of their own.
static const char* const memberExtensions[] = {"JPG", "JPEG", "TIF", "TIFF", "BMP", "PNG", "GIF", "EMF",
                                               "WMF", "DIG",  "P21", "SFC",  "DXF", "DWG", "PDF"};

static bool isSame(const QString& a, const QString& b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

// --- names -----------------------------------------------------------------------------------------------

// The path up to the last point of its name.
static QString baseOf(const QString& path) {
    // In "a.b/c" the last point belongs to the folder, so the path stays whole, as it does without
    // a point.
    const qsizetype point = path.lastIndexOf(u'.');
    return point > path.lastIndexOf(u'/') ? path.first(point) : path;
}

static QString folderName(const QString& path) {
    return basFileIO::GetFileName(basFileIO::GetParentPath(path));
}

// Goes up two folders: "job/PHOTO/PIC/P0000001.JPG" gives "job/PHOTO", and the file must then lie
// inside "job". A path without PHOTO at that place passes unchecked, so files from outside a job
// can go through the same functions.
void mdlLXCommon::RequireInJob(const QString& path) {
    const QString photos = basFileIO::GetParentPath(basFileIO::GetParentPath(path));
    if (isSame(basFileIO::GetFileName(photos), "PHOTO"))
        Paths::requireInside(basFileIO::GetParentPath(photos), path);
}

bool mdlLXCommon::IsInJob(const QString& path) {
    return attempt([&] { RequireInJob(path); });
}

void mdlLXCommon::MakeFolderOf(const QString& path) {
    RequireInJob(path);
    const QString folder = basFileIO::GetParentPath(path), photos = basFileIO::GetParentPath(folder);
    if (QFileInfo(folder).isDir()) return;
    const bool isPhotos = isSame(basFileIO::GetFileName(photos), "PHOTO");
    // An empty folder counts as missing too: a mount point whose drive is away still exists but
    // holds nothing. For "job/PHOTO/PIC" the job is two folders up, otherwise it is the folder's
    // parent.
    if (const QString job = isPhotos ? basFileIO::GetParentPath(photos) : photos; QDir(job).isEmpty())
        throw Failure(Failure::PathNotFound, "工事データのフォルダが見つかりません。\n" + job);
    if (!basFileIO::CreateFolderPath(folder)) throw Failure::fromErrno(errno, folder);
}

// A link itself can go, but nothing in a folder that is one.
static void requireDeletable(const QString& path) {
    const QFileInfo info(path);
    // For a link, the check gets a made-up name in the same folder. So the link's own target plays
    // no part, while the folders on the way are still examined.
    mdlLXCommon::RequireInJob(info.isSymLink() ? info.path() + "/-" : path);
}

// Turns "PHOTO/PIC/P0000001.JPG" into "PHOTO/PICM/P0000001.TNM". Outside PIC the path comes back
// unchanged, by which callers see that there is no separate thumbnail.
static QString thumbnailPath(const QString& path, const char* folder, const char* extension) {
    const QString native = Paths::toNative(path);
    if (!isSame(folderName(native), "PIC")) return path;
    const QString parent = basFileIO::GetParentPath(basFileIO::GetParentPath(native));
    return Paths::resolve(parent + u'/' + folder + u'/' + basFileIO::GetFileBaseName(native) + extension);
}

QString mdlLXCommon::GetMediumThumbnailPath(const QString& path) {
    return thumbnailPath(path, "PICM", ".TNM");
}

QString mdlLXCommon::GetSmallThumbnailPath(const QString& path) {
    return thumbnailPath(path, "PICS", ".TNS");
}

// Older data has them beside the photo.
static QStringList thumbnailsOf(const QString& path) {
    return {Paths::resolve(baseOf(path) + ".TNM"), Paths::resolve(baseOf(path) + ".TNS"),
            mdlLXCommon::GetMediumThumbnailPath(path), mdlLXCommon::GetSmallThumbnailPath(path)};
}

// By few looks at the folders: thousands of new photos ask, and mostly there are none.
static QStringList presentThumbnailsOf(const QString& path) {
    const QString folder = Paths::resolve(basFileIO::GetParentPath(Paths::toNative(path)));
    const QString photos = basFileIO::GetParentPath(folder), base = basFileIO::GetFileBaseName(path);
    QStringList present;
    const auto add = [&](const QString& place, const QStringList& names) {
        for (const QString& name : FolderNames::findAll(place, names))
            present << place + u'/' + name;
    };
    add(folder, {base + ".TNM", base + ".TNS"});
    if (!isSame(basFileIO::GetFileName(folder), "PIC")) return present;
    for (const QString& place : FolderNames::findAll(photos, {"PICM", "PICS"}))
        add(photos + u'/' + place, {base + (isSame(place, "PICM") ? ".TNM" : ".TNS")});
    return present;
}

void mdlLXCommon::DeleteThumbnailFiles(const QString& path) {
    // A path that is itself a TNM or TNS file would be found as its own thumbnail, hence the
    // comparison. One behind a link out of the job is passed over, and the others still go.
    for (const QString& thumbnail : presentThumbnailsOf(path))
        if (!isSame(thumbnail, path) && attempt([&] { requireDeletable(thumbnail); }))
            QFile::remove(thumbnail);
}

static void keepThumbnail(const QImage& image, const QString& path) {
    // Failing to store a thumbnail is no error: the caller already has the picture, and a later
    // call tries again.
    attempt([&] {
        mdlLXCommon::MakeFolderOf(path);
        Images::saveThumbnail(image, path);
    });
}

static QImage loadOwn(const QString& path, QSize box, int quarterTurns) {
    return mdlLXCommon::IsInJob(path) ? Images::load(path, box, quarterTurns) : QImage();
}

// Nothing when the photo was changed or put there later: the thumbnail shows another one. Copied files keep
// their date, so only the time of their last change of any kind tells; on Samba's shares (Linux 6.1) the one
// when they were made.
static QImage loadThumbnail(const QString& thumbnail, const QString& path, QSize box, int quarterTurns) {
    const auto changed = [](const QString& file) {
        const QFileInfo info(file);
        return std::max(info.metadataChangeTime(), info.birthTime());
    };
    const bool isLate = thumbnail != path && changed(Paths::resolve(path)) > changed(thumbnail);
    return isLate ? QImage() : loadOwn(thumbnail, box, quarterTurns);
}

static bool isEnough(QSize thumbnail, QSize box) {
    // Holds when neither side of the box exceeds the thumbnail: within 160 x 120 a box of 100 x 80
    // stays as it is, but 200 x 80 shrinks to 160 x 80 and fails.
    return box.boundedTo(thumbnail) == box;
}

// The smallest file from which a picture of that size can be made.
static QString sourceFor(const QString& path, QSize box) {
    if (isEnough(Images::SmallThumbnail, box)) return mdlLXCommon::GetSmallThumbnailPath(path);
    return isEnough(Images::MediumThumbnail, box) ? mdlLXCommon::GetMediumThumbnailPath(path) : path;
}

QImage mdlLXCommon::LoadPreview(const QString& path, QSize box, int quarterTurns) {
    // An odd number of quarter turns swaps the sides: a box of 100 x 80 needs 80 x 100 of the
    // unturned file.
    const QString source = sourceFor(path, quarterTurns & 1 ? box.transposed() : box);
    // The second try accepts a medium thumbnail that is too small for the box, since a coarse
    // picture will do here. Where the path is its own thumbnail, both tries give nothing.
    for (const QString& thumbnail : {source, GetMediumThumbnailPath(path)}) {
        const QImage ready = thumbnail == path ? QImage() : loadThumbnail(thumbnail, path, box, quarterTurns);
        if (!ready.isNull()) return ready;
    }
    return IsInJob(path) ? Images::preview(path, box, quarterTurns) : QImage();
}

QImage mdlLXCommon::LoadPicture(const QString& path, QSize box, int quarterTurns) {
    const QSize stored = quarterTurns & 1 ? box.transposed() : box; // thumbnails aren't turned
    const QString file = sourceFor(path, stored);
    const QImage ready = loadThumbnail(file, path, box, quarterTurns);
    // If the photo itself was the source, a null image means that it can't be read, and no
    // thumbnail would help. Past this line the thumbnail is missing, out of date or unreadable.
    if (!ready.isNull() || file == path || !IsInJob(path)) return ready;

    // Taken before the photo is read and compared afterwards: thumbnails of a photo replaced
    // meanwhile must not be stored, because their later time would make them look current for the
    // new one.
    const QDateTime written = basFileTime::LastWrite(path);
    const Images::Thumbnails made = Images::thumbnails(path);
    if (made.medium.isNull()) return {};
    // While this computer slept, a colleague may have given the name to another photo.
    if (basFileTime::LastWrite(path) == written) {
        keepThumbnail(made.medium, GetMediumThumbnailPath(path));
        keepThumbnail(made.small, GetSmallThumbnailPath(path));
    }
    // Fits first and turns afterwards, so the box is needed in its unturned form. The picture is
    // returned even if its thumbnails weren't stored.
    return Images::turned(
        Images::fitted(isEnough(Images::SmallThumbnail, stored) ? made.small : made.medium, stored),
        quarterTurns);
}

// --- families --------------------------------------------------------------------------------------------

QStringList mdlLXCommon::FileFamily(const QString& anyPath) {
    const QString path = Paths::toNative(anyPath);
    const QString file = basFileIO::GetFileName(path);
    // The file's own name is asked for even when its extension isn't in the list. The loop skips
    // it, or it would be asked for twice.
    QStringList names{file};
    for (const char* extension : memberExtensions)
        if (const QString name = baseOf(file) + u'.' + extension; !isSame(name, file)) names << name;

    const QString folder = Paths::resolve(basFileIO::GetParentPath(path));
    QStringList members;
    for (const QString& name : FolderNames::findAll(folder, names))
        members << folder + u'/' + name;
    return members;
}

QString mdlLXCommon::ShownFile(const QString& path) {
    const QString base = basFileIO::GetFileBaseName(path);
    const QString folder = Paths::resolve(basFileIO::GetParentPath(Paths::toNative(path)));
    for (const QString& name : FolderNames::findAll(folder, {base + ".EMF", base + ".WMF", base + ".DXF"})) {
        const QString drawing = folder + u'/' + name;
        const bool isBeside = Paths::linkOutOf(folder, drawing).isEmpty();
        // The extension alone isn't enough: the candidate must be a file, must not lead out of its
        // folder by a link, and must be a drawing by its kind. Otherwise the next one is tried.
        if (QFileInfo(drawing).isFile() && isBeside && Images::isDrawing(Images::kindOf(drawing)))
            return drawing;
    }
    return path;
}

bool mdlLXCommon::FileFamilyExists(const QString& path) {
    return !FileFamily(path).isEmpty();
}

// 'P', 1 and "jpg" give "P0000001.JPG". The number is padded but not cut, so one above 9999999
// makes a longer name.
QString mdlLXCommon::GetNumberedFileName(QChar letter, int number, const QString& extension) {
    return letter + QString::number(number).rightJustified(7, u'0') + u'.' + extension.toUpper();
}

bool mdlLXCommon::IsSameFileFamily(const QString& path, const QString& other) {
    const QString a = Paths::toNative(path);
    const QString b = Paths::toNative(other);
    if (isSame(a, b)) return true;
    // The order of the arguments matters, as the known extension is asked of the first one:
    // "P1.DXF" belongs to "P1.JPG", but "P1.TXT" doesn't.
    if (isSame(baseOf(a), baseOf(b)))
        for (const char* extension : memberExtensions)
            if (isSame(a, baseOf(a) + u'.' + extension)) return true;
    return thumbnailsOf(b).contains(a, Qt::CaseInsensitive);
}

static void convertToJpeg(const QString& source, const QString& target) {
    UnfinishedFile file(target, UnfinishedFile::Kind::New);
    file.write(Images::asJpeg(source));
    // The day on which the photo was taken may be known from nothing else.
    file.setTime(basFileTime::LastWrite(source));
    file.finish(Paths::Durability::OnItsWay);
}

// True where a plain copy would put, say, PNG data under the name of a JPEG file. Unknown kinds
// give false, so CopyMember copies them as they are.
static bool becomesJpeg(const QString& source, const QString& target) {
    if (!isSame(basFileIO::GetExtension(target), "JPG")) return false;
    const Images::Kind kind = Images::info(source).kind;
    return kind != Images::Kind::Unknown && kind != Images::Kind::Jpeg;
}

Images::Info mdlLXCommon::CopyPhotoFile(const QString& source, const QString& target) {
    RequireInJob(source);
    RequireInJob(target);
    // Opened just to learn why it can't be read: a missing file or lacking rights get their own
    // message instead of being called a bad picture.
    if (!FileHandle::open(QFile::encodeName(source), O_RDONLY)) throw Failure::fromErrno(errno, source);
    const Images::Info info = Images::info(source);
    if (info.kind == Images::Kind::Unknown)
        throw Failure(Failure::InvalidPicture, Images::whyUnknown(source) + u'\n' + source);
    if (info.kind != Images::Kind::Jpeg) {
        convertToJpeg(source, target);
        return info;
    }
    UnfinishedFile file(target, UnfinishedFile::Kind::New);
    file.copy(source);
    // Tests the copy, not the source, so that a source cut short and a transfer that broke off are
    // both noticed before the file is finished.
    if (!Images::isComplete(file.path()))
        throw Failure(Failure::InvalidPicture, "画像を読み込めません。\n" + source);
    file.finish(Paths::Durability::OnItsWay);
    return info;
}

QList<mdlLXCommon::FileCopy> mdlLXCommon::FamilyCopies(const QString& source, const QString& target) {
    const QString from = Paths::resolve(source);
    const QString to = Paths::toNative(target);
    RequireInJob(from);
    if (!QFileInfo(from).isFile())
        throw Failure(Failure::FileNotFound, "ファイルが見つかりません。\n" + source);
    if (QFile::exists(to)) throw Failure(Failure::FileExists, "同じ名前のファイルがあります。\n" + target);

    QList<FileCopy> copies{{from, to}};
    for (const QString& member : FileFamily(from)) {
        // img_1.jpeg is P0000001.JPG now, and nothing else
        if (member == from && !becomesJpeg(from, to)) continue;
        // A member keeps its extension. When "img_1.png" goes to "P0000001.JPG", the first pair
        // makes the JPEG file and the original follows as "P0000001.png".
        const QString newName = baseOf(to) + u'.' + basFileIO::GetExtension(member);
        // A sibling "img_1.jpg" would land on the name of the first copy. Members whose new name
        // is taken are left out without an error.
        if (!isSame(newName, to) && !QFile::exists(Paths::resolve(newName)))
            copies << FileCopy{member, newName};
    }
    return copies;
}

void mdlLXCommon::CopyMember(const FileCopy& file) {
    RequireInJob(file.source);
    RequireInJob(file.target);
    if (becomesJpeg(file.source, file.target))
        convertToJpeg(file.source, file.target);
    else
        Paths::copyNew(file.source, file.target, Paths::Durability::OnItsWay);
}

// At the end of the transaction, when the rows are as they will stay.
static void deleteUnnamed(ProjectDatabase& job, const QStringList& files, bool toRecycleBin) {
    for (const QString& file : files)
        job.FileLeaves(file);
    // The list is copied because the step runs after this function has returned. The job is held
    // by reference and must live until then.
    job.OnCommit([&job, files, toRecycleBin] {
        QStringList unnamed;
        // Asked within the step, so rows changed later in the same transaction count too.
        for (const QString& file : files)
            if (!NamedFiles::has(job.GetConnection(), file)) unnamed << file;
        if (!unnamed.isEmpty() && basShell::ShellDeleteFiles(unnamed, toRecycleBin) != 0)
            throw Failure(Failure::DeviceError,
                          "削除できなかったファイルがあります。次のフォルダに残っています。\n" +
                              basFileIO::GetParentPath(unnamed.first()));
    });
}

void mdlLXCommon::DeleteFileFamily(ProjectDatabase& job, const QString& path, bool forGood) {
    const QString file = Paths::resolve(path);
    const QStringList members = FileFamily(file);
    // The whole family is checked before the first member is registered, so a link out of the job
    // stops the deletion with nothing begun.
    for (const QString& member : members)
        requireDeletable(member);
    deleteUnnamed(job, members, !forGood);
    // Thumbnails go even if a row keeps the photo, as LoadPicture makes them again.
    job.OnCommit([file] { DeleteThumbnailFiles(file); });
}

// A second name for the file; both stay until the transaction ends.
static bool addName(ProjectDatabase& job, const QString& file, const QString& newName) {
    if (QFile::exists(newName)) return false;
    // Announced before the file exists, so that a rollback knows of it even if the work breaks off
    // right after the link.
    job.FileAdded(newName);
    // A hard link needs no copying of data. Where the file system refuses one, a full copy takes
    // its place.
    if (::link(QFile::encodeName(file), QFile::encodeName(newName)) == 0 ||
        attempt([&] { Paths::copyNew(file, newName); }))
        return true;
    job.FileNotAdded(newName);
    return false;
}

// To the photo's new name in the same folder.
static void moveThumbnails(const QString& from, const QString& to) {
    const QStringList thumbnails = presentThumbnailsOf(from);
    for (const QString& thumbnail : thumbnails)
        requireDeletable(thumbnail);
    // QFile::rename replaces no file, so thumbnails left under the new name have to go first.
    mdlLXCommon::DeleteThumbnailFiles(to);
    for (const QString& thumbnail : thumbnails)
        if (!isSame(thumbnail, from))
            QFile::rename(thumbnail, basFileIO::GetParentPath(thumbnail) + u'/' +
                                         basFileIO::GetFileBaseName(to) + u'.' +
                                         basFileIO::GetExtension(thumbnail).toUpper());
}

bool mdlLXCommon::RenameFileFamily(ProjectDatabase& job, const QString& newPath, const QString& oldPath) {
    const QString from = Paths::resolve(oldPath);
    const QString base = baseOf(Paths::toNative(newPath));
    // A change of letter case alone counts as no change: nothing is done, and the call succeeds.
    if (isSame(base, baseOf(from))) return true;
    RequireInJob(from);
    RequireInJob(base);

    bool isComplete = true;
    QStringList renamed;
    for (const QString& member : FileFamily(from)) {
        // Members that have a row of their own keep their names. The photo itself goes on,
        // although its row may still hold the old name now.
        if (member != from && NamedFiles::has(job.GetConnection(), member)) continue;
        const QString newName = base + u'.' + basFileIO::GetExtension(member).toUpper();
        if (addName(job, member, newName))
            renamed << member;
        else
            isComplete = false;
    }
    // The old names bypass the recycle bin, since the content lives on under the new ones. The
    // caller must put the new name into the row before the commit, because a file that a row still
    // names is spared.
    deleteUnnamed(job, renamed, false);
    // Registered after the deletion: taking away a hard link renews the photo's change time, and
    // loadThumbnail refuses thumbnails older than that. Of the new path just the folder and base
    // name matter, so ".JPG" serves other kinds too.
    job.OnCommit([from, to = base + ".JPG"] { moveThumbnails(from, to); });
    return isComplete;
}

// --- kinds of files --------------------------------------------------------------------------------------

bool mdlLXCommon::IsP21File(const QString& name) {
    return name.endsWith(".P21", Qt::CaseInsensitive);
}

bool mdlLXCommon::IsSfcFile(const QString& name) {
    return name.endsWith(".SFC", Qt::CaseInsensitive);
}

bool mdlLXCommon::IsDigFile(const QString& name) {
    return name.endsWith(".DIG", Qt::CaseInsensitive);
}

bool mdlLXCommon::IsTiffFile(const QString& name) {
    return name.endsWith(".TIF", Qt::CaseInsensitive) || name.endsWith(".TIFF", Qt::CaseInsensitive);
}

// --- pictures --------------------------------------------------------------------------------------------

bool mdlLXCommon::ConvertToJpegFile(const QString& source, const QString& target) {
    return attempt([&] { Images::convertToJpeg(source, target); });
}

bool mdlLXCommon::ConvertToTiffG4File(const QString& source, const QString& target) {
    // Counted in bytes, not characters: in CP932 a kanji takes two.
    constexpr qsizetype longestComment = 1023;
    const QString comment = QStringList{"", mdlLX6App::GetFormalTitle(),
                                        QDateTime::currentDateTime().toString("yyyy/MM/dd HH:mm:ss"), ""}
                                .join(u'\r');
    return attempt([&] {
        Images::convertToTiffG4(source, target, Text::toCp932(Text::leftBytes(comment, longestComment)));
    });
}

void mdlLXCommon::CopyPictureToClipboard(const QString& path, int quarterTurns) {
    const QImage image = Images::load(path, {}, quarterTurns);
    if (image.isNull()) // what was copied before would be taken for this photo
        throw Failure(Failure::InvalidCall, QFileInfo(path).isFile()
                                                ? "写真ファイルが壊れているため、コピーできませんでした。"
                                                : "写真ファイルが見つからないため、コピーできませんでした。");
    QGuiApplication::clipboard()->setImage(image);
}

// --- texts -----------------------------------------------------------------------------------------------

CFont mdlLXCommon::FontOf(PhotoItem item) {
    const int number = PhotoItems::info(item).fontNumber;
    // Numbers above 50 are looked up among the extra items, 50 and below among the ordinary ones.
    // Without a font there, the default CFont is used.
    const auto font = number > 50 ? mdlFontSetting::GetAlbumExtraItemFont(number, false)
                                  : mdlFontSetting::GetAlbumItemFont(number, false);
    return font.value_or(CFont());
}

QString mdlLXCommon::MakeRtfText(PhotoItem item, const QString& text) {
    return RichText::fromPlain(text, FontOf(item));
}

bool mdlLXCommon::IsWritableDrive(bool flag, const QString& path) {
    if (!flag || path.isEmpty()) return false;
    const int kind = basFileIO::GetDriveKind(path);
    return kind == basFileIO::Removable || kind == basFileIO::Fixed || kind == basFileIO::Network;
}
