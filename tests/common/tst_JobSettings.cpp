/*
 * Checks how settings are kept in tSYSOPTION as raw bytes under a DataType, and what the readers
 * make of records that are missing, shorter, longer or of an older form. One job database serves
 * all tests, and the table is emptied before each of them. Some tests put bytes into it directly,
 * past the writers, to see how a reader takes them; others write, read back and look at the row
 * itself.
 */
#include "Database.h"
#include "JobSchema.h"
#include "JobSettings.h"

#include <QTemporaryDir>
#include <QTest>

using Standard = std::array<int, 3>; // IndexC, IndexD, Photo
Q_DECLARE_METATYPE(Standard)

class tst_JobSettings : public QObject {
    Q_OBJECT

    QTemporaryDir m_folder;
    // Members are destroyed in reverse order, so the database is closed before m_folder removes
    // its file. Keep it declared after the folder.
    Database m_job;

    int rows(int dataType) {
        return m_job.number("SELECT count(*) FROM tSYSOPTION WHERE DataType = ?", {dataType});
    }

    // The comment is a mark: a writer that replaces the record puts its own text there, so the
    // mark shows whether the row was touched.
    void store(int dataType, const QByteArray& bytes) {
        m_job.insert(
            "tSYSOPTION",
            {{"ID", dataType}, {"DataType", dataType}, {"DataSource", bytes}, {"Comments", "as it was"}});
    }

    static StandardSettings record(const Standard& s) {
        StandardSettings record{s[0], s[1], s[2]};
        record.Boring = 3;
        return record;
    }

private slots:
    void initTestCase() {
        m_job = Database::create(m_folder.filePath("Photo.lxg"));
        JobSchema::create(m_job);
    }

    // Qt calls this before each data row too, so the emptied records that one row of
    // standardsHaveOlderForms leaves are gone before the next.
    void init() { m_job.execute("DELETE FROM tSYSOPTION"); }

    void absentRecordsHaveTheirDefaults() {
        // A record without bytes has to count like one that is missing, which is the case of the
        // other three below.
        store(1, {});
        QCOMPARE(ReadCurrentDataFlags(m_job), CurrentDataFlags());
        QCOMPARE(ReadDataOptions(m_job), (DataOptions{1, 1, 10, 0, 0, 0, 0, 0}));
        QCOMPARE(ReadPageSettings(m_job, 0), PageSettings());
        QCOMPARE(ReadStandardSettings(m_job), StandardSettings());
    }

    void keepsItsBytes() {
        const DataOptions options{0, 1, 25, 3, 39904.5, 7, 8, 9};
        QVERIFY(WriteDataOptions(m_job, options));
        QCOMPARE(ReadDataOptions(m_job), options);
        // Whole numbers take four bytes with the lowest first, so 25 becomes 19000000. 39904.5 is
        // a double of eight bytes, and the record ends after 36 bytes without padding.
        QCOMPARE(m_job.value("SELECT DataSource FROM tSYSOPTION WHERE DataType = 5").toByteArray().toHex(),
                 "00000000"
                 "01000000"
                 "19000000"
                 "03000000"
                 "00000000107ce340"
                 "07000000"
                 "08000000"
                 "09000000");
    }

    void takesShorterAndLongerRecords() {
        // Only the first number is there; the second reads as 0.
        store(1, QByteArray::fromHex("01000000"));
        QCOMPARE(ReadCurrentDataFlags(m_job), (CurrentDataFlags{1, 0}));
        // Twelve bytes for a record of two numbers: the third is passed over.
        store(3, QByteArray::fromHex("010000000200000003000000"));
        QCOMPARE(ReadWorkSettings(m_job), (WorkSettings{1, 2}));
        // Equal values succeed without a write, so the mark stays, and with it the bytes that the
        // reader passed over. The 4 further down does replace the record, in the same row.
        QVERIFY(WriteWorkSettings(m_job, {1, 2}));
        QCOMPARE(m_job.text("SELECT Comments FROM tSYSOPTION WHERE DataType = 3"), "as it was");
        QVERIFY(WriteWorkSettings(m_job, {1, 4}));
        QCOMPARE(m_job.text("SELECT Comments FROM tSYSOPTION WHERE DataType = 3"), "作業設定");
        QCOMPARE(rows(3), 1);
    }

    void pageSettings() {
        // Eight characters repeated 80 times make 640, more than the record holds; the name is cut
        // to 501.
        PageSettings page{QString("事務所プリンター").repeated(80), 9, 1, 2, 1};
        QVERIFY(WritePageSettings(m_job, 2, page));
        page.PrinterName.truncate(501);
        QCOMPARE(ReadPageSettings(m_job, 2), page);
        // The 501 characters take two bytes each, 1002 together, and eight more bytes follow.
        QCOMPARE(m_job.number("SELECT length(DataSource) FROM tSYSOPTION WHERE DataType = 8"), 1010);
        QVERIFY(!WritePageSettings(m_job, 3, page));
        page = {"事務所", 256, 1, 2, 1, "Disc"};
        QVERIFY(WritePageSettings(m_job, 2, page));
        QCOMPARE(ReadPageSettings(m_job, 2), page);
        // The refused index 3 must not leave a record under DataType 0.
        QCOMPARE(rows(0), 0);
    }

    void standardsHaveOlderForms_data() {
        QTest::addColumn<Standard>("set");
        QTest::addColumn<QList<Standard>>("stored"); // as 11, 10, 9, 4 and 2
        // The set itself is what DataType 11 holds, so only the four older forms are listed. In
        // the first row 20,0,14 stands in 11, while 10, 9 and 4 hold 6,0,9 and 2 holds 6,0,5.
        const auto row = [](Standard set, QList<Standard> older) {
            QTest::addRow("%d,%d,%d", set[0], set[1], set[2]) << set << QList<Standard>{set} + older;
        };
        row({20, 0, 14}, {{6, 0, 9}, {6, 0, 9}, {6, 0, 9}, {6, 0, 5}});
        row({0, 17, 14}, {{0, 4, 9}, {0, 4, 9}, {0, 4, 9}, {6, 0, 5}});
        row({15, 0, 10}, {{15, 0, 10}, {15, 0, 10}, {4, 0, 3}, {4, 0, 3}});
        row({18, 0, 11}, {{18, 0, 11}, {10, 0, 11}, {10, 0, 6}, {6, 0, 5}});
        row({0, 13, 11}, {{0, 13, 11}, {0, 10, 11}, {0, 10, 5}, {0, 10, 5}});
    }

    void standardsHaveOlderForms() {
        QFETCH(Standard, set);
        QFETCH(QList<Standard>, stored);
        QVERIFY(WriteStandardSettings(m_job, record(set)));
        // Here an unchanged record makes the writer return false, unlike WriteWorkSettings, which
        // returns true.
        QVERIFY(!WriteStandardSettings(m_job, record(set)));
        // Whoever knows only the older forms finds the newest of those.
        for (const int dataType : {11, 10, 9, 4, 2}) {
            QCOMPARE(ReadStandardSettings(m_job), record(stored.takeFirst()));
            m_job.execute("UPDATE tSYSOPTION SET DataSource = x'' WHERE DataType = ?", {dataType});
        }
    }
};

QTEST_GUILESS_MAIN(tst_JobSettings)
#include "tst_JobSettings.moc"
