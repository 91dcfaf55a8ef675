/*
 * Answers questions about the folder rows of a job and changes them. Rows refer to their parent by
 * ParentID, and siblings are ordered by ViewNo, then FolderID. Questions about one folder climb to
 * its parents row by row, while those about a whole tree read the table once and descend in
 * memory. Level is stored and may jump, so it can't be found by counting parents. Photos carry
 * folder names of their own, which is why Rename also has to write to them.
 */
#include "JobFolders.h"

#include "Failure.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"

#include <QHash>

#include <functional>

PhotoItem JobFolders::ItemOf(int level) {
    // Level 1 gives Folder1 and level 3 the item two after it. All levels beyond classLevels share
    // FolderNote.
    return level <= classLevels ? PhotoItem(int(PhotoItem::Folder1) + level - 1) : PhotoItem::FolderNote;
}

// --- questions ------------------------------------------------------------------------------------------

namespace {

struct Folder {
    int level = 0; // 0: there is no such folder
    int parent = 0;
    QString name;
};

Folder folderOf(const Database& job, int id) {
    Query row(job, "SELECT Level, ParentID, Namae FROM tPicInfoFolder WHERE FolderID = ?", {id});
    // A missing row gives level 0, which the callers take as the sign that there is no such
    // folder.
    return row.next() ? Folder{row.number(0), row.number(1), row.text(2)} : Folder();
}

} // namespace

int JobFolders::GetFolderLevel(const Database& job, int folder) {
    // The top counts as level 0, so a folder added there gets level 1.
    return folder > 0 ? folderOf(job, folder).level : 0;
}

QString JobFolders::GetFolderName(const Database& job, int folder, int level) {
    // Climbs until the wanted level is met or passed. Asked for level 4, a folder of level 5
    // directly below one of level 3 gives an empty name: 5 is too deep, 3 is already above. The
    // number of steps is limited, so parents that form a circle can't hold it up.
    for (int step = 0; step < deepestLevel; ++step) {
        const Folder found = folderOf(job, folder);
        if (found.level < level || found.level > deepestLevel) break;
        if (found.level == level) return found.name;
        folder = found.parent;
    }
    return {};
}

QString JobFolders::GetFolderNoteNames(const Database& job, int folder) {
    QStringList names;
    // One line for each spare level, from the top down; levels without a folder leave no blank
    // line.
    for (int level = classLevels + 1; level <= deepestLevel; ++level)
        if (const QString name = GetFolderName(job, folder, level); !name.isEmpty()) names << name;
    return names.join("\r\n");
}

// The nearest folder, itself included, that belongs to a class level. 0 when the climb ends
// without one.
int JobFolders::GetClassFolderID(const Database& job, int folder) {
    for (int step = 0; step < deepestLevel; ++step) {
        const Folder found = folderOf(job, folder);
        if (found.level <= 0) break;
        if (found.level <= classLevels) return folder;
        folder = found.parent;
    }
    return 0;
}

QList<int> JobFolders::GetFolderTreeIDs(const Database& job, int folder) {
    // Other ids from 0 down have no tree of their own and give an empty list.
    if (folder <= 0 && folder != mdlLXConst::WholeJob) return {};
    struct Child {
        int id;
        int level;
    };
    // One query serves the whole walk. Its order is kept within each parent, so the result has
    // each folder before what stands below it, and siblings in the order shown.
    QHash<int, QList<Child>> children;
    int level = 0;
    Query row(job, "SELECT FolderID, ParentID, Level FROM tPicInfoFolder ORDER BY ViewNo, FolderID");
    while (row.next()) {
        children[row.number(1)] << Child{row.number(0), row.number(2)};
        if (row.number(0) == folder) level = row.number(2);
    }

    QList<int> result;
    // Folders whose level isn't below their parent's are left out, so the walk always ends.
    const std::function<void(int, int)> addBelow = [&](int parent, int parentLevel) {
        for (const Child& child : children.value(parent)) {
            if (child.level <= parentLevel) continue;
            result << child.id;
            addBelow(child.id, child.level);
        }
    };
    if (folder == mdlLXConst::WholeJob) {
        // These two are listed first without looking for rows, so that photos in them are included
        // when the whole job is asked for.
        result << 0 << mdlLXConst::Dustbin;
        addBelow(0, 0);
    } else if (level != 0) {
        // Only reached when the folder has a row; an id that isn't there gives an empty list.
        result << folder;
        addBelow(folder, level);
    }
    return result;
}

int JobFolders::CountPhotos(const Database& job, int folder, bool representativeOnly) {
    const bool isWhole = folder == mdlLXConst::WholeJob;
    // The constant 1 takes the place of a condition that isn't wanted. The values must match: for
    // the whole job there is no question mark and so no value, and photos in the dustbin are
    // counted too.
    return job.number(QString("SELECT count(*) FROM tPicInfo WHERE %1 AND %2")
                          .arg(isWhole ? "1" : "FolderID2 = ?", representativeOnly ? "KeyFlags = '1'" : "1"),
                      isWhole ? QVariantList() : QVariantList{folder});
}

QList<int> JobFolders::GetFolderPhotoIDs(const Database& job, int folder) {
    QList<int> photos;
    Query row(job, "SELECT PicInfoID FROM tPicInfo WHERE FolderID2 = ? ORDER BY ViewNo, PicInfoID", {folder});
    while (row.next())
        photos << row.number(0);
    return photos;
}

QList<int> JobFolders::GetFolderTreePhotoIDs(const Database& job, int folder) {
    // GetFolderTreeIDs gives no list for 0, so this folder is read directly.
    if (folder == 0) return GetFolderPhotoIDs(job, 0);
    const QList<int> folders = GetFolderTreeIDs(job, folder);
    if (folders.size() == 1) return GetFolderPhotoIDs(job, folder);
    // Reading all photos once replaces a query for each folder. They are then put together in the
    // order of the tree, and by ViewNo within a folder. Photos of folders outside the tree are
    // dropped.
    QHash<int, QList<int>> photos;
    Query row(job, "SELECT FolderID2, PicInfoID FROM tPicInfo ORDER BY ViewNo, PicInfoID");
    while (row.next())
        photos[row.number(0)] << row.number(1);
    QList<int> result;
    for (const int id : folders)
        result << photos.value(id);
    return result;
}

int JobFolders::FindChild(const Database& job, int parent, const QString& name) {
    // BINARY demands the exact spelling, whatever collation the column has; findOrAdd is less
    // strict.
    return job.number("SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ? AND Namae = ? COLLATE BINARY "
                      "ORDER BY ViewNo, FolderID",
                      {parent, name});
}

// --- changes --------------------------------------------------------------------------------------------

int JobFolders::Add(const Database& job, int parent, const QString& name, int level) {
    // The id, the level and the place are worked out by separate statements before the row is
    // inserted, so several additions that belong together need a transaction around them, as in
    // addTo. The new folder goes behind its siblings: after a highest ViewNo of 4 it gets 5.
    const int id = job.nextId("tPicInfoFolder", "FolderID");
    job.insert(
        "tPicInfoFolder",
        {{"FolderID", id},
         {"ParentID", parent},
         {"Level", level ? level : GetFolderLevel(job, parent) + 1},
         {"Namae", name},
         {"ViewNo", job.number("SELECT max(ViewNo) FROM tPicInfoFolder WHERE ParentID = ?", {parent}) + 1}});
    return id;
}

int JobFolders::findOrAdd(const Database& job, int parent, const QString& name, int level) {
    // A level without a name is passed over: what follows goes directly below the parent.
    if (name.isEmpty()) return parent;
    // Level 0 matches a folder of any level, another number only that level. Where the column's
    // collation takes several spellings as equal, the exact one sorts first, because its
    // comparison gives 1 and the order is descending.
    const int folder = job.number("SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ?1 AND Namae = ?2 "
                                  "AND ?3 IN (0, Level) "
                                  "ORDER BY Namae = ?2 COLLATE BINARY DESC, ViewNo, FolderID",
                                  {parent, name, level});
    return folder != 0 ? folder : Add(job, parent, name, level);
}

// The text changes, the font that the user gave it stays.
static void renameInPhotos(const Database& job, const QList<int>& folders, const PhotoItemInfo& item,
                           const QString& name) {
    const QString rtfColumn = item.rtfColumn;
    // Works by distinct rich text, not by photo: 200 photos with two different rich texts need two
    // updates. The texts are collected first, so the query is finished before its rows are
    // changed.
    for (const int folder : folders) {
        QStringList richTexts; // photos of one folder mostly have the same
        for (Query row(job,
                       QString("SELECT DISTINCT %1 COLLATE BINARY FROM tPicInfo WHERE FolderID2 = ?")
                           .arg(rtfColumn),
                       {folder});
             row.next();)
            richTexts << row.text(0);
        // ifnull lets photos whose rich text is NULL match the empty one; they get a new rich text
        // made for the item. The others are rebuilt with the first font of the old text. BINARY
        // keeps rich texts apart that differ only in case.
        for (const QString& old : std::as_const(richTexts))
            job.execute(QString("UPDATE tPicInfo SET %1 = ?, %2 = ? WHERE FolderID2 = ? "
                                "AND ifnull(%2, '') = ? COLLATE BINARY")
                            .arg(item.column, rtfColumn),
                        {name,
                         old.isEmpty() ? mdlLXCommon::MakeRtfText(item.item, name)
                                       : RichText::fromPlain(name, RichText::firstFont(old)),
                         folder, old});
    }
}

void JobFolders::Rename(ProjectDatabase& job, int folder, const QString& name) {
    JobTransaction transaction(job);
    const Database& database = job.RequireConnection();
    database.execute("UPDATE tPicInfoFolder SET Namae = ? WHERE FolderID = ?", {name, folder});
    // An update of a missing row changes nothing and raises no error, so the level is what shows
    // that the folder is gone. The exception then leaves before the commit.
    const int level = GetFolderLevel(database, folder);
    if (level == 0)
        throw Failure(Failure::DatabaseError, "このフォルダは、ほかのパソコンで削除されています。");
    // Photos in the folders below carry this name too: renaming a folder of level 2 also concerns
    // the photos of level 5 beneath it.
    const QList<int> folders = GetFolderTreeIDs(database, folder);
    if (level <= classLevels) {
        renameInPhotos(database, folders, PhotoItems::info(ItemOf(level)), name);
    } else {
        // The spare levels share one item, so the new name can't simply replace its text. It is
        // written anew for each photo, after the folder's row has received its name.
        for (const int id : folders)
            for (const int photo : GetFolderPhotoIDs(database, id))
                PhotoFolders::WriteFolderNote(job, photo, id);
    }
    transaction.commit();
}

bool JobFolders::Move(const Database& job, int folder, Direction direction) {
    const int parent = job.number("SELECT ParentID FROM tPicInfoFolder WHERE FolderID = ?", {folder});
    QList<int> siblings;
    for (Query row(job, "SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ? ORDER BY ViewNo, FolderID",
                   {parent});
         row.next();)
        siblings << row.number(0);
    // An unknown folder isn't among the siblings and gives -1, which the test below turns into
    // false, as it does for a first folder going up or a last one going down.
    const qsizetype place = siblings.indexOf(folder);
    const qsizetype target = place + (direction == Direction::Up ? -1 : 1);
    if (place < 0 || target < 0 || target >= siblings.size()) return false;
    siblings.swapItemsAt(place, target);

    Transaction transaction(job);
    // All siblings are numbered from 1, because exchanging two ViewNo values would do nothing
    // where they are equal. With 1, 1 and 4, moving the third up gives 1, 2 and 3 in the new
    // order. IS NOT skips rows that already have their number, and includes those where it is
    // NULL.
    for (qsizetype i = 0; i < siblings.size(); ++i)
        job.execute("UPDATE tPicInfoFolder SET ViewNo = ? WHERE FolderID = ? AND ViewNo IS NOT ?",
                    {int(i + 1), siblings[i], int(i + 1)});
    transaction.commit();
    return true;
}
