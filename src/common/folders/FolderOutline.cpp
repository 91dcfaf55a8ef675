/*
 * Moves trees of folder names out of a job and into one. ofJob reads all rows once and nests them
 * by parent; addTo goes the other way: it first conforms the names to the job's standard, then
 * creates what is missing within one transaction. Levels that a job leaves out are kept as a
 * number in skipped, so a tree can be read from one job and added to another without its folders
 * moving up.
 */
#include "FolderOutline.h"

#include "Failure.h"
#include "JobFolders.h"
#include "ProjectDatabase.h"
#include "mdlStrConvMain.h"

#include <QHash>

#include <algorithm>

// Order counts: the same folders in another order make a different outline.
bool FolderOutline::operator==(const FolderOutline& other) const {
    return name == other.name && skipped == other.skipped && folders == other.folders;
}

// The outline itself isn't counted: one folder with two below it gives 1 + 2 = 3.
int FolderOutline::count() const {
    int count = int(folders.size());
    for (const FolderOutline& folder : folders)
        count += folder.count();
    return count;
}

// An empty path gives the outline itself. Making a folder can move its siblings in memory, so
// don't keep a reference from an earlier call across the next one.
FolderOutline& FolderOutline::at(const QStringList& path) {
    FolderOutline* place = this;
    for (const QString& step : path) {
        const auto found = std::ranges::find(place->folders, step, &FolderOutline::name);
        if (found != place->folders.end()) {
            place = &*found;
        } else {
            place->folders << FolderOutline{step};
            place = &place->folders.last();
        }
    }
    return *place;
}

QList<FolderOutline> FolderOutline::named(const QStringList& names) {
    QList<FolderOutline> folders;
    for (const QString& name : names)
        folders << FolderOutline{name};
    return folders;
}

FolderOutline FolderOutlines::ofJob(const Database& job) {
    struct Row {
        int id;
        QString name;
        int level;
    };
    QHash<int, QList<Row>> below;
    for (Query row(job, "SELECT ParentID, FolderID, Namae, Level FROM tPicInfoFolder WHERE Level > 0 "
                        "ORDER BY ViewNo, FolderID");
         row.next();)
        below[row.number(0)] << Row{row.number(1), row.text(2), row.number(3)};

    // A damaged job may hold a folder that stands below itself.
    const auto read = [&](const auto& self, FolderOutline& outline, int id, int level) -> void {
        // take removes the list from the hash, so the children of an id are read once only. That
        // ends the recursion when a folder is its own ancestor.
        const QList<Row> rows = below.take(id);
        for (const Row& row : rows) {
            // A folder of level 4 directly below one of level 2 has skipped 4 - 2 - 1 = 1. The max
            // keeps it at 0 where a child's level isn't deeper than its parent's.
            outline.folders << FolderOutline{row.name, {}, std::max(0, row.level - level - 1)};
            self(self, outline.folders.last(), row.id, row.level);
        }
    };
    FolderOutline outline;
    read(read, outline, 0, 0);
    return outline;
}

FolderOutline FolderOutlines::conformed(const ProjectDatabase& job, FolderOutline outline, int level,
                                        TextChanges* changes) {
    for (FolderOutline& folder : outline.folders) {
        // The level decides which photo item's rules the name must meet, so skipped levels have to
        // be counted in.
        const int own = level + folder.skipped + 1;
        const ConvertedText name =
            mdlStrConvMain::Convert(job, JobFolders::ItemOf(own), folder.name.trimmed());
        folder.name = name.text.trimmed();
        if (changes) *changes += name.changes;
        folder = conformed(job, std::move(folder), own, changes);
    }
    return outline;
}

// parent is a copy while last is a reference. The recursive call passes last as both, and may
// overwrite it without changing the parent of the folders still to come.
static void add(const Database& job, const FolderOutline& outline, int parent, int& last) {
    // Those that exist may stand deeper than the outline tells.
    const int level = JobFolders::GetFolderLevel(job, parent);
    if (!outline.folders.isEmpty() && level >= JobFolders::deepestLevel)
        throw Failure(Failure::InvalidCall,
                      QString("フォルダは %1 階層までしか作成できません。").arg(JobFolders::deepestLevel));
    for (const FolderOutline& folder : outline.folders) {
        if (folder.name.isEmpty()) continue; // nor can anything stand below it
        // 0 accepts a folder of that name at any level. Only where levels are skipped is one
        // demanded: below level 2 with one skipped it is 4, and never more than the deepest.
        const int own = folder.skipped ? std::min(level + folder.skipped + 1, JobFolders::deepestLevel) : 0;
        last = JobFolders::findOrAdd(job, parent, folder.name, own);
        add(job, folder, last, last);
    }
}

FolderOutlines::Added FolderOutlines::addTo(ProjectDatabase& job, const FolderOutline& outline, int parent) {
    const Database& database = job.RequireConnection();
    const int level = JobFolders::GetFolderLevel(job.RequireConnection(), parent);
    const auto count = [&] { return database.number("SELECT count(*) FROM tPicInfoFolder"); };

    Added added;
    const FolderOutline wanted = conformed(job, outline, level, &added.changes);
    JobTransaction transaction(job);
    // findOrAdd doesn't tell whether a folder is new, so the rows are counted before and after.
    const int before = count();
    add(database, wanted, parent, added.last);
    added.count = count() - before;
    transaction.commit();
    return added;
}
