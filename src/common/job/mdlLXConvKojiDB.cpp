/*
 * Tells the format of a job database from the tables it has, and rewrites the album storage and
 * the management values of older ones. ConvertToVersion7 opens a file and hands it to JobSchema,
 * while the two table conversions work on a database that is already open. ConvertAlbumTables
 * makes the named albums first, since the groups of slots in tSysLayout are then matched against
 * them, and gives each group it keeps its pages and pictures. Both conversions commit a
 * transaction of their own as the last step.
 */
#include "mdlLXConvKojiDB.h"

#include "Database.h"
#include "Failure.h"
#include "JobSchema.h"
#include "PageLayouts.h"
#include "Paths.h"
#include "TableDefinition.h"

#include <QDateTime>
#include <QFileInfo>
#include <QHash>

static const int oldUserLayout = 5;

// The first set of tables that isn't complete decides, from the oldest format to the newest. So a
// file with tPicInfoHash but without tAlbumPage is 5, not 8, and the check for a new format
// belongs behind the older ones.
int mdlLXConvKojiDB::GetDataVersion(const Database& database) {
    const QStringList tables = database.tables();
    const auto hasAll = [&](const QStringList& names) {
        return std::all_of(names.begin(), names.end(),
                           [&](const QString& name) { return tables.contains(name, Qt::CaseInsensitive); });
    };
    if (!hasAll({"tManageLRCode", "tManageSokuten", "tManageKyorihyo", "tPicInfoDraNote", "tPicInfoSoft",
                 "tSysAlbumInfo", "tManageAddr", "tManageKosyu", "tManageReserve", "tManageBunyaCode",
                 "tManageKeyword", "tManageRosen", "tManageSoft", "tSYSOPTION"}))
        return 4;
    if (!hasAll({"tAlbumInfo", "tAlbumPage", "tAlbumPics"})) return 5;
    if (!hasAll({"tSysOpenUsers"})) return 6;
    return hasAll({"tPicInfoHash"}) ? 8 : 7;
}

int mdlLXConvKojiDB::GetDataVersion(const QString& path) {
    // A failure to open the file or to read its tables ends up as 4 as well. ReadOnly keeps the
    // question from changing the file.
    return attemptOr(4, [&] { return GetDataVersion(Database::open(path, Database::Mode::ReadOnly)); });
}

QString mdlLXConvKojiDB::ConvertToVersion7(const QString& path) {
    if (!QFileInfo(path).isFile()) return "変換中のデータファイルが見つかりませんでした。";
    Database database;
    if (!attempt([&] {
            Paths::requireInside(QFileInfo(path).path(), path);
            database = Database::open(path, Database::Mode::Exclusive);
        }))
        return "変換中のデータファイルを開けませんでした。";
    JobSchema::upgrade(database);
    JobSchema::repairFolderIds(database);
    return {};
}

// --- albums -----------------------------------------------------------------------------------------------

// The albums with a name of their own; tells the new id of each old one.
static QHash<int, int> convertNamedAlbums(const Database& database) {
    QHash<int, int> newIds;
    Query old(database, "SELECT * FROM tSysAlbumInfo ORDER BY vno, AlbumID");
    // The albums are numbered anew without gaps: old vno 3, 3 and 7 become 1, 2 and 3, the equal
    // ones in the order of AlbumID.
    for (int order = 1; old.next(); ++order) {
        const int id = database.nextId("tAlbumInfo", "AlbumID");
        database.insert("tAlbumInfo", {{"AlbumID", id},
                                       {"AlbumName", old.text("AlbumName")},
                                       {"CreateDate", old.value("CreateDate")},
                                       {"AccessDate", old.value("AccessDate")},
                                       {"WriteDate", old.value("WriteDate")},
                                       {"Enabled", -1},
                                       {"vno", order}});
        newIds.insert(old.number("AlbumID"), id);
    }
    return newIds;
}

static int addFolderAlbum(const Database& database, int folder, int mode) {
    const int id = database.nextId("tAlbumInfo", "AlbumID");
    const QDateTime now = QDateTime::currentDateTime();
    database.insert("tAlbumInfo", {{"AlbumID", id},
                                   {"FolderID", folder},
                                   {"Mode", mode},
                                   {"CreateDate", now},
                                   {"AccessDate", now},
                                   {"WriteDate", now},
                                   {"Enabled", -1},
                                   {"vno", 1}});
    return id;
}

// Deals the slots out to pages. The first page keeps one frame free, as it always did.
static void convertPages(const Database& database, const PageLayouts& layouts, int album, int folder,
                         int mode) {
    Query slot(database,
               "SELECT PageTop, LayoutID, LayoutName FROM tSysLayout WHERE FolderID = ? AND Mode = ? "
               "ORDER BY ViewNo, SysLayoutID",
               {folder, mode});
    int page = 0;
    int frames = 0;
    int used = 0;
    while (slot.next()) {
        const bool first = page == 0;
        ++used;
        // A page begins at the first slot, at one flagged PageTop, or when the frames are full.
        // With room for three and no flags, slots 1 and 2 go to page 1 and slots 3 to 5 to page 2:
        // the first slot leaves "used" at 2, and the third makes it 4.
        if (!first && !slot.flag(0) && used <= frames) continue;

        int layout = slot.number(1) == oldUserLayout ? PageLayouts::UserLayout : slot.number(1);
        QString name = slot.text(2);
        // This may replace both the layout and the name, so the page is written afterwards and
        // from these variables, not from the slot.
        frames = layouts.GetLayoutCapacity(layout, name);
        // The free frame is counted as a used one. A first slot with PageTop set gets none.
        used = first && !slot.flag(0) ? 2 : 1;
        database.insert("tAlbumPage",
                        {{"AlbumID", album}, {"PageNo", ++page}, {"LayoutID", layout}, {"LayoutName", name}});
    }
}

// Copies the slots in the order in which convertPages dealt them out, so that both agree on where
// a page ends. Columns are matched by position: a new one must stand at the same place in both
// lists.
static void convertSlots(const Database& database, int album, int folder, int mode) {
    database.execute(
        "INSERT INTO tAlbumPics (AlbumID, PicInfoID, vno, SubID, Visible, PageTop, DispMode, BorderStyle, "
        "BorderWidth, BorderColor, CommentMode, CommentBorderColor, FigureBorderColor, RuledColor) "
        "SELECT ?, PicInfoID, ViewNo, SubID, Visible, PageTop, DispMode, BorderStyle, BorderWidth, "
        "BorderColor, "
        "1, 8421504, 8421504, 8421504 "
        "FROM tSysLayout WHERE FolderID = ? AND Mode = ? ORDER BY ViewNo, SysLayoutID",
        {album, folder, mode});
}

void mdlLXConvKojiDB::ConvertAlbumTables(const Database& database) {
    Transaction transaction(database);
    const PageLayouts layouts = PageLayouts::load();
    const QHash<int, int> named = convertNamedAlbums(database);
    // A group of slots belongs to a folder, or to the named album that its mode tells. A single slot is the
    // rest of an album that was emptied.
    Query group(database, "SELECT FolderID, Mode FROM tSysLayout GROUP BY FolderID, Mode "
                          "HAVING COUNT(FolderID) > 1 AND COUNT(Mode) > 1 ORDER BY FolderID, Mode");
    while (group.next()) {
        const int folder = group.number(0);
        const int mode = group.number(1);
        // Without a folder, the mode is the old id of a named album: if old album 12 became 3,
        // folder 0 with mode 12 fills album 3.
        if (folder < 1 && !named.contains(mode)) continue; // the album is gone
        const int album = folder < 1 ? named.value(mode) : addFolderAlbum(database, folder, mode);
        convertPages(database, layouts, album, folder, mode);
        convertSlots(database, album, folder, mode);
    }
    transaction.commit();
}

// --- management values ----------------------------------------------------------------------------------

bool mdlLXConvKojiDB::HasLongManagedVal(const Database& database) {
    // A declared type with a length, such as TEXT(50), has a bracket and counts as short.
    return !database.text("SELECT type FROM pragma_table_info('tPicInfo') WHERE name LIKE 'ManagedVal'")
                .contains('(');
}

void mdlLXConvKojiDB::ConvertManagedValToMemo(const Database& database) {
    if (HasLongManagedVal(database)) return;
    Transaction transaction(database);
    // SQLite can't change the type of a column, so the old one gives up its name, its values move
    // over and then it goes. Dropping it before the UPDATE would lose them. NULL arrives as an
    // empty text.
    database.execute("ALTER TABLE tPicInfo RENAME COLUMN ManagedVal TO ManagedValShort");
    addColumn(database, "tPicInfo", Column::Memo("ManagedVal"));
    database.execute("UPDATE tPicInfo SET ManagedVal = ifnull(ManagedValShort, '')");
    database.execute("ALTER TABLE tPicInfo DROP COLUMN ManagedValShort");
    transaction.commit();
}
