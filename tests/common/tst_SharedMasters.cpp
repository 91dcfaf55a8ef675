// The masters that all jobs share: which file is in use, who has it open.
#include "Masters.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class tst_SharedMasters : public QObject {
    Q_OBJECT

    static void makeMaster(const QString& path, const QStringList& tables) {
        QDir().mkpath(QFileInfo(path).path());
        const Database master = Database::create(path);
        for (const QString& table : tables)
            master.execute(table);
    }

private slots:
    void folderMasters() {
        const QStringList complete{"CREATE TABLE tFolder1 (code1, Folder1, Folder1Kana)",
                                   "CREATE TABLE tFolder2 (code1, code2, Folder2, Folder2Kana)",
                                   "CREATE TABLE tFolder3 (code1, code2, code3, Folder3, Folder3Kana)",
                                   "CREATE TABLE tSYSINFO (other)", "INSERT INTO tSYSINFO VALUES ('下水道')"};
        QTemporaryDir place;
        makeMaster(place.filePath("good.dat"), complete);
        // The first two statements only: tFolder3 and tSYSINFO are absent.
        makeMaster(place.filePath("bad.dat"), complete.first(2));
        makeMaster(Masters::defaultPath(Master::Folder), complete);

        QString description = "as it was";
        // A master that fails the check must leave the description alone; only the complete one
        // replaces it with the entry from tSYSINFO.
        QVERIFY(!Masters::CheckFolderMaster(place.filePath("bad.dat"), &description));
        QCOMPARE(description, "as it was");
        QVERIFY(Masters::CheckFolderMaster(place.filePath("good.dat"), &description));
        QCOMPARE(description, "下水道");

        // The good file comes first, so the bad one is tried while a chosen master is in use.
        // After each refresh the path may equal the setting only if that file passes the check.
        for (const char* name : {"good.dat", "bad.dat"}) {
            basRegCtrlEx::SaveAppSetting("Common", "FolderDataPath", place.filePath(name));
            Masters::RefreshFolderMasterPath();
            QCOMPARE(Masters::path(Master::Folder) == place.filePath(name), QString(name) == "good.dat");
        }
    }

    void oneHasALentMasterAlone() {
        makeMaster(Masters::defaultPath(Master::PicInfo), {"CREATE TABLE tWord (Name)"});
        makeMaster(Masters::defaultPath(Master::KojiInfo), {});
        QVERIFY(Masters::get(Master::PicInfo).isReadOnly()); // and given back: another program may edit it
        QVERIFY(!Masters::get(Master::Tecris));              // there is none
        {
            // As long as the loan lives, get gives nothing for that master, so that it can be
            // opened exclusively; others stay available. A loan without a list takes them all. At
            // the end of the block the objects go in reverse order, so the exclusive connection
            // closes before the loan on PicInfo ends.
            const Masters::Loan loan({Master::PicInfo});
            const Database own = Database::open(Masters::path(Master::PicInfo), Database::Mode::Exclusive);
            QVERIFY(!Masters::get(Master::PicInfo));
            QVERIFY(Masters::get(Master::KojiInfo));
            own.execute("INSERT INTO tWord VALUES ('側溝')");
            const Masters::Loan all;
            QVERIFY(!Masters::get(Master::KojiInfo));
        }
        // The master is opened afresh after the loan and shows the word that was written in the
        // meantime.
        QCOMPARE(Masters::get(Master::PicInfo).text("SELECT Name FROM tWord"), "側溝");
    }

    // The user chooses another file while the first one is open.
    void theFileInUseCountsNotTheOneThatIsOpen() {
        QTemporaryDir place;
        makeMaster(place.filePath("other.dat"), {"CREATE TABLE tOther (Name)"});
        // This test makes no default PicInfo master itself. The one from oneHasALentMasterAlone,
        // which runs earlier, has only tWord.
        QVERIFY(!Masters::get(Master::PicInfo).hasTable("tOther"));
        Masters::setOverride(Master::PicInfo, place.filePath("other.dat"));
        QVERIFY(Masters::get(Master::PicInfo).hasTable("tOther"));
        QVERIFY(QFile::rename(place.filePath("other.dat"), place.filePath("gone.dat")));
        // The chosen file has disappeared under its name, though it was open a moment ago. get
        // must look at the path again and not go on with the old connection.
        QVERIFY(!Masters::get(Master::PicInfo).hasTable("tOther"));
    }

    void costEstimationTitle_data() {
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<QString>("title");
        // The mark counts in small or capital letters, and blanks around the title go. A file with
        // contents but no title gets one general name, an empty file another.
        QTest::newRow("marked") << QByteArray(";title:  2009  \r\n1,a") << "2009";
        QTest::newRow("plain entry") << QByteArray("1,a") << "大系データ";
        QTest::newRow("marked without a title") << QByteArray(";TITLE:\r\n1,a") << "大系データ";
        QTest::newRow("empty") << QByteArray() << "新土木工事積算大系";
    }

    void costEstimationTitle() {
        QFETCH(QByteArray, content);
        QTemporaryDir place;
        QFile file(place.filePath("Taikei.dat"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(content);
        // Closing writes out the buffered contents, so it has to come before the title is read.
        file.close();
        Masters::setOverride(Master::Taikei, file.fileName());
        QTEST(Masters::GetTaikeiTitle(), "title");
    }
};

QTEST_MAIN(tst_SharedMasters)
#include "tst_SharedMasters.moc"
