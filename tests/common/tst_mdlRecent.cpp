/*
 * Checks the lists of recently used files and folders: the newest first, nine files at most.
 * Entries that were deleted drop out, while those on a drive or server that can't be reached stay.
 * The lists live outside the test object, so init empties both before each test; the temporary
 * folder and its files stay for the whole run.
 */
#include "SilentServer.h"
#include "mdlRecent.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

class tst_mdlRecent : public QObject {
    Q_OBJECT

    QTemporaryDir m_place;

    // Creates an empty file, as entries are checked for existence. The result is an empty text if
    // that fails, for instance because the folder is missing.
    QString newFile(const QString& name) {
        QFile file(m_place.filePath(name));
        return file.open(QIODevice::WriteOnly) ? file.fileName() : QString();
    }

private slots:
    void init() {
        mdlRecent::ClearRecentFiles();
        mdlRecent::ClearRecentFolders();
    }

    void newestComeFirst() {
        QStringList files;
        for (int i = 0; i < 10; ++i) {
            files.prepend(newFile(QString("%1.lxg").arg(i)));
            mdlRecent::AddRecentFile(files.first());
        }
        // Ten were added, so the oldest has fallen out.
        QCOMPARE(mdlRecent::GetRecentFiles(), files.first(9));
        // A file that is listed already moves to the front and isn't listed twice, so there are
        // still nine.
        mdlRecent::AddRecentFile(files[4]);
        files.move(4, 0);
        QCOMPARE(mdlRecent::GetRecentFiles(), files.first(9));

        // takeAt shortens the expected list along with the disk. Eight are left: the tenth file
        // was dropped for good and doesn't move up.
        QFile::remove(files.takeAt(2));
        QCOMPARE(mdlRecent::GetRecentFiles(), files.first(8));
    }

    void onePathHasManySpellings() {
        const QString file = newFile("Photo.lxg");
        const QString other = m_place.filePath("PHOTO.LXG");
        // The second spelling hasn't been created yet. If it exists all the same, the file system
        // ignores case, and there can't be two files.
        if (QFile::exists(other)) QSKIP("Here letter case counts for nothing.");
        mdlRecent::AddRecentFile(file);
        mdlRecent::AddRecentFile(other);
        // Both files exist, and yet they count as one entry, in the spelling that was added last.
        QCOMPARE(mdlRecent::GetRecentFiles(), QStringList{other});
    }

    void savesAtMostNine() {
        QStringList files;
        for (int i = 0; i < 12; ++i)
            files << newFile(QString("s%1.lxg").arg(i));
        mdlRecent::SaveRecentFiles(files);
        QCOMPARE(mdlRecent::GetRecentFiles(), files.first(9));
        // Saving replaces the whole list, whereas AddRecentFile puts one in front.
        mdlRecent::SaveRecentFiles({files[11]});
        QCOMPARE(mdlRecent::GetRecentFiles(), QStringList{files[11]});
    }

    void whatLiesOnADriveThatIsAwayStays() {
        const QDir drive(m_place.filePath("drive"));
        QVERIFY(drive.mkpath("job"));
        const QString away = newFile("drive/job/Photo.lxg");
        mdlRecent::AddRecentFile(away);
        mdlRecent::AddRecentFolder(drive.path() + "/job");
        QVERIFY(QDir(drive.path() + "/job").removeRecursively()); // an empty mount point
        const QString other = newFile("other.lxg");
        // Adding stores the list anew, and the entries that are away must survive that too, not
        // just the reading.
        mdlRecent::AddRecentFile(other);
        mdlRecent::AddRecentFolder(m_place.path());
        QCOMPARE(mdlRecent::GetRecentFiles(), QStringList({other, away}));
        QCOMPARE(mdlRecent::GetRecentFolders(), QStringList({m_place.path(), drive.path() + "/job"}));
        // One file makes the difference: an empty folder may be a mount point without its drive,
        // but a folder with something in it is there, so what is missing from it is gone.
        newFile("drive/letter"); // the drive is there, and the job isn't
        QCOMPARE(mdlRecent::GetRecentFiles(), QStringList{other});
        QCOMPARE(mdlRecent::GetRecentFolders(), QStringList{m_place.path()});
    }

    void aServerThatIsDownLosesNothing() {
        SilentServer server;
        if (!server.isThere) QSKIP("only for root");
        // Two paths lie on the server, one in a folder and one at its top.
        const QStringList jobs{newFile("here.lxg"), server.path("job/Photo.lxg"), server.path("Photo.lxg")};
        mdlRecent::SaveRecentFiles(jobs);
        QCOMPARE(mdlRecent::GetRecentFiles(), jobs);
        // The first entry is added again, so the order stays, and storing the list must not drop
        // the server's files.
        mdlRecent::AddRecentFile(jobs[0]);
        QCOMPARE(mdlRecent::GetRecentFiles(), jobs);
    }

    void foldersHaveTheirOwnList() {
        mdlRecent::AddRecentFolder(m_place.path());
        // A folder that doesn't exist isn't listed, though its parent does.
        mdlRecent::AddRecentFolder(m_place.filePath("missing"));
        QCOMPARE(mdlRecent::GetRecentFolders(), QStringList{m_place.path()});
        QVERIFY(mdlRecent::GetRecentFiles().isEmpty());
    }
};

QTEST_GUILESS_MAIN(tst_mdlRecent)
#include "tst_mdlRecent.moc"
