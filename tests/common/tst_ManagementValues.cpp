// A table of management values as text, by the user's options.
#include "ManagementValues.h"

#include <QTest>

using ManagementValues::Options;

class ManagementValuesTest : public QObject {
    Q_OBJECT

private slots:
    void makesLines_data();
    void makesLines();
    void countsDecimals();
};

using ManagementTable = QList<ManagementValue>;

void ManagementValuesTest::makesLines_data() {
    QTest::addColumn<ManagementTable>("table");
    QTest::addColumn<Options>("options");
    QTest::addColumn<QString>("text");
    // Each value has a name, its design and what was measured, in this order.
    const ManagementTable table{{"幅", "1", "1.005"}, {"高さ", "2.5", ""}};
    const ManagementTable whole{{"幅", "1", "2.0"}};
    const ManagementTable gaps{{"幅", "", "10"}, {"", "", ""}, {"高さ", "500", ""}};
    const auto style = [](int number) { return Options{.style = number}; };

    // One value with a fraction gives all of them three places. Wide characters count as two
    // columns, so 幅 gets one more pair of blanks than 高さ. The missing measured value leaves five
    // blanks, the width of 1.005.
    QTest::newRow("measured (design)") << table << style(2) << "幅   = 1.005(1.000)\r\n高さ =      (2.500)";
    QTest::newRow("design (measured)") << table << style(0) << "幅   = 1.000(1.005)\r\n高さ = 2.500";
    // The row without any text is dropped. The missing design leaves the width of (500), five
    // blanks, before the 10.
    QTest::newRow("(design) measured") << gaps << style(1) << "幅   =      10\r\n高さ = (500)";
    QTest::newRow("(measured) design") << gaps << style(3) << "幅   = (10)\r\n高さ =     500";
    QTest::newRow("integers stay") << whole << style(2) << "幅 = 2(1)";
    QTest::newRow("as many decimals as any has")
        << ManagementTable{{"a", "1", "2.25"}, {"b", "3.1", ""}}
        << Options{.style = 0, .places = Options::AutomaticPlaces} << "a = 1.00(2.25)\r\nb = 3.10";
    // Rounding half to even would give 2.000.
    QTest::newRow("halves round up") << ManagementTable{{"a", "2.0005", ""}} << Options{.style = 0}
                                     << "a = 2.001";
    QTest::newRow("texts stay") << ManagementTable{{"a", "10cm", ""}} << Options{.style = 0} << "a = 10cm";
    // Titles widen their columns: 実測値 takes six, so 2 gets five blanks before it.
    QTest::newRow("titles") << whole << Options{.titles = true}
                            << "項目名=実測値(設計値)\r\n幅    =     2(     1)";
    // Equals sign and parentheses each become one blank, so the width stays that of 幅 = 2(1), with
    // a blank at the end.
    QTest::newRow("blanks for parentheses") << whole << Options{.noParentheses = true} << "幅   2 1 ";
    QTest::newRow("nothing") << ManagementTable{{"", "", ""}} << Options{} << "";
}

void ManagementValuesTest::makesLines() {
    QFETCH(ManagementTable, table);
    QFETCH(Options, options);
    QTEST(ManagementValues::text(table, options), "text");
}

void ManagementValuesTest::countsDecimals() {
    // Zeros at the end don't count: 2.50 has one decimal, 3.000 none. What isn't a number gives
    // -1, apart from the 0 of a whole number.
    const std::pair<const char*, int> cases[] = {{"2.50", 1},  {"0.125", 3}, {"12", 0}, {"-0.5", 1},
                                                 {"3.000", 0}, {"abc", -1},  {"", -1}};
    for (const auto& [text, decimals] : cases)
        QCOMPARE(ManagementValues::countDecimals(text), decimals);
}

QTEST_MAIN(ManagementValuesTest)
#include "tst_ManagementValues.moc"
