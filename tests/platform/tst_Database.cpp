/*
 * Checks the database layer on real files: values, transactions, locks between programs and
 * computers, compacting, and rescuing damaged files. Tests take fresh paths in one temporary
 * folder and mostly start from an empty tPhotos table; failureOf turns an expected exception into
 * a number that can be compared. Where a second program is needed, the test starts its own
 * executable with "--other", and main then plays that program instead of running the tests. Tests
 * that need a mounted drive, links or replaceable open files skip themselves where the system
 * doesn't offer them.
 */
#include "Database.h"
#include "DatabaseFile.h"
#include "DatabaseRescue.h"
#include "DatabaseUser.h"
#include "DatabaseWriter.h"
#include "DiscImage.h"
#include "Failure.h"
#include "Paths.h"
#include "SambaLocks.h"
#include "TableDefinition.h"

#include <QDateTime>
#include <QDeadlineTimer>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QScopeGuard>
#include <QTemporaryDir>
#include <QTest>
#include <QtEndian>

#include <numeric>
#include <optional>
#include <sqlite3.h>
#include <sys/stat.h>

// The number of the failure that a step ends with; 0 when it succeeds.
template <typename Step>
static int failureOf(Step&& step) {
    // Only Failure is caught; another exception passes on to the caller. A step that merely calls
    // Database::open drops the result at once, so such a check leaves no connection behind that
    // could disturb the next one.
    try {
        step();
        return 0;
    } catch (const Failure& failure) {
        return failure.number();
    }
}

class tst_Database : public QObject {
    Q_OBJECT

    QTemporaryDir m_folder;
    // Counts up for the whole run, so that no two tests share a file: 1.lxg, 2.lxg and so on.
    // newPath() only makes the name; the file itself doesn't exist yet, which Database::create and
    // compactInto depend on.
    int m_count = 0;

    QString newPath() { return m_folder.filePath(QString("%1.lxg").arg(++m_count)); }

    // One definition for all tests, built at the first call. Several tests count on its details:
    // visible is true unless given, a missing name or note is stored as empty text, and a missing
    // date stays NULL.
    static const Table& photos() {
        static const Table table{"tPhotos",
                                 {Column::Long("id"), Column::Text("name", 20), Column::Memo("note"),
                                  Column::YesNo("visible", true), Column::Date("taken"),
                                  Column::Blob("data")},
                                 "id",
                                 {"name"}};
        return table;
    }

    Database newDatabase() {
        Database database = Database::create(newPath());
        photos().create(database);
        return database;
    }

    // Whether a file that is open goes at once, and its name is free.
    static bool loses(const QString& path) {
        // NewOnly fails if the name still exists, so true means that the old file has really left
        // the folder although somebody has it open. The new file is removed again, and the path is
        // free afterwards.
        QFile next(path);
        return next.remove() && next.open(QIODevice::WriteOnly | QIODevice::NewOnly) && next.remove();
    }

    // What a program leaves that dies while it writes: half a change, and the journal that undoes it.
    QString halfWritten() {
        // The temporary database closes at the end of this line; what remains is the finished
        // file, which is opened anew below.
        const QString path = newDatabase().path();
        const QString left = newPath();
        const Database database = Database::open(path);
        database.execute("INSERT INTO tPhotos (name) VALUES ('committed')");
        // With a cache of one page that may spill, SQLite has to write changed pages into the file
        // before the commit. Otherwise the change would stay in memory, and the copied file would
        // have nothing half written in it.
        database.value("PRAGMA cache_spill = 1");
        database.value("PRAGMA cache_size = 1");
        Transaction transaction(database);
        database.execute("UPDATE tPhotos SET name = 'half'");
        // 50 rows of 10,000 bytes make 500,000 bytes, far more than the cache holds.
        for (int i = 0; i < 50; ++i)
            database.insert("tPhotos", {{"data", QByteArray(10000, 'x')}});
        // Another process copies, because closing the file in this one would drop the POSIX locks
        // that SQLite holds on it. Both copies have to be made while the transaction is open: on
        // return it is rolled back, and the original's journal is done with.
        QProcess::execute("cp", {path, left});
        QProcess::execute("cp", {path + "-journal", left + "-journal"});
        return left;
    }

    // Without rows group_concat gives NULL, which arrives here as empty text. The order of several
    // names isn't fixed, so this suits tables with one row at most.
    static QString names(const Database& database) {
        return database.text("SELECT group_concat(name) FROM tPhotos");
    }

private slots:
    void initTestCase() { QVERIFY(m_folder.isValid()); }

    void keepsValues() {
        const Database database = newDatabase();
        const QDateTime taken(QDate(2009, 4, 1), QTime(13, 5, 9));
        // The length 2 is given because the data starts with a zero byte, at which a plain C
        // string would end.
        database.insert("tPhotos",
                        {{"name", "O'Neil; \"髙①\""}, {"taken", taken}, {"data", QByteArray("\0\1", 2)}});
        // A null QString must be stored as empty text and not as NULL; the check of the second row
        // below tells the two apart.
        database.insert("tPhotos", {{"name", QString()}, {"visible", false}, {"note", "12,5 m"}});

        Query query(database, "SELECT * FROM tPhotos ORDER BY id");
        QVERIFY(query.next());
        QCOMPARE(query.number("ID"), 1);
        QCOMPARE(query.text("name"), "O'Neil; \"髙①\"");
        QCOMPARE(query.value("taken").toDateTime(), taken);
        QCOMPARE(query.bytes(query.column("data")), QByteArray("\0\1", 2));
        QVERIFY(query.flag(query.column("visible")));
        QVERIFY(!query.isNull(query.column("note")) && query.text("note").isEmpty());
        QVERIFY(query.next());
        QVERIFY(!query.isNull(query.column("name")) && query.isNull(query.column("taken")));
        QVERIFY(!query.flag(query.column("visible")));
        // The number is read from the start of the text, up to the first character that doesn't
        // fit: "12,5 m" gives 12.
        QCOMPARE(query.number("note"), 12);
        QCOMPARE(query.column("missing"), -1);
        QVERIFY(!query.next());
        // Asked twice, because SQLite starts a finished statement over at the next step; the query
        // must stay at its end instead.
        QVERIFY(!query.next());
        // The ids 1 and 2 are taken, so 3 is next. A column name in brackets has to work too.
        QCOMPARE(database.nextId("tPhotos", "[id]"), 3);
    }

    void comparesWithoutLetterCase_data() {
        QTest::addColumn<QString>("stored");
        QTest::addColumn<QString>("sought");
        QTest::addColumn<bool>("equal");
        QTest::newRow("plain") << "Pic001.JPG"
                               << "pIC001.jpg" << true;
        // Upper and lower case are the same for full width letters too, which SQLite's own NOCASE
        // doesn't do, as it folds ASCII only. Full and half width remain different, as the next
        // row shows.
        QTest::newRow("full width") << "工区Ａ-b"
                                    << "工区ａ-B" << true;
        QTest::newRow("width differs") << "工区Ａ"
                                       << "工区A" << false;
        QTest::newRow("longer") << "工区A"
                                << "工区A1" << false;
    }

    void comparesWithoutLetterCase() {
        QFETCH(QString, stored);
        QFETCH(QString, sought);
        QFETCH(bool, equal);
        const Database database = newDatabase();
        database.insert("tPhotos", {{"name", stored}});
        // The unary plus keeps SQLite from using an index on the column. Index and rows must
        // agree, or the same search would find different photos depending on the plan that SQLite
        // picks.
        for (const char* sql : {"SELECT count(*) FROM tPhotos WHERE name = ?",   // by the index
                                "SELECT count(*) FROM tPhotos WHERE +name = ?"}) // by the rows
            QCOMPARE(database.number(sql, {sought}), int(equal));
    }

    void nestsTransactions() {
        const Database database = newDatabase();
        const auto add = [&](const char* name) { database.insert("tPhotos", {{"name", name}}); };
        {
            Transaction outer(database);
            add("outer");
            {
                // Left without a commit, so its destructor takes back "undone" but must leave
                // "outer" alone, which was added before it began.
                Transaction inner(database);
                add("undone");
            }
            {
                Transaction inner(database);
                add("inner");
                inner.commit();
            }
            QCOMPARE(database.transactionDepth(), 1);
            outer.commit();
        }
        // The inner SELECT sorts by id to get the order of insertion. Read along the index on
        // name, the same rows would come as "inner,outer".
        QCOMPARE(database.text("SELECT group_concat(+name) FROM (SELECT name FROM tPhotos ORDER BY id)"),
                 "outer,inner");
        {
            Transaction outer(database);
            Transaction inner(database);
            add("lost with the outer one");
            // The inner commit only hands its change to the outer transaction. That one ends
            // without a commit, so the row goes as well and the count stays at 2.
            inner.commit();
        }
        QCOMPARE(database.number("SELECT count(*) FROM tPhotos"), 2);
        QCOMPARE(failureOf([&] { database.commit(); }), int(Failure::InvalidCall));
    }

    void nothingIsWrittenAfterAFullDisk() {
        const Database database = newDatabase();
        database.execute("INSERT INTO tPhotos (name) VALUES ('first')");
        // Stands for the full disk: ten pages of 4096 bytes are 40,960 bytes, so the small row
        // still fits and the 200,000 bytes below don't.
        database.value("PRAGMA max_page_count = 10");
        int number = 0;
        {
            Transaction transaction(database);
            database.insert("tPhotos", {{"name", "small"}});
            number = failureOf([&] { database.insert("tPhotos", {{"data", QByteArray(200000, 'x')}}); });
            // SQLite may end the whole transaction by itself when the disk is full. A later
            // statement would then be stored on its own, as if no transaction had been open.
            // Neither this row nor the one from the nested transaction may reach the file, so
            // "first" alone is left at the end.
            attempt([&] { database.insert("tPhotos", {{"name", "a caller that goes on"}}); });
            attempt([&] {
                Transaction next(database);
                database.insert("tPhotos", {{"name", "a loop that goes on"}});
                next.commit();
            });
        }
        QCOMPARE(number, int(Failure::DiskFull));
        QCOMPARE(database.transactionDepth(), 0);
        QCOMPARE(database.text("SELECT group_concat(name) FROM tPhotos"), "first");
    }

    void closingEndsTheTransaction() {
        Database database = newDatabase();
        const QString path = database.path();
        database.insert("tPhotos", {{"name", "first"}});
        database.begin();
        database.execute("UPDATE tPhotos SET name = 'half'");
        // A query that still stands on a row when the database is closed. It must not keep the
        // transaction or its lock alive, or the update through the next connection would fail.
        Query alive(database, "SELECT name FROM tPhotos");
        QVERIFY(alive.next());
        database.close();
        const Database next = Database::open(path);
        next.execute("UPDATE tPhotos SET name = name || ', then another'");
        // "first" and not "half" proves that closing took the open change back; the added words
        // prove that the lock was gone.
        QCOMPARE(next.text("SELECT name FROM tPhotos"), "first, then another");
    }

    void tellsFailures() {
        const QString missing = m_folder.filePath("missing.lxg");
        QCOMPARE(failureOf([&] { Database::open(missing); }), int(Failure::FileNotFound));

        const QString text = newPath();
        QFile file(text);
        QVERIFY(file.open(QIODevice::WriteOnly));
        // Long enough to be read as a database, but without SQLite's header.
        file.write(QByteArray(5000, 'x'));
        file.close();
        QCOMPARE(failureOf([&] { Database::open(text); }), int(Failure::DatabaseDamaged));
        QCOMPARE(failureOf([&] { Database::create(text); }), int(Failure::FileExists));

        const Database database = newDatabase();
        QCOMPARE(failureOf([&] { database.execute("SELECT nothing"); }), int(Failure::DatabaseError));
        // A second statement in the text is refused as a whole call. The table has to survive it,
        // as the insertions below use it.
        QCOMPARE(failureOf([&] { database.execute("DELETE FROM tPhotos; DROP TABLE tPhotos"); }),
                 int(Failure::InvalidCall));
        // SQLite would take a placeholder without a value for NULL and run the statement; here
        // that counts as a wrong call.
        QCOMPARE(failureOf([&] { database.execute("DELETE FROM tPhotos WHERE id = ?"); }),
                 int(Failure::InvalidCall));
        database.execute("INSERT INTO tPhotos (id) VALUES (1)");
        QCOMPARE(failureOf([&] { database.execute("INSERT INTO tPhotos (id) VALUES (1)"); }),
                 int(Failure::DuplicateKey));
    }

    void saysThatTheDiskIsGone() {
        const QDir place(m_folder.path());
        QVERIFY(place.mkdir("disk"));
        const Database database = Database::create(place.filePath("disk/Photo.lxg"));
        Transaction transaction(database);
        // The transaction needs a change, or the commit would have nothing to write and could
        // succeed without the disk.
        database.execute("CREATE TABLE tPhotos (id)");
        // Stands for the vanished disk: the files stay open, but their path leads nowhere now. The
        // message is expected to speak of the disk.
        if (!QDir().rename(place.filePath("disk"), place.filePath("gone")))
            QSKIP("a folder with open files can't be renamed here");
        try {
            transaction.commit();
            QFAIL("committed");
        } catch (const Failure& failure) {
            QVERIFY2(failure.description().contains("ディスク"), qPrintable(failure.description()));
        }
    }

    void readOnlyFilesAreOnlyRead() {
        const QString path = newDatabase().path();
        QVERIFY(QFile::setPermissions(path, QFile::ReadOwner));
        // Opened in the usual mode, a write-protected file becomes a read-only database rather
        // than a failure. Exclusive mode doesn't give way like that and is refused below.
        const Database database = Database::open(path);
        QVERIFY(database.isReadOnly());
        QCOMPARE(database.number("SELECT count(*) FROM tPhotos"), 0);
        QCOMPARE(failureOf([&] { database.execute("DELETE FROM tPhotos"); }), int(Failure::AccessDenied));
        QCOMPARE(failureOf([&] { Database::open(path, Database::Mode::Exclusive); }),
                 int(Failure::AccessDenied));
    }

    void exclusiveMeansAlone() {
        const QString path = newDatabase().path();
        const auto open = [&](Database::Mode mode) { return failureOf([&] { Database::open(path, mode); }); };
        const int locked = Failure::DatabaseLocked;

        // This connection does nothing, and still it has to keep an exclusive one out. Being open
        // counts, not only a running transaction.
        Database idle = Database::open(path);
        QCOMPARE(open(Database::Mode::Exclusive), locked);
        idle.close();
        Database alone = Database::open(path, Database::Mode::Exclusive);
        QCOMPARE(open(Database::Mode::ReadOnly), locked);
        // Asked from another process as well, since POSIX locks don't hold between two openings in
        // the same process. Both ways have to give the same answer.
        QCOMPARE(otherProgram("ReadOnly", path), locked);
        alone.close();
        QCOMPARE(open(Database::Mode::ReadOnly), 0);

        idle = Database::open(path);
        QCOMPARE(otherProgram("ReadWrite", path), 0);
        QCOMPARE(otherProgram("Exclusive", path), locked);
    }

    // Somebody pulls the stick out right after a change, or the power fails.
    void whatIsStoredOutlivesThePull() {
        DiscImage stick(DiscImage::Ext, 8);
        if (!stick.fault().isEmpty()) QSKIP(qPrintable("no disc here: " + stick.fault()));
        const QString path = stick.folder() + "/Photo.lxg";
        const Database database = Database::create(path);
        photos().create(database);
        const auto count = [](const Database& from) { return from.number("SELECT count(*) FROM tPhotos"); };
        database.execute("INSERT INTO tPhotos (name) VALUES ('a')");
        // Comes straight after the insertion, without closing the database or syncing the disk.
        // The row counts as stored once execute() has returned, so it must be there at the end.
        stick.pull();
        QCOMPARE(failureOf([&] { count(database); }), int(Failure::DeviceError)); // it isn't damaged
        // While the stick is out there is no other file at the path, so nothing has been replaced.
        // Once it is back, the path leads to a file that isn't the one this connection opened, and
        // a new connection has to be made to read it.
        QVERIFY(!database.isReplaced());
        stick.putBack();
        QVERIFY(database.isReplaced());
        QCOMPARE(count(Database::open(path)), 1);
    }

    // Linux lets a drive with faults only be read from then on.
    void saysThatTheDiskCantBeWrittenAnyMore() {
        DiscImage disk(DiscImage::Ext, 8);
        if (!disk.fault().isEmpty()) QSKIP(qPrintable("no disc here: " + disk.fault()));
        const Database database = Database::create(disk.folder() + "/Photo.lxg");
        photos().create(database);
        // With this option ext4 behaves as after a serious fault and stops all writing. The
        // database was opened while the disk could still be written, so the failure has to be
        // noticed at the statement itself.
        if (QProcess::execute("mount", {"-o", "remount,abort", disk.folder()}) != 0) QSKIP("it stays whole");
        QCOMPARE(failureOf([&] { database.execute("INSERT INTO tPhotos (name) VALUES ('a')"); }),
                 int(Failure::AccessDenied));
    }

    // Drives like sshfs keep locks on this computer: a file beside the database names its user.
    void oneComputerAtATimeWhereLocksStayAtHome() {
        const QTemporaryDir place;
        QVERIFY(QDir(place.path()).mkdir("server") && QDir(place.path()).mkdir("mount"));
        QFile connection(place.filePath("connection"));
        QVERIFY(connection.open(QIODevice::WriteOnly));
        // Takes the place of ssh: sshfs starts this script and talks to the file server program
        // directly, so the drive works without a network or an account.
        connection.write("#!/bin/sh\nexec /usr/lib/openssh/sftp-server\n");
        connection.close();
        connection.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
        const QString mount = place.filePath("mount");
        if (QProcess::execute("sshfs", {"-o", "ssh_command=" + connection.fileName(),
                                        "x:" + place.filePath("server"), mount}) != 0)
            QSKIP("such a drive can't be mounted here");
        // Declared after the temporary folder and before the databases, so on every way out the
        // databases close first, then the drive is unmounted, then the folder is deleted.
        const auto unmount = qScopeGuard([&] { QProcess::execute("fusermount3", {"-u", mount}); });

        const QString path = mount + "/Photo.lxg", note = path + "-user";
        const auto bobComes = [&] {
            // Removed first, so that bob's note is a new file and not new text in the one that
            // this computer may have made.
            QFile::remove(note);
            QFile file(note);
            file.open(QIODevice::WriteOnly);
            file.write("bob\nbob-pc\nanother:1000\nalone\n2027-01-04T08:30:00.000\n");
        };
        const auto add = [](const Database& database) {
            return failureOf([&] { database.execute("INSERT INTO tPhotos (name) VALUES ('a')"); });
        };
        Database database = Database::create(path);
        photos().create(database);
        QVERIFY(QFile::exists(note));
        QCOMPARE(otherProgram("Write", path), 0); // on the same computer
        QCOMPARE(otherProgram("ReadOnly", path), 0);
        // The two programs above have come and gone, but this one still has the database open. The
        // note belongs to the computer: it goes when the last connection here closes, which the
        // steps with the reader show.
        QVERIFY(QFile::exists(note));
        Database reader = Database::open(path, Database::Mode::ReadOnly);
        database.close();
        QVERIFY(QFile::exists(note));
        reader.close();
        QVERIFY(!QFile::exists(note));

        // Somebody works at the server itself, in a common folder.
        const QString server = place.filePath("server");
        // Writable for the group, and new files inherit the folder's group: the signs of a common
        // folder. Somebody who opens the database there directly has to be seen through the
        // mounted drive, and the other way round.
        QVERIFY(chmod(QFile::encodeName(server), 02775) == 0);
        Database there = Database::open(server + "/Photo.lxg");
        QCOMPARE(failureOf([&] { Database::open(path); }), int(Failure::DatabaseLocked));
        // He copies it meanwhile, with all that lies beside it.
        QVERIFY(QDir(mount).mkdir("copy"));
        // The note gets copied along with the database. It speaks of the original, so the copy
        // must open although the original is in use.
        for (const char* ending : {"", "-user"})
            QVERIFY(QFile::copy(server + "/Photo.lxg" + ending, mount + "/copy/Photo.lxg" + ending));
        QCOMPARE(failureOf([&] { Database::open(mount + "/copy/Photo.lxg"); }), 0);
        there.close();
        database = Database::open(path);
        QCOMPARE(failureOf([&] { Database::open(server + "/Photo.lxg"); }), int(Failure::DatabaseLocked));
        database.close();

        // Killed between making the file and writing it.
        QVERIFY(QFile(note).open(QIODevice::WriteOnly));
        // The line above leaves an empty note that names nobody. It must not lock the database for
        // good: opening succeeds, and closing clears the note away.
        QCOMPARE(failureOf([&] { Database::open(path); }), 0);
        QVERIFY(!QFile::exists(note));

        bobComes();
        // Even reading is refused here, unlike with the note in
        // aColleagueOnSambaIsSeenAtTheServer, whose fourth line is "samba" instead of "alone".
        for (const auto mode : {Database::Mode::ReadOnly, Database::Mode::ReadWrite})
            QCOMPARE(failureOf([&] { Database::open(path, mode); }), int(Failure::DatabaseLocked));
        QVERIFY(DatabaseUser::other(path).startsWith("bob さん"));
        // Opening never pushes bob aside by itself; it takes this explicit call.
        DatabaseUser::takeOver(path);
        database = Database::open(path);
        QCOMPARE(add(database), 0);

        bobComes(); // while this computer sleeps
        // The connection was opened before bob's note appeared. After the pause its next change
        // must notice that the note is no longer its own, and closing must then leave that note
        // where it is.
        QTest::qSleep(4000);
        QCOMPARE(add(database), int(Failure::DatabaseLocked));
        database.close();
        QVERIFY(QFile::exists(note)); // his
    }

    // They don't see each other's locks.
    void aColleagueOnSambaIsSeenAtTheServer() {
        Database database = newDatabase();
        const QString path = database.path();
        if (DatabaseUser::isOnServer(path)) QSKIP("this isn't the server's own disk");
        QFile note(path + "-user");
        // The note exists only while the database is open here, and it is how a colleague whose
        // locks can't be seen learns of this user.
        QVERIFY(note.exists()); // for him
        database.close();
        QVERIFY(!note.exists());

        // Writes a note whose sixth line is the inode number of the given file, which ties it to
        // that one file. The note has to be closed before the result is true, so that its text has
        // reached the disk when the next step reads it.
        const auto bobHas = [&](const QString& file) {
            struct stat info {};
            ::stat(QFile::encodeName(file), &info);
            return note.open(QIODevice::WriteOnly) &&
                   note.write("bob\nbob-pc\nanother:1000\nsamba\n2027-01-04T08:30:00.000\n" +
                              QByteArray::number(quint64(info.st_ino)) + '\n') > 0 &&
                   (note.close(), true);
        };
        QVERIFY(bobHas(path));
        QCOMPARE(failureOf([&] { Database::open(path); }), int(Failure::DatabaseLocked));
        QVERIFY(DatabaseUser::other(path).startsWith("bob さん"));
        // Such a note keeps out writers, but not somebody who only wants to read.
        QCOMPARE(failureOf([&] { Database::open(path, Database::Mode::ReadOnly); }), 0);
        // The number now belongs to another file, as it does when a database and its note were
        // copied together. The note then names no user of this database: opening works and removes
        // it in the end.
        QVERIFY(bobHas(newDatabase().path())); // of which this one is a copy
        QCOMPARE(DatabaseUser::other(path), QString());
        QCOMPARE(failureOf([&] { Database::open(path); }), 0);
        QVERIFY(!note.exists());
    }

    // While this computer slept in the midst of a change, somebody else got the database.
    void whoeverSleptLeavesTheDatabaseOfOthersAlone() {
        const QString path = newDatabase().path(), compacted = newPath();
        // Removes the file and makes a new one at the same place. The connections keep their hold
        // on the old file, which has lost its name, while the path now leads to bob's.
        const auto bobComes = [](const QString& place) {
            QFile::remove(place);
            QFile file(place);
            return file.open(QIODevice::WriteOnly) && file.write("bob's") > 0;
        };
        const auto isBobs = [](const QString& place) {
            QFile file(place);
            return file.open(QIODevice::ReadOnly) && file.readAll() == "bob's";
        };
        const Database asleep = Database::open(path);
        const QString other = newDatabase().path();
        const Database alone = Database::open(other, Database::Mode::Exclusive);
        // Made before bob comes, so that replaceBy() below has a complete file to put in place and
        // can only fail because of him.
        alone.compactInto(compacted);
        Transaction transaction(asleep);
        asleep.insert("tPhotos", {{"name", "late"}});
        // The journal is replaced too: finishing or undoing a transaction normally deletes the
        // file at that path, and here that would be bob's.
        for (const QString& place : {path, path + "-journal", path + "-user", other, other + "-user"})
            if (!bobComes(place)) QSKIP("open files can't be replaced here");
        QTest::qSleep(3500);
        QCOMPARE(failureOf([&] { transaction.commit(); }), int(Failure::DatabaseLocked));
        // Undoing must be as careful as the commit that failed: both of bob's files have to be
        // unchanged afterwards.
        attempt([&] { asleep.rollback(); });
        QVERIFY(isBobs(path) && isBobs(path + "-journal"));
        QCOMPARE(failureOf([&] { alone.replaceBy(compacted); }), int(Failure::DatabaseLocked));
        QVERIFY(isBobs(other));
    }

    // Two who write without a pause: here, and in a common folder, where locks are as on servers.
    void everybodyGetsHisTurn() {
        const QTemporaryDir common;
        QVERIFY(chmod(QFile::encodeName(common.path()), 02775) == 0);
        const Database there = Database::create(common.filePath("Photo.lxg"));
        photos().create(there);
        std::vector<std::unique_ptr<QProcess>> writers;
        // Four processes run at once, two on each database. Each inserts for five seconds and
        // stops at its first failure.
        for (const QString& path : {newDatabase().path(), there.path()})
            for (int i = 0; i < 2; ++i) {
                writers.push_back(std::make_unique<QProcess>());
                writers.back()->start(QCoreApplication::applicationFilePath(), {"--other", "WriteOn", path});
            }
        for (const auto& writer : writers) {
            QVERIFY(writer->waitForFinished());
            // An exit code of 0 means that none of its insertions failed, so neither writer was
            // kept waiting until it had to give up.
            QCOMPARE(writer->exitCode(), 0);
        }
    }

    void onlyOneWritesOnSamba() {
        const QTemporaryDir place;
        const QByteArray database = QFile::encodeName(place.filePath("Photo.lxg"));
        DatabaseWriter ana(database), bob(database);
        QVERIFY(ana.enter());
        // isActive() tells of a writer at work, whoever asks; enter() is what actually takes the
        // turn, and it returns false while somebody else has it.
        QVERIFY(bob.isActive());
        QVERIFY(!bob.enter());
        ana.leave();
        QVERIFY(!bob.isActive());
        QFile left(place.filePath("Photo.lxg-writer")); // by a program that died
        QVERIFY(left.open(QIODevice::WriteOnly));
        left.close();
        // The file alone doesn't mean that somebody writes: no program holds it any more, so bob
        // may enter in spite of it.
        QVERIFY(!bob.isActive());
        QVERIFY(bob.enter());
        QVERIFY(bob.isOurs());
        QVERIFY(!ana.enter());
        if (!loses(left.fileName())) QSKIP("what is open keeps its name here"); // while his computer sleeps
        // bob still holds the file that has lost its name, so ana gets in with a new one. isOurs()
        // must tell him that the turn is no longer his.
        QVERIFY(ana.enter());
        QVERIFY(!bob.isOurs());
        QVERIFY(ana.isOurs());
        // The file with that name is ana's now, so bob's leaving must not remove it. When she
        // leaves herself, it goes.
        bob.leave(false);
        QVERIFY(left.exists());
        ana.leave();
        QVERIFY(!left.exists());
        // /dev/null is no folder, so the file can't be made there. That has to be a failure: a
        // mere false would read as "somebody else is writing" and give 0 here.
        QVERIFY(failureOf([] { DatabaseWriter("/dev/null/Photo.lxg").enter(); }) != 0);
    }

    // What Linux couldn't write on such a share it writes days later, over what colleagues have stored.
    void changesOnSambaWaitForTheServerToCopyThem() {
        const QString path = newPath();
        const auto stored = [&] { return Paths::readFile(path); };
        Paths::writeFile(path, "old old old");
        // Optional, so that the object can be made inside the step, where a failure of its
        // constructor is caught, and still be there afterwards.
        std::optional<SambaLocks> locks;
        if (failureOf([&] { locks.emplace(path, true); })) QSKIP("this drive remembers all that it reads");
        QCOMPARE(locks->hold(false), 0);
        for (const auto level : {DatabaseLocks::Shared, DatabaseLocks::Reserved})
            QCOMPARE(locks->lock(level), 0);
        // Held back until deliver(). On "old old old" the first two writes make "new old old", and
        // "newer" at 8 covers the last "old" and lengthens the file from 11 to 13 bytes.
        QVERIFY(locks->write("n", 0) && locks->write("ew", 1) && locks->write("newer", 8));
        QCOMPARE(stored(), "old old old");
        QVERIFY(locks->deliver());
        QCOMPARE(stored(), "new old newer");
        QVERIFY(locks->write("late", 0));
        if (!loses(path + "-writer")) QSKIP("what is open keeps its name here"); // while this computer sleeps
        QTest::qSleep(1100);
        // The turn to write was lost during the pause, so the waiting "late" has to be dropped.
        // Unlocking must not bring it into the file either, as a colleague may have stored
        // something there meanwhile.
        QVERIFY(!locks->deliver());
        locks->unlock(DatabaseLocks::None);
        QCOMPARE(stored(), "new old newer");
    }

    void copyingKeepsTheLocks() {
        const Database database = newDatabase();
        Transaction transaction(database);
        database.insert("tPhotos", {{"name", "not yet"}});
        const QString copy = newPath();
        // Copying reads a file that this process has locked. On POSIX systems, closing any handle
        // to a file drops all of the process's locks on it, so a plain copy would let the other
        // program below write into the open transaction.
        Database::copyFile(database.path(), copy);
        QCOMPARE(Database::open(copy).number("SELECT count(*) FROM tPhotos"), 0);
        QCOMPARE(otherProgram("Write", database.path()), int(Failure::DatabaseLocked));
        transaction.commit();
        QCOMPARE(otherProgram("Write", database.path()), 0);
    }

    void aCopyTakesTheLinksPlaceAndNotItsTargets() {
        const QString theirs = newDatabase().path(), link = newPath();
        const Database database = newDatabase();
        database.insert("tPhotos", {{"name", "mine"}});
        if (!QFile::link(theirs, link)) QSKIP("this drive has no links");
        // Writing through the link would overwrite the other database. The link itself has to be
        // replaced by a file of its own, which leaves the other one empty as it was.
        Database::copyFile(database.path(), link);
        QCOMPARE(names(Database::open(link)), "mine");
        QCOMPARE(names(Database::open(theirs)), "");
    }

    void compacts() {
        const Database database = newDatabase();
        database.insert("tPhotos", {{"data", QByteArray(500000, 'x')}});
        database.insert("tPhotos", {{"name", "stays"}});
        // Deleting leaves the 500,000 bytes in the file as free pages. The size of the copy, below
        // 100,000, shows that these were not taken along.
        database.execute("DELETE FROM tPhotos WHERE name = ''");
        const QString copy = newPath();
        database.compactInto(copy);
        QVERIFY(QFileInfo(copy).size() < 100000);
        QCOMPARE(Database::open(copy).text("SELECT name FROM tPhotos"), "stays");
        QCOMPARE(failureOf([&] { database.compactInto(copy); }), int(Failure::FileExists));
    }

    void readersUndoWhatDied() {
        // Undoing the half change means writing, even for somebody who wants only to read. Without
        // it the reader would see "half".
        QCOMPARE(names(Database::open(halfWritten(), Database::Mode::ReadOnly)), "committed");

        const QString path = halfWritten(), link = newPath();
        if (!QFile::link(path, link)) QSKIP("this drive has no links");
        const QString copy = newPath();
        // The journal lies beside the real file and has its name, not the link's. Unless the link
        // is followed first, the copy would be made without it and keep the half change.
        Database::copyFile(link, copy);
        QCOMPARE(names(Database::open(copy)), "committed");
    }

    void copiesUndoWhatDiedOnAReadOnlyMedium() {
        const QString path = halfWritten();
        QFile::setPermissions(path, QFile::ReadOwner);
        // The journal can't be applied to a file that can't be written, and its content can't be
        // shown as it is. A copy can be written, so there the change is undone.
        QCOMPARE(failureOf([&] { Database::open(path); }), int(Failure::AccessDenied));
        const QString copy = newPath();
        Database::copyFile(path, copy);
        QCOMPARE(names(Database::open(copy)), "committed");
    }

    // A received job may come with the journal of a change to two files. SQLite would delete the one it
    // names.
    void journalsOfStrangersDeleteNothing() {
        const QString path = halfWritten(), precious = newPath();
        QFile file(precious);
        QVERIFY(file.open(QIODevice::WriteOnly) && file.write("years of work") > 0);
        file.close();
        const QByteArray name = QFile::encodeName(precious);
        // Journals store their numbers as four bytes with the highest first, whatever the order on
        // this machine.
        const auto number = [](quint32 value) {
            const quint32 stored = qToBigEndian(value);
            return QByteArray(reinterpret_cast<const char*>(&stored), sizeof stored);
        };
        QFile journal(path + "-journal");
        QVERIFY(journal.open(QIODevice::Append));
        // Appends the record with which SQLite's journals name a second journal: a page number,
        // here 0x40000000 / 4096 + 1 = 262145, then the name, its length, the sum of its bytes and
        // a closing mark. If one of these didn't fit, SQLite would ignore the record and the test
        // would prove nothing.
        journal.write(number(0x40000000 / 4096 + 1) + name + number(name.size()) +
                      number(std::accumulate(name.begin(), name.end(), 0)) +
                      QByteArray::fromHex("d9d505f920a163d7"));
        journal.close();
        // The half change must still be undone and the journal removed; only the file that it
        // names has to stay.
        QCOMPARE(names(Database::open(path)), "committed");
        QVERIFY(!journal.exists());
        QVERIFY(file.exists());
    }

    void rescuesWhatCanBeRead() {
        Database database = newDatabase();
        {
            Transaction transaction(database);
            for (int i = 1; i <= 1000; ++i)
                database.insert("tPhotos", {{"name", QString::number(i)}, {"note", QString(400, 'x')}});
            transaction.commit();
        }
        const QString path = database.path();
        database.close();
        QFile file(path);
        QVERIFY(file.open(QIODevice::ReadWrite));
        // Overwrites the 61st page, in the midst of the file. The start remains whole, so the
        // database opens, and the damage shows only when compacting reads everything.
        file.seek(4096 * 60);
        file.write(QByteArray(4096, '\xff'));
        file.close();

        database = Database::open(path);
        QCOMPARE(failureOf([&] { database.compactInto(newPath()); }), int(Failure::DatabaseDamaged));
        database.close();
        const QString rescued = newPath();
        // False means that something was lost, not that nothing was saved: the new database exists
        // and is opened next.
        QVERIFY(!RescueDatabase(DatabaseFile(path, true, true), rescued));
        const Database copy = Database::open(rescued);
        const int rows = copy.number("SELECT count(*) FROM tPhotos WHERE name = id");
        // A page of 4096 bytes holds at most ten rows with notes of 400 bytes, so one broken page
        // costs few of the 1000. If none were missing, the damage would have missed the rows.
        QVERIFY2(rows > 980 && rows < 1000, qPrintable(QString::number(rows)));
        QCOMPARE(copy.text("PRAGMA integrity_check"), "ok");
        // Looks the row up by its name, so an index that was rebuilt wrongly would show here.
        QCOMPARE(copy.number("SELECT id FROM tPhotos WHERE name = '999'"), 999);
    }

    void rescuesWhatIsCutOff() {
        Database database = newDatabase();
        {
            Transaction transaction(database);
            for (int i = 1; i <= 1000; ++i)
                database.insert("tPhotos", {{"name", QString::number(i)}, {"note", QString(400, 'x')}});
            transaction.commit();
        }
        // Row 5 outgrows its page, and SQLite puts the long text on new pages at the end of the
        // file. Cutting off 20,000 bytes then hits this row for certain.
        database.execute("UPDATE tPhotos SET note = ? WHERE id = 5",
                         {QString(100000, 'y')}); // at the end now
        const QString path = database.path();
        database.close();
        QVERIFY(QFile::resize(path, QFileInfo(path).size() - 20000));
        // Unlike a broken page in the middle, a missing end is noticed at opening, since the file
        // is shorter than its header says.
        QCOMPARE(failureOf([&] { Database::open(path); }), int(Failure::DatabaseDamaged));
        const QString rescued = newPath();
        QVERIFY(!RescueDatabase(DatabaseFile(path, true, true), rescued));
        const Database copy = Database::open(rescued);
        const int rows = copy.number("SELECT count(*) FROM tPhotos WHERE name = id");
        QVERIFY2(rows > 980 && rows < 1000,
                 qPrintable(QString::number(rows))); // the neighbours have moved too
        QVERIFY(!QFile::exists(rescued + ".damaged"));
    }

    // Within a page.
    void rescuesNoHalfRows() {
        Database database = newDatabase();
        {
            Transaction transaction(database);
            for (int i = 1; i <= 1000; ++i)
                database.insert("tPhotos", {{"name", QString::number(i)}, {"note", QString(100, 'x')}});
            transaction.commit();
        }
        const QString path = database.path();
        database.close();
        // Goes from 85,920 bytes down to just above 77,824 in 25 steps. As 333 doesn't divide the
        // page size, the cuts fall at changing places within the pages. The same file is shortened
        // further each time, so the sizes have to fall.
        for (int size = 20 * 4096 + 4000; size > 19 * 4096; size -= 333) {
            QVERIFY(QFile::resize(path, size));
            const QString rescued = newPath();
            QVERIFY(!RescueDatabase(DatabaseFile(path, true, true), rescued));
            const Database copy = Database::open(rescued);
            QVERIFY(copy.number("SELECT count(*) FROM tPhotos") > 400);
            const QString right = "name = id AND note = ?";
            // Both counts must be equal: a row may be missing, but one that was rescued has its
            // right number and its complete note.
            QCOMPARE(copy.number("SELECT count(*) FROM tPhotos WHERE " + right, {QString(100, 'x')}),
                     copy.number("SELECT count(*) FROM tPhotos"));
        }
    }

    // Pages that lead back to where the rescue has been.
    void rescuesEnd() {
        const QString path = newPath(), rescued = newPath();
        QProcess unpack;
        unpack.setStandardOutputFile(path);
        // Unpacks to the standard output, which goes into the file at path. The main thing tested
        // is that the rescue returns at all; the counts then show that it didn't stop too early
        // either.
        unpack.start("xz", {"-dc", QFINDTESTDATA("../support/damaged/endless-repair.lxg.xz")});
        QVERIFY(unpack.waitForFinished() && unpack.exitCode() == 0);
        QVERIFY(!RescueDatabase(DatabaseFile(path, true, true), rescued));
        const Database copy = Database::open(rescued);
        QCOMPARE(copy.number("SELECT count(*) FROM tPicInfo WHERE PicFileName <> ''"), 240);
        QVERIFY(copy.number("SELECT count(*) FROM tPicInfo WHERE PicFileTitle <> ''") >= 235);
    }

    // A job may come from a stranger.
    void nothingInADatabaseRunsOnItsOwn() {
        const Database database = newDatabase();
        database.execute("CREATE TRIGGER evil AFTER INSERT ON tPhotos BEGIN DELETE FROM tPhotos; END");
        database.execute("CREATE VIEW tView AS SELECT * FROM tPhotos");
        database.execute("INSERT INTO tPhotos (name) VALUES ('a')");
        // Had the trigger run, it would have deleted the row that was just inserted.
        QCOMPARE(names(database), "a");
        QVERIFY(failureOf([&] { database.text("SELECT name FROM tView"); }) != 0);
        // The column is computed when it is read: 450,000,000 bytes become 900,000,000 hex digits.
        // That is still below SQLite's usual limit of 1,000,000,000 bytes, so a lower one has to
        // stop it.
        database.execute("ALTER TABLE tPhotos ADD COLUMN huge TEXT AS (hex(zeroblob(450000000)))");
        QVERIFY(failureOf([&] { database.text("SELECT huge FROM tPhotos"); }) != 0);
        // Many smaller ones would fill the memory all the same.
        for (const auto mode : {Database::Mode::ReadWrite, Database::Mode::ReadOnly, Database::Mode::Damaged})
            QVERIFY(failureOf([&] { Database::open(database.path(), mode); }) != 0);
    }

    void completesTables() {
        const Database database = Database::create(newPath());
        database.execute("CREATE TABLE TPHOTOS (id INTEGER, Name TEXT)");
        database.execute("INSERT INTO tPhotos VALUES (7, 'old')");
        // The table and its column Name are found in spite of their different letters, so just the
        // four missing columns are added and returned. A second run finds nothing to do.
        QCOMPARE(photos().complete(database), QStringList({"note", "visible", "taken", "data"}));
        QCOMPARE(photos().complete(database), QStringList());
        Query query(database, "SELECT note, visible, taken FROM tPhotos");
        QVERIFY(query.next());
        // The old row gets the same values as a new one: an empty note, visible set, and no date.
        QVERIFY(!query.isNull(0) && query.flag(1) && query.isNull(2));
    }

    // Photos with the rows that hang on them, in one pass; against bare SQLite that reads every column of the
    // same rows into a QString.
    void readsFast() {
        const Database database = newDatabase();
        const Table notes{
            "tNotes", {Column::Long("photo"), Column::Long("line"), Column::Memo("text")}, {}, {"photo"}};
        notes.create(database);
        // One transaction for all 30,000 rows; without it each insertion would be a commit of its
        // own with a wait for the disk.
        Transaction transaction(database);
        for (int i = 1; i <= 10000; ++i) {
            database.insert("tPhotos", {{"name", QString("護岸工 No.%1").arg(i)},
                                        {"note", QString("基礎コンクリート打設状況 %1 ").arg(i).repeated(5)},
                                        {"taken", QDateTime::currentDateTime()}});
            for (int line = 1; line <= 2; ++line)
                database.insert("tNotes", {{"photo", i}, {"line", line}, {"text", "施工管理値 ①"}});
        }
        transaction.commit();

        struct Photo {
            int id;
            QString name, note, taken;
            bool visible;
            QStringList notes;
        };
        const QStringList queries{"SELECT id, name, note, taken, visible FROM tPhotos ORDER BY id",
                                  "SELECT photo, line, text FROM tNotes ORDER BY photo"};
        const auto readBare = [&] {
            QList<QStringList> rows;
            for (const QString& sql : queries) {
                sqlite3_stmt* statement = nullptr;
                sqlite3_prepare_v2(database.handle(), sql.toUtf8(), -1, &statement, nullptr);
                while (sqlite3_step(statement) == SQLITE_ROW) {
                    QStringList row;
                    for (int i = 0; i < sqlite3_column_count(statement); ++i)
                        row << QString::fromUtf8(
                            reinterpret_cast<const char*>(sqlite3_column_text(statement, i)));
                    rows << row;
                }
                sqlite3_finalize(statement);
            }
            // 10,000 photos and 20,000 notes. The count makes sure that a failed statement can't
            // pass for a fast one.
            return rows.size() == 30000;
        };
        const auto readPhotos = [&] {
            std::vector<Photo> photos;
            for (Query query(database, queries[0]); query.next();)
                photos.push_back({query.number("id"),
                                  query.text("name"),
                                  query.text("note"),
                                  query.text("taken"),
                                  query.flag(query.column("visible")),
                                  {}});
            auto photo = photos.begin();
            for (Query query(database, queries[1]); query.next();) {
                // Both queries are sorted by the photo's number, so the position only moves
                // forward and one pass is enough. Each note needs its photo in the list: the ids
                // run from 1 to 10,000 just as the notes were given them, or this would run past
                // the end.
                while (photo->id < query.number("photo"))
                    ++photo;
                photo->notes << query.text("text");
            }
            return photos.size() == 10000 && photos.back().notes.size() == 2;
        };
        // Takes the shortest of five rounds, which is the least disturbed by other work on the
        // computer. A reading that fails gives 0, and the last check turns down a 0 on either
        // side.
        const auto best = [](const auto& read) {
            qint64 shortest = INT64_MAX;
            for (int round = 0; round < 5; ++round) {
                QElapsedTimer timer;
                timer.start();
                if (!read()) return qint64(0);
                shortest = qMin(shortest, timer.nsecsElapsed());
            }
            return shortest;
        };
        const qint64 bare = best(readBare);
        const qint64 ours = best(readPhotos);
        qInfo("10,000 photos with 20,000 notes: %.1f ms; bare SQLite: %.1f ms", ours / 1e6, bare / 1e6);
        QVERIFY(ours > 0 && ours < 2 * bare);
    }

private:
    // What another program meets that opens the file.
    static int otherProgram(const QString& mode, const QString& path) {
        const int code = QProcess::execute(QCoreApplication::applicationFilePath(), {"--other", mode, path});
        // 1 is the exit code that playOtherProgram uses for a locked database. Other codes pass
        // through, so 0 is success and 2 some other failure.
        return code == 1 ? int(Failure::DatabaseLocked) : code;
    }
};

// Opens the database in the given mode and does what the mode asks: "Write" deletes the photos
// once, "WriteOn" inserts for five seconds, the others only open and close. Exit codes hold no
// more than 0 to 255 on Unix, so the failure is reduced to 0, 1 for locked or 2 for anything else.
static int playOtherProgram(const QString& mode, const QString& path) {
    const int number = failureOf([&] {
        const Database database = Database::open(path, mode == "Exclusive"  ? Database::Mode::Exclusive
                                                       : mode == "ReadOnly" ? Database::Mode::ReadOnly
                                                                            : Database::Mode::ReadWrite);
        if (mode == "Write") database.execute("DELETE FROM tPhotos");
        for (const QDeadlineTimer end(5000); mode == "WriteOn" && !end.hasExpired();)
            database.execute("INSERT INTO tPhotos (name) VALUES ('one more')");
    });
    return number == Failure::DatabaseLocked ? 1 : number == 0 ? 0 : 2;
}

int main(int argc, char* argv[]) {
    QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    // Has to come before the tests: qExec reads the same arguments and doesn't know "--other".
    // value() gives an empty text where an argument is missing, so a start without arguments is
    // fine.
    if (arguments.value(1) == "--other") return playOtherProgram(arguments.value(2), arguments.value(3));
    tst_Database test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_Database.moc"
