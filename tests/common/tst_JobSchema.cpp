// Jobs of every age come to one schema with all that they hold.
#include "Failure.h"
#include "JobRecord.h"
#include "JobSchema.h"
#include "SampleJob.h"
#include "mdlLXConvKojiDB.h"

#include <QtTest>

// Every row of a query as one text.
static QStringList rows(const Database& database, const QString& sql) {
    // Values are joined by |, one text for each row, so a whole result can be compared with one
    // QStringList and a failure shows the row that differs.
    QStringList list;
    for (Query row(database, sql); row.next();) {
        QStringList values;
        // A null is written as (Null), so it can't pass for an empty text: where a test expects
        // nothing between two bars, the column holds an empty text.
        for (int i = 0; i < row.columnCount(); ++i)
            values << (row.isNull(i) ? QString("(Null)") : row.text(i));
        list << values.join('|');
    }
    return list;
}

// Columns are sorted by name within their table, so one that an upgrade appended at the end equals
// one that stood there from the start. Type, default and key are compared too, but an index by its
// name alone.
static QStringList schemaOf(const Database& database) {
    return rows(database, "SELECT m.name, c.name, c.type, c.dflt_value, c.pk FROM sqlite_master m, "
                          "pragma_table_info(m.name) c WHERE m.type = 'table' ORDER BY 1, 2") +
           rows(database, "SELECT name FROM sqlite_master WHERE type = 'index' ORDER BY 1");
}

// Columns are named one by one, since their order may differ between an upgraded table and a new
// one. Albums are compared without their AlbumID, which an upgrade may give anew; the join leaves
// out an album that has no photos.
static QStringList contentOf(const Database& database) {
    QStringList content;
    for (const char* sql :
         {"SELECT PicInfoID, FolderID, FolderID1, FolderID2, ViewNo, PicFileName, PicFileTitle, ManagedVal, "
          "KeyFlags, "
          "PresentFlags, Place, FlagsPrint1, FlagsXMLExport FROM tPicInfo ORDER BY PicInfoID",
          "SELECT FolderID, ParentID, Level, Namae, ViewNo FROM tPicInfoFolder ORDER BY FolderID",
          "SELECT a.AlbumName, a.CreateDate, a.Enabled, p.vno, p.PicInfoID, p.CommentMode, p.RowInterval "
          "FROM tAlbumInfo a JOIN tAlbumPics p ON p.AlbumID = a.AlbumID ORDER BY a.vno, p.vno",
          "SELECT PicInfoID, ViewNo, Note FROM tPicInfoShootNote ORDER BY ID",
          "SELECT KojiName, KojiNo, NNOrderCode, UseKKOrderCode FROM tManageInfo"})
        content << rows(database, sql);
    return content;
}

class tst_JobSchema : public QObject {
    Q_OBJECT

private slots:
    // Each row gives a way to age a filled job and the format that GetDataVersion must tell before
    // the upgrade.
    void opensToTheSameSchema_data() {
        QTest::addColumn<std::function<void(SampleJob&)>>("age");
        QTest::addColumn<int>("format");
        using Age = std::function<void(SampleJob&)>;
        QTest::newRow("current") << Age([](SampleJob&) {}) << 8;
        for (int format : {7, 6, 5})
            QTest::addRow("format %d", format)
                << Age([=](SampleJob& job) { job.stripToFormat(format); }) << format;
        // The format is still 8 here although columns are gone, so upgrade can't rely on the
        // format alone: it has to look for the columns themselves.
        QTest::newRow("single columns missing") << Age([](SampleJob& job) {
            job.dropColumn("tPicInfo", "FolderID2");
            job.dropColumn("tPicInfo", "FlagsXMLExport");
            job.dropColumn("tManageInfo", "NNOrderCode");
            job.dropColumn("tAlbumPics", "RowInterval");
            job.dropColumn("tPicInfoFolder", "Level");
            // SQLite takes Level and LEVEL for the same column, so the upgrade has nothing to add
            // here. The other spelling stays in the schema, which is why the schemas are compared
            // in lower case.
            job.database().execute("ALTER TABLE tPicInfoFolder ADD COLUMN LEVEL INTEGER DEFAULT 0");
            // A comparison gives 0 or 1 in SQLite: a folder with ParentID 0 gets level 1, one with
            // ParentID 5 gets level 2. These have to be the levels that fill gave, as contentOf
            // compares them with those of the fresh job.
            job.database().execute("UPDATE tPicInfoFolder SET LEVEL = 1 + (ParentID > 0)");
        }) << 8;
    }

    // Two samples are filled alike and only one is aged; after the upgrade it must match the other
    // in schema and content.
    void opensToTheSameSchema() {
        QFETCH(std::function<void(SampleJob&)>, age);
        QFETCH(int, format);
        SampleJob fresh;
        fresh.fill();
        SampleJob job;
        job.fill();
        age(job);
        // The format is checked before the upgrade too; otherwise a sample that wasn't really aged
        // would pass unnoticed.
        QCOMPARE(mdlLXConvKojiDB::GetDataVersion(job.database()), format);

        JobSchema::upgrade(job.database());
        JobSchema::repairFolderIds(job.database());

        QCOMPARE(mdlLXConvKojiDB::GetDataVersion(job.database()), 8);
        QVERIFY(JobSchema::isCurrent(job.database()));
        for (int i = 0; i < 2; ++i) { // the second time nothing is left to do
            QCOMPARE(schemaOf(job.database()).join('\n').toLower(),
                     schemaOf(fresh.database()).join('\n').toLower());
            QCOMPARE(contentOf(job.database()).join('\n'), contentOf(fresh.database()).join('\n'));
            // total_changes counts the rows inserted, updated or deleted through this connection
            // since it was opened, so it has to be asked on the connection that upgrades. An equal
            // count shows that the second run didn't even rewrite a row with the same values.
            const int changes = job.database().number("SELECT total_changes()");
            JobSchema::upgrade(job.database());
            JobSchema::repairFolderIds(job.database());
            QCOMPARE(job.database().number("SELECT total_changes()"), changes);
        }
    }

    void routesKeepTheirRiverCodes() {
        SampleJob job;
        // The routes are inserted out of order, as 13, 11 and 12, so that the order of the new
        // rows can't come from the order of insertion.
        for (int i : {3, 1, 2})
            job.database().insert("tManageRosen",
                                  {{"ID", i + 10}, {"KasenCode", QString::number(i)}, {"vno", i}});
        // The codes are stored before the job is stripped, so it is the upgrade that has to carry
        // them into tManageKasenCode.
        job.stripToFormat(5);
        JobSchema::upgrade(job.database());
        // Route 11 gets the first KasenCodeID although it was inserted second. The vno is 1 in
        // each row, not the 1, 2 and 3 of the routes: it isn't copied from tManageRosen.
        QCOMPARE(rows(job.database(), "SELECT KasenCodeID, RosenID, KasenCode, vno FROM tManageKasenCode"),
                 QStringList({"1|11|1|1", "2|12|2|1", "3|13|3|1"}));
    }

    // Older forms and linked products tell of one route there; deliveries take it from its own tables.
    void theRecordsRouteGetsItsRows() {
        SampleJob job;
        const Database& database = job.database();
        database.insert("tManageInfo", {{"ID", 1},
                                        {"KojiRosen", "○○川"},
                                        {"PlacePSn", "0012"},
                                        {"PlaceMEn", "0003"},
                                        {"PlaceMEm", "5"}});
        // The left joins keep a route that has no row in the other two tables, and ifnull turns
        // its missing code into an empty text, so such a route ends with a bare |.
        const auto routes = [&] {
            return rows(database,
                        "SELECT r.ID, Rosen, PlacePSn, ifnull(k.KasenCode, '') FROM tManageRosen AS r "
                        "LEFT JOIN tManageSokuten AS s ON s.RosenID = r.ID "
                        "LEFT JOIN tManageKasenCode AS k ON k.RosenID = r.ID");
        };
        // Nothing was stripped from this job, yet it isn't current: a route that stands only in
        // tManageInfo is work for the upgrade as well.
        QVERIFY(!JobSchema::isCurrent(database));
        JobSchema::upgrade(database);
        QVERIFY(JobSchema::isCurrent(database));
        QCOMPARE(routes(), QStringList("1|○○川|0012|"));
        // As forms store places: the check of a medium demands their digits.
        QCOMPARE(rows(database, "SELECT PlacePSn, PlacePSm, PlacePEn FROM tManageSokuten"),
                 QStringList("0012|000|"));
        // 0003 and 5 both come to three digits, 003 and 005. PlaceMSn was never given and stays an
        // empty text, without zeros.
        QCOMPARE(rows(database, "SELECT PlaceMSn, PlaceMEn, PlaceMEm FROM tManageKyorihyo"),
                 QStringList("|003|005"));

        // This row hangs on route 1 by its ID. If storeToldRoute deleted the route and made a new
        // one, the code would no longer be found below; so the route has to be renamed in place.
        database.insert("tManageKasenCode", {{"RosenID", 1}, {"KasenCode", "8606040001"}, {"vno", 1}});
        database.execute("UPDATE tManageInfo SET KojiRosen = '△△川'"); // as a linked product does
        JobRecord::storeToldRoute(database);
        QCOMPARE(routes(), QStringList("1|△△川|0012|8606040001"));
    }

    void tellsFormat4() {
        SampleJob job;
        job.stripToFormat(5);
        // Format 5 without this table is what counts as format 4.
        job.database().execute("DROP TABLE tPicInfoDraNote");
        job.close();
        QCOMPARE(mdlLXConvKojiDB::GetDataVersion(job.databaseFile()), 4);
        // No file was made at this path, and the answer is 4 as well; so a 4 doesn't prove that
        // there is a job.
        QCOMPARE(mdlLXConvKojiDB::GetDataVersion(job.databaseFile() + "x"), 4);
    }

    // The upgrade goes in steps that are kept one by one. The step for the routes' codes succeeds
    // and stays, the one for the albums fails and leaves nothing behind, and the next upgrade goes
    // on from there.
    void failedStepKeepsTheStepsBefore() {
        SampleJob job;
        job.fill();
        job.stripToFormat(5);
        // A view in the place of an album table can't be completed.
        job.database().execute("CREATE VIEW tAlbumPics AS SELECT 1 AS AlbumPicID");
        QVERIFY_EXCEPTION_THROWN(JobSchema::upgrade(job.database()), Failure);
        QVERIFY(job.database().hasTable("tManageKasenCode"));
        QVERIFY(!job.database().hasTable("tAlbumInfo")); // else the albums would never be converted
        // With the obstacle gone the same call completes the job: all 7 album photos of the sample
        // arrive, none lost or doubled by the first attempt.
        job.database().execute("DROP VIEW tAlbumPics");
        JobSchema::upgrade(job.database());
        QCOMPARE(job.database().number("SELECT COUNT(*) FROM tAlbumPics"), 7);
    }

    // Formats up to 5 keep albums as slots in tSysLayout, one row for each photo; the upgrade
    // makes albums, pages and photos of them. Each addSlots below is one case.
    void dealsOldAlbumsOutToPages() {
        SampleJob job;
        job.stripToFormat(5);
        const Database& database = job.database();
        // Each character of tops is one slot, and ^ marks a slot that begins a page. The photos'
        // numbers come from the folder: the second slot of folder 12 holds photo 1202.
        const auto addSlots = [&](int folder, int mode, int layout, const QString& name,
                                  const QString& tops) {
            for (int i = 0; i < tops.size(); ++i)
                database.insert("tSysLayout", {{"FolderID", folder},
                                               {"Mode", mode},
                                               {"ViewNo", i + 1},
                                               {"LayoutID", layout},
                                               {"LayoutName", name},
                                               {"PageTop", tops[i] == '^'},
                                               {"PicInfoID", 100 * folder + i + 1}});
        };
        // For slots in folder 0 the mode is the AlbumID here: mode 7 finds this name, while mode 8
        // finds no row and its two slots come to no album.
        database.insert("tSysAlbumInfo", {{"AlbumID", 7}, {"AlbumName", "検査"}, {"vno", 1}});
        // Ten slots, of which the ninth begins a page. After pages of 3 and 4 photos the eighth
        // stands alone on the third page, because the ninth opens the fourth.
        addSlots(0, 7, 4, "", "........^.");
        addSlots(0, 8, 4, "", ".."); // its album is gone
        addSlots(11, 1, 4, "", "."); // a single slot
        addSlots(12, 2, 5, "自作", "....");
        // The first slot is marked as the top of a page, but there is nothing before it to close,
        // so no empty page comes first.
        addSlots(13, 1, 1, "", "^..");
        addSlots(14, 1, 99, "無い", "..");
        JobSchema::upgrade(database);

        // Albums are numbered anew without gaps: 7 becomes 1, and neither the lost album nor the
        // folder with a single slot takes a number.
        QCOMPARE(rows(database, "SELECT AlbumID, AlbumName, FolderID, Mode, Enabled, vno FROM tAlbumInfo"),
                 QStringList({"1|検査|0|0|-1|1", "2||12|2|-1|1", "3||13|1|-1|1", "4||14|1|-1|1"}));
        QCOMPARE(rows(database, "SELECT AlbumID, PageNo, LayoutID, LayoutName, BlankPage FROM tAlbumPage"),
                 QStringList({"1|1|4||0", "1|2|4||0", "1|3|4||0", "1|4|4||0", // 3, 4, 1 and 2 photos
                              "2|1|-1|自作|0", "2|2|-1|自作|0",               // a layout of the user's own
                              "3|1|1||0", "3|2|1||0", "3|3|1||0",             // no page stays empty
                              "4|1|3||0"}));                                  // no such layout
        // The highest vno equals the count, so photos are numbered through the whole album and
        // don't begin again on each page: the ten photos on four pages end at 10.
        QCOMPARE(rows(database, "SELECT AlbumID, COUNT(*), MAX(vno) FROM tAlbumPics GROUP BY AlbumID"),
                 QStringList({"1|10|10", "2|4|4", "3|3|3", "4|2|2"}));
    }

    // ConvertToVersion7 returns a text that tells what went wrong, and an empty one on success. It
    // refuses a missing file and one that is still open elsewhere, here by the sample itself, and
    // leaves the latter at format 6. Despite its name the job is fully current afterwards.
    void convertsAFileOnlyAlone() {
        SampleJob job;
        job.fill();
        job.stripToFormat(6);
        QVERIFY(!mdlLXConvKojiDB::ConvertToVersion7(job.folder() + "/none.lxg").isEmpty());
        QVERIFY(!mdlLXConvKojiDB::ConvertToVersion7(job.databaseFile()).isEmpty());
        QCOMPARE(mdlLXConvKojiDB::GetDataVersion(job.database()), 6);
        job.close();
        QCOMPARE(mdlLXConvKojiDB::ConvertToVersion7(job.databaseFile()), QString());
        QVERIFY(JobSchema::isCurrent(job.database()));
    }

    // Photos' rows are bulky: among 50,000 of them, a question that reads them all takes a tenth of a second.
    void findsPhotosWithoutReadingAll() {
        SampleJob sample;
        const QString count = "EXPLAIN QUERY PLAN SELECT count(*) FROM tPicInfo WHERE ";
        // count(*) asks for no column, so the condition alone decides whether an index is enough.
        // The last condition can't be searched for because of its <>, but an index that holds all
        // three columns can be read through instead of the photos' rows.
        for (const char* condition :
             {"FolderID2 = 1", "PicFileName = 'P'", "FigFileName = 'F'", "ManagedTableID = 1",
              "KeyFlags = '1'", "FolderID1 <> FolderID OR FolderID1 IS NULL OR FolderID2 IS NULL"}) {
            const QString plan = rows(sample.database(), count + condition).join(' ');
            QVERIFY2(plan.contains("COVERING INDEX"), condition);
        }
    }

    // Any other table would be left behind when photos are deleted, renumbered or merged.
    void knowsWhatHangsOnPhotos() {
        // These tables hold a PicInfoID but are dealt with elsewhere. The != below demands that a
        // table is in exactly one of the two lists: a new table with that column fails until it is
        // entered here or in photoTables, and one in both fails too.
        const QStringList others{"tPicInfo", "tAlbumPics", "tSysLayout", "tPicInfoHash"};
        SampleJob job;
        for (const QString& table : job.database().tables())
            if (job.database().hasColumn(table, "PicInfoID"))
                QVERIFY2(others.contains(table) != JobSchema::photoTables().contains(table),
                         qPrintable(table));
    }

    void viewerHasItsOwnColumns() {
        QTemporaryDir place;
        const Database database = Database::create(place.filePath("viewer.dat"));
        JobSchema::createViewer(database);
        // Only the number is given, so both zeros have to come from the defaults of the columns;
        // without those, rows would show (Null).
        database.insert("tPicInfo", {{"PicInfoID", 1}});
        QCOMPARE(rows(database, "SELECT Viewflag, pickout FROM tPicInfo"), QStringList("0|0"));
    }
};

QTEST_GUILESS_MAIN(tst_JobSchema)
#include "tst_JobSchema.moc"
