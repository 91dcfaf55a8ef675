// Masters on their way out of the programs' folder and back, while the programs use them.
#include "BackupLog.h"
#include "Database.h"
#include "Failure.h"
#include "InstallFolder.h"
#include "MasterBackup.h"
#include "Masters.h"
#include "Paths.h"
#include "Progress.h"
#include "QuotedRecords.h"
#include "basFileTime.h"
#include "basInitializeDesign.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6App.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

// Copies the masters out to a backup, spoils one side, and checks what bringBack and copyOut
// replace, leave alone and report. The tests share the user folder that initTestCase fills, and
// run in the order in which they stand, so each finds what the ones before have left. Files in use
// are overwritten only while a Masters::Loan lives; where a test reads the masters afterwards, a
// block ends the loan first. An empty list from either call means that there was nothing to
// report.
class tst_MasterBackup : public QObject {
    Q_OBJECT

private:
    NoProgress m_progress;

    // As if a program had been killed while it changed the database: the journal holds what its pages were.
    static void leaveJournal(const QString& database) {
        // The journal comes from a copy of another master, KojiInfo.dat. If it were left beside
        // the database it is put next to, SQLite could play it back and write foreign pages into a
        // sound file.
        const QTemporaryDir place;
        const QString other = place.filePath("other.dat");
        Database::copyFile(mdlLX6App::GetMasterFolder() + "/KojiInfo.dat", other);
        const Database changed = Database::open(other);
        changed.value("PRAGMA cache_spill = 1");
        // With a cache of one page that may spill, SQLite has to write changed pages out before
        // the commit, and it must have the journal on disk before that.
        changed.value("PRAGMA cache_size = 1");
        Transaction transaction(changed);
        changed.execute("UPDATE tSysInfo SET importable = 7");
        // 5000 rows of 100 hex digits come to some 500 KB, far more than the cache holds.
        changed.execute(
            "CREATE TABLE large AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n "
            "WHERE i < 5000) SELECT i, hex(randomblob(50)) FROM n");
        // Must happen while the transaction is open, since the journal is gone once it ends.
        QProcess::execute("cp", {other + "-journal", database + "-journal"});
        QVERIFY(QFileInfo(database + "-journal").size() > 0);
    }

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void comeBack() {
        const char* words = "SELECT count(*) FROM tPicFileTitle";
        const int before = Masters::get(Master::PicInfo).number(words);
        QVERIFY(before > 0);
        const QTemporaryDir backup;
        // A lock file is of use only to programs that are running, so the backup must not have it.
        Paths::writeFile(mdlLX6App::GetMasterFolder() + "/KojiInfo.ldb", "lock");
        QCOMPARE(MasterBackup::copyOut(backup.path(), m_progress), QStringList());
        QVERIFY(!QFile::exists(backup.filePath("KojiInfo.ldb")));
        const auto log = MasterLog::read(backup.filePath(BackupLog::fileName));
        QVERIFY(log && log->when().startsWith("令和") && log->size.startsWith("約 "));
        // The second run finds nothing changed, so the file in the backup has to keep its time.
        const QDateTime time = QFileInfo(backup.filePath("Taikei.dat")).lastModified();
        QCOMPARE(MasterBackup::copyOut(backup.path(), m_progress), QStringList());
        QCOMPARE(QFileInfo(backup.filePath("Taikei.dat")).lastModified(), time);

        // Only what was chosen comes back.
        const QString inUse = mdlLX6App::GetAppPath() + "/Folder/sewage.dat"; // of folder names, edited
        const QByteArray edited = Paths::readFile(inUse);
        {
            const Masters::Loan nobodyReads;
            Paths::writeFile(inUse, "damaged");
            Paths::writeFile(Masters::path(Master::PicInfo), "damaged");
            Paths::writeFile(Masters::path(Master::Taikei), "mine");
        }
        QVERIFY_THROWS_EXCEPTION(Failure, Masters::get(Master::PicInfo));
        // Only the item with PicInfo is chosen, so the folder names stay damaged until the last
        // item is brought back below.
        QCOMPARE(MasterBackup::bringBack(backup.path(), {MasterBackup::items()[1]}, m_progress),
                 QStringList());
        QCOMPARE(Masters::get(Master::PicInfo).number(words), before);
        QCOMPARE(Paths::readFile(inUse), "damaged");
        QCOMPARE(MasterBackup::bringBack(backup.path(), {MasterBackup::items().last()}, m_progress),
                 QStringList());
        QCOMPARE(Paths::readFile(inUse), edited);

        // A failing disk leaves size and time as they were; the journal is of a program that died.
        {
            const Masters::Loan nobodyReads;
            const QString master = Masters::path(Master::PicInfo);
            // Taken before the damage and set again after the file is closed, as writing would
            // change them. Overwriting 3 * 4096 bytes in place keeps the size too, so bringBack
            // can't tell from size and time that the master needs replacing.
            const auto times = basFileTime::GetFileTimes(master);
            QFile file(master);
            QVERIFY(times && file.open(QIODevice::ReadWrite) && file.seek(4096));
            file.write(QByteArray(3 * 4096, 'x'));
            file.close();
            basFileTime::SetFileTimes(master, *times);
            leaveJournal(master);
        }
        QCOMPARE(MasterBackup::bringBack(backup.path(), {MasterBackup::items()[1]}, m_progress),
                 QStringList());
        // Shows that neither the damaged pages nor the foreign journal have survived: with either,
        // the check or the count would be likely to differ.
        QCOMPARE(Masters::get(Master::PicInfo).text("PRAGMA quick_check"), "ok");
        QCOMPARE(Masters::get(Master::PicInfo).number(words), before);
        QCOMPARE(Paths::readFile(Masters::path(Master::Taikei)), "mine");
    }

    // Neither way a damaged file takes the place of a sound one.
    void staySound() {
        const QTemporaryDir backup;
        const QString layouts = mdlLX6App::GetMasterFolder() + "/DSGNUSR.LXD",
                      words = Masters::path(Master::PicInfo);
        mdlDesignFileIO::SaveLayoutFile(layouts, basInitializeDesign::BuiltInSheets());
        QCOMPARE(MasterBackup::copyOut(backup.path(), m_progress), QStringList());
        // The two items that cover the files spoiled below, PicInfo.dat and DSGNUSR.LXD.
        const QList<MasterBackup::Item> items = MasterBackup::items().mid(1, 2);
        for (const auto& [file, copy] : {std::pair(layouts, backup.filePath("DSGNUSR.LXD")),
                                         std::pair(words, backup.filePath("PicInfo.dat"))}) {
            const QByteArray sound = Paths::readFile(file);
            // Three kinds of damage: nothing left, cut off in the middle, and a plausible size
            // with senseless content.
            for (const QByteArray& damaged :
                 {QByteArray(), sound.first(sound.size() / 2), QByteArray(5000, 'x')}) {
                const Masters::Loan nobodyReads;
                // First the way back: the copy is damaged and the file in use is sound. The
                // message has to name the file and say that the present data was kept.
                Paths::writeFile(copy, damaged);
                const QString toldOfCopy =
                    MasterBackup::bringBack(backup.path(), items, m_progress).join(u'\n');
                QVERIFY2(toldOfCopy.contains(QFileInfo(copy).fileName()) &&
                             toldOfCopy.contains("現在のデータを残してあります"),
                         qPrintable(toldOfCopy));
                QCOMPARE(Paths::readFile(file), sound);

                // Then the way out, with the roles exchanged: the good copy in the backup must
                // outlast the damaged master.
                Paths::writeFile(copy, sound);
                Paths::writeFile(file, damaged);
                const QString told = MasterBackup::copyOut(backup.path(), m_progress).join(u'\n');
                QVERIFY2(told.contains(QFileInfo(copy).fileName()), qPrintable(told));
                QCOMPARE(Paths::readFile(copy), sound);
                // The next kind of damage needs a sound file to start from.
                Paths::writeFile(file, sound);
            }
        }
    }

    void leaveNoLogOfHalfABackup() {
        class GivesUp final : public Progress {
            // Gives up halfway. That isn't a fault, so the list is empty, but the files already
            // copied must not have a log that makes them look like a whole backup.
            bool step(double share, const QString&, const QString&) override { return share < 0.5; }
        } user;
        const QTemporaryDir backup;
        QCOMPARE(MasterBackup::copyOut(backup.path(), user), QStringList());
        QVERIFY(!QDir(backup.path()).isEmpty() && !QFile::exists(backup.filePath(BackupLog::fileName)));
    }

    void comeFromOlderVersions() {
        const QString old = QFINDTESTDATA("../support/jet/masters/7.0");
        const QString place = MasterBackup::placeIn(old);
        QCOMPARE(place, old + "/Data");
        // The folder "Folder" by itself isn't a place to bring masters back from, which an empty
        // string tells.
        QCOMPARE(MasterBackup::placeIn(old + "/Folder"), QString());
        QCOMPARE(MasterBackup::bringBack(place, MasterBackup::items(), m_progress), QStringList());
        QCOMPARE(Masters::get(Master::KojiInfo).text("SELECT Name FROM tRosen ORDER BY ViewNo"), "髙崎川");
        QCOMPARE(Masters::get(Master::Folder).number("SELECT count(*) FROM tFolderBunrui"),
                 7); // from PicInfo
        const QByteArray sheet = Paths::readFile(mdlLX6App::GetMasterFolder() + "/LXTHM002.thm");
        QCOMPARE(QuotedRecords::fromFile(sheet, QuotedRecords::Own).size(), 80); // it had 78 lines
    }
};

QTEST_MAIN(tst_MasterBackup)
#include "tst_MasterBackup.moc"
