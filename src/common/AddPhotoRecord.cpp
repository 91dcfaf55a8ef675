/*
 * Copies a photo's picture, figure and drawings into the job's folders under free names and writes
 * the rows that belong to them. The work is done by the AddPhoto() that takes a NewPhotoFiles; the
 * shorter one makes such an object for a single photo, and AddPhotoRecord() turns exceptions into
 * a message and 0. Everything runs inside one JobTransaction that is committed last, so an
 * exception on the way leaves it uncommitted.
 */
#include "AddPhotoRecord.h"

#include "Images.h"
#include "KanriTables.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "PhotoFolders.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "mdlLXCommon.h"

#include <QFileInfo>

using Row = QList<std::pair<QString, QVariant>>;

NewPhotoFiles::NewPhotoFiles(const ProjectDatabase& job)
    : figures(job.GetFigFolder(), u'F'), drawings(job.GetDraFolder(), u'D') {}

// A figure or drawing under the next free name. Nothing when the photo has none, or had lost its file
// already.
static QString copyBeside(ProjectDatabase& job, const QString& source, FreeFileNumbers& numbers,
                          const QString& extension) {
    if (source.isEmpty() || !QFileInfo(Paths::resolve(source)).isFile()) return {};
    const QString path = numbers.nextPath(extension);
    mdlLXCommon::CopyFileFamily(job, source, path);
    return basFileIO::GetFileName(path);
}

static void addDrawings(ProjectDatabase& job, const Database& database, int id, const PicInfo3& photo,
                        FreeFileNumbers& numbers) {
    int number = 0;
    for (const PicInfo3Dra& drawing : photo.DraFiles) {
        const QString name = copyBeside(job, drawing.DraFullFileName, numbers,
                                        basFileIO::GetExtension(drawing.DraFullFileName));
        // A drawing whose file is missing still gets its row, with an empty DraFileName, so its
        // titles and note survive. Numbers start at 1 in list order, and the note below must carry
        // the same one.
        database.insert("tPicInfoDra", {{"PicInfoID", id},
                                        {"ViewNo", ++number},
                                        {"DraFileName", name},
                                        {"DraFileNameJP", drawing.DraFileNameJP},
                                        {"DraFileTitle", drawing.DraFileTitle},
                                        {"DraFileTitleRTF", drawing.DraFileTitleRTF},
                                        {"DraFileMIME", drawing.DraFileMIME},
                                        {"DraFilePrint1", drawing.DraFilePrint1},
                                        {"DraFilePrint2", drawing.DraFilePrint2},
                                        {"DraFilePrint3", drawing.DraFilePrint3}});
        PhotoNotes::write(database, "tPicInfoDraNote", id, drawing.DraFileNote, number);
    }
}

// What the row says of the stored file, which may have become a JPEG on the way.
static Row describe(const QString& path, const PicInfo3& photo) {
    // Read from the stored copy, not from the source. If the dimensions can't be told, those of
    // the record are kept, but the file size still comes from the disk.
    const QSize size = Images::info(path).size;
    return {{"PicFileName", basFileIO::GetFileName(path)},
            {"PicFileSize", int(QFileInfo(path).size())},
            {"PicFileWidth", size.isValid() ? size.width() : photo.PicFileWidth},
            {"PicFileHeight", size.isValid() ? size.height() : photo.PicFileHeight}};
}

int AddPhoto(ProjectDatabase& job, const PicInfo3& photo, int folder, NewPhotoFiles& files) {
    JobTransaction transaction(job);
    const Database& database = job.RequireConnection();

    int id = database.nextId("tPicInfo", "PicInfoID");
    const auto path = [&] { return job.GetPicFolder() + u'/' + mdlLXCommon::GetNumberedFileName(u'P', id); };
    // Files may lie under a number that no row uses. If nextId() gives 12 while files for 12 and
    // 13 exist, the photo becomes 14. path() is worked out anew at each call, so id must not
    // change once the picture is copied.
    while (mdlLXCommon::FileFamilyExists(path()))
        ++id;
    mdlLXCommon::CopyFileFamily(job, photo.PicFullFileName, path());
    const QString figure = copyBeside(job, photo.FigFullFileName, files.figures, "JPG");

    // A flag of 1 falls to 0 when no figure was copied; other values stay. The new photo goes
    // behind the last one of its folder: after a highest ViewNo of 7 it gets 8.
    Row row{{"PicInfoID", id},
            {"SerialNo", QString::number(id)},
            {"FigFileName", figure},
            {"FigFileFlags", figure.isEmpty() && photo.FigFileFlags == 1 ? 0 : photo.FigFileFlags},
            {"ViewNo", database.number("SELECT max(ViewNo) FROM tPicInfo WHERE FolderID2 = ?", {folder}) + 1},
            {"ManagedTableID", KanriTables::add(database, photo)}};
    // Only columns marked as copied are taken over here; the folder columns come from the target
    // folder instead.
    for (const auto& field : PhotoColumns::numbers)
        if (field.copied == PhotoColumns::Copied::Yes) row << std::pair(field.column, photo.*field.member);
    for (const auto& field : PhotoColumns::texts)
        if (field.copied == PhotoColumns::Copied::Yes) row << std::pair(field.column, photo.*field.member);
    // describe() opens the stored picture, so this has to follow the copying.
    database.insert("tPicInfo", row + describe(path(), photo) + PhotoFolders::ColumnsOf(job, folder));

    PhotoFolders::WriteFolderNote(job, id, folder);
    for (const PhotoColumns::Note& note : PhotoColumns::copiedNotes)
        PhotoNotes::write(database, note.table, id, photo.*note.member);
    addDrawings(job, database, id, photo, files.drawings);
    transaction.commit();
    return id;
}

int AddPhoto(ProjectDatabase& job, const PicInfo3& photo, int folder) {
    NewPhotoFiles files(job);
    return AddPhoto(job, photo, folder, files);
}

int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder) {
    try {
        return AddPhoto(job, photo, folder);
    } catch (...) {
        basErrTrap::ShowErrorMessage();
        return 0;
    }
}
