/*
 * Checks that text with separated and quoted fields is split into rows, and that rows written to
 * bytes come back unchanged. The four dialects differ in separators and in what a quote means. One
 * table of texts goes through read(); the other takes fixed rows through toFile() and fromFile()
 * in several encodings.
 */
#include "QuotedRecords.h"

#include <QTest>

using namespace QuotedRecords;

class TestQuotedRecords : public QObject {
    Q_OBJECT

private slots:
    void reads_data() {
        QTest::addColumn<int>("dialect");
        QTest::addColumn<QString>("text");
        QTest::addColumn<Rows>("rows");
        const auto row = [](const char* name, Dialect dialect, const QString& text, const Rows& rows) {
            QTest::newRow(name) << int(dialect) << text << rows;
        };
        row("rows", Tabs, "a\tb\r\nc", {{"a", "b"}, {"c"}});
        // A line end after the last row starts no further one, but an empty line between two rows
        // is a row with one empty field.
        row("last line end", Tabs, "a\rb\r", {{"a"}, {"b"}});
        row("empty line", Tabs, "a\n\nb", {{"a"}, {""}, {"b"}});
        row("quoted", Tabs, "\"a\r\n\"\"b\"\"\"\tc", {{"a\r\n\"b\"", "c"}});
        row("not quoted", Tabs, "\"a\" b\tc", {{"\"a\" b", "c"}});
        row("open quote", Tabs, "\"a\tb", {{"\"a", "b"}});
        row("quotes of a cell", Clipboard, "\"引用\"\t\"\"", {{"\"引用\"", "\"\""}});
        // The outer quotes go where a cell holds a tab, a line end or doubled quotes; the simply
        // quoted cells of the row before keep theirs.
        row("quotes around a cell", Clipboard, "\"a\tb\"\t\"a\nb\"\t\"\"\"引用\"\"\"",
            {{"a\tb", "a\nb", "\"引用\""}});
        row("separator at the end", Commas, "a,\r\n,b", {{"a", ""}, {"", "b"}});
        row("nothing", Commas, "", {});

        row("our own", Own, "\"a,b\",\"\"\r\n\"c\"\r\n", {{"a,b", ""}, {"c"}});
        // In this dialect quotes inside a field aren't doubled: the four quotes are a field of
        // two.
        row("quotes inside", Own, "\"5\"管\",\"\"\"\"\r\n", {{"5\"管", "\"\""}});
        row("without quotes", Own, "1, \"a\",b c\r\n\r\n", {{"1", "a", "b c"}, {""}});
        row("quote that nothing closes", Own, "\"a,b\r\n\"c,d", {{"\"a", "b"}, {"\"c", "d"}});
    }
    void reads() {
        QFETCH(int, dialect);
        QFETCH(QString, text);
        QTEST(read(text, Dialect(dialect)), "rows");
    }

    void whatIsWrittenIsReadBack_data() {
        QTest::addColumn<int>("dialect");
        QTest::addColumn<int>("encoding");
        QTest::addColumn<QByteArray>("beginning");
        QTest::newRow("our own") << int(Own) << int(ShiftJis) << QByteArray("\"a,b\",\"\x8d\x48\"");
        QTest::newRow("commas") << int(Commas) << int(ShiftJis) << QByteArray("\"a,b\",\x8d\x48");
        // The text is in two parts because the a would otherwise be read as one more digit of
        // \xbf.
        QTest::newRow("tabs, UTF-8") << int(Tabs) << int(Utf8)
                                     << QByteArray("\xef\xbb\xbf"
                                                   "a,b\t");
        QTest::newRow("tabs, UTF-16") << int(Tabs) << int(Utf16)
                                      << QByteArray("\xff\xfe"
                                                    "a\0,\0",
                                                    6);
    }
    void whatIsWrittenIsReadBack() {
        QFETCH(int, dialect);
        QFETCH(int, encoding);
        QFETCH(QByteArray, beginning);
        const Rows rows{{"a,b", "工", ""}, {"5\"", "\"x\" y", "two\r\nlines"}, {""}, {"end"}};
        const QByteArray content = toFile(rows, Dialect(dialect), Encoding(encoding));
        QCOMPARE(content.left(beginning.size()), beginning);
        // fromFile() isn't told the encoding, so it has to find it from the bytes.
        QVERIFY(fromFile(content, Dialect(dialect)) == rows);
    }

    void tellsWhatShiftJisLacks() {
        QStringList lacking;
        // The letter that can't be written is left out and listed; the two bytes are 田.
        QCOMPARE(toFile({{"𠮷田"}}, Commas, ShiftJis, &lacking), QByteArray("\x93\x63\r\n"));
        QCOMPARE(lacking, QStringList{"𠮷"});
        QCOMPARE(fromFile("工,𠮷", Commas), (Rows{{"工", "𠮷"}})); // UTF-8 without a mark
    }
};

QTEST_GUILESS_MAIN(TestQuotedRecords)
#include "tst_QuotedRecords.moc"
