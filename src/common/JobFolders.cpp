/*
 * Works on tPicInfoFolder, a tree whose rows point to their parent by ParentID, 0 being the top,
 * and whose siblings are ordered by ViewNo. A path of names is walked downwards one level at a
 * time, and Add fills in what is missing. Renaming also carries the new name into the photos,
 * which hold copies of it, while moving renumbers the siblings. These multi-step changes run in a
 * transaction that is committed as the last step.
 */
#include "JobFolders.h"

#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "mdlLXCommon.h"

#include <algorithm>

constexpr int classLevels = 5;

// Relies on the five class items following one another in PhotoItem: level 3 gives Folder1 + 2.
// Deeper levels all share FolderNote.
PhotoItem JobFolders::ItemOf(int level) {
    return level <= classLevels ? PhotoItem(int(PhotoItem::Folder1) + level - 1) : PhotoItem::FolderNote;
}

// The explicit BINARY collation makes letter case count, whatever the column's own collation.
// Among equal names the lowest ViewNo wins, then the lowest id.
int JobFolders::FindChild(const Database& job, int parent, const QString& name) {
    return job.number("SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ? AND Namae = ? COLLATE BINARY "
                      "ORDER BY ViewNo, FolderID",
                      {parent, name});
}

// The level is one more than the parent's, so a folder at the top gets 1. ViewNo follows the
// largest one among the siblings: after 1, 2 and 5 comes 6, gaps are not filled. Whether the name
// already exists is for the caller to find out first.
int JobFolders::Add(const Database& job, int parent, const QString& name) {
    const int id = job.nextId("tPicInfoFolder", "FolderID");
    job.insert(
        "tPicInfoFolder",
        {{"FolderID", id},
         {"ParentID", parent},
         {"Level", job.number("SELECT Level FROM tPicInfoFolder WHERE FolderID = ?", {parent}) + 1},
         {"Namae", name},
         {"ViewNo", job.number("SELECT max(ViewNo) FROM tPicInfoFolder WHERE ParentID = ?", {parent}) + 1}});
    return id;
}

int JobFolders::findOrAdd(const Database& job, const QStringList& path, int parent) {
    Transaction transaction(job);
    for (const QString& name : path) {
        // If the first name is empty, the given parent itself is returned and nothing is added.
        if (name.isEmpty()) break;
        // The comparison in ORDER BY yields 1 for the exact spelling and 0 for another, so DESC
        // puts the exact one first. Looking for "ABC" finds it even when "abc" has a lower ViewNo.
        const int folder = job.number("SELECT FolderID FROM tPicInfoFolder WHERE ParentID = ?1 AND Namae = ?2 "
                                      "ORDER BY Namae = ?2 COLLATE BINARY DESC, ViewNo, FolderID",
                                      {parent, name});
        parent = folder != 0 ? folder : Add(job, parent, name);
    }
    transaction.commit();
    return parent;
}

// The text changes, the font that the user gave it stays.
static void renameInPhotos(const Database& job, const QList<int>& folders, const PhotoItemInfo& item,
                           const QString& name) {
    const QString rtfColumn = item.rtfColumn;
    for (const int folder : folders) {
        // Collected completely before the updates start, as those change the very column that is
        // read. BINARY keeps apart texts that differ in case only, since the update compares them
        // the same way.
        QStringList richTexts; // photos of one folder mostly have the same
        for (Query row(job,
                       QString("SELECT DISTINCT %1 COLLATE BINARY FROM tPicInfo WHERE FolderID2 = ?")
                           .arg(rtfColumn),
                       {folder});
             row.next();)
            richTexts << row.text(0);
        // One update for each distinct rich text, so each group of photos keeps its own first
        // font. The ifnull lets photos without rich text match the empty one.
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
    // Must come before the photos are updated, because the folder notes are built anew from the
    // stored names.
    database.execute("UPDATE tPicInfoFolder SET Namae = ? WHERE FolderID = ?", {name, folder});
    const int level = job.GetFolderLevel(folder);
    const QList<int> folders = job.GetFolderTreeIDs(folder);
    if (level <= classLevels) {
        renameInPhotos(database, folders, PhotoItems::info(ItemOf(level)), name);
    } else {
        // Below the class levels a name has no column of its own in tPicInfo; it is part of the
        // folder note, which is rewritten whole for each photo.
        for (const int id : folders)
            for (const int photo : job.GetFolderPhotoIDs(id))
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
    const qsizetype place = siblings.indexOf(folder);
    const qsizetype target = place + (direction == Direction::Up ? -1 : 1);
    // An unknown folder has place -1, and moving it down would give the valid target 0, so the
    // place is tested too.
    if (place < 0 || target < 0 || target >= siblings.size()) return false;
    siblings.swapItemsAt(place, target);

    Transaction transaction(job);
    // Numbers all siblings from 1, which also clears up duplicates and gaps: with ViewNo 1, 1, 4
    // for A, B, C, moving C up gives A 1, C 2, B 3. IS NOT also catches a NULL and skips rows that
    // are right already.
    for (qsizetype i = 0; i < siblings.size(); ++i)
        job.execute("UPDATE tPicInfoFolder SET ViewNo = ? WHERE FolderID = ? AND ViewNo IS NOT ?",
                    {int(i + 1), siblings[i], int(i + 1)});
    transaction.commit();
    return true;
}
