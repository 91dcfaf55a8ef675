// Databases of the editions for Windows, read as if they were ours.
#include "Database.h"
#include "Failure.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

// The stored samples are only read: a test that changes something works on a copy in m_folder.
// That folder lives as long as the test object, so the tests share it and use file names of their
// own there.
class tst_JetFile : public QObject {
    Q_OBJECT

    QTemporaryDir m_folder;

    static QString sample(const QString& name) { return QFINDTESTDATA("../support/jet/jobs/" + name); }

    static QByteArray bytesOf(const QString& path) {
        QFile file(path);
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }

    // Each call writes over the same file, so a test is through with one Database before it asks
    // for the next. The file is closed first, or its last bytes could still wait in the buffer
    // when the Database opens it.
    Database openChanged(const QByteArray& bytes) {
        QFile file(m_folder.filePath("changed.lxg"));
        if (file.open(QFile::WriteOnly)) file.write(bytes);
        file.close();
        return Database::open(file.fileName());
    }

    // The number of the failure that a step ends with, and its text.
    template <typename Step>
    static std::pair<int, QString> failureOf(Step&& step) {
        try {
            step();
            // No failure gives the number 0 and no text. Exceptions of other types aren't caught
            // here and end the test.
            return {};
        } catch (const Failure& failure) {
            return {failure.number(), QString::fromUtf8(failure.what())};
        }
    }

private slots:
    void showsWhatIsStored_data() {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("sql");
        QTest::addColumn<QVariant>("value");
        const auto row = [](const char* name, const char* file, const char* sql, const QVariant& value) {
            QTest::newRow(name) << QString(file) << QString(sql) << value;
        };
        const char* jet3 = "v3-floodplain/PicInfo.lxg";
        const char* jet4 = "①髙砂橋　耐震補強～下部工/Photo.lxg";
        row("tables", jet3, "SELECT count(*) FROM sqlite_master", 8);
        row("rows, without the deleted one", jet3, "SELECT count(*) FROM tDatPicInfo", 12);
        // The texts hold letters such as ①, 髙 and 﨑, which Windows code page 932 adds to plain
        // Shift_JIS; a strict decoder would lose them.
        row("Shift_JIS", jet3, "SELECT group_concat(Title) FROM tDatPicInfo WHERE PicInfoID IN (5, 6, 8)",
            "転圧状況　①,着工前～髙さ,法面整形　﨑");
        row("a row that moved", jet3, "SELECT Title FROM tDatPicInfo WHERE PicInfoID = 14",
            "後で書き足した写真");
        // At one byte or more for a character, 15218 characters fill more than seven pages of 2048
        // bytes, so the length is right only if the pieces are followed from page to page.
        row("a chain of pieces", jet3, "SELECT length(StateSub) FROM tDatPicInfo WHERE PicInfoID = 13",
            15218);
        row("Currency", jet3, "SELECT kmFontSize FROM tDatKanri WHERE ID = 3", 9.75);
        // True has to come out as 1: joined with the 0 of the other field that gives "10", where
        // -1 would give "-10".
        row("Yes and No", jet3, "SELECT kmBold || skBold FROM tDatKanri WHERE ID = 3", "10");

        row("all texts", jet4, "SELECT sum(length(AlbumName)) FROM tAlbumInfo", 4);
        row("packed", jet4, "SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 7", "鉄筋組立状況 D22@150");
        row("not packed", jet4, "SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 9", "配筋検測 ①～④");
        row("a long memo", jet4, "SELECT length(ManagedVal) FROM tPicInfo WHERE PicInfoID = 33", 12636);
        row("dates", jet4, "SELECT CreateDate FROM tAlbumInfo WHERE AlbumID = 3", "2008-12-05 09:12:33");
        row("objects", jet4, "SELECT sum(length(DataSource)) FROM tSYSOPTION", 104);
        row("case", jet4, "SELECT AlbumID FROM talbuminfo WHERE ALBUMNAME = '中間検査'", 3);
        row("tables together", jet4,
            "SELECT count(*) FROM tPicInfo p JOIN tPicInfoFolder f ON f.FolderID = p.FolderID "
            "WHERE p.FolderID = 12",
            3);
    }

    void showsWhatIsStored() {
        QFETCH(QString, file);
        QFETCH(QString, sql);
        // QVariant compares numbers by value, so the int in a row matches a count that comes as a
        // wider integer.
        QTEST(Database::open(sample(file)).value(sql), "value");
    }

    void nothingIsWritten() {
        const QString path = m_folder.filePath("job.lxg");
        QVERIFY(QFile::copy(sample("v3-floodplain/PicInfo.lxg"), path));
        for (const auto mode :
             {Database::Mode::ReadWrite, Database::Mode::ReadOnly, Database::Mode::Exclusive}) {
            const Database job = Database::open(path, mode);
            QVERIFY(job.isReadOnly());
            for (const char* sql : {"DELETE FROM tDatKanri", "DROP TABLE tDatKanri", "CREATE TABLE t (a)"})
                QVERIFY(failureOf([&] { job.execute(sql); }).first != 0);
            const QString compacted = m_folder.filePath("compacted.lxg");
            QCOMPARE(failureOf([&] { job.compactInto(compacted); }).first, int(Failure::AccessDenied));
            QVERIFY(!QFile::exists(compacted));
            QCOMPARE(job.number("SELECT count(*) FROM tDatKanri"), 2);
        }
        const QString copy = m_folder.filePath("copy.lxg");
        Database::copyFile(path, copy);
        // The copy is compared with the stored sample and then with the file that was opened, so
        // this also shows that the three modes left every byte alone.
        QCOMPARE(bytesOf(copy), bytesOf(sample("v3-floodplain/PicInfo.lxg")));
        QCOMPARE(bytesOf(path), bytesOf(copy));
    }

    void damageIsTold() {
        constexpr int pageSize = 2048;
        const QByteArray whole = bytesOf(sample("v3-floodplain/PicInfo.lxg"));

        // A page that says it has no rows. What the others hold can still be read.
        QByteArray bytes = whole;
        // Rounds down to the start of the page that holds the name: an offset of 5000 gives 2 *
        // 2048 = 4096. A name that isn't found gives -1 / 2048 = 0, which the next check catches.
        const qsizetype page = bytes.indexOf("IMG_0003.JPG") / pageSize * pageSize;
        QVERIFY(page > 0);
        bytes.replace(page + 8, 2, QByteArray(2, '\0'));
        const Database job = openChanged(bytes);
        int rows = 0;
        const auto [number, text] = failureOf([&] {
            for (Query photo(job, "SELECT * FROM tDatPicInfo"); photo.next();)
                ++rows;
        });
        QCOMPARE(number, int(Failure::DatabaseDamaged));
        QVERIFY2(text.contains("tDatPicInfo: 12 件"), qPrintable(text));
        // The failure comes while the rows are read, not before the first: photos on sound pages
        // are still handed out.
        QVERIFY(rows > 0 && rows < 12);
        QCOMPARE(job.number("SELECT count(*) FROM tDatFolder"), 5);

        // A memo whose first piece has lost the way to the next.
        bytes = whole;
        const qsizetype memo = bytes.indexOf("No.0+00.0");
        QVERIFY(memo > 0);
        bytes.replace(memo - 4, 4, QByteArray(4, '\0'));
        const Database cut = openChanged(bytes);
        QVERIFY(failureOf([&] {
                    cut.value("SELECT sum(length(StateSub)) FROM tDatPicInfo");
                }).second.contains("途中で切れています"));

        // Three pages are too few even to open: this failure comes from Database::open, not from a
        // later query.
        QCOMPARE(failureOf([&] { openChanged(whole.first(3 * pageSize)); }).first,
                 int(Failure::DatabaseDamaged));
    }
};

QTEST_GUILESS_MAIN(tst_JetFile)
#include "tst_JetFile.moc"
