/*
 * Keeps the inspector's marks in the Viewflag column of the medium's work database, and counts
 * them by folder. Nothing is held in memory: what set writes is read anew by both forms of of, by
 * anySet and by byFolder. The condition from shownBy serves photosIn and byFolder alike, so the
 * counts of a folder agree with the photos listed for it.
 */
#include "PhotoChecks.h"

#include "Database.h"
#include "JsonList.h"

// Goes round: Failed is 2, and (2 + 1) % 3 is 0, Unchecked again.
PhotoChecks::State PhotoChecks::next(State state) {
    return State((state + 1) % 3);
}

QStringList PhotoChecks::viewTypes() {
    return {"0 - (指定なし)", "1 - 代表写真のみ表示", "2 - 提出頻度写真のみ表示",
            "3 - 代表写真または提出頻度写真のみ", "4 - 代表写真かつ提出頻度写真のみ"};
}

PhotoSearch::Condition PhotoChecks::shownBy(int viewType) {
    const PhotoSearch::Condition isKey = PhotoSearch::isFlagged("KeyFlags", true);
    const PhotoSearch::Condition isPresent = PhotoSearch::isFlagged("PresentFlags", true);
    switch (viewType) {
    case 1:
        return isKey;
    case 2:
        return isPresent;
    case 3:
        return PhotoSearch::any({isKey, isPresent});
    case 4:
        return PhotoSearch::all({isKey, isPresent});
    default:
        // Type 0 and unknown numbers come here: with no condition to meet, all photos are shown.
        return PhotoSearch::all({});
    }
}

QList<int> PhotoChecks::photosIn(const Database& medium, int folder, int viewType) {
    return PhotoSearch::find(medium, PhotoSearch::all({{"FolderID2 = ?", {folder}}, shownBy(viewType)}),
                             std::numeric_limits<int>::max());
}

void PhotoChecks::set(const Database& medium, const QList<int>& photos, State state) {
    medium.execute("UPDATE tPicInfo SET Viewflag = ? WHERE PicInfoID IN (SELECT value FROM json_each(?))",
                   {int(state), jsonOf(photos)});
}

PhotoChecks::State PhotoChecks::of(const Database& medium, int photo) {
    return State(medium.number("SELECT Viewflag FROM tPicInfo WHERE PicInfoID = ?", {photo}));
}

PhotoChecks::State PhotoChecks::of(const Database& medium, const QList<int>& photos) {
    Query row(medium,
              "SELECT min(ifnull(Viewflag, 0)), max(ifnull(Viewflag, 0)) FROM tPicInfo "
              "WHERE PicInfoID IN (SELECT value FROM json_each(?))",
              {jsonOf(photos)});
    if (!row.next()) return Unchecked;
    // Marks 0 and 2 give failed by the maximum; 1 and 1 give checked, 0 and 1 unchecked, by the
    // minimum. A null mark counts as 0.
    return row.number(1) == Failed ? Failed : State(row.number(0));
}

bool PhotoChecks::anySet(const Database& medium) {
    return medium.value("SELECT 1 FROM tPicInfo WHERE Viewflag <> 0 LIMIT 1").isValid();
}

QHash<int, PhotoChecks::Folder> PhotoChecks::byFolder(const Database& medium, int viewType) {
    const PhotoSearch::Condition shown = shownBy(viewType);
    QHash<int, Folder> folders;
    // A comparison yields 1 or 0, so its sum counts photos. A folder of which nothing is shown
    // gets no entry.
    for (Query row(medium,
                   "SELECT FolderID2, count(*), sum(ifnull(Viewflag, 0) = 1), sum(ifnull(Viewflag, 0) = 2) "
                   "FROM tPicInfo WHERE " +
                       shown.sql + " GROUP BY FolderID2",
                   shown.values);
         row.next();)
        folders[row.number(0)] = {row.number(1), row.number(2), row.number(3)};
    return folders;
}
