// Where the lines of captions end on paper: a measured value that is torn reads as another one.
#include "PageText.h"

#include <QTest>

// Sets captions with PageText::plain in rooms of many widths and looks at the lines it returns.
// The first test compares exact breaks for one width each. The second runs through a range of
// widths and checks rules that hold at each of them: no letter is lost, no listed value is torn,
// no line begins with a comma or closing mark, and lines aren't broken much too early.
class tst_PageText : public QObject {
    Q_OBJECT

private slots:
    void endsLinesBetweenWords_data() {
        QTest::addColumn<int>("width"); // in letters of half the width
        // A bar marks where a line ends. The test removes the bars to get its text, so a blank
        // before a bar is part of the line.
        QTest::addColumn<QString>("lines");
        // "基準高 12.500 " takes 14 of the 19 places. 12.498 would need 6 more, so it goes to the
        // next line whole.
        QTest::newRow("values") << 19 << "基準高 12.500 |12.498 12.503 |12.501";
        QTest::newRow("behind Japanese marks") << 14 << "0.149、-0.12、|+0.25、0.152";
        QTest::newRow("never before → ～ =") << 8 << "設計値→|実測値 |10:30～|11:45 |幅=500";
        QTest::newRow("marks and their letters") << 9 << "施工状|況、「設|計」|チェック";
        QTest::newRow("blanks before a mark") << 9 << "1,200 / |1,198 ・|1,205";
        QTest::newRow("commas of lists") << 12 << "0.152,0.149,|0.150,H=152,|H2=1,198";
        QTest::newRow("signs") << 11 << "測点|No.12+5.0 |左岸 ＝ |498( 500) |t=150mm";
        QTest::newRow("full-width forms") << 16 << "のり勾配　|１：０．５　幅　|１，２００";
        QTest::newRow("units") << 8 << "流量 |50㎥/日 |95.2%以|上";
        QTest::newRow("names in brackets") << 12 << "基準高(左)|12.503(中)|12.553 3500|（設計3500）";
        QTest::newRow("longer than a line: strokes") << 14 << "幅 |1,200/1,205/|1,198/1,203";
        QTest::newRow("signs, then") << 11 << "U型 |300×300|×2000 |20000|(20010)";
        QTest::newRow("beside a number, then") << 14 << "Ｈ＝|１２．５０３ |１２，５００|ｍｍ";
        QTest::newRow("commas, then") << 9 << "123,456,|789";
        QTest::newRow("letters of several codes") << 10 << "ﾌﾟﾌﾟﾌﾟ |1,234.56 |か\u3099か\u3099か\u3099 |12.5";
        // Even a letter wider than the room gets a line, and here a mark may begin one, as nothing
        // else is possible.
        QTest::newRow("no room for a letter") << 1 << "1|2|国|、";
    }
    void endsLinesBetweenWords() {
        QFETCH(int, width);
        QFETCH(QString, lines);
        const CFont font{.Name = "IPAGothic", .Size = 10};
        // A letter of 10 points is 200 twips wide, half of one 100. The 5 more keep rounding from
        // pushing out a letter that just fits.
        const TextRoom room{width * 100 + 5.0};
        QCOMPARE(PageText::plain(QString(lines).remove('|'), font, {}, room).lines().join('|'), lines);
    }

    // At any width, with the lines of a caption as without.
    void keepsValuesWhole_data() {
        QTest::addColumn<QString>("text");
        // Texts that have to be found whole on some line at each width.
        QTest::addColumn<QStringList>("values");
        QTest::newRow("in a sentence")
            << "測点No.12+5 幅 1,200 / 1,205、t=152mm、高さ ＝ 498( 500)、「設計」のとおり。"
            << QStringList{"No.12+5", "1,200", "1,205", "t=152mm", "498( 500)"};
        QTest::newRow("listed") << "0.152、0.149、1,250、1:0.5、9.5、0.148、0.150、0.147、0.146"
                                << QStringList{"0.152", "0.149", "1,250", "1:0.5", "9.5", "0.148"};
        QTest::newRow("listed without a gap") << "実測値：0.152,0.149,12.5,0.148,0.150,0.147,0.146,0.145"
                                              << QStringList{"0.152", "0.149", "12.5", "0.148", "0.145"};
        QTest::newRow("with signs") << "±0.5、-0.3、+0.2、-0.12、+0.25mm、-0.05、-1.25mm、+0.85、-0.45、+12"
                                    << QStringList{"±0.5", "-0.3", "-0.12", "+0.25mm", "-1.25mm", "-0.45"};
    }
    void keepsValuesWhole() {
        QFETCH(QString, text);
        QFETCH(QStringList, values);
        // A pitch of 0 sets lines as close as the font has them, 500 puts them on ruled lines.
        // Both must keep the same rules.
        for (const auto& [pitch, alignment] : {std::pair(0.0, Qt::AlignLeft), {500.0, Qt::AlignHCenter}})
            for (int width = 1500; width < 5000; width += 70) {
                const QStringList lines =
                    PageText::plain(text, {}, alignment, {double(width), 1e5, pitch}).lines();
                // The lines together have as many letters as the text: breaking neither drops
                // blanks nor adds anything.
                QCOMPARE(lines.join(QString()).size(), text.size());
                QVERIFY(lines.size() > 1 || width > 4000);
                // Keeps the other checks from passing by far too many breaks. With 220 twips to a
                // letter, 50 letters at a width of 1500 may take 2 + 7 = 9 lines.
                QVERIFY2(lines.size() <= 2 + text.size() * 220 / width, qPrintable(lines.join(u'|')));
                for (const QString& value : std::as_const(values))
                    QVERIFY2(!lines.filter(value).isEmpty(), qPrintable(lines.join(u'|')));
                // at(0) needs a letter on each line, so an empty line would break this check.
                for (const QString& line : lines)
                    QVERIFY2(!QString("、。」,").contains(line.at(0)), qPrintable(lines.join(u'|')));
            }
    }

    // Cells that an older version pasted.
    void keepsGapsOnLines() {
        const TextRoom lines{1e5, 1e5, 500};
        // On ruled lines a tab becomes one blank and doesn't split the caption.
        QCOMPARE(PageText::plain("基準高\t12.500", {}, {}, lines).lines(), QStringList("基準高 12.500"));
    }
};

QTEST_MAIN(tst_PageText)
#include "tst_PageText.moc"
