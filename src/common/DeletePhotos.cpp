/*
 * Deletes photos one by one, each in a transaction of its own inside a common one, so that a photo
 * that fails is left out while the others go on. Folders and albums that lost photos are
 * renumbered before the common commit. The log is written and the first failure shown only after
 * that.
 */
#include "DeletePhotos.h"

#include "Failure.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"
#include "mdlRenameFiles.h"

#include <QSet>

// Finds the files through the photo's rows, so it has to run before deleteRows(). Empty names, as
// of a photo without a figure, are passed over.
static void deleteFiles(ProjectDatabase& job, int photo, bool toRecycleBin) {
    const Database& database = job.RequireConnection();
    const auto remove = [&](const QString& folder, const QString& name) {
        if (const auto path = Paths::childFile(folder, name); path && !name.isEmpty())
            mdlLXCommon::DeleteFileFamily(job, *path, !toRecycleBin);
    };
    Query files(database, "SELECT PicFileName, FigFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
    while (files.next()) {
        remove(job.GetPicFolder(), files.text(0));
        remove(job.GetFigFolder(), files.text(1));
    }
    Query drawings(database, "SELECT DraFileName FROM tPicInfoDra WHERE PicInfoID = ?", {photo});
    while (drawings.next())
        remove(job.GetDraFolder(), drawings.text(0));
}

static void deleteRows(const Database& database, int photo) {
    // Read before its row goes. The count after the loop then sees only other photos: if 4 and 5
    // share table 9, deleting 4 leaves the table and deleting 5 removes it.
    const int table = database.number("SELECT ManagedTableID FROM tPicInfo WHERE PicInfoID = ?", {photo});
    for (const char* name : {"tPicInfo", "tPicInfoDra", "tPicInfoDraNote", "tPicInfoFolderNote",
                             "tPicInfoShootNote", "tPicInfoManageNote", "tPicInfoNote", "tAlbumPics"})
        database.execute(QString("DELETE FROM %1 WHERE PicInfoID = ?").arg(name), {photo});
    // Copies of a photo made by older programs may share one table.
    if (table == 0 || database.number("SELECT count(*) FROM tPicInfo WHERE ManagedTableID = ?", {table}))
        return;
    database.execute("DELETE FROM tPicInfoTable WHERE ID = ?", {table});
    database.execute("DELETE FROM tPicInfoTableRow WHERE KanriID = ?", {table});
}

QList<int> DeletePhotos(ProjectDatabase& job, const QList<int>& photos, bool toRecycleBin) {
    QList<int> deleted;
    std::exception_ptr failure;
    try {
        JobTransaction whole(job);
        const Database& database = job.RequireConnection();
        QSet<int> folders, albums;
        for (const int photo : photos) {
            try {
                JobTransaction transaction(job);
                // Folder and albums must be noted while the rows still exist. The sets make each
                // one be renumbered once, however many photos it loses.
                folders << database.number("SELECT FolderID2 FROM tPicInfo WHERE PicInfoID = ?", {photo});
                Query album(database, "SELECT AlbumID FROM tAlbumPics WHERE PicInfoID = ?", {photo});
                while (album.next())
                    albums << album.number(0);
                deleteFiles(job, photo, toRecycleBin);
                deleteRows(database, photo);
                transaction.commit();
                // Only after the commit, so a photo that threw is never returned as deleted.
                deleted << photo;
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        for (const int folder : std::as_const(folders))
            PhotoFolders::RenumberPhotos(database, folder);
        // Closes the gaps while keeping the order: 1, 2, 4 becomes 1, 2, 3, and only the last row
        // is written. AlbumPicID decides between equal numbers, and IS NOT also catches a NULL.
        for (const int album : std::as_const(albums))
            database.execute("UPDATE tAlbumPics SET vno = newNo FROM (SELECT AlbumPicID AS slot, "
                             "row_number() OVER (ORDER BY vno, AlbumPicID) AS newNo FROM tAlbumPics "
                             "WHERE AlbumID = ?) WHERE AlbumPicID = slot AND vno IS NOT newNo",
                             {album});
        whole.commit();
    } catch (...) {
        // Without the common commit none of the photos is gone, whatever the single transactions
        // reported.
        deleted.clear();
        if (!failure) failure = std::current_exception(); // a full disk ends the whole, and says so first
    }
    for (const int photo : std::as_const(deleted))
        mdlRenameFiles::WriteRenameLog(job, 0, photo);
    if (failure) {
        // Thrown again so that ShowErrorMessage() runs inside a handler. Both transactions have
        // ended by now and don't wait for the user.
        try {
            std::rethrow_exception(failure);
        } catch (...) {
            basErrTrap::ShowErrorMessage();
        }
    }
    return deleted;
}
