// Masters on their way out of the programs' folder and back, while the programs use them.
#include "BackupLog.h"
#include "InstallFolder.h"
#include "MasterBackup.h"
#include "Masters.h"
#include "Paths.h"
#include "Progress.h"
#include "mdlLX6App.h"

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class tst_MasterBackup : public QObject {
    Q_OBJECT

private:
    NoProgress m_progress;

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
        Paths::writeFile(mdlLX6App::GetMasterFolder() + "/KojiInfo.ldb", "lock");
        QCOMPARE(MasterBackup::copyOut(backup.path(), m_progress), QStringList());
        QVERIFY(!QFile::exists(backup.filePath("KojiInfo.ldb")));
        const auto log = MasterLog::read(backup.filePath(BackupLog::fileName));
        QVERIFY(log && log->when().startsWith("令和") && log->size.startsWith("約 "));
        const QDateTime time = QFileInfo(backup.filePath("Taikei.dat")).lastModified();
        QCOMPARE(MasterBackup::copyOut(backup.path(), m_progress), QStringList());
        QCOMPARE(QFileInfo(backup.filePath("Taikei.dat")).lastModified(), time);

        // Only what was chosen comes back.
        {
            const Masters::Loan nobodyReads;
            Paths::writeFile(Masters::path(Master::PicInfo), "damaged");
            Paths::writeFile(Masters::path(Master::Taikei), "mine");
        }
        QVERIFY(!Masters::get(Master::PicInfo));
        QCOMPARE(MasterBackup::bringBack(backup.path(), {MasterBackup::items()[1]}, m_progress),
                 QStringList());
        QCOMPARE(Masters::get(Master::PicInfo).number(words), before);
        QCOMPARE(Paths::readFile(Masters::path(Master::Taikei)), "mine");
    }

    void comeFromOlderVersions() {
        const QString old = QFINDTESTDATA("../support/jet/masters/7.0");
        const QString place = MasterBackup::placeIn(old);
        QCOMPARE(place, old + "/Data");
        QCOMPARE(MasterBackup::placeIn(old + "/Folder"), QString());
        QCOMPARE(MasterBackup::bringBack(place, MasterBackup::items(), m_progress), QStringList());
        QCOMPARE(Masters::get(Master::KojiInfo).text("SELECT Name FROM tRosen ORDER BY ViewNo"), "髙崎川");
        QVERIFY(QFile::exists(mdlLX6App::GetMasterFolder() + "/LXTHM002.thm"));
    }
};

QTEST_MAIN(tst_MasterBackup)
#include "tst_MasterBackup.moc"
