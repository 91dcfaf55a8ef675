// Questions about the tree of folders into which a job's photos are sorted. A failing query answers nothing.
#include "Failure.h"
#include "ProjectDatabaseState.h"

#include <QHash>

static constexpr int wholeJob = -2;
// Also limits the steps of a walk up to the ancestors, so that ParentID values forming a circle
// can't keep it going.
static constexpr int deepestLevel = 10;
static constexpr int deepestClassLevel = 5; // below it the folders only make a note

namespace {

struct Folder {
    int level = 0; // 0: there is no such folder
    int parent = 0;
    QString name;
};

// A missing row and a failing query look the same to the callers: level 0.
Folder folderOf(const Database& database, int id) {
    return attemptOr(Folder(), [&] {
        Query query(database, "SELECT Level, ParentID, Namae FROM tPicInfoFolder WHERE FolderID = ?", {id});
        return query.next() ? Folder{query.number(0), query.number(1), query.text(2)} : Folder();
    });
}

} // namespace

int ProjectDatabase::GetFolderLevel(int folderId) const {
    return folderId > 0 ? folderOf(GetConnection(), folderId).level : 0;
}

int ProjectDatabase::CountPhotos(int folderId, bool representativeOnly) const {
    // A condition that isn't wanted becomes 1, which is true for each row. Folder 5 with
    // representativeOnly gives "FolderID2 = ? AND KeyFlags = '1'"; the whole job has no
    // placeholder and so must get no value.
    const bool isWhole = folderId == wholeJob;
    const QString sql =
        QString("SELECT count(*) FROM tPicInfo WHERE %1 AND %2")
            .arg(isWhole ? "1" : "FolderID2 = ?", representativeOnly ? "KeyFlags = '1'" : "1");
    return attemptOr(
        0, [&] { return GetConnection().number(sql, isWhole ? QVariantList() : QVariantList{folderId}); });
}

QList<int> ProjectDatabase::GetFolderPhotoIDs(int folderId) const {
    return attemptOr(QList<int>(), [&] {
        QList<int> photos;
        Query query(GetConnection(),
                    "SELECT PicInfoID FROM tPicInfo WHERE FolderID2 = ? ORDER BY ViewNo, PicInfoID",
                    {folderId});
        while (query.next())
            photos << query.number(0);
        return photos;
    });
}

QList<int> ProjectDatabase::GetFolderTreeIDs(int folderId) const {
    // The job's top (0) and the dustbin (-1) have no row of their own to start from and give an
    // empty list.
    if (folderId <= 0 && folderId != wholeJob) return {};
    return attemptOr(QList<int>(), [&] {
        struct Child {
            int id;
            int level;
        };
        // One query fetches all folders, grouped by parent in viewing order, so the walk needs no
        // query per folder. The requested folder's level is picked up on the way.
        QHash<int, QList<Child>> children;
        int level = 0;
        Query query(GetConnection(),
                    "SELECT FolderID, ParentID, Level FROM tPicInfoFolder ORDER BY ViewNo, FolderID");
        while (query.next()) {
            children[query.number(1)] << Child{query.number(0), query.number(2)};
            if (query.number(0) == folderId) level = query.number(2);
        }

        QList<int> result;
        // Folders whose level doesn't follow their parent's are left out, so the walk always ends.
        const std::function<void(int, int)> addBelow = [&](int parent, int childLevel) {
            for (const Child& child : children.value(parent)) {
                // Below a folder of level 2 only children of level 3 are followed; one marked 4 is
                // skipped with all that hangs below it.
                if (child.level != childLevel) continue;
                result << child.id;
                addBelow(child.id, childLevel + 1);
            }
        };
        // The top and the dustbin come first, then the tree from level 1 down, each folder before
        // its children. An unknown folder keeps level 0 and gives an empty list.
        if (folderId == wholeJob) {
            result << 0 << -1;
            addBelow(0, 1);
        } else if (level != 0) {
            result << folderId;
            addBelow(folderId, level + 1);
        }
        return result;
    });
}

QList<int> ProjectDatabase::GetFolderTreePhotoIDs(int folderId) const {
    if (folderId == 0) return GetFolderPhotoIDs(0);
    const QList<int> folders = GetFolderTreeIDs(folderId);
    // A folder without subfolders needs only its own photos. The whole job can't end up here, as
    // its list has at least 0 and -1. Otherwise one pass over all photos groups them by folder,
    // and the result follows the order of the tree, then the viewing order.
    if (folders.size() == 1) return GetFolderPhotoIDs(folderId);
    return attemptOr(QList<int>(), [&] {
        QHash<int, QList<int>> photos;
        Query query(GetConnection(), "SELECT FolderID2, PicInfoID FROM tPicInfo ORDER BY ViewNo, PicInfoID");
        while (query.next())
            photos[query.number(0)] << query.number(1);
        QList<int> result;
        for (const int folder : folders)
            result << photos.value(folder);
        return result;
    });
}

QString ProjectDatabase::GetFolderName(int folderId, int level) const {
    // Climbs from the folder until the wanted level: from level 7 to level 5 it reads three
    // folders. Asking for a level deeper than the folder's own stops at once with an empty name,
    // as does a folder that doesn't exist.
    for (int step = 0; step < deepestLevel; ++step) {
        const Folder folder = folderOf(GetConnection(), folderId);
        if (folder.level < level || folder.level > deepestLevel) break;
        if (folder.level == level) return folder.name;
        folderId = folder.parent;
    }
    return {};
}

QString ProjectDatabase::GetFolderNoteNames(int folderId) const {
    QStringList names;
    // Levels 6 to 10, from the top down; levels without a name add no empty line.
    for (int level = deepestClassLevel + 1; level <= deepestLevel; ++level)
        if (const QString name = GetFolderName(folderId, level); !name.isEmpty()) names << name;
    return names.join("\r\n");
}

int ProjectDatabase::GetClassFolderID(int folderId) const {
    for (int step = 0; step < deepestLevel; ++step) {
        const Folder folder = folderOf(GetConnection(), folderId);
        if (folder.level <= 0) break;
        // A folder of level 1 to 5 is its own answer; one of level 7 leads over 6 to its ancestor
        // of level 5. A broken chain ends in 0.
        if (folder.level <= deepestClassLevel) return folderId;
        folderId = folder.parent;
    }
    return 0;
}

QString ProjectDatabase::GetProjectTitle(const QString& fallback) const {
    // The check for an open job matters because disconnect leaves the last job's standardSettings
    // in place.
    const bool isEngagement = IsDatabaseOpen() && m_state->standardSettings.IndexD != 0;
    const QString title = attemptOr(QString(), [&] {
        return GetConnection().text(isEngagement ? "SELECT GyomuName FROM tManageInfo ORDER BY rowid"
                                                 : "SELECT KojiName FROM tManageInfo ORDER BY rowid");
    });
    return title.isEmpty() ? fallback : title;
}
