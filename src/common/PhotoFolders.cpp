/*
 * Connects photos with the folders they lie in. It finds or creates the folder for a path of
 * names, numbers the photos within a folder, and derives from a folder what its photos store about
 * it. That is split in two: columns of tPicInfo for the class levels, and the lines of the folder
 * note.
 */
#include "PhotoFolders.h"

#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "mdlLXCommon.h"

constexpr int classLevels = 5;

// Returns the last folder reached, or 0 if the first name is empty. For the path A, B with A
// present, A is found at level 1 and B is added below it with level 2.
int PhotoFolders::FindOrAddFolder(const Database& job, const QStringList& names) {
    Transaction transaction(job);
    int folder = 0;
    int level = 0;
    for (const QString& name : names) {
        if (name.isEmpty()) break;
        ++level;
        const int parent = folder;
        folder =
            job.number("SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ? AND Level = ? AND Namae = ? "
                       "ORDER BY ViewNo, FolderID",
                       {parent, level, name});
        if (folder != 0) continue;
        folder = job.nextId("tPicInfoFolder", "FolderID");
        const int last = job.number("SELECT max(ViewNo) FROM tPicInfoFolder WHERE ParentID = ?", {parent});
        job.insert("tPicInfoFolder", {{"FolderID", folder},
                                      {"ParentID", parent},
                                      {"Level", level},
                                      {"Namae", name},
                                      {"ViewNo", last + 1}});
    }
    transaction.commit();
    return folder;
}

// Gives the photos the numbers 1, 2, 3 and so on in their present order, the id deciding between
// equals: ViewNo 2, 2, 7 for the ids 5, 3, 9 makes 3 the first, 5 the second and 9 the third. Rows
// that already have their number are not written.
void PhotoFolders::RenumberPhotos(const Database& job, int folder) {
    job.execute("UPDATE tPicInfo SET ViewNo = newNo FROM (SELECT PicInfoID AS photo, "
                "row_number() OVER (ORDER BY ViewNo, PicInfoID) AS newNo FROM tPicInfo WHERE FolderID2 = ?) "
                "WHERE PicInfoID = photo AND ViewNo IS NOT newNo",
                {folder});
}

QList<std::pair<QString, QVariant>> PhotoFolders::ColumnsOf(const ProjectDatabase& job, int folder) {
    QList<std::pair<QString, QVariant>> columns{
        {"FolderID", folder}, {"FolderID1", job.GetClassFolderID(folder)}, {"FolderID2", folder}};
    // All five levels are returned however deep the folder lies, so a caller that writes every
    // pair leaves no class name of an earlier folder behind.
    for (int level = 1; level <= classLevels; ++level) {
        const PhotoItemInfo& info = PhotoItems::info(PhotoItem(int(PhotoItem::Folder1) + level - 1));
        const QString name = job.GetFolderName(folder, level);
        columns << std::pair(info.column, name)
                << std::pair(info.rtfColumn, mdlLXCommon::MakeRtfText(info.item, name));
    }
    return columns;
}

void PhotoFolders::WriteFolderNote(const ProjectDatabase& job, int photo, int folder) {
    PhotoNotes::write(job.RequireConnection(), PhotoColumns::folderNote.table, photo,
                      job.GetFolderNoteNames(folder));
}
