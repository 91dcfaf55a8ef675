/*
 * Stores an incoming file as the photo itself, its figure or one of its drawings, and removes such
 * files, with rows and files changed in one transaction. A Place names photo and part; keptAs and
 * pathOf turn it into folder, column and path. The form that formFor tells decides whether a file
 * is converted and which extension it gets. Storing first notes what the old file was, then
 * replaces the files, and only then writes the row, because size, turn and date are read from the
 * stored file. Removing a drawing also renumbers whatever refers to drawings by their number.
 */
#include "PhotoFiles.h"

#include "Dates.h"
#include "DeletePhotos.h"
#include "Exif.h"
#include "Failure.h"
#include "FreeFileNumbers.h"
#include "Images.h"
#include "NewPhotos.h"
#include "NumberRows.h"
#include "Options.h"
#include "Paths.h"
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "ShootingDay.h"
#include "UnfinishedFile.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "basShell.h"
#include "mdlLXCommon.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QSet>
#include <QTemporaryDir>

#include <algorithm>
#include <cerrno>

using namespace PhotoFiles;
using mdlLXCommon::FileCopy;

// --- where the files of a part are -----------------------------------------------------------------------

namespace {

// Where the files of a part lie, the letter that their names begin with, and the table and column
// that hold the names.
struct Kept {
    QChar letter;
    QString folder;
    const char* table;
    const char* column;
};

Kept keptAs(const ProjectDatabase& job, Part part) {
    switch (part) {
    case Part::Photo:
        return {u'P', job.GetPicFolder(), "tPicInfo", "PicFileName"};
    case Part::Figure:
        return {u'F', job.GetFigFolder(), "tPicInfo", "FigFileName"};
    default:
        return {u'D', job.GetDraFolder(), "tPicInfoDra", "DraFileName"};
    }
}

// Rows are found by their order, which is what windows show: older programs have left gaps in the numbers.
int drawingRow(const Database& job, const Place& place) {
    // Drawing 1 is offset 0. With the numbers 1, 2 and 5 in the table, drawing 3 is the row with
    // 5. A place behind the last has no row, which writeRow takes as a new drawing.
    return job.number("SELECT ID FROM tPicInfoDra WHERE PicInfoID = ? ORDER BY ViewNo, ID LIMIT 1 OFFSET ?",
                      {place.photo, place.drawing - 1});
}

int drawingCount(const Database& job, int photo) {
    return job.number("SELECT count(*) FROM tPicInfoDra WHERE PicInfoID = ?", {photo});
}

QString nameIn(const Database& job, const Place& place) {
    if (place.part == Part::Drawing)
        return job.text("SELECT DraFileName FROM tPicInfoDra WHERE ID = ?", {drawingRow(job, place)});
    const char* column = place.part == Part::Figure ? "FigFileName" : "PicFileName";
    return job.text(QString("SELECT %1 FROM tPicInfo WHERE PicInfoID = ?").arg(column), {place.photo});
}

} // namespace

// Empty when no file is named, or when childFile finds no path in the folder for the name. Callers
// test for that.
QString PhotoFiles::pathOf(const ProjectDatabase& job, const Place& place) {
    const QString name = nameIn(job.RequireConnection(), place);
    const auto path = Paths::childFile(keptAs(job, place.part).folder, name);
    return name.isEmpty() || !path ? QString() : *path;
}

// --- how a file is kept ----------------------------------------------------------------------------------

// What the extension of an unknown file becomes in the job.
static QString storedExtension(const QString& file) {
    const QString extension = QFileInfo(file).suffix().toUpper();
    // Only ASCII letters and digits pass, as the result becomes part of a file name in the job:
    // "plan.pdf" gives "PDF". Anything else gives an empty extension, and formFor then refuses the
    // file as a document.
    const bool isPlain = std::ranges::all_of(
        extension, [](QChar letter) { return letter.unicode() < 128 && letter.isLetterOrNumber(); });
    return isPlain ? extension : QString();
}

constexpr int lzw = 5, groupFour = 4; // compressions of TIFF files

// Decides by the content, not by the extension. A file that isn't a known picture can only be a
// drawing, kept unchanged. The form JpegOrTiff leaves a choice open that has to be made before
// store, which converts only for Jpeg and TiffG4.
Form PhotoFiles::formFor(const QString& file, Part part) {
    using Images::Kind;
    const Images::Info picture = Images::info(file);
    if (picture.kind == Kind::Unknown) {
        // A photo that was cut off in the camera is no document either.
        const bool isDocument = part == Part::Drawing && Images::kindOf(file) == Kind::Unknown &&
                                !storedExtension(file).isEmpty();
        return isDocument ? Form::Unchanged : Form::Unsupported;
    }
    const bool isLzw = picture.kind == Kind::Tiff && picture.compression == lzw;
    // Incomplete pictures are refused here as well, although their header could be read.
    if (picture.kind == Kind::Gif || isLzw || !Images::isComplete(file)) return Form::Unsupported;
    // Photos become JPEG whatever their depth, figures and drawings when they have more than one
    // bit a pixel.
    if (part == Part::Photo || picture.depth != 1) return Form::Jpeg;
    // Of the black and white ones, a TIFF in group 4 stays what it is, while a PNG, for example,
    // may become either.
    return picture.kind == Kind::Tiff && picture.compression == groupFour ? Form::TiffG4 : Form::JpegOrTiff;
}

static const char* mimeOf(Form form) {
    return form == Form::Jpeg ? "image/jpeg" : form == Form::TiffG4 ? "image/tiff" : "";
}

// --- storing ---------------------------------------------------------------------------------------------

namespace {

// Where a drive doesn't tell it (NFS in Linux 6.1), the day of the last change to the file's entry comes
// close: other than the file's own date it doesn't follow what the user types.
QDate dayMade(const QString& file) {
    const QFileInfo info(file);
    const QDateTime made = info.birthTime();
    return (made.isValid() ? made : info.metadataChangeTime()).date();
}

// What the camera tells. The file's own date may be one that the user has typed.
QDate dayShot(const QString& file) {
    // With any value but 0 in this option the camera's data isn't read, and the day stays invalid.
    // describe then leaves the date of all but placeholders alone.
    const auto data = Options::value(Option::CorrespondExifDate) ? std::nullopt : Exif::read(file);
    return data ? ShootingDay::of(*data) : QDate();
}

// Does the work of one call of store, within its transaction. The place and the incoming file are
// kept by reference, so the object mustn't outlive them.
class Storing {
public:
    // Name and days of the old file are read here, before run overwrites it; afterwards they
    // couldn't be told any more.
    Storing(ProjectDatabase& job, const Place& place, const Incoming& incoming)
        : m_job(job),
          m_rows(job.RequireConnection()),
          m_place(place),
          m_incoming(incoming),
          m_source(Paths::resolve(incoming.file)),
          m_kept(keptAs(job, place.part)),
          m_old(pathOf(job, place)),
          m_oldMadeOn(dayMade(m_old)),
          m_oldShotOn(place.part == Part::Photo ? dayShot(m_old) : QDate()),
          m_target(targetPath()) {}

    // Returns what made a title conform.
    TextChanges run() {
        // The size from when editing began shows whether the file is still the one that was
        // opened. This comes before any change, so a refusal leaves everything as it was.
        if (m_incoming.editedSize && *m_incoming.editedSize != QFileInfo(m_old).size())
            throw Failure(Failure::InvalidCall, "編集しているあいだに、この画像が変更されました。\n"
                                                "もう一度開いて、編集し直してください。");
        mdlLXCommon::MakeFolderOf(m_target);
        replaceFiles();
        writeRow();
        // Thumbnails go only when the new file is there for good. The target is captured by value,
        // since this object is gone when the transaction commits.
        m_job.OnCommit([target = m_target] { mdlLXCommon::DeleteThumbnailFiles(target); });
        return m_changes;
    }

private:
    // The name stays, but for its extension; unless other photos show the same file.
    QString targetPath() const {
        // Forms that are converted have a fixed extension; any other file keeps its own in
        // capitals.
        const QString extension = m_incoming.form == Form::Jpeg     ? QString("JPG")
                                  : m_incoming.form == Form::TiffG4 ? QString("TIF")
                                                                    : storedExtension(m_source);
        // Exactly one row with this name means that the file is this photo's alone. With more,
        // replacing it would change the other photos too, so a new number is taken.
        if (!m_old.isEmpty() && usersOf(QFileInfo(m_old).completeBaseName()) == 1) {
            const QFileInfo old(m_old);
            // If only the case differs, the old name stays as it is: "F3.jpg" isn't renamed to
            // "F3.JPG". For a TIFF it becomes "F3.TIF".
            return old.suffix().compare(extension, Qt::CaseInsensitive) == 0
                       ? m_old
                       : old.path() + u'/' + old.completeBaseName() + u'.' + extension;
        }
        FreeFileNumbers numbers(m_kept.folder, m_kept.letter);
        numbers.takeNamed(m_rows, m_kept.table, m_kept.column);
        return numbers.nextPath(extension);
    }

    int usersOf(const QString& baseName) const {
        // The slash follows the dot in the character set, so the range holds just the names that
        // begin with the base name and a dot. For "P12" it finds "P12.JPG" and "P12.TIF", but not
        // "P123.JPG".
        return m_rows.number(
            QString("SELECT count(*) FROM %1 WHERE %2 >= ? AND %2 < ?").arg(m_kept.table, m_kept.column),
            {QVariant(baseName + u'.'), QVariant(baseName + u'/')});
    }

    // A drawing is shown in place of the JPEG file that is made of it. What else lies beside the chosen file
    // comes along only where drawing programs keep one drawing in several files.
    QList<FileCopy> neighbours() const {
        QList<FileCopy> files;
        // The first source for a target wins: a chosen metafile that also has a DIG file beside it
        // is asked for twice as EMF and added once. The target itself is left out, as writeMain
        // writes it.
        const auto add = [&](const QString& source, const QString& extension) {
            const QString target = beside(m_target, extension);
            const bool isNew =
                std::ranges::none_of(files, [&](const FileCopy& f) { return f.target == target; });
            if (isNew && target != m_target && QFileInfo(source).isFile()) files << FileCopy{source, target};
        };
        // Judged by content, so a metafile comes along as EMF whatever its extension was. When it
        // is kept unchanged under that same name, add skips it.
        const Images::Kind kind = Images::kindOf(m_source);
        if (kind == Images::Kind::Emf) add(m_source, "EMF");
        if (kind == Images::Kind::Wmf) add(m_source, "WMF");
        if (kind == Images::Kind::Dxf) add(m_source, "DXF");

        const bool isSxf = mdlLXCommon::IsP21File(m_source) || mdlLXCommon::IsSfcFile(m_source);
        // A DIG file beside the chosen one marks a figure that is kept in several files.
        const bool isFigure =
            m_place.part == Part::Figure && QFile::exists(Paths::resolve(beside(m_source, "DIG")));
        const QStringList along = isSxf      ? QStringList{"EMF", "WMF", "DXF", "JPG", "TIF", "P21", "SFC"}
                                  : isFigure ? QStringList{"EMF", "WMF", "DIG"}
                                             : QStringList();
        for (const QString& extension : along)
            add(Paths::resolve(beside(m_source, extension)), extension);
        return files;
    }

    // Only the last extension is exchanged: "plan.v2.sfc" gives "plan.v2.EMF".
    static QString beside(const QString& path, const QString& extension) {
        return QFileInfo(path).path() + u'/' + QFileInfo(path).completeBaseName() + u'.' + extension;
    }

    // Order matters: all paths are announced to the job, the old files go to the recycle bin, the
    // new ones are written, and only at the end are the remaining old ones removed. A failure on
    // the way thus comes before any file of the old family is deleted.
    void replaceFiles() {
        const QList<FileCopy> along = neighbours();
        QSet<QString> coming{m_target};
        for (const FileCopy& file : along)
            coming << Paths::resolve(file.target);
        // What is there under this name was part of the old file.
        QSet<QString> going;
        // A new name means that there was no old file or that other photos still show it. Then the
        // old family stays, and only what lies under the new name goes.
        const bool keepsName = QFileInfo(m_old).completeBaseName() == QFileInfo(m_target).completeBaseName();
        for (const QString& path : keepsName ? QStringList{m_old, m_target} : QStringList{m_target})
            for (const QString& member : mdlLXCommon::FileFamily(path))
                going << member;
        // write chooses between replacing and creating by m_present, so it has to be filled for
        // all paths before the first write.
        for (const QString& path : coming + going) {
            mdlLXCommon::RequireInJob(path);
            if (QFile::exists(path)) m_present << path;
            m_job.ReplaceFile(path);
        }
        keepInRecycleBin(going);
        // The source may be one of them: it is read before any of them goes.
        for (const FileCopy& file : along)
            if (const QString target = Paths::resolve(file.target); file.source != target)
                write(file.source, target, basFileTime::LastWrite(file.source));
        writeMain();
        // Checked once more before the first deletion, as writing large files takes time.
        m_rows.requireHeld();
        // What is overwritten isn't deleted: when "F3.TIF" replaces "F3.JPG" with its "F3.EMF",
        // the latter two go.
        for (const QString& path : going - coming)
            if (!QFile::remove(path)) throw Failure::fromErrno(EACCES, path);
    }

    // Photos as they were shot, above all; nobody misses a placeholder.
    void keepInRecycleBin(const QSet<QString>& files) const {
        if (m_place.part == Part::Photo && stored("PicFileOrg") == NewPhotos::placeholderFile) return;
        // Only a file that is source and target at once is left out, as it isn't rewritten.
        for (const QString& file : files)
            if (file != m_source || file != m_target) basShell::KeepInRecycleBin(file);
    }

    // An edited photo was still taken on its day.
    QDateTime fileTime() const {
        // The time of day comes from the edited file and the day from the row: a photo of 3 May
        // that was edited on 10 May at 14:20 gets 3 May, 14:20. Without a valid date in the row
        // the file's own time is kept.
        const QDateTime time = basFileTime::LastWrite(m_source);
        const bool keepsDay = m_incoming.isEdited && m_place.part == Part::Photo &&
                              Options::value(Option::CorrespondFileDate) != 0;
        const QDate day = keepsDay
                              ? Dates::parse(m_rows.text("SELECT ShootDate FROM tPicInfo WHERE PicInfoID = ?",
                                                         {m_place.photo}))
                              : QDate();
        return day.isValid() ? QDateTime(day, time.time()) : time;
    }

    void writeMain() const {
        // The file already is where it belongs, and only its row is to be written.
        if (m_source == m_target) return;
        const QDateTime time = fileTime();
        // Converted in a temporary folder first, so that a failed conversion doesn't touch the
        // target. The folder vanishes with this object and must last until write has copied from
        // it.
        const QTemporaryDir scratch;
        const QString converted = scratch.filePath("converted");
        write(convertTo(converted) ? converted : m_source, m_target, time);
    }

    // False when the job keeps the file as it is.
    bool convertTo(const QString& target) const {
        if (m_incoming.form == Form::TiffG4 && Images::info(m_source).compression != groupFour) {
            if (!mdlLXCommon::ConvertToTiffG4File(m_source, target)) throw notConverted();
            return true;
        }
        // Also reached by a TIFF that is in group 4 already, which is copied as it is.
        if (m_incoming.form != Form::Jpeg) return false;
        // Only photos keep a turn beside their file.
        const int turns = m_place.part == Part::Photo ? 0 : Images::quarterTurnsOf(m_source);
        // An upright JPEG is copied byte for byte, as saving it again would cost quality.
        if (Images::kindOf(m_source) == Images::Kind::Jpeg && turns == 0) return false;
        if (turns != 0) {
            // The pixels themselves are turned here, since no column keeps the turn of a figure or
            // drawing. The camera's data is then carried over to the new file, which has to exist
            // by then.
            Images::saveJpeg(Images::load(m_source, {}, turns), target);
            Exif::inherit(m_source, target);
        } else if (!mdlLXCommon::ConvertToJpegFile(m_source, target)) {
            throw notConverted();
        }
        return true;
    }

    // Writes under a provisional state and finishes last, so the target is either the old file or
    // the complete new one. The time is set before finishing.
    void write(const QString& source, const QString& target, const QDateTime& time) const {
        using Kind = UnfinishedFile::Kind;
        UnfinishedFile file(target, m_present.contains(target) ? Kind::Replacement : Kind::New);
        file.copy(source);
        file.setTime(time);
        m_rows.requireHeld(); // a colleague may have changed the photo while this computer slept
        file.finish(Paths::Durability::OnDisk);
    }

    static Failure notConverted() {
        return Failure(Failure::InvalidPicture, "ファイルの変換に失敗しました。");
    }

    // Comes after replaceFiles, because the row of a photo is filled from the stored file.
    void writeRow() {
        const QString name = basFileIO::GetFileName(m_target);
        if (m_place.part == Part::Figure)
            m_rows.execute("UPDATE tPicInfo SET FigFileName = ? WHERE PicInfoID = ?", {name, m_place.photo});
        else if (m_place.part == Part::Photo)
            writePhoto(name);
        else if (const int row = drawingRow(m_rows, m_place))
            writeDrawing(row, name);
        else
            addDrawing(name);
    }

    void writePhoto(const QString& name) {
        // Measured on the target, as conversion may have changed size and turn. The type is fixed,
        // since formFor gives photos no other form than JPEG.
        const QSize size = Images::info(m_target).size;
        m_rows.execute("UPDATE tPicInfo SET PicFileName = ?, PicFileWidth = ?, PicFileHeight = ?, "
                       "PicFileSize = ?, PicFileMIME = ?, PicFileRotate = ? WHERE PicInfoID = ?",
                       {name, size.width(), size.height(), QFileInfo(m_target).size(), mimeOf(Form::Jpeg),
                        Images::quarterTurnsOf(m_target), m_place.photo});
        // An edited photo is still the same one and keeps its title, original name and date.
        if (!m_incoming.isEdited) describe();
    }

    // The column goes into the statement as text, so it has to be a name written in this code and
    // never input.
    QString stored(const char* column) const {
        return m_rows.text(QString("SELECT %1 FROM tPicInfo WHERE PicInfoID = ?").arg(column),
                           {m_place.photo});
    }

    // From another program, to which the user had taken it: it has no name, or still that of its file here.
    bool comesBack() const {
        // Compared by its beginning, because programs add to names: "P0000012 (2).jpg" still comes
        // from "P0000012.JPG".
        const QString own = QFileInfo(m_old).completeBaseName();
        return !m_incoming.hasTitle ||
               (!own.isEmpty() && QFileInfo(m_source).fileName().startsWith(own, Qt::CaseInsensitive));
    }

    // Title and date are those of a new photo where they were what the old file told: what the user has
    // written stays.
    void describe() {
        // Read before takeName overwrites it.
        const QString old = stored("PicFileOrg");
        const bool wasPlaceholder = old == NewPhotos::placeholderFile;
        if (wasPlaceholder || !comesBack()) takeName(old);
        if (!Options::isOn(Option::AutoDateInput)) return; // who typed the date meant it
        // A placeholder has no shooting day, so the day its file was made stands in. If the row
        // holds just this day, nobody has typed another, and it may be replaced.
        const QDate oldDay = wasPlaceholder ? m_oldMadeOn : m_oldShotOn;
        if (!oldDay.isValid() || stored("ShootDate") != Dates::stored(oldDay)) return;
        // Messengers take the shooting data away: the date of such a copy only tells when it came. So does
        // that of a picture that somebody has edited.
        const QDate shotOn = dayShot(m_target);
        // Another photo in place of a real one changes the date only if it tells a shooting day of
        // its own that differs. For a placeholder every day is better than the old one.
        if (!wasPlaceholder && (!shotOn.isValid() || shotOn == m_oldShotOn)) return;
        const int type = Options::value(Option::AutoDateInputType);
        // Depending on the option this is today, or what the file tells, with or without its
        // shooting data in front.
        const QDate day = type == ShootingDay::Today
                              ? QDate::currentDate()
                              : ShootingDay::ofFile(m_target, type == ShootingDay::Shooting);
        m_rows.execute("UPDATE tPicInfo SET ShootDate = ? WHERE PicInfoID = ?",
                       {Dates::stored(day), m_place.photo});
    }

    void takeName(const QString& old) {
        m_rows.execute("UPDATE tPicInfo SET PicFileOrg = ? WHERE PicInfoID = ?",
                       {basFileIO::GetFileName(m_source), m_place.photo});
        // The title that the old name would have given, converted again in the same way, since the
        // stored one has been converted too. If the row holds anything else, the user wrote it and
        // it stays.
        const QString oldTitle =
            old == NewPhotos::placeholderFile
                ? QString(NewPhotos::placeholderTitle)
                : PhotoInput::convert(m_job, PhotoItem::PicFileTitle, basFileIO::GetFileBaseName(old)).text;
        if (oldTitle.isEmpty() || stored("PicFileTitle") != oldTitle) return;
        // When titles aren't filled in automatically, or the file brings none, the title of the
        // old photo is emptied rather than left on the new one.
        const bool isNamed = m_incoming.hasTitle && Options::isOn(Option::AutoTitleInput);
        m_changes = PhotoInput::save(m_job, m_place.photo, PhotoItem::PicFileTitle,
                                     isNamed ? basFileIO::GetFileBaseName(m_source) : QString())
                        .changes;
    }

    void writeDrawing(int row, const QString& name) {
        m_rows.execute("UPDATE tPicInfoDra SET DraFileName = ?, DraFileMIME = ? WHERE ID = ?",
                       {name, mimeOf(m_incoming.form), row});
        // A file kept as it is loses its three print marks; with other forms they stay as they
        // were.
        if (m_incoming.form == Form::Unchanged)
            m_rows.execute(
                "UPDATE tPicInfoDra SET DraFilePrint1 = 0, DraFilePrint2 = 0, DraFilePrint3 = 0 WHERE ID = ?",
                {row});
    }

    void addDrawing(const QString& name) {
        PicInfo3Dra drawing;
        drawing.DraFileName = name;
        drawing.DraFileMIME = mimeOf(m_incoming.form);
        if (m_incoming.hasTitle) {
            // Without automatic titles the drawing is called by its name in the job, not by that
            // of the chosen file.
            const QString& named = Options::isOn(Option::AutoTitleInput) ? m_source : m_target;
            const ConvertedText title =
                PhotoInput::convert(m_job, PhotoItem::DraFileTitle, basFileIO::GetFileBaseName(named));
            drawing.DraFileTitle = title.text;
            m_changes = title.changes;
        }
        NewPhotos::addDrawing(m_rows, m_place.photo, drawingCount(m_rows, m_place.photo) + 1, drawing);
    }

    // Members are initialised in this order. The target has to follow all that targetPath reads:
    // rows, incoming file, source, kept and old.
    ProjectDatabase& m_job;
    const Database& m_rows;
    const Place& m_place;
    const Incoming& m_incoming;
    const QString m_source;
    const Kept m_kept;
    const QString m_old;
    const QDate m_oldMadeOn; // whatever day the file has been given since
    const QDate m_oldShotOn;
    const QString m_target;
    QSet<QString> m_present; // what is to be replaced
    TextChanges m_changes;
};

} // namespace

TextChanges PhotoFiles::store(ProjectDatabase& job, const Place& place, const Incoming& incoming) {
    // Covers checks, files and row together. When anything throws, commit isn't reached.
    JobTransaction transaction(job);
    // An UPDATE for a photo that is gone would change no row and raise no error, so this is asked
    // before any file is touched.
    if (!job.RequireConnection().number("SELECT count(*) FROM tPicInfo WHERE PicInfoID = ?", {place.photo}))
        throw Failure(Failure::InvalidCall, "対象の写真情報が特定できないため、ファイルは読み込まれません。");
    const TextChanges changes = Storing(job, place, incoming).run();
    transaction.commit();
    return changes;
}

// --- deleting --------------------------------------------------------------------------------------------

// Whatever names drawings by their number follows when one of them is gone.
static void forgetDrawing(const Database& job, int photo, int drawing) {
    // In FigFileFlags drawing n is n + 1. When drawing 2 goes, 3 becomes 0, 4 becomes 3, and 2,
    // which is drawing 1, stays.
    constexpr int firstOfFigure = 2; // FigFileFlags: drawing 1
    // The notes of the drawing go first; otherwise those of the next one would move down to the
    // same number and be mixed with them.
    job.execute("DELETE FROM tPicInfoDraNote WHERE PicInfoID = ? AND DraViewNo = ?", {photo, drawing});
    job.execute("UPDATE tPicInfoDraNote SET DraViewNo = DraViewNo - 1 WHERE PicInfoID = ? AND DraViewNo > ?",
                {photo, drawing});
    const int printed = drawing + firstOfFigure - 1;
    job.execute("UPDATE tPicInfo SET FigFileFlags = CASE WHEN FigFileFlags = ? THEN 0 ELSE FigFileFlags - 1 "
                "END WHERE PicInfoID = ? AND FigFileFlags >= ?",
                {printed, photo, printed});

    // Collected before the rows are deleted, as afterwards nothing tells which albums had the
    // drawing.
    QSet<int> albums;
    for (Query album(job, "SELECT DISTINCT AlbumID FROM tAlbumPics WHERE PicInfoID = ? AND SubID = ?",
                     {photo, drawing});
         album.next();)
        albums << album.number(0);
    // Deleted before the others move down, for the same reason as the notes. When drawing 2 goes,
    // SubID 3 becomes 2.
    job.execute("DELETE FROM tAlbumPics WHERE PicInfoID = ? AND SubID = ?", {photo, drawing});
    job.execute("UPDATE tAlbumPics SET SubID = SubID - 1 WHERE PicInfoID = ? AND SubID > ?",
                {photo, drawing});
    // Last, when the drawing has left its places in the albums.
    CloseAlbumGaps(job, albums);
}

void PhotoFiles::remove(ProjectDatabase& job, const Place& place, bool toRecycleBin) {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    // Has to be read first: the name comes from the row that is emptied or deleted below.
    const QString path = pathOf(job, place);
    if (place.part == Part::Figure) {
        rows.execute("UPDATE tPicInfo SET FigFileName = '' WHERE PicInfoID = ?", {place.photo});
    } else if (place.part == Part::Drawing) {
        rows.execute("DELETE FROM tPicInfoDra WHERE ID = ?", {drawingRow(rows, place)});
        // Gives the remaining drawings consecutive numbers, which forgetDrawing matches in the
        // tables that refer to them.
        NumberRows(rows, {"tPicInfoDra", "ID", "ViewNo", "PicInfoID"}, place.photo);
        forgetDrawing(rows, place.photo, place.drawing);
    }
    // The flag is turned round, as DeleteFileFamily is told whether to delete without the recycle
    // bin. Nothing is done where the row named no file.
    if (!path.isEmpty()) mdlLXCommon::DeleteFileFamily(job, path, !toRecycleBin);
    transaction.commit();
}
