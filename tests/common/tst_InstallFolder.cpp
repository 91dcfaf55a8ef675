// What ships reaches the user's folder; what the user changed stays.
#include "Failure.h"
#include "InstallFolder.h"
#include "Paths.h"
#include "TableDefinition.h"

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class tst_InstallFolder : public QObject {
    Q_OBJECT

private slots:
    // Follows two files through three updates: one that the user edits and one that he leaves
    // alone.
    void shippedFilesAreRenewedUnlessTheUserChangedThem() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        write(shipped + "/Data/PicInfo.dat", "master 1", 1);
        write(shipped + "/Help/index.htm", "help 1", 1);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "master 1");
        QCOMPARE(read(installed + "/Help/index.htm"), "help 1");

        // The user's edit is older than the next shipped version and stays all the same: what
        // counts is that the file differs from what was installed, not which one is newer.
        write(installed + "/Data/PicInfo.dat", "the user's", 2);
        write(shipped + "/Data/PicInfo.dat", "master 22", 3);
        write(shipped + "/Help/index.htm", "help 22", 3);
        write(shipped + "/Help/new.htm", "new", 3);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "the user's");
        QCOMPARE(read(installed + "/Help/index.htm"), "help 22");
        QCOMPARE(read(installed + "/Help/new.htm"), "new");

        // A deleted file isn't taken for a change by the user; it comes back in the version that
        // ships now.
        QVERIFY(QFile::remove(installed + "/Data/PicInfo.dat"));
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "master 22");
    }

    // As copying a home folder to a new computer may leave it.
    void filesWithoutTheirTimesAreRenewed() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        for (const char* name : {"/help", "/words"})
            write(shipped + name, "1", 1);
        InstallFolder::update(shipped, installed);
        // The same content with another time: the file still counts as unchanged and is renewed.
        // The one below has the same size and time but other content, so the time alone can't
        // decide.
        write(installed + "/help", "1", 5);
        write(installed + "/words", "2", 5); // by the user
        for (const char* name : {"/help", "/words"})
            write(shipped + name, "3", 3);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/help"), "3");
        QCOMPARE(read(installed + "/words"), "2");
    }

    // Without its record a file counts as the user's, unless it is just what ships.
    void aLostRecordLosesNoWork() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        write(shipped + "/a", "1", 1);
        write(shipped + "/b", "1", 1);
        InstallFolder::update(shipped, installed);
        write(installed + "/b", "mine", 2);
        // Removes the record of what was installed. The next update has to build it anew by
        // comparing: a equals the shipped file, b doesn't.
        QVERIFY(QFile::remove(installed + "/.shipped"));
        InstallFolder::update(shipped, installed);

        write(shipped + "/a", "22", 3);
        write(shipped + "/b", "22", 3);
        InstallFolder::update(shipped, installed);
        // The rebuilt record works for later versions, so a is renewed as if nothing had been
        // lost.
        QCOMPARE(read(installed + "/a"), "22");
        QCOMPARE(read(installed + "/b"), "mine");
    }

    void aChangedMasterGetsNewTablesAndColumns() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        QVERIFY(QDir().mkpath(shipped));
        const Table words{"tWord", {Column::Long("ID"), Column::Text("Name")}, "ID", {}};
        // Builds a new master with the given tables, each holding one row with ID 1 and the given
        // word, and dates it to the given day.
        const auto ship = [&](const QList<Table>& tables, const QString& word, int day) {
            QFile::remove(shipped + "/words.dat");
            const Database master = Database::create(shipped + "/words.dat");
            for (const Table& table : tables) {
                table.create(master);
                master.insert(table.name, {{"ID", 1}, {"Name", word}});
            }
            setTime(shipped + "/words.dat", day);
        };
        ship({words}, "側溝", 1);
        InstallFolder::update(shipped, installed);
        Database own = Database::open(installed + "/words.dat");
        // This row makes the installed file the user's own, so it can't simply be replaced by the
        // next master.
        own.insert("tWord", {{"ID", 2}, {"Name", "擁壁"}});

        Table longer = words;
        // Both new columns have a default, which the rows that are already there must receive.
        longer.columns << Column::Text("Kana", 255, "-") << Column::Long("ViewNo", 7);
        ship({longer, {"tPlace", words.columns, "ID", {"Name"}}}, "新しい語", 2);
        InstallFolder::update(shipped, installed);
        // Both old rows get "-" and 7. The new master's word for ID 1 doesn't replace 側溝, because
        // rows of an existing table stay the user's.
        QCOMPARE(own.text("SELECT group_concat(Name || Kana || ViewNo) FROM tWord"), "側溝-7,擁壁-7");
        // A table that the user didn't have comes along with its rows.
        QCOMPARE(own.text("SELECT Name FROM tPlace"), "新しい語");

        // Only once: the user may do with them what he wants.
        own.execute("DROP TABLE tPlace");
        // Nothing new has shipped since the last update, so the dropped table must not return.
        InstallFolder::update(shipped, installed);
        QVERIFY(!own.hasTable("tPlace"));
    }

    void aDamagedMasterIsRepaired_data() {
        QTest::addColumn<int>("size");
        QTest::addColumn<QString>("words");
        QTest::newRow("empty") << 0 << "側溝";
        // Seven bytes are less than the header of a database file, so nothing can be recovered and
        // only the shipped word is there afterwards.
        QTest::newRow("no database") << 7 << "側溝";
        // Keeps the first 8192 bytes, from which both words can still be read, the user's own
        // included.
        QTest::newRow("cut off") << 2 * 4096 << "側溝,擁壁";
    }

    void aDamagedMasterIsRepaired() {
        QFETCH(int, size);
        QFETCH(QString, words);
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        QVERIFY(QDir().mkpath(shipped));
        const QList<Column> columns{Column::Long("ID"), Column::Text("Name")};
        {
            // The block ends the connection, so the master is closed before update reads it.
            const Database master = Database::create(shipped + "/words.dat");
            for (const char* name : {"tWord", "tPlace"})
                Table{name, columns, "ID", {}}.create(master);
            master.insert("tWord", {{"ID", 1}, {"Name", "側溝"}});
        }
        InstallFolder::update(shipped, installed);
        const QString own = installed + "/words.dat";
        Database::open(own).insert("tWord", {{"ID", 2}, {"Name", "擁壁"}});
        // Makes sure that resize really cuts something off; a size beyond the end would lengthen
        // the file instead.
        QVERIFY(size < QFileInfo(own).size());
        QVERIFY(QFile::resize(own, size));

        // The first update repairs the file and then throws to report it. The second finds a sound
        // file and must pass without an exception.
        QVERIFY_THROWS_EXCEPTION(Failure, InstallFolder::update(shipped, installed));
        InstallFolder::update(shipped, installed); // tells it once
        const Database repaired = Database::open(own);
        QCOMPARE(repaired.text("SELECT group_concat(Name) FROM tWord"), words);
        // The repaired file has all tables of the master, even one whose data was cut off.
        QVERIFY(repaired.hasTable("tPlace"));
        // The damaged file is kept beside the repaired one, at the size to which it was cut.
        QCOMPARE(QFileInfo(own + ".damaged").size(), size);
    }

private:
    // Days set the changes apart: times are compared coarsely.
    static void write(const QString& path, const QByteArray& content, int day) {
        // The folder must exist before the file is written, and the time is set last, since
        // writing would renew it.
        QDir().mkpath(QFileInfo(path).path());
        Paths::writeFile(path, content);
        setTime(path, day);
    }
    static void setTime(const QString& path, int day) {
        QFile file(path);
        // setFileTime needs an open file. ReadWrite keeps the content, whereas WriteOnly alone
        // would empty the file.
        QVERIFY(file.open(QFile::ReadWrite));
        QVERIFY(file.setFileTime(QDateTime({2024, 1, day}, {12, 0}), QFile::FileModificationTime));
    }
    // A file that is missing reads as empty, so a comparison with any expected content fails.
    static QByteArray read(const QString& path) {
        QFile file(path);
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }
};

QTEST_GUILESS_MAIN(tst_InstallFolder)
#include "tst_InstallFolder.moc"
