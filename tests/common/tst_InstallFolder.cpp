// What ships reaches the user's folder; what the user changed stays.
#include "InstallFolder.h"
#include "Paths.h"

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class tst_InstallFolder : public QObject {
    Q_OBJECT

private slots:
    void shippedFilesAreRenewedUnlessTheUserChangedThem() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        write(shipped + "/Data/PicInfo.dat", "master 1", 1);
        write(shipped + "/Help/index.htm", "help 1", 1);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "master 1");
        QCOMPARE(read(installed + "/Help/index.htm"), "help 1");

        write(installed + "/Data/PicInfo.dat", "the user's", 2);
        write(shipped + "/Data/PicInfo.dat", "master 22", 3);
        write(shipped + "/Help/index.htm", "help 22", 3);
        write(shipped + "/Help/new.htm", "new", 3);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "the user's");
        QCOMPARE(read(installed + "/Help/index.htm"), "help 22");
        QCOMPARE(read(installed + "/Help/new.htm"), "new");

        QVERIFY(QFile::remove(installed + "/Data/PicInfo.dat"));
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/Data/PicInfo.dat"), "master 22");
    }

    // Without its record a file counts as the user's, unless it is just what ships.
    void aLostRecordLosesNoWork() {
        const QTemporaryDir home;
        const QString shipped = home.filePath("shipped"), installed = home.filePath("installed");
        write(shipped + "/a", "1", 1);
        write(shipped + "/b", "1", 1);
        InstallFolder::update(shipped, installed);
        write(installed + "/b", "mine", 2);
        QVERIFY(QFile::remove(installed + "/.shipped"));
        InstallFolder::update(shipped, installed);

        write(shipped + "/a", "22", 3);
        write(shipped + "/b", "22", 3);
        InstallFolder::update(shipped, installed);
        QCOMPARE(read(installed + "/a"), "22");
        QCOMPARE(read(installed + "/b"), "mine");
    }

private:
    // Days set the changes apart: times are compared coarsely.
    static void write(const QString& path, const QByteArray& content, int day) {
        QDir().mkpath(QFileInfo(path).path());
        Paths::writeFile(path, content);
        QFile file(path);
        QVERIFY(file.open(QFile::ReadWrite));
        QVERIFY(file.setFileTime(QDateTime({2024, 1, day}, {12, 0}), QFile::FileModificationTime));
    }
    static QByteArray read(const QString& path) {
        QFile file(path);
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }
};

QTEST_GUILESS_MAIN(tst_InstallFolder)
#include "tst_InstallFolder.moc"
