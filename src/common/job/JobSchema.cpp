/*
 * Creates the tables of a job database from one list of definitions and brings older jobs up to
 * that list. Creating and completing each run in one transaction that ends with the identifying
 * row. Upgrading goes table by table instead, holding the album tables back until all of them are
 * gathered, and deals with the told route last. isCurrent tests the conditions that upgrade acts
 * on, so a step added to one needs its counterpart in the other.
 */
#include "JobSchema.h"

#include "JobRecord.h"
#include "TableDefinition.h"
#include "mdlLXConvKojiDB.h"

static const QStringList albumTables{"tAlbumInfo", "tAlbumPage", "tAlbumPics"};

// The insert only makes sure that there is a row, since the update, which has no WHERE, changes
// nothing in an empty table. ReadJobSummary compares these values exactly, so they can't change on
// one side alone.
void JobSchema::identify(const Database& database) {
    if (database.number("SELECT count(*) FROM tSYSINFO") == 0) database.insert("tSYSINFO", {{"ID", 1}});
    database.execute("UPDATE tSYSINFO SET Major = '4', Minor = '0', UseAppName = 'Lumidex'");
}

static void createAll(const Database& database, const QList<Table>& tables) {
    Transaction transaction(database);
    for (const Table& table : tables)
        table.create(database);
    JobSchema::identify(database);
    transaction.commit();
}

void JobSchema::complete(const Database& database) {
    Transaction transaction(database);
    // Only absent tables are made; one that is there but lacks columns is left to upgrade.
    for (const Table& table : tables())
        if (!database.hasTable(table.name)) table.create(database);
    identify(database);
    transaction.commit();
}

void JobSchema::create(const Database& database) {
    createAll(database, tables());
}

void JobSchema::createViewer(const Database& database) {
    createAll(database, viewerTables());
}

// In SQL a comparison with NULL isn't true, hence the separate IS NULL tests. A FolderID2 that
// merely differs doesn't count. The ORs stand without brackets: a further AND would bind to the
// last one alone.
static const QString folderIdsDiffer = "FolderID1 <> FolderID OR FolderID1 IS NULL OR FolderID2 IS NULL";

static bool anyPhoto(const Database& database, const QString& condition) {
    return database.value("SELECT 1 FROM tPicInfo WHERE " + condition + " LIMIT 1").isValid();
}

bool JobSchema::isCurrent(const Database& database) {
    for (const Table& table : tables())
        if (!table.isComplete(database)) return false;
    return mdlLXConvKojiDB::HasLongManagedVal(database) && !anyPhoto(database, "FolderID2 IS NULL") &&
           !JobRecord::lacksToldRoute(database);
}

// Routes had one river code each before the codes got a table of their own.
static void takeRiverCodesFromRoutes(const Database& database) {
    // The numbering starts at 1, which fits only while the new table is empty. A route without a
    // code gets a row with an empty one.
    database.execute(
        "INSERT INTO tManageKasenCode (KasenCodeID, RosenID, KasenCode, vno) "
        "SELECT row_number() OVER (ORDER BY vno, ID), ID, ifnull(KasenCode, ''), 1 FROM tManageRosen");
}

static void upgradeTable(const Database& database, const Table& table) {
    const bool isPhotos = table.name == "tPicInfo";
    // A photo table can have all its columns and still hold the short form of the managed values,
    // so completeness alone doesn't end the work there.
    if (table.isComplete(database) && !(isPhotos && !mdlLXConvKojiDB::HasLongManagedVal(database))) return;

    Transaction transaction(database);
    // Has to be asked before complete, after which the table exists in either case.
    const bool isNew = !database.hasTable(table.name);
    const QStringList added = table.complete(database);
    if (isNew && table.name == "tManageKasenCode") takeRiverCodesFromRoutes(database);
    if (isPhotos) {
        // Only a column added just now is filled; one that was there before keeps its values.
        for (const char* column : {"FolderID1", "FolderID2"})
            if (added.contains(column))
                database.execute(QString("UPDATE tPicInfo SET %1 = FolderID").arg(column));
        mdlLXConvKojiDB::ConvertManagedValToMemo(database);
    }
    transaction.commit();
}

// The album tables come together, and filled from the older albums: once they are there, nobody can tell that
// the albums were never converted.
static void upgradeAlbums(const Database& database, const QList<Table>& tables) {
    const auto isComplete = [&](const Table& table) { return table.isComplete(database); };
    if (std::all_of(tables.begin(), tables.end(), isComplete)) return;

    Transaction transaction(database);
    bool anyNew = false;
    for (const Table& table : tables) {
        // Asked before complete makes the table. The albums are converted only if a table was new
        // and tAlbumInfo is empty, so existing albums aren't converted over.
        anyNew |= !database.hasTable(table.name);
        table.complete(database);
    }
    if (anyNew && database.number("SELECT COUNT(*) FROM tAlbumInfo") == 0)
        mdlLXConvKojiDB::ConvertAlbumTables(database);
    transaction.commit();
}

void JobSchema::upgrade(const Database& database) {
    QList<Table> albums;
    for (const Table& table : tables()) {
        if (!albumTables.contains(table.name)) {
            upgradeTable(database, table);
            continue;
        }
        albums << table;
        // Runs at the last of the three, wherever they stand in the list; all names in albumTables
        // must occur in tables(), or the albums are never upgraded.
        if (albums.size() == albumTables.size()) upgradeAlbums(database, albums);
    }
    if (JobRecord::lacksToldRoute(database)) JobRecord::storeToldRoute(database);
}

bool JobSchema::lackFolderIds(const Database& database) {
    return anyPhoto(database, folderIdsDiffer);
}

void JobSchema::repairFolderIds(const Database& database) {
    if (!lackFolderIds(database)) return;
    Transaction transaction(database);
    database.execute("UPDATE tPicInfo SET FolderID1 = FolderID, FolderID2 = FolderID WHERE " +
                     folderIdsDiffer);
    transaction.commit();
}
