// What the export makes of everything that can go wrong while media are written: whatever it is, the log
// names it, the job stays as it was, and no medium without all its files has an index file.
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Failure.h"
#include "OwnMounts.h"
#include "Progress.h"
#include "SampleDelivery.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QCryptographicHash>
#include <QDirIterator>
#include <QTest>

// Runs whole exports of a small sample job into a temporary folder and brings in faults while they
// run. The export reports its steps to User and asks him for discs and decisions, so a test acts
// at a chosen moment by way of his look function and prepares his answers beforehand. TestDrive
// stands in for the drive where its kind or free space matters. Each test gets a new folder,
// CreateUnit and User but shares the job, whose files are compared with their first state after
// each test. Tests that mount a disk are skipped unless main could set hasOwnMounts.
static bool hasOwnMounts = false;

class CreateUnitTest : public QObject {
    Q_OBJECT

    enum Fault { DiskFull, DiscGone, JobGone, Cancelled };

    // The free space stays as set, however much is written, so a test can rely on the same answer
    // each time.
    struct TestDrive : Drive {
        basFileIO::DriveKind driveKind = basFileIO::Fixed;
        qint64 free = 1'000'000'000;

        int kind(const QString&) const override { return driveKind; }
        qint64 emptySpace(const QString&) const override { return free; }
        qint64 freeSpace(const QString&) const override { return free; }
    };

    // Whoever sits before the wizard: looks at each step, and answers what he is asked.
    struct User : Progress, DiscPrompts {
        // Called at each step; false asks the export to stop.
        std::function<bool(double, const QString&)> look = [](double, const QString&) { return true; };
        QStringList discs;     // the folders that he names; empty: gives up
        QList<Answer> answers; // to faults
        // The faults shown to him, in order, whether he was asked for a decision or not.
        QStringList told;

        // A step may come without a description; the last one is then kept, so that look can tell
        // which phase is running.
        bool step(double share, const QString& what, const QString&) override {
            if (!what.isEmpty()) m_what = what;
            return look(share, m_what);
        }
        // Takes the next name, and an empty one means no disc. Once the names are used up, the
        // folder stays as the caller passed it.
        bool insertDisc(const QString&, Use, QString& folder) override {
            if (!discs.isEmpty()) folder = discs.takeFirst();
            return !folder.isEmpty();
        }
        void refuseDisc(const QString& fault) override { told << fault; }
        Answer decide(const QString& fault, bool) override {
            told << fault;
            // Needs an entry: a test must list an answer for each question that it provokes.
            return answers.takeFirst();
        }

    private:
        QString m_what;
    };

private slots:
    // The settings are written and the job is closed before its files are recorded, or these
    // changes would later count as made by the export.
    void initTestCase() {
        WriteStandardSettings(m_job.database(), {.IndexC = 20, .Photo = 14});
        m_job.close();
        m_before = contentsOf(m_job.folder());
    }

    void init() {
        m_place = std::make_unique<QTemporaryDir>();
        m_unit = std::make_unique<CreateUnit>();
        m_unit->DatabaseFile = m_job.databaseFile();
        m_unit->SaveFolder = m_place->path();
        // Also drops the look function of the last test, which holds references to local variables
        // that are gone by now.
        m_user = {};
    }

    // Runs after failed tests as well. A test that moves something in the job must therefore put
    // it back before its first check, since a failed check leaves the function at once.
    void cleanup() { QCOMPARE(contentsOf(m_job.folder()), m_before); }

    void leavesNoHalfMedium_data() {
        QTest::addColumn<Fault>("fault");
        QTest::addColumn<QString>("reason");
        QTest::newRow("disk full") << DiskFull << "のコピーに失敗しました。ディスクの空き容量が足りません。";
        QTest::newRow("disc pulled out") << DiscGone << "のコピーに失敗しました。フォルダが見つかりません。";
        QTest::newRow("the job's disk gone")
            << JobGone << "提出するデータのディスクを読み込めなくなりました。";
        QTest::newRow("cancelled") << Cancelled << "";
    }

    void leavesNoHalfMedium() {
        QFETCH(Fault, fault);
        QFETCH(QString, reason);
        const QByteArray place = QFile::encodeName(m_place->path());
        if (fault == DiskFull || fault == DiscGone) {
            if (!hasOwnMounts) QSKIP("this system gives the test no disk of its own");
            // A disk of 4 MB in memory over the target folder can be filled up or taken away
            // without harm to the real one.
            QCOMPARE(mount("none", place, "tmpfs", 0, "size=4m"), 0);
        }
        // Lets the fault strike once, and shows afterwards that it struck at all.
        bool isDone = false;
        m_user.look = [&](double share, const QString& what) {
            // Waits until the files are being copied and 0.3 of the work is done, so that the
            // fault falls into the midst of the writing.
            if (isDone || share < 0.3 || !what.startsWith("ファイルをコピー")) return true;
            isDone = true;
            // Detaching works even while files on the disk are open. The path then leads to the
            // folder underneath.
            if (fault == DiscGone) umount2(place, MNT_DETACH);
            if (fault == JobGone) QDir().rename(m_job.folder(), m_job.folder() + ".away");
            if (fault == DiskFull) {
                QFile filler(m_place->filePath("filler"));
                // Without a buffer, a full disk shows at once as a short write, which ends the
                // loop.
                if (!filler.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) return false;
                while (filler.write(QByteArray(4096, 'x')) == 4096)
                    continue;
            }
            return fault != Cancelled;
        };
        const bool isMade = m_unit->Export(m_user, m_user);
        // Listed before the unmounting below, which takes the files with it.
        const QStringList files = contentsOf(m_place->path()).keys();
        if (fault == DiskFull) umount2(place, MNT_DETACH);
        if (fault == JobGone) QVERIFY(QDir().rename(m_job.folder() + ".away", m_job.folder()));
        // Without this the test could pass though the fault never came.
        QVERIFY(isDone);
        QVERIFY(!isMade);
        QVERIFY2(log().contains(reason), qPrintable(log()));
        // A row without a reason wants an empty log, and the others want an entry.
        QCOMPARE(log().isEmpty(), reason.isEmpty());
        QVERIFY(!files.contains("INDEX_C.XML"));
        // What follows a disc must not go to the disk below.
        if (fault == DiscGone) QCOMPARE(files, QStringList());
    }

    // The documents are written there first.
    void tellsThatTheDiskForTemporaryFilesIsFull() {
        // This folder is to become the one for temporary files, with a disk of 4 KB over it. The
        // target was made in init and keeps its room.
        const QTemporaryDir small;
        if (!hasOwnMounts) QSKIP("this system gives the test no disk of its own");
        QCOMPARE(mount("none", QFile::encodeName(small.path()), "tmpfs", 0, "size=4k"), 0);
        const QByteArray usual = qgetenv("TMPDIR");
        qputenv("TMPDIR", QFile::encodeName(small.path()));
        const bool isMade = m_unit->Export(m_user, m_user);
        // Restored before the checks, or a failure would leave the later tests with a temporary
        // folder that no longer exists.
        usual.isEmpty() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", usual);
        umount2(QFile::encodeName(small.path()), MNT_DETACH);
        QVERIFY(!isMade);
        QVERIFY2(log().contains("を作成できませんでした。ディスク"), qPrintable(log()));
    }

    void keepsOthersFromRenumberingMeanwhile() {
        int refused = 0;
        // At each step of the copying another opening of the job is tried in exclusive mode, and
        // the refusals are counted.
        m_user.look = [&](double, const QString& what) {
            if (what.startsWith("ファイルをコピー"))
                refused += !attempt([&] { Database::open(m_job.databaseFile(), Database::Mode::Exclusive); });
            return true;
        };
        QVERIFY(m_unit->Export(m_user, m_user));
        QVERIFY(refused > 0);
        // After the export the same opening must succeed, so the job isn't held any longer.
        Database::open(m_job.databaseFile(), Database::Mode::Exclusive);
    }

    void namesPhotosWithoutTheirFiles() {
        const QString photo = m_job.folder() + "/PHOTO/PIC/P0000002.JPG";
        QVERIFY(QFile::rename(photo, photo + ".away"));
        // A photo missing from the start doesn't stop the export: it is logged, and the index file
        // is written all the same.
        const bool isMade = m_unit->Export(m_user, m_user);
        QVERIFY(QFile::rename(photo + ".away", photo));
        QVERIFY(isMade);
        QCOMPARE(log(), "写真ファイル 'P0000002.JPG' が見つかりません。");
        QVERIFY(QFile::exists(m_place->filePath("INDEX_C.XML")));
    }

    // It is there when the media are planned, but can't be read when its turn comes.
    void namesPhotosThatCannotBeRead() {
        const QString photo = m_job.folder() + "/PHOTO/PIC/P0000002.JPG";
        m_user.look = [&](double, const QString& what) {
            // A folder takes the place of the photo, so the path exists but can't be read as a
            // file. The renaming succeeds once; at later steps the target name is taken, and
            // nothing more happens.
            if (what.startsWith("ファイルをコピー") && QFile::rename(photo, photo + ".away"))
                QDir().mkdir(photo);
            return true;
        };
        const bool isMade = m_unit->Export(m_user, m_user);
        // The folder must go first, as the photo can't get its name back while that is taken.
        QVERIFY(QDir().rmdir(photo) && QFile::rename(photo + ".away", photo));
        QVERIFY(isMade);
        QVERIFY2(log().startsWith("ファイル '" + photo + "' を読み込めませんでした。"), qPrintable(log()));
    }

    void needsTheDocumentTypes() {
        const QTemporaryDir empty;
        // The path is kept so that it can be set again before the checks; the tests that follow
        // need it. Reload follows each change of the setting.
        const QString folder = mdlLX6App::GetAppPath();
        basRegCtrlEx::SaveAppSetting("Common", "Path", empty.path());
        mdlLX6App::Reload();
        const bool isMade = m_unit->Export(m_user, m_user);
        basRegCtrlEx::SaveAppSetting("Common", "Path", folder);
        mdlLX6App::Reload();
        QVERIFY(!isMade);
        QVERIFY(log().startsWith("データ作成に必要なDTDファイルが見つかりません。(PHOTO05.DTD)"));
        // The lack is found before anything is written to the target.
        QVERIFY(contentsOf(m_place->path()).isEmpty());
    }

    void asksWhenTheDiskIsTooSmall() {
        auto drive = std::make_unique<TestDrive>();
        drive->free = 10'000;
        m_unit->TargetDrive = std::move(drive);
        // The space stays at 10,000 bytes, so the retry meets the same fault and asks again; the
        // second answer lets the export go on. Hence the two equal messages.
        m_user.answers = {DiscPrompts::Answer::Retry, DiscPrompts::Answer::Ignore};
        QVERIFY(m_unit->Export(m_user, m_user));
        QCOMPARE(m_user.told, QStringList(2, "ディスクの空き容量が足りません。"));
    }

    void changesDiscs_data() {
        QTest::addColumn<QStringList>("discs"); // that the user names; empty: gives up
        QTest::addColumn<int>("written");
        QTest::addColumn<int>("warnings");
        QTest::newRow("one after the other") << QStringList{"1", "2"} << 2 << 0;
        // The disc "1" given a second time is refused with one warning, and the export asks again
        // and gets "2".
        QTest::newRow("forgets to change them") << QStringList{"1", "1", "2"} << 2 << 1;
        QTest::newRow("gives up") << QStringList{"1", ""} << 1 << 0;
    }

    void changesDiscs() {
        QFETCH(QStringList, discs);
        auto drive = std::make_unique<TestDrive>();
        // With a removable drive the export asks for each disc, and each name becomes a folder of
        // its own below the target.
        drive->driveKind = basFileIO::Removable;
        drive->free = 500'000; // for one photo
        m_unit->TargetDrive = std::move(drive);
        // An empty name must stay empty to mean giving up; joined to the folder it would become a
        // path.
        for (const QString& disc : discs)
            m_user.discs << (disc.isEmpty() ? QString() : m_place->filePath(disc));
        const bool isMade = m_unit->Export(m_user, m_user);

        QFETCH(int, written);
        QCOMPARE(isMade, written == 2);
        const QStringList files = contentsOf(m_place->path()).keys();
        // Counts the index files in all the folders, so each finished disc has one and a disc
        // never given has none.
        QCOMPARE(files.filter("INDEX_C.XML").size(), written);
        QCOMPARE(files.contains("1/PHOTO/PIC/P0000001.JPG"), true);
        QCOMPARE(files.contains("2/PHOTO/PIC/P0000002.JPG"), written == 2);
        QTEST(int(m_user.told.size()), "warnings");
    }

    void tellsWhenTheReserveDoesNotFit() {
        m_unit->UserDivide = true;
        m_unit->DiskSize = 1;
        // The reserve is twice as large as a medium of a million bytes. The export succeeds
        // nevertheless and leaves one entry, which Item counts from 1.
        m_unit->ViewerNeedValue = 2'000'000;
        QVERIFY(m_unit->Export(m_user, m_user));
        QCOMPARE(m_unit->ErrorLogs().Count(), 1);
        QVERIFY(m_unit->ErrorLogs().Item(1)->ErrMessage.contains("空き領域を確保できませんでした"));
    }

    void leavesRoomForTheViewer_data() {
        QTest::addColumn<StandardSettings>("codes");
        QTest::addColumn<int>("size"); // of the viewer; a medium holds a million bytes
        QTest::addColumn<QStringList>("places");
        QTest::addColumn<int>("media");
        const StandardSettings works{.IndexC = 20, .Photo = 14}, buildings{.IndexC = 13, .Photo = 8};
        // Each of the two photos has 300,000 bytes. With the viewer that makes 1,100,000, too much
        // for one medium, so one photo goes with the viewer (800,000) and the other to DISK2.
        QTest::newRow("on the first medium") << works << 500'000 << QStringList("DISK1/VIEW/LXVWMENU") << 2;
        QTest::newRow("of building works on each")
            << buildings << 500'000 << QStringList{"DISK1/VIEW/LXVWMENU", "DISK2/VIEW/LXVWMENU"} << 2;
        // Without the viewer the photos need 600,000 bytes, and one medium is enough.
        QTest::newRow("too large for a medium") << works << 1'100'000 << QStringList() << 1;
    }

    void leavesRoomForTheViewer() {
        QFETCH(StandardSettings, codes);
        QFETCH(int, size);
        QTemporaryDir viewer;
        for (const char* name : {"LXVWMENU", "autorun.sh"})
            QVERIFY(QFile(viewer.filePath(name)).open(QIODevice::WriteOnly));
        QVERIFY(QFile::resize(viewer.filePath("LXVWMENU"), size));
        // A job of its own, because the photos are resized here and the shared one must stay as it
        // was.
        SampleDelivery sample;
        sample.useStandard(codes);
        sample.job.close();
        for (const char* photo : {"1", "2"})
            QVERIFY(QFile::resize(sample.job.folder() + "/PHOTO/PIC/P000000" + photo + ".JPG", 300'000));
        m_unit->DatabaseFile = sample.job.databaseFile();
        m_unit->UserDivide = true;
        m_unit->DiskSize = 1;
        m_unit->ExportViewer.emplace(viewer.path());
        QVERIFY2(m_unit->Export(m_user, m_user), qPrintable(log()));

        const QStringList files = contentsOf(m_place->path()).keys();
        QTEST(files.filter("LXVWMENU"), "places");
        // The start file goes wherever the viewer goes, and is left out with it.
        QCOMPARE(files.filter("autorun.sh").size(), files.filter("LXVWMENU").size());
        QTEST(int(QDir(m_place->path()).entryList({"DISK*"}).size()), "media");
        QCOMPARE(log().isEmpty(), !files.filter("LXVWMENU").isEmpty()); // what is left out is told
    }

private:
    // Maps each path relative to the folder to a digest of the content, so two states can be
    // compared and the keys serve as a list of files. Hidden files are included; folders without
    // files don't appear. A file that can't be opened is still listed, with the digest of no data.
    static QMap<QString, QByteArray> contentsOf(const QString& folder) {
        QMap<QString, QByteArray> contents;
        for (QDirIterator file(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
             file.hasNext();) {
            QFile content(file.next());
            QCryptographicHash hash(QCryptographicHash::Sha1);
            if (content.open(QIODevice::ReadOnly)) hash.addData(&content);
            contents[QDir(folder).relativeFilePath(content.fileName())] = hash.result();
        }
        return contents;
    }

    QString log() const {
        QStringList lines;
        for (const auto& finding : m_unit->ErrorLogs())
            lines << finding->ErrMessage;
        return lines.join(u'\n');
    }

    SampleDelivery m_sample;
    // Refers into m_sample, which must therefore be declared before it.
    SampleJob& m_job = m_sample.job;
    QMap<QString, QByteArray> m_before;
    // Declared before the unit, so that at the end the unit is destroyed first and its target
    // folder after it.
    std::unique_ptr<QTemporaryDir> m_place;
    std::unique_ptr<CreateUnit> m_unit;
    User m_user;
};

// Written out instead of QTEST_MAIN so that the mounts are taken before the application object
// exists.
int main(int count, char** arguments) {
    hasOwnMounts = takeOwnMounts();
    QApplication application(count, arguments);
    CreateUnitTest test;
    return QTest::qExec(&test, count, arguments);
}
#include "tst_CreateUnit.moc"
