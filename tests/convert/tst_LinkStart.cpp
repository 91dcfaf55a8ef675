// Starts by linked products: which job they mean, and what its record holds then.
#include "CommandBars.h"
#include "FolderOutline.h"
#include "InstallFolder.h"
#include "JobSchema.h"
#include "LinkImports.h"
#include "LinkStart.h"
#include "Masters.h"
#include "Messages.h"
#include "Options.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "ReadableCopy.h"
#include "basRegCtrl2.h"
#include "frmMain.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QDirIterator>
#include <QTest>

// Starts the program as linked products do, by command line switches and on copies of their data,
// and reads from the job's database what has arrived. init() lays the samples out in a new
// temporary folder before each test function, and m_answers replies to messages and records them
// in m_told. The tests of a whole start go through LinkStart::Open with a frmMain, while those of
// the import alone call LinkImports on databases they have made or altered. Both end in queries on
// the job.
class tst_LinkStart : public QObject {
    Q_OBJECT

    std::unique_ptr<QTemporaryDir> m_place;
    // The texts of the messages in the order they came. init() empties it, so its size is the
    // number of messages in the current test.
    QStringList m_told;
    // Stays in force for the life of the test object. It is declared after m_told because its
    // function writes there.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        // Default folders aren't wanted; the conversion is.
        return message.title == u"既定フォルダの追加" ? QMessageBox::No : QMessageBox::Yes;
    }};

    // Needs init() to have made m_place.
    QString in(const QString& path) const { return m_place->filePath(path); }

    // The portal's own database tells where its jobs lie, in a text that is filled up with blanks.
    void bringPortal() {
        const QString file = in("portal/トランザクション情報.mdb");
        QByteArray bytes = Paths::readFile(file);
        // The raw bytes of the text, two for each UTF-16 unit, as the search in the file needs
        // them.
        const auto utf16 = [](const QString& text) {
            return QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
        };
        const QString stored = "\"/tmp/lumidex-portal\\\"";
        const qsizetype place = bytes.indexOf(utf16(stored));
        // Also catches -1, the result when the text isn't found.
        QVERIFY(place > 0);
        // Blanks fill a shorter path up to the length of the old text, so that no rest of that
        // stays behind. A longer one runs on into the blanks that follow.
        const QByteArray path = utf16(in("portal").leftJustified(stored.size(), ' '));
        // Takes out as many bytes as it puts in, so the file keeps its size and nothing behind the
        // text moves.
        bytes.replace(place, path.size(), path);
        Paths::writeFile(file, bytes);
        // Stored in quotes and with a closing backslash, the same form as in the database.
        basRegCtrl2::WriteRegValue(basRegCtrl2::HKEY_LOCAL_MACHINE, "Software\\ＮＥＣソフト\\SweetCALS\\1.0",
                                   "MdbPath", '"' + in("portal") + "\\\"");
    }

private slots:
    // Runs once before the test functions. The shipped files must be in the user's folder before
    // Reload() is called.
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void init() {
        m_told.clear();
        // Replacing the pointer deletes the folder of the test before. Tests cut, delete and add
        // files here, so each needs fresh copies.
        m_place = std::make_unique<QTemporaryDir>();
        const QString links = QFINDTESTDATA("../support/jet/links");
        QDirIterator file(links, QDir::Files, QDirIterator::Subdirectories);
        while (file.hasNext()) {
            // Keeps the subfolders: links/plan/ZTPlan.ztp becomes plan/ZTPlan.ztp in the temporary
            // folder.
            const QString target = in(QDir(links).relativeFilePath(file.next()));
            QDir().mkpath(QFileInfo(target).path());
            Paths::copyFile(file.filePath(), target, Paths::Durability::Cached);
        }
    }

    void switchesAreWholeArguments_data() {
        QTest::addColumn<QStringList>("arguments");
        QTest::addColumn<int>("mode");
        QTest::addColumn<QString>("job");
        const auto row = [](const char* line, LinkMode mode, const char* job) {
            // Splits at each blank, as a command line does. The line also serves as the name of
            // the row.
            QTest::newRow(line) << QString(line).split(u' ') << int(mode) << QString(job);
        };
        // Contains "/sk" and "/clc" but is a path, so no switch may be found in it.
        row("/home/skano/clc", LinkMode::None, "");
        // Switches count in either case. This one names a folder, and the job is the Photo.lxg in
        // it.
        row("/sk /home/skano", LinkMode::Sekou, "/home/skano/Photo.lxg");
        // Arrives as three arguments, "/SK", "/a" and "b/c", and the path has to be put together
        // again.
        row("/SK /a b/c", LinkMode::Sekou, "/a b/c/Photo.lxg");
        // Here the switch names the file itself, so nothing is appended, and the quotes are
        // dropped.
        row("/CLC \"/a b/Photo.dt\"", LinkMode::HestrelKoji, "/a b/Photo.dt");
        row("/CLD /a/Photo.dt", LinkMode::HestrelGyomu, "/a/Photo.dt");
        row("/P /SK /a", LinkMode::Sekou, "/a/Photo.lxg"); // the portal isn't here
        row("/TRL", LinkMode::None, "");
    }

    void switchesAreWholeArguments() {
        QFETCH(QStringList, arguments);
        const LinkStart::Link link = LinkStart::ParseCommandLine(arguments);
        QTEST(int(link.mode), "mode");
        QTEST(link.job, "job");
    }

    void jobsGetTheirRecord_data() {
        QTest::addColumn<QString>("command"); // %1 is the folder with the products' data
        QTest::addColumn<QString>("sql");
        QTest::addColumn<QString>("value");
        const auto row = [](const char* command, const char* sql, const char* value) {
            // The query is part of the row's name because some commands occur more than once.
            QTest::addRow("%s %s", command, sql) << QString(command) << QString(sql) << QString(value);
        };
        // Joins several columns into one text to compare them at once. In SQLite a single NULL
        // would turn the whole of it into NULL, so this also shows that each column is filled.
        row("/SK %1/plan", "SELECT KojiName || KojiBegin || OrderName3 FROM tManageInfo",
            "髙崎川　護岸工事 （その①）20080602高崎河川国道事務所");
        // Each entry is the ID, the name and the length without a gap: "3No.2+12.552.5" is 3,
        // No.2+12.5 and 52.5, that is the 40.0 of No.2 plus 12.5.
        row("/SK %1/plan", "SELECT group_concat(ID || Namae || AddLength, ' ') FROM tSysSokuten",
            "1No.00.0 2No.240.0 3No.2+12.552.5");
        row("/P 12", "SELECT KojiName || KojiNendo || KojiPlace || CompName FROM tManageInfo",
            "髙崎川護岸災害復旧工事　①2008群馬県高崎市宮前町地内株式会社榛名﨑組");
        row("/P 12", "SELECT Rosen || PlacePSn FROM tManageRosen, tManageSokuten", "髙崎川0012");
        // The number may follow the switch without a blank. "1131" reads as one address, highest
        // vno 1, three rows in tManageKosyu and PortalFile 1.
        row("/P12",
            "SELECT (SELECT count(*) || max(vno) FROM tManageAddr) || (SELECT count(*) FROM tManageKosyu) "
            "|| PortalFile FROM tSYSINFO",
            "1131");
        // The inner query sorts because group_concat takes the rows as they come. The join shows
        // that each code hangs on its own route.
        row("/CLC %1/hestrel-works/Photo.dt",
            "SELECT group_concat(Rosen || ' ' || KasenCode, ', ') FROM (SELECT * FROM tManageKasenCode c "
            "JOIN "
            "tManageRosen r ON r.ID = c.RosenID ORDER BY r.ID)",
            "国道17号 8303040001, 国道18号　髙架 8303040002");
        // Of the five types asked for, 9 must be absent.
        row("/CLC %1/hestrel-works/Photo.dt",
            "SELECT group_concat(DataType) FROM (SELECT DataType FROM tSYSOPTION WHERE DataType IN (2, 4, 9, "
            "10, 11) "
            "ORDER BY DataType)",
            "2,4,10,11");
        row("/CLC %1/hestrel-works-old/Photo.dt", "SELECT count(*) > 0 FROM tPicInfo", "1");
        row("/CLD %1/hestrel-engagement/Photo.dt",
            "SELECT GyomuName || GyomuOrderCode || DataType || OrderCode FROM tManageInfo",
            "髙松橋　橋梁詳細設計業務123456782");
    }

    void jobsGetTheirRecord() {
        QFETCH(QString, command);
        QFETCH(QString, sql);
        // Covers "/P 12" and "/P12" alike. The portal has to be in place before the program
        // starts.
        if (command.startsWith("/P")) bringPortal();
        // replace() changes command itself. The switch at its front stays, so the later checks on
        // it still hold.
        const QStringList arguments = command.replace("%1", m_place->path()).split(u' ');
        // The first start makes the job and the second one meets it again. The values must be the
        // same, and there must still be only one record.
        for (int start = 1; start <= 2; ++start) {
            frmMain main;
            // On failure the messages told so far are printed, since they say why the start was
            // refused.
            QVERIFY2(LinkStart::Open(main.commands, arguments), qPrintable(m_told.join('\n')));
            QVERIFY(!main.session.database().IsReadOnly());
            QTEST(main.session.database().GetConnection().text(sql), "value");
            QCOMPARE(main.session.database().GetConnection().number("SELECT count(*) FROM tManageInfo"), 1);
            // Most linked jobs can't have a standard chosen.
            const StandardSettings standard = main.session.database().GetStandardSettings();
            QVERIFY(standard.Photo != 0);
            // IndexD is set only for an engagement, which is what /CLD brings.
            QCOMPARE(standard.IndexD != 0, command.startsWith("/CLD"));
            QCOMPARE(main.atbMain->caption("IDM_ADD_TAIKEI").startsWith("ポータルの大系の追加"),
                     command.startsWith("/P"));
            main.close();
        }
        Masters::RefreshFolderMasterPath();
    }

    void plansWithoutASecondNameHaveTheFirst() {
        const Database plan = Database::create(in("plan.db")), job = Database::create(in("job.db"));
        plan.execute("CREATE TABLE tKojiOutline (KojiName1, KojiName2)");
        // In SQL a text joined with NULL is NULL, so a plain join of both names would lose the
        // first one as well.
        plan.execute("INSERT INTO tKojiOutline VALUES ('護岸工事', NULL)");
        JobSchema::create(job);
        LinkImports::ImportSekouPlanData(plan, job, false);
        QCOMPARE(job.text("SELECT KojiName FROM tManageInfo"), "護岸工事");
    }

    // Each column and each table was missing in some file: the rest comes over, and lost stations are told.
    void filesVary_data() {
        QTest::addColumn<QString>("file");
        QTest::newRow("plan") << "plan/ZTPlan.ztp";
        QTest::newRow("works") << "hestrel-works/index.dt";
        QTest::newRow("engagement") << "hestrel-engagement/design.dt";
    }

    void filesVary() {
        QFETCH(QString, file);
        // Gives the altered copies a database to start from. The sample file itself isn't changed.
        const ReadableCopy sample(in(file));
        const Database& tables = sample.database();
        const Database job = Database::create(in("made.db"));
        JobSchema::create(job);
        // Applies the changes, separated by semicolons, to a new copy, imports that, and returns
        // four row counts and the names of what was missing, with commas between them.
        const auto imported = [&](const QString& changes) {
            QFile::remove(in("changed.db"));
            QFile::copy(tables.path(), in("changed.db"));
            const Database source = Database::open(in("changed.db"));
            // Neither is committed, so both roll back when the lambda ends. That leaves job empty
            // for the next run, and counts can't add up from one run to another.
            const Transaction changed(source), tried(job); // both are undone
            for (const QString& change : changes.split(u';'))
                source.execute(change);
            const QStringList missing =
                file.startsWith("plan")
                    ? LinkImports::ImportSekouPlanData(source, job, true)
                    : LinkImports::ImportHestrelData(source, job, file.contains("engagement"));
            const auto count = [&](const char* table) {
                return QString::number(job.number(QString("SELECT count(*) FROM ") + table));
            };
            return QStringList{count("tManageInfo"), count("tManageRosen"), count("tManageKasenCode"),
                               count("tSysSokuten"), missing.join(u' ')}
                .join(u',');
        };
        // Changes nothing, so this is the result of the complete file, with which the others are
        // compared.
        const QString whole = imported("SELECT 1");
        // What is counted here follows from these.
        const QStringList telling{"KasenName", "DeleteCheck", "RosenID"};
        const QString routes = file.contains("works") ? "tKOJI_ROSENINFO" : "tGYOMU_ROSEN";
        for (const QString& table : tables.tables()) {
            for (const QString& column : tables.columns(table)) {
                const QString counts =
                    imported(QString("ALTER TABLE %1 DROP COLUMN %2").arg(table, Database::quoted(column)));
                // For the columns that decide the counts, and for the routes, it is enough that
                // the import gets through.
                if (!telling.contains(column) && table != routes)
                    QVERIFY2(counts == whole, qPrintable(table + '.' + column + ' ' + counts));
            }
            // The counts may differ without a table, so the result is dropped. What matters is
            // that nothing is thrown.
            imported("DROP TABLE " + table);
        }
        if (file.startsWith("plan")) {
            // Without tNo no station arrives, and the list of missing things names them.
            QVERIFY(imported("DROP TABLE tNo").endsWith(",0,測点"));
            return;
        }
        // Codes name their route by its key, whatever that is called, or by its place.
        QCOMPARE(imported("ALTER TABLE " + routes + " RENAME COLUMN ID TO RosenID"), whole);
        // Replaces each key by the place of its route: with the IDs 3, 7 and 9, a code for 7
        // becomes 2. This must come before ID is dropped, because the place is counted from it.
        QCOMPARE(
            imported(
                QString("UPDATE %1_KASENCODE SET RosenID = (SELECT count(*) FROM %2 WHERE ID <= RosenID);"
                        "ALTER TABLE %2 DROP COLUMN ID")
                    .arg(file.contains("works") ? routes : "tGYOMU_ROSENINFO", routes)),
            whole);
    }

    // What it corrects or takes back mustn't be delivered; what the user has added stays.
    void routesFollowThePortal() {
        const Database portal = Database::create(in("portal.db")), job = Database::create(in("job.db"));
        // These tables have nothing but the number column, so the import also has to manage
        // without the others.
        for (const char* table : {"物件管理１", "会社マスタ", "物件付加情報"})
            portal.execute(QString("CREATE TABLE \"%1\" (\"物件ＮＯ\")").arg(table));
        portal.execute("CREATE TABLE \"物件管理３\" (\"物件ＮＯ\", \"C_路線水系名\", \"起点側測点_n\")");
        portal.execute("INSERT INTO \"物件管理３\" VALUES (12, NULL, NULL)");
        JobSchema::create(job);
        // Writes route and station into the portal's row, imports again into the same job and
        // lists its routes by ID. A route without stations shows "-".
        const auto told = [&](const QVariant& route, const QVariant& station) {
            portal.execute("UPDATE \"物件管理３\" SET \"C_路線水系名\" = ?, \"起点側測点_n\" = ?",
                           {route, station});
            LinkImports::ImportPortalData(portal, 12, job);
            return job.text("SELECT group_concat(Rosen || ' ' || ifnull(places, '-'), ', ') FROM "
                            "(SELECT Rosen, (SELECT group_concat(PlacePSn, ' ') FROM tManageSokuten "
                            "WHERE RosenID = r.ID) AS places FROM tManageRosen AS r ORDER BY r.ID)");
        };
        QCOMPARE(told("利根川", "12"), "利根川 0012");
        // The station that was corrected takes the place of the old one; 0012 mustn't remain
        // beside it.
        QCOMPARE(told("利根川", "13"), "利根川 0013");
        // A station of the user's own, on the route that came from the portal.
        job.insert("tManageSokuten", {{"PlacePID", 2}, {"RosenID", 1}, {"vno", 2}, {"PlacePSn", "0040"}});
        // The route gets its new name and keeps the user's 0040, while the portal's own station
        // goes. The second round shows that repeating the import changes nothing.
        for (int start = 1; start <= 2; ++start)
            QCOMPARE(told("烏川", {}), "烏川 0040");
        QCOMPARE(told("烏川", "14"), "烏川 0014 0040");
        job.execute("DELETE FROM tManageSokuten WHERE PlacePSn = '0040'");
        // A route of the user's own. It must survive when the portal's route and its station 0014
        // are taken back.
        job.insert("tManageRosen", {{"ID", 2}, {"vno", 2}, {"Rosen", "碓氷川"}});
        for (int start = 1; start <= 2; ++start)
            QCOMPARE(told({}, {}), "碓氷川 -");
        // The record now names the user's route, and the import mustn't take it for the portal's
        // and remove it.
        job.execute("UPDATE tManageInfo SET KojiRosen = '碓氷川'"); // as the editor stores it
        QCOMPARE(told({}, {}), "碓氷川 -");
        // The portal's route comes back beside the user's and is listed first, so its ID is below
        // 2.
        QCOMPARE(told("烏川", {}), "烏川 -, 碓氷川 -");
    }

    // The linked product owns the record of its own job; the others are the user's.
    void otherJobsRecordsArentLocked() {
        frmMain main;
        QVERIFY(LinkStart::Open(main.commands, {"/SK", in("plan")}));
        const auto isOpen = [&] {
            bool enabled = false;
            // Queued before the command, which doesn't return while the editor is open. The timer
            // fires in the editor's own event loop, reads the state of the button and closes the
            // editor, which lets run() return.
            QTimer::singleShot(0, &main, [&] {
                QWidget* editor = QApplication::activeModalWidget();
                enabled = editor->findChild<QWidget*>("cmdOK")->isEnabled();
                editor->close();
            });
            main.commands.run("IDM_KOJIINFO");
            return enabled;
        };
        QVERIFY(!isOpen());
        const QString other = in("other/Photo.lxg");
        QDir().mkpath(in("other"));
        // The same job in another place, so only where it lies can make the difference. The folder
        // is made first because QFile::copy doesn't create it.
        QVERIFY(QFile::copy(in("plan/Photo.lxg"), other));
        QVERIFY(main.session.open(other));
        QVERIFY(isOpen());
        Masters::RefreshFolderMasterPath();
    }

    void damagedSourcesSaySo() {
        const QString plan = in("plan/ZTPlan.ztp");
        // Keeps only the first 60000 bytes: the file is there but can't be read as a whole, unlike
        // the missing one further down.
        Paths::writeFile(plan, Paths::readFile(plan).first(60000));
        frmMain main;
        QVERIFY(!LinkStart::Open(main.commands, {"/SK", in("plan")}));
        QVERIFY2(m_told.size() == 1 && m_told[0].contains("壊れて"), qPrintable(m_told.join('\n')));
        // A start that fails leaves no job behind, which a later start would take for a finished
        // one.
        QVERIFY(!QFile::exists(in("plan/Photo.lxg")));
        // The window must not go on as if it had been started by the linked product.
        QVERIFY(main.commands.state.linkMode == LinkMode::None);
        m_told.clear();
        QVERIFY(!LinkStart::Open(main.commands, {"/CLC", in("nowhere/Photo.dt")}));
        // A missing file is also told, and just once.
        QCOMPARE(m_told.size(), 1);
    }

    void thePlansFoldersComeIn() {
        Options::store(Option::AutoConvertNoMessage, 1); // of names that didn't conform
        frmMain main;
        QVERIFY(LinkStart::Open(main.commands, {"/SK", in("plan")}));
        QVERIFY(main.atbMain->isEnabled("IDM_IMPORT_SEKOU"));
        // Reads the folders from the job's database at each call, so that it sees what the last
        // import stored.
        const auto folders = [&] { return FolderOutlines::ofJob(main.session.database().GetConnection()); };
        QStringList outlines;
        // The second import meets the folders of the first and mustn't add them again.
        for (int run = 1; run <= 2; ++run) {
            main.commands.run("IDM_IMPORT_SEKOU");
            QCOMPARE(m_told.last(), "データからフォルダを追加しました。");
            const FolderOutline job = folders();
            QCOMPARE(job.folders.size(), 1);
            const FolderOutline works = job.folders[0].folders[0];
            QCOMPARE(works.name, "施工状況写真");
            QStringList names;
            for (const FolderOutline& type : works.folders)
                names << type.name + QString::number(type.count());
            // Each name is followed by the number of folders below it, so "根固め工0" is a type
            // without any.
            QCOMPARE(names, QStringList({"河川土工3", "法覆護岸工2", "根固め工0"}));
            // The 8 are the three types and the 3 + 2 + 0 folders below them. The total of 19 is
            // the same after both runs.
            QCOMPARE(job.count(), 3 + 2 * 8);
        }
        Masters::RefreshFolderMasterPath();
        // The job stays open while its plan disappears, so the command has to look for the file
        // anew and say that it isn't found.
        QFile::remove(in("plan/ZTPlan.ztp"));
        main.commands.run("IDM_IMPORT_SEKOU");
        QVERIFY(m_told.last().contains("見つかりません"));
    }
};

QTEST_MAIN(tst_LinkStart)
#include "tst_LinkStart.moc"
