// Trees of folder names on their way between jobs, registered structures and files.
#include "DefaultFolders.h"
#include "Failure.h"
#include "JobFolders.h"
#include "ProjectDatabase.h"
#include "RegisteredFolders.h"
#include "SampleJob.h"
#include "Text.h"

#include <QtTest>

class tst_FolderOutline : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // Declared after m_sample, so it is destroyed first.
    std::unique_ptr<ProjectDatabase> m_job;

    // The sample gives up its own connection before the job opens the same file. The standard is
    // set after opening, because it belongs to the open job.
    void openJob(const StandardSettings& standard = {22, 0, 17}) {
        m_sample->close();
        QVERIFY(m_job->OpenProjectFile(m_sample->databaseFile()));
        m_job->SetStandardSettings(standard);
    }

    // "工事(土工 舗装工)"
    static QString text(const FolderOutline& outline) {
        // Shows names and nesting only. Levels that were skipped don't appear, so tests about
        // levels ask the database instead.
        QStringList folders;
        for (const FolderOutline& folder : outline.folders)
            folders << folder.name + (folder.folders.isEmpty() ? "" : '(' + text(folder) + ')');
        return folders.join(' ');
    }

    // One folder inside the other, named by level: a depth of 3 gives 1(2(3)).
    static FolderOutline chain(int depth) {
        FolderOutline outline;
        QStringList path;
        for (int level = 1; level <= depth; ++level)
            path << QString::number(level);
        outline.at(path);
        return outline;
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
    }
    // Runs after a failed test as well, so the job is closed before init replaces the sample below
    // it.
    void cleanup() { m_job->CloseProjectDatabase(false); }

    void joinsWhatAJobHas() {
        const int top = m_sample->addFolder("工事");
        m_sample->addFolder("RC橋脚工", top);
        openJob();
        FolderOutline wanted;
        wanted.at({"工事", "ｒｃ橋脚工", "鉄筋"}); // wide letters become narrow, their case doesn't matter
        wanted.at({"工事", "土工"});
        // A path with a blank name adds nothing, not even the folder below it.
        wanted.at({" ", "nowhere"});
        const FolderOutlines::Added added = FolderOutlines::addTo(*m_job, wanted);
        // The folder that was there keeps the job's spelling, RC橋脚工, and the new one goes below
        // it.
        QCOMPARE(text(FolderOutlines::ofJob(m_job->GetConnection())), "工事(RC橋脚工(鉄筋) 土工)");
        // Only 鉄筋 and 土工 are new; 工事 and RC橋脚工 were found and joined.
        QCOMPARE(added.count, 2);
        QCOMPARE(added.last, JobFolders::FindChild(m_job->GetConnection(), top, "土工"));
        QVERIFY(!added.changes.isEmpty());
        // Adding the same tree again finds all of it, so nothing is doubled.
        QCOMPARE(FolderOutlines::addTo(*m_job, wanted).count, 0);
    }

    // A medium whose photos lack 工種 and 種別 makes a folder of the fifth level below 写真区分.
    void foldersKeepTheirLevel() {
        const int photos = m_sample->addFolder("施工状況写真", m_sample->addFolder("工事"));
        m_sample->addFolder("足場", photos);
        // By its place in the tree 足場 would be on level 3. The outline must carry the gap, or the
        // folder would come back as level 3 once the table has been emptied.
        m_sample->database().execute("UPDATE tPicInfoFolder SET Level = 5 WHERE Namae = '足場'");
        const FolderOutline tree = FolderOutlines::ofJob(m_sample->database());
        m_sample->database().execute("DELETE FROM tPicInfoFolder");
        openJob();
        FolderOutlines::addTo(*m_job, tree);
        QCOMPARE(m_job->GetConnection().text("SELECT group_concat(Namae || Level) FROM tPicInfoFolder"),
                 "工事1,施工状況写真2,足場5");
    }

    void stopsBelowTheDeepestLevel() {
        const int top = m_sample->addFolder("工事");
        openJob();
        // The top folder is on level 1, so ten more would reach level 11, which is too deep, while
        // nine end at level 10. The failed attempt leaves none of its folders behind.
        QVERIFY_THROWS_EXCEPTION(Failure, FolderOutlines::addTo(*m_job, chain(10), top));
        QCOMPARE(text(FolderOutlines::ofJob(m_job->GetConnection())), "工事");
        QCOMPARE(FolderOutlines::addTo(*m_job, chain(9), top).count, 9);
    }

    // Nothing is cut off when a new job gets its folders.
    void defaultFoldersConformToTheirStandard() {
        openJob();
        for (const StandardSettings& standard : {StandardSettings{22, 0, 17},
                                                 {20, 0, 17},
                                                 {0, 17, 17},
                                                 {5, 0, 10},
                                                 {5, 0, 7},
                                                 {5, 0, 8},
                                                 {5, 0, 12},
                                                 {5, 0, 16},
                                                 {5, 0, 3}}) {
            m_job->SetStandardSettings(standard);
            const FolderOutline folders = DefaultFolders::For(standard);
            // conformed would alter names that break the standard, so equal texts mean that the
            // default folders already keep to it.
            QCOMPARE(text(FolderOutlines::conformed(*m_job, folders)), text(folders));
        }
    }

    void structuresAreKept() {
        QTemporaryDir place;
        const Database master = Database::create(place.filePath("Registf.dat"));
        master.execute("CREATE TABLE tFolder (FolderID INTEGER, RegistID INTEGER, Level INTEGER, "
                       "ParentID INTEGER, Namae TEXT COLLATE LETTERS, ViewNo INTEGER)");

        FolderOutline structure{"橋梁"};
        structure.at({"A", "A1"});
        structure.at({"A", "A2"});
        structure.at({"B", "B1"});
        const int id = RegisteredFolders::save(master, structure);
        // Each entry is level, name and ViewNo. The structure itself is level 0, and ViewNo counts
        // through a whole level across parents: B1 comes after A1 and A2 and so gets 3.
        QCOMPARE(master.text("SELECT group_concat(Level || Namae || ViewNo, ' ') FROM tFolder"),
                 "0橋梁0 1A1 2A11 2A22 1B2 2B13");
        QVERIFY(RegisteredFolders::read(master, id) == structure);

        // The gap must survive storing, since the outlines are compared with it. Saving under an
        // existing ID replaces that structure and returns the same ID.
        structure.at({"C", "C1"}).skipped = 2; // a job's photos lacked levels
        QCOMPARE(RegisteredFolders::save(master, structure, id), id);
        QVERIFY(RegisteredFolders::read(master, id) == structure);
        // Without an ID this would be a second structure of the same name, which is refused.
        QVERIFY_THROWS_EXCEPTION(Failure, RegisteredFolders::save(master, {"橋梁"}));
        // Eleven levels below the name are too many. The structure stored under this ID must still
        // be whole after the failure.
        const FolderOutline tooDeep = {"深い", chain(11).folders};
        QVERIFY_THROWS_EXCEPTION(Failure, RegisteredFolders::save(master, tooDeep, id));
        QVERIFY(RegisteredFolders::read(master, id) == structure);

        RegisteredFolders::remove(master, id);
        QVERIFY(!RegisteredFolders::read(master, id));
        QVERIFY(RegisteredFolders::list(master).isEmpty());
    }

    void structuresTravelAsFiles() {
        // The names hold what the file format itself uses: quotes, commas, and a number with a dot
        // like the depth before each name.
        FolderOutline structure{"\"新\", 旧"};
        structure.at({"工事", "1.2 管,継手", "5\"管"});
        structure.at({"工事", "\"a\",b"});
        structure.at({"測量"});
        const QByteArray file = RegisteredFolders::toFile(structure);
        // Lines carry depth, dot and name in CP932 and end in CR LF. The structure's own name has
        // depth 1, so its top folders have depth 2.
        QVERIFY(file.contains("\r\n2." + Text::toCp932(u"工事") + "\r\n"));
        QVERIFY(RegisteredFolders::fromFile(file) == structure);
    }

    void readsFilesOfOthers_data() {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("folders");
        const QString heading = ";REGISTRY folder File Ver 1.0A\r\n;Make: 2024/1/5\r\n\r\nX\r\n";
        // A comma without quotes belongs to the name here, as no line ends in a separator.
        QTest::newRow("bare comma") << heading + "1.X\r\n2.管,継手\r\n2.B\r\n"
                                    << "管,継手 B";
        for (const char column : {',', '\t'}) {
            QString table = heading + "1.X\r\n2.A\r\n\"3.管,継手\"\r\n2.B\r\n";
            // Ends each line with the separator, as a table with a second column does, and puts a
            // note into that column for A. The note must not become part of the name.
            table.replace("\r\n", column + QString("\r\n"))
                .replace("2.A" + QString(column), "2.A" + QString(column) + "メモ");
            QTest::addRow("spreadsheet %d", column) << table << "A(管,継手) B";
        }
        // A line without a depth counts as a folder beside the one before it, as C does after B.
        // Before the line of depth 1 it is dropped, as are blank lines at the end.
        QTest::newRow("without a depth") << heading + "A\r\n1.X\r\n2.B\r\nC\r\n\r\n"
                                         << "B C";
        // Depth 4 straight after depth 1 has no parent, so "lost" is left out and reading goes on
        // with the next line.
        QTest::newRow("depth left out") << heading + "1.X\r\n4.lost\r\n2.B\r\n3.C\r\n2.D\r\n"
                                        << "B(C) D";
        QTest::newRow("older") << ";Zentrova Lumidex Version 3.0\r\n\r\n\r\nX\r\n1.X\r\n2.A\r\n"
                               << "A";
        // Without a heading the file isn't taken for a structure at all, so the result is empty.
        QTest::newRow("another") << "1.X\r\n2.A\r\n"
                                 << "";
    }
    void readsFilesOfOthers() {
        QFETCH(QString, file);
        const auto structure = RegisteredFolders::fromFile(Text::toCp932(file));
        // No structure and one without folders give the same empty text here; the name is checked
        // only if there is a structure.
        QTEST(structure ? text(*structure) : QString(), "folders");
        if (structure) QCOMPARE(structure->name, "X");
    }
};

QTEST_MAIN(tst_FolderOutline)
#include "tst_FolderOutline.moc"
