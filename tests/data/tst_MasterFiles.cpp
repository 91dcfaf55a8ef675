// Masters that come back from a backup, or from an older installation, while the program runs.
#include "Database.h"
#include "Failure.h"
#include "InstallFolder.h"
#include "MasterFiles.h"
#include "Masters.h"
#include "Paths.h"
#include "mdlLX6App.h"

#include <QFile>
#include <QFileInfo>
#include <QTest>

// Puts masters of version 7.0 in the place of those in use and checks that the program reads the
// new content and can write to it. initTestCase first fills the user's folder with the shipped
// masters, which the slots then overwrite, damage or add to. Because they share that folder, each
// slot puts or damages the files it needs itself. Sources that can't be read must leave the target
// as it was.
class tst_MasterFiles : public QObject {
    Q_OBJECT

    static QString old(const QString& file) { return QFINDTESTDATA("../support/jet/masters/7.0/" + file); }

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void mastersFromWindowsBecomeOurs_data() {
        QTest::addColumn<Master>("master");
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("sql");
        QTest::addColumn<QString>("first");
        // The file name serves as the tag, so each file can stand here only once.
        const auto row = [](Master master, const char* file, const char* sql, const char* first) {
            QTest::newRow(file) << master << QString(file) << QString(sql) << QString(first);
        };
        row(Master::KojiInfo, "Data/KojiInfo.dat", "SELECT Name FROM tRosen ORDER BY ViewNo", "髙崎川");
        row(Master::PicInfo, "Data/PicInfo.dat", "SELECT Name FROM tPicFileTitle ORDER BY ViewNo",
            "着工前 ①");
        row(Master::RegisteredFolder, "Data/Registf.dat",
            "SELECT group_concat(DISTINCT RegistID) FROM tFolder ORDER BY 1", "1,3");
        // The comparison gives 1 when at least one row has a codep, whatever their number.
        row(Master::Folder, "Folder/Jisha.dat", "SELECT count(codep) > 0 FROM tFolder1", "1");
    }

    void mastersFromWindowsBecomeOurs() {
        QFETCH(Master, master);
        QFETCH(QString, file);
        QFETCH(QString, sql);
        const QString target = Masters::path(master);
        QVERIFY(Masters::get(master)); // the program uses it
        // The master was opened just before, so the next get() must give the new content and not
        // that of the file it had open.
        MasterFiles::put(old(file), target);
        QTEST(Masters::get(master).text(sql), "first");
        // Checked as a number, so the column has to be there and hold 0 once the file has become
        // ours.
        QCOMPARE(Masters::get(master).number("SELECT importable FROM tSysInfo"), 0);
        const Database editor = Database::open(target);
        QVERIFY(!editor.isReadOnly());
    }

    void aMasterFromADiscCanBeChanged() {
        const QString path = QFileInfo(Masters::path(Master::Folder)).path() + "/disc.dat";
        QVERIFY(QFile::copy(old("Folder/Jisha.dat"), path));
        // Read permission alone, as a copy from a disc has it. makeOurs() has to lift this as well
        // as convert the file, or the database would open as read-only.
        QVERIFY(QFile::setPermissions(path, QFile::ReadOwner));
        MasterFiles::makeOurs(path);
        const Database editor = Database::open(path);
        QVERIFY(!editor.isReadOnly());
    }

    void damagedMastersComeBack() {
        const QString target = Masters::path(Master::KojiInfo);
        // Overwrites the master with plain text. get() has to throw for it, and put() has to work
        // all the same, without needing a readable target.
        Paths::writeFile(target, "no database at all");
        QVERIFY_THROWS_EXCEPTION(Failure, Masters::get(Master::KojiInfo));
        MasterFiles::put(old("Data/KojiInfo.dat"), target);
        QCOMPARE(Masters::get(Master::KojiInfo).number("SELECT count(*) FROM tRosen"), 6);
    }

    void damagedSourcesAreRefused() {
        const QString target = Masters::path(Master::PicInfo);
        const QByteArray before = Paths::readFile(target);
        const QString source = mdlLX6App::GetAppPath() + "/damaged.dat";
        // The first 100000 bytes still begin like a real master, so the damage shows only when the
        // content is read. The sample must be at least that long.
        Paths::writeFile(source, Paths::readFile(old("Data/PicInfo.dat")).first(100000));
        QVERIFY_EXCEPTION_THROWN(MasterFiles::put(source, target), Failure);
        // A refused source leaves the target the same byte for byte, and no half-made ".new" file
        // beside it.
        QCOMPARE(Paths::readFile(target), before);
        QVERIFY(!QFile::exists(target + ".new"));
    }

    void upperLevelsComeFromTheWords() {
        const QString target = mdlLX6App::GetAppPath() + "/Folder/own.dat";
        // Builds one folder master from two old files, the folders and the words. The counts below
        // are 7 rows in tFolderBunrui, 14 in tFolderKubun and 121 in tFolder3.
        MasterFiles::putFolders(old("Data/Folder.dat"), old("Data/PicInfo.dat"), target);
        const Database master = Database::open(target);
        QCOMPARE(master.text("SELECT (SELECT count(*) FROM tFolderBunrui) || ' ' || "
                             "(SELECT count(*) FROM tFolderKubun) || ' ' || (SELECT count(*) FROM tFolder3)"),
                 "7 14 121");
        // The finished file must also pass the program's own check of a folder master.
        QVERIFY(Masters::CheckFolderMaster(target));
    }
};

QTEST_GUILESS_MAIN(tst_MasterFiles)
#include "tst_MasterFiles.moc"
