// The text that is made of a table of management values, and the way back.
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "mdlKanriGridMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QTest>

#include <climits>

using namespace mdlKanriGridMain;
using Rows = QList<QStringList>; // item, design, measured

// QStringList::value gives an empty text for a cell that isn't there, so a row may be shorter than
// three.
static QList<PicInfo3KanriRow> toTable(const Rows& rows) {
    QList<PicInfo3KanriRow> table;
    for (const QStringList& row : rows)
        table << PicInfo3KanriRow{row.value(0), row.value(1), row.value(2)};
    return table;
}

static Rows toRows(const QList<PicInfo3KanriRow>& table) {
    Rows rows;
    for (const PicInfo3KanriRow& row : table)
        rows << QStringList{row.Komoku, row.Sekkei, row.Jissoku};
    return rows;
}

// Bits that choose takes apart with &, so that looks can be joined.
enum Look { Plain = 0, Titles = 1, NoParentheses = 2 };

// The conversions take their style from the stored settings, not from arguments, and the settings
// outlast a test. A test therefore chooses before it converts. As the rows below show, style 0
// writes design(measured), 1 writes (design)measured, and 2 writes measured(design).
static void choose(int style, int decimals, int look = Plain) {
    const auto save = [](const char* name, int value) {
        basRegCtrlEx::SaveAppSetting("Options", name, value);
    };
    save("KanriValueStyle", style);
    save("KanriValuePlace", decimals);
    save("KanriColTitle", look & Titles ? 1 : 0);
    save("KanriNoParentheses", look & NoParentheses ? 1 : 0);
}

class tst_mdlKanriGridMain : public QObject {
    Q_OBJECT

private slots:
    void makesLines_data() {
        QTest::addColumn<int>("style");
        QTest::addColumn<int>("decimals");
        QTest::addColumn<int>("look");
        QTest::addColumn<Rows>("rows");
        QTest::addColumn<QString>("text");
        const auto add = [](const char* name, int style, int decimals, int look, const Rows& rows,
                            const QString& text) {
            QTest::newRow(name) << style << decimals << look << rows << text;
        };
        // 1.005 needs three decimals, so the other values get three too. The missing measured
        // value leaves five blanks, the width of 1.005, so that the parentheses stand below each
        // other.
        const Rows usual{{"幅", "1", "1.005"}, {"高さ", "2.5", ""}};
        add("usual", 2, -3, Plain, usual, "幅   = 1.005(1.000)\r\n高さ =      (2.500)");
        // A missing value at the end of a line takes its parentheses with it.
        add("design first", 0, -3, Plain, usual, "幅   = 1.000(1.005)\r\n高さ = 2.500");
        // The missing design value is replaced by six blanks, as wide as (1000).
        add("design in parentheses", 1, 0, Plain, {{"幅", "1000", "998"}, {"高さ", "", "500"}},
            "幅   = (1000)998\r\n高さ =       500");
        // A column without a single value takes up no room, nor do its parentheses.
        add("nothing in parentheses", 1, 0, Plain, {{"幅", "", "998"}}, "幅 = 998");
        // A full-width character counts as two columns: 項目名 takes six, so 幅 is followed by four
        // blanks, and 998 gets three in front to fill the six of 実測値.
        add("titles", 2, 0, Titles, {{"幅", "1000", "998"}},
            "項目名=実測値(設計値)\r\n幅    =   998(  1000)");
        // The equals sign and both parentheses become blanks, which is why the line ends with one.
        add("no parentheses", 2, 0, NoParentheses, {{"幅", "1000", "998"}}, "幅   998 1000 ");
        // 2.0005 has no exact binary form, so rounding a double could miss the half. -0.0004
        // becomes 0.000 and loses its minus.
        add("halves go up, exactly", 2, 3, Plain, {{"a", "-0.0004", "2.0005"}}, "a = 2.001(0.000)");
        // Halves go away from zero, and the carry may add a digit: -9.95 becomes -10.0, and 99.96
        // becomes 100.0.
        add("carries", 2, 1, Plain, {{"a", "-9.95", "99.96"}}, "a = 100.0(-10.0)");
        // With the same setting as the usual table, whole numbers get no decimals; 2.0 counts as
        // whole.
        add("only integers", 2, -3, Plain, {{"a", "1", "2.0"}}, "a = 2(1)");
        // INT_MAX sets no bound: 2.25 has the most decimals, two, and the other values follow it.
        add("as many as needed", 2, INT_MAX, Plain, {{"a", "1", "2.25"}, {"b", "", "3.1"}},
            "a = 2.25(1.00)\r\nb = 3.10");
        // Neither a unit nor a thousands separator makes a plain number, so such cells are copied
        // unrounded.
        add("other texts stay", 2, 2, Plain, {{"厚さ", "50mm", "1,000"}}, "厚さ = 1,000(50mm)");
        // Empty rows at the beginning and the end give no line, and a cell with just a blank
        // counts as empty. A row that has an item keeps its line.
        add("empty rows", 2, -3, Plain, {{"", "", ""}, {"a", "", ""}, {"", " ", ""}}, "a = ");
        add("empty table", 2, -3, Plain, {}, "");
    }
    void makesLines() {
        QFETCH(int, style);
        QFETCH(int, decimals);
        QFETCH(int, look);
        QFETCH(Rows, rows);
        choose(style, decimals, look);
        KanriTable table{toTable(rows), {}, {}, {}};
        // One font that differs gives the RTF something to format, and yet its plain text must
        // equal that of the other conversion.
        table.FontSekkei.Bold = true;
        QTEST(ConvertGridToText(table), "text");
        QTEST(RichText::toPlain(ConvertGridToRTF(table)), "text");
    }

    void countsDecimals_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("count");
        // The first pair names its type because the bare braces after it can't be deduced by
        // themselves. Zeros at the end don't count, so 2.50 has one decimal; -1 marks a text that
        // isn't a number, apart from 0 for a whole one.
        for (const auto& [text, count] : {std::pair("2.50", 1),
                                          {"0.125", 3},
                                          {"12", 0},
                                          {"-0.5", 1},
                                          {"3.000", 0},
                                          {"abc", -1},
                                          {"", -1},
                                          {"1.5m", -1}})
            QTest::newRow(text) << text << count;
    }
    void countsDecimals() {
        QFETCH(QString, text);
        QTEST(CountDecimals(text), "count");
    }

    void readsLines_data() {
        QTest::addColumn<int>("style");
        QTest::addColumn<QString>("text");
        QTest::addColumn<Rows>("rows");
        // The line of titles and the gap after it are dropped, while the gap between two rows
        // comes back as an empty row.
        QTest::newRow("titles and a gap")
            << 2 << "項目名=実測値(設計値)\r\n\r\n幅 = 1.005 (1.000)\r\n\r\n高さ=2"
            << Rows{{"幅", "1.000", "1.005"}, {"", "", ""}, {"高さ", "", "2"}};
        // Without any signs the blanks part the values, and style 2 says that the first one is
        // measured.
        QTest::newRow("blanks only") << 2 << "幅 1.000 1.005" << Rows{{"幅", "1.005", "1.000"}};
        QTest::newRow("full-width signs") << 2 << "幅　＝　1002（1000）" << Rows{{"幅", "1000", "1002"}};
        // In style 0 the parentheses hold the measured value, so it finds its column even with no
        // design value before it.
        QTest::newRow("no item") << 0 << "=(1.005)" << Rows{{"", "", "1.005"}};
        // A line without values is an item by itself. Here a single line feed ends the line, and
        // in the next case a single carriage return.
        QTest::newRow("only words") << 2 << "良好\n幅 = 3" << Rows{{"良好", "", ""}, {"幅", "", "3"}};
        QTest::newRow("open parenthesis")
            << 1 << "幅 = (1000\r長さ = (5) 6" << Rows{{"幅", "1000", ""}, {"長さ", "5", "6"}};
    }
    void readsLines() {
        QFETCH(int, style);
        QFETCH(QString, text);
        choose(style, -3);
        QTEST(toRows(ConvertTextToGrid(text)), "rows");
    }

    // Whatever the style, a value comes back into its own column, however many rows there are.
    void comesBack_data() {
        QTest::addColumn<int>("style");
        for (int style = 0; style < 4; ++style)
            QTest::addRow("style %d", style) << style;
    }
    // Writes a table and reads the text back in the same style.
    void comesBack() {
        QFETCH(int, style);
        // With gaps, rows 0 to 3 have both values, none, design alone and measured alone, and so
        // on. 990 + i passes from three digits to four at i = 10, so the padding is tried as well.
        for (const bool withGaps : {false, true}) {
            Rows rows;
            for (int i = 0; i < 30; ++i)
                rows << QStringList{QString("No.%1").arg(i), withGaps && i % 2 ? "" : "1000",
                                    withGaps && i % 3 ? "" : QString::number(990 + i)};
            choose(style, 0, withGaps ? Plain : Titles);
            QCOMPARE(toRows(ConvertTextToGrid(ConvertGridToText({toTable(rows), {}, {}, {}}))), rows);
        }
        choose(style, 0);
        // No design value in the whole table: a lone value must still be read as measured.
        const Rows measuredOnly{{"a", "", "1"}, {"b", "", "2"}};
        QCOMPARE(toRows(ConvertTextToGrid(ConvertGridToText({toTable(measuredOnly), {}, {}, {}}))),
                 measuredOnly);
    }

    void keepsTables() {
        SampleJob sample;
        const int photo = sample.addPhoto(sample.addFolder("土工"));
        // The sample lets go of its database before ProjectDatabase opens the same job.
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        choose(2, -3);

        KanriTable table = mdlLXDBPicInfoData::GetPicInfo(job, photo);
        table.KanriRows = toTable({{"幅", "1000", "1002"}, {"", "", ""}, {"高さ", "500", "498"}});
        table.FontSekkei.Italic = true;
        // The photo keeps table 1 both times. The second table is a row shorter, so a row left
        // over from the first would show in the comparison.
        for (int time = 0; time < 2; ++time) { // a new table, then the same one
            QVERIFY(mdlLXDBPicInfoData::SetKanriTable(job, photo, table));
            const PicInfo3 read = mdlLXDBPicInfoData::GetPicInfo(job, photo);
            QCOMPARE(read.KanriGridID, 1);
            // PicInfo3 carries more than the table, and the cast limits the comparison to the part
            // that was stored.
            QVERIFY(static_cast<const KanriTable&>(read) == table);
            // The text made straight from the database equals the one made from the table in
            // memory.
            QCOMPARE(MakeKanriGridText(job.GetConnection(), 1), ConvertGridToText(table));
            table.KanriRows.removeLast();
        }
        // There is no photo 99 and no table 99: storing reports false, and the RTF is empty.
        QVERIFY(!mdlLXDBPicInfoData::SetKanriTable(job, 99, table));
        QVERIFY(MakeKanriGridRTF(job.GetConnection(), 99, false).isEmpty());
    }
};

QTEST_MAIN(tst_mdlKanriGridMain)
#include "tst_mdlKanriGridMain.moc"
