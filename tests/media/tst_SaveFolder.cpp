// Which folders can receive media.
#include "OwnMounts.h"
#include "SaveFolder.h"

#include <QApplication>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

// Checks which folders SaveFolder takes as a target. An empty text from faultOf means that a
// folder can be used, any other text tells why not; cleaned brings a typed path to the spelling on
// disk, and usualPlace proposes where to start. The tests work in temporary folders, one of them
// with a small file system mounted on it. This flag says whether such a mount is possible, so main
// has to set it before the tests run.
static bool hasOwnMounts = false;

class tst_SaveFolder : public QObject {
    Q_OBJECT

private slots:
    // What systems leave there by themselves doesn't count, but only there.
    void takesADriveThatLooksEmpty() {
        if (!hasOwnMounts) QSKIP("this system gives tests no mounts of their own");
        const QTemporaryDir place;
        const QByteArray path = place.path().toUtf8();
        QCOMPARE(mount("tmpfs", path, "tmpfs", 0, "size=1m"), 0);
        // Declared after place and therefore run before its destructor: the drive is unmounted
        // before its folder is deleted.
        const auto unmount = qScopeGuard([&] { umount(path); });
        const QDir drive(place.path());
        for (const char* name : {".Trash-1000/files", "System Volume Information", "$RECYCLE.BIN"})
            QVERIFY(drive.mkpath(name) && drive.mkpath(QString("folder/") + name));
        // At the root, "folder" itself is content.
        QVERIFY(!SaveFolder::faultOf(drive.path()).isEmpty());
        // The same system names below the root count as content, since this folder isn't a drive.
        QVERIFY(!SaveFolder::faultOf(drive.filePath("folder")).isEmpty());
        QVERIFY(QDir(drive.filePath("folder")).removeRecursively());
        QCOMPARE(SaveFolder::faultOf(drive.path()), QString());
        // What was only deleted would reach whoever gets the drive.
        for (const char* name :
             {".Trash-1000/info/P1.JPG.trashinfo", "$RECYCLE.BIN/desktop.ini", ".Trash-1000/files/P1.JPG"}) {
            // Checked before each file is made: the first two files leave the drive empty in this
            // sense, and the third, a deleted photo, is judged after the loop.
            QCOMPARE(SaveFolder::faultOf(drive.path()), QString());
            QVERIFY(drive.mkpath(QFileInfo(name).path()) &&
                    QFile(drive.filePath(name)).open(QFile::WriteOnly));
        }
        QVERIFY(SaveFolder::faultOf(drive.path()).contains("ごみ箱"));
        // Without the photo only .hidden is left to cause the fault below.
        QVERIFY(QFile::remove(drive.filePath(".Trash-1000/files/P1.JPG")));
        QVERIFY(drive.mkdir(".hidden"));
        QVERIFY(!SaveFolder::faultOf(drive.path()).isEmpty());
    }

    // The path to a share that was mounted by a click holds letters that no new folder may have.
    void judgesOnlyWhatIsNew() {
        const QTemporaryDir place;
        const QString share = place.filePath("smb-share:server=nas,share=工事");
        QVERIFY(QDir().mkdir(share));
        QCOMPARE(SaveFolder::faultOf(share), QString());
        QCOMPARE(SaveFolder::faultOf(share + "/提出データ"), QString());
        // The colon is refused in the new last part, though the same letter passes in the part
        // that exists.
        QVERIFY(SaveFolder::faultOf(share + "/提出:データ").contains("使えません"));
    }

    void meansTheFolderThatIsThereInOtherLetters() {
        const QTemporaryDir place;
        QVERIFY(QDir(place.path()).mkpath("Documents/提出Data/DISK1"));
        const QString typed = place.filePath("documents/");
        // "documents" takes the spelling of the folder on disk; "new" isn't there yet and stays as
        // typed.
        QCOMPARE(SaveFolder::cleaned(typed + "new"), place.filePath("Documents/new"));
        const QString taken = SaveFolder::cleaned(typed + "提出data");
        QCOMPARE(taken, place.filePath("Documents/提出Data"));
        // DISK1 lies in it, so the folder that was found isn't empty.
        QVERIFY(SaveFolder::faultOf(taken).contains("空でないと"));
    }

    void proposesPlacesThatCanBeWritten() {
        const QTemporaryDir place;
        QCOMPARE(SaveFolder::usualPlace(place.path()), place.path());
        // /proc is there, but no folder can be made in it.
        QVERIFY(SaveFolder::usualPlace("/proc") != "/proc");
        QVERIFY(!SaveFolder::usualPlace({}).isEmpty());
    }
};

int main(int count, char** arguments) {
    hasOwnMounts = takeOwnMounts();
    QApplication application(count, arguments);
    tst_SaveFolder test;
    return QTest::qExec(&test, count, arguments);
}
#include "tst_SaveFolder.moc"
