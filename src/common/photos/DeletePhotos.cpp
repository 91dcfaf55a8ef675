/*
 * Deletes photos with their files and rows, then closes the gaps they leave in folders and albums.
 * DeletePhotos first notes the folders and albums concerned, since the rows that tell them are
 * about to go, and then hands the photos to deleteStep through FullDisk::inSteps. What each step
 * managed to commit gathers in one shared result, which afterwards decides whether anything is
 * renumbered and which photos get an entry in the rename log.
 */
#include "DeletePhotos.h"

#include "Failure.h"
#include "FullDisk.h"
#include "JobSchema.h"
#include "NumberRows.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"
#include "mdlRenameFiles.h"

#include <QSet>

// Reads the file names from tPicInfo and tPicInfoDra, so it must run before DeletePhotoRows
// removes those rows.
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

void DeletePhotoRows(const Database& database, int photo) {
    // Has to be read while the photo's row still exists; the row is the only thing here that leads
    // to the table.
    const int table = database.number("SELECT ManagedTableID FROM tPicInfo WHERE PicInfoID = ?", {photo});
    for (const QString& name : QStringList{"tPicInfo", "tAlbumPics"} + JobSchema::photoTables())
        database.execute("DELETE FROM " + name + " WHERE PicInfoID = ?", {photo});
    // Copies of a photo made by older programs may share one table.
    if (table == 0 || database.number("SELECT count(*) FROM tPicInfo WHERE ManagedTableID = ?", {table}))
        return;
    // Reached only when no remaining photo names the table. If photos 5 and 6 share table 3,
    // deleting 5 still counts one user and returns above; deleting 6 counts none and removes the
    // table with its rows.
    database.execute("DELETE FROM tPicInfoTable WHERE ID = ?", {table});
    database.execute("DELETE FROM tPicInfoTableRow WHERE KanriID = ?", {table});
}

// A step is one transaction; a photo that fails in it stays whole, and the others go.
static void deleteStep(ProjectDatabase& job, const QList<int>& photos, bool toRecycleBin,
                       DeletedPhotos& result) {
    // Kept apart from the result until the outer commit. If the step fails as a whole, its photos
    // come back and must not be reported as gone.
    QList<int> deleted;
    JobTransaction whole(job);
    const Database& database = job.RequireConnection();
    for (const int photo : photos) {
        try {
            JobTransaction transaction(job);
            deleteFiles(job, photo, toRecycleBin);
            DeletePhotoRows(database, photo);
            transaction.commit();
            deleted << photo;
        } catch (const Failure& failure) {
            if (failure.number() == Failure::DiskFull) throw; // it has undone the whole
            // Later failures in the run don't replace the first one.
            if (!result.failure) result.failure = failure;
        }
    }
    whole.commit();
    result.photos += deleted;
}

void CloseAlbumGaps(const Database& job, const QSet<int>& albums) {
    for (const int album : albums)
        NumberRows(job, {"tAlbumPics", "AlbumPicID", "vno", "AlbumID"}, album);
}

static void closeGaps(ProjectDatabase& job, const QSet<int>& folders, const QSet<int>& albums) {
    JobTransaction transaction(job);
    const Database& database = job.RequireConnection();
    for (const int folder : folders)
        PhotoFolders::RenumberPhotos(database, folder);
    CloseAlbumGaps(database, albums);
    transaction.commit();
}

DeletedPhotos DeletePhotos(ProjectDatabase& job, const QList<int>& photos, bool toRecycleBin) {
    DeletedPhotos result;
    QSet<int> folders, albums;
    try {
        const Database& database = job.RequireConnection();
        for (const int photo : photos) {
            folders << database.number("SELECT FolderID2 FROM tPicInfo WHERE PicInfoID = ?", {photo});
            for (Query album(database, "SELECT AlbumID FROM tAlbumPics WHERE PicInfoID = ?", {photo});
                 album.next();)
                albums << album.number(0);
        }
        // The result is filled by reference, so photos of steps that were committed stay listed
        // even when a later step throws.
        FullDisk::inSteps(job, photos, 100,
                          [&](const QList<int>& some) { deleteStep(job, some, toRecycleBin, result); });
    } catch (...) {
        result.failure = basErrTrap::CurrentFailure();
    }
    // Without it the photos that are left keep their order all the same.
    if (!result.photos.isEmpty()) attempt([&] { closeGaps(job, folders, albums); });
    // Also runs after a failure, but only for photos whose deletion was committed.
    for (const int photo : std::as_const(result.photos))
        mdlRenameFiles::WriteRenameLog(job, 0, photo);
    return result;
}
