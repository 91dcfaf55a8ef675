/*
 * Copies the picture files that a job's rows name from another job's folder. plan() goes through
 * the rows of each NamedFiles kind, settles the new names and collects the work in Copies; only
 * then does copyPictures have NewPhotos copy the files. The rows are thus changed before the files
 * arrive, so a throw has to be followed by a rollback of the caller's transaction. Single pictures
 * that can't be copied don't stop the work, but are returned as lines in missing.
 */
#include "TakePictures.h"

#include "FreeFileNumbers.h"
#include "NamedFiles.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <QSet>

#include <optional>
#include <utility>

namespace {

// The lists files and photos run in parallel: the photo at an index owns the file at the same
// index.
struct Copies {
    QList<NewPhotos::Files> files;
    QList<int> photos; // whose they are
    QStringList missing;
};

// A photo by what its user knows of it: here its file has another name.
QString faultOf(const Database& job, int photo, const QString& name) {
    // The LEFT JOIN gives a row even when no folder matches, so the photo's title can still be
    // told.
    Query row(job,
              "SELECT CASE FolderID2 WHEN 0 THEN '取り込み' WHEN -1 THEN 'ごみ箱' ELSE Namae END, "
              "PicFileTitle FROM tPicInfo LEFT JOIN tPicInfoFolder AS folder ON folder.FolderID = FolderID2 "
              "WHERE PicInfoID = ?",
              {photo});
    row.next();
    return QString("ファイル '%1' をコピーできませんでした。(元の工事データの「%2」の写真「%3」)")
        .arg(name, row.text(0), row.text(1));
}

} // namespace

// Gives the rows the names that files have in a job, unless these keep theirs, and lists what is to be
// copied.
static void plan(ProjectDatabase& job, const QString& otherFolder, const NamedFiles::Kind& kind,
                 int firstPhoto, bool keepsNames, Copies& copies) {
    const Database& database = job.RequireConnection();
    const QString folder = job.GetPhotoFolder() + u'/' + kind.folder;
    FreeFileNumbers numbers(folder, QLatin1Char(kind.letter));
    numbers.takeNamed(database, kind.table, kind.column, firstPhoto);
    struct Row {
        int id, photo;
        QString name;
    };
    // Collected before the loop below, whose UPDATEs change the very column that this query
    // selects by.
    QList<Row> rows;
    for (Query row(database,
                   QString("SELECT %1, PicInfoID, %2 FROM %3 WHERE %2 <> '' AND PicInfoID >= ? ORDER BY %1")
                       .arg(kind.key, kind.column, kind.table),
                   {firstPhoto});
         row.next();)
        rows << Row{row.number(0), row.number(1), row.text(2)};

    QSet<QString> kept; // two rows may share a file
    for (const auto& [id, photo, name] : std::as_const(rows)) {
        const auto source = Paths::childFile(otherFolder + "/PHOTO/" + kind.folder, name);
        QString newPath = folder + u'/' + name;
        if (keepsNames) {
            // "a.jpg" and "A.JPG" count as one file, copied once. When names are given anew, each
            // row gets a copy of its own instead.
            if (kept.contains(name.toLower())) continue;
            kept << name.toLower();
        } else {
            if (kind.letter == 'P') numbers.startAt(id); // photos have the number of their row
            newPath = numbers.nextPath(kind.letter == 'D' ? basFileIO::GetExtension(name) : QString("JPG"));
            database.execute(
                QString("UPDATE %1 SET %2 = ? WHERE %3 = ?").arg(kind.table, kind.column, kind.key),
                {basFileIO::GetFileName(newPath), id});
        }
        // If FamilyCopies throws, neither list has grown, and they stay in step. Unless names are
        // kept, a row whose picture isn't found has its new name all the same.
        const bool isFound =
            source && attempt([&] {
                copies.files << NewPhotos::Files{mdlLXCommon::FamilyCopies(*source, newPath), name};
                copies.photos << photo;
            });
        if (!isFound) copies.missing << faultOf(database, photo, name);
    }
}

static QStringList copyPictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress,
                                int firstPhoto, bool keepsNames) {
    Copies copies;
    for (const NamedFiles::Kind& kind : NamedFiles::kinds)
        plan(job, otherFolder, kind, firstPhoto, keepsNames, copies);
    std::optional<Failure> full;
    const auto arrived = [&](qsizetype index, const std::optional<Failure>& failure) {
        if (failure && failure->number() == Failure::DiskFull) full = failure;
        if (failure)
            copies.missing << faultOf(job.RequireConnection(), copies.photos[index],
                                      copies.files[index].what);
        return !full;
    };
    const bool isWhole = NewPhotos::copyFiles(job, copies.files, progress, arrived);
    // Checked first, or a full disk, on which arrived returns false to stop, would be reported as
    // cancelled by the user.
    if (full) throw *full;
    if (!isWhole) throw Failure(Failure::DialogCancelled);
    return copies.missing;
}

QStringList TakePictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress,
                         int firstPhoto) {
    return copyPictures(job, otherFolder, progress, firstPhoto, false);
}

QStringList KeepPictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress) {
    return copyPictures(job, otherFolder, progress, 0, true);
}
