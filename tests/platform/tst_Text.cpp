/*
 * Holds the text conversions to worked examples: to CP932 and back, lengths and cuts counted in
 * bytes, numbers at the start of a text, variant letters made common, and wide and narrow forms.
 * The slot cp932 runs once for each row of cp932_data and sends its text through encoding and
 * decoding; the other slots carry their cases with them. No slot leaves anything for another, so
 * their order is free.
 */
#include "Failure.h"
#include "Text.h"

#include <QTest>

class TestText : public QObject {
    Q_OBJECT

private slots:
    void cp932_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("back");
        QTest::addColumn<QString>("lacking");
        const auto row = [](const char* name, const QString& text, const char* hex, QString back = {},
                            const QString& lacking = {}) {
            QTest::newRow(name) << text << QByteArray::fromHex(hex) << (back.isNull() ? text : back)
                                << lacking;
        };
        row("plain and control", "a\\~\x1a\x7f\r\n", "615c7e1a7f0d0a");
        row("kanji and half-width", "工ｱ", "8d48b1");
        row("vendor letters", "①髙№㈱ⅰ", "8740fbfc8782878afa40");
        row("repeated signs take the standard's code", "∵≒￢", "81e681e081ca");
        row("marks of other systems", "〜−‖", "8160817c8161", "～－∥");
        row("marks of other keyboards", "¥£¢¬—–·µ", "818f8192819181ca815c817c814583ca", "￥￡￠￢―－・μ");
        // The letter outside the basic plane is a surrogate pair in QString, yet it is reported as
        // one letter. It occurs twice in the text but once in the list, which keeps the order of
        // first appearance.
        row("what is lacking is left out", "a𠮷b♥𠮷", "6162", "ab", "𠮷♥");
    }
    void cp932() {
        QFETCH(QString, text);
        QFETCH(QString, lacking);
        QStringList unencodable;
        QTEST(Text::toCp932(text, &unencodable), "bytes");
        QCOMPARE(unencodable.join(QString()), lacking);
        QCOMPARE(Text::isCp932(text), lacking.isEmpty());
        QTEST(Text::fromCp932(Text::toCp932(text)), "back");
    }

    void brokenBytes() {
        QCOMPARE(Text::fromCp932("a\x88"), QStringLiteral("a\ufffd"));
        QCOMPARE(Text::fromCp932("\x85\x40z\xff"), QStringLiteral("\ufffdz\ufffd"));
    }

    void bytes() {
        // Two bytes for each kanji and one for "a" make 5; the heart, which CP932 lacks, counts as
        // one more.
        QCOMPARE(Text::byteLength(u"工事a♥"), 6);
        // A letter that would cross the limit is left out whole: with limit 2 the first kanji
        // would need bytes 2 and 3, so only "a" remains.
        for (const auto& [limit, text] : {std::pair(0, ""), {1, "a"}, {2, "a"}, {3, "a工"}, {9, "a工事"}})
            QCOMPARE(Text::leftBytes("a工事", limit), QString(text));
        QCOMPARE(Text::leftBytes("𠮷", 1), QString());
    }

    void numbers() {
        // Blanks, tabs and line ends are skipped even inside a number, so the second case reads as
        // -12.5. A comma ends the number, an exponent counts only if digits follow, and full-width
        // digits aren't read.
        const std::pair<const char*, double> cases[] = {{"12abc", 12}, {" - 1\t2\n.5 ", -12.5},
                                                        {"1,000", 1},  {"1e3x", 1000},
                                                        {"2e", 2},     {"1.2.3", 1.2},
                                                        {"abc", 0},    {"", 0},
                                                        {".5", 0.5},   {"１", 0}};
        for (const auto& [text, value] : cases)
            QCOMPARE(Text::leadingNumber(QString(text)), value);
        QCOMPARE(Text::roundToLong(2.5), 2);
        QCOMPARE(Text::roundToLong(3.5), 4);
        QCOMPARE(Text::roundToLong(-0.5), 0);
        QVERIFY_EXCEPTION_THROWN(Text::roundToLong(2147483648.0), Failure);
        QVERIFY_EXCEPTION_THROWN(Text::roundToLong(qQNaN()), Failure);
    }

    void commonLetters() {
        // Forms that names have, and the unit of length, stay: normalized texts would lose them.
        const QString own = "神福塚Å髙①ｶﾞゔé";
        QCOMPARE(Text::toCommonLetters(own), own);
        // The first case takes letters apart into base and mark, and they must be joined again. In
        // the second the voicing mark joins only the letter that has a voiced form; at the start
        // and after あ it stays alone.
        const std::pair<QString, QString> cases[] = {
            {own.normalized(QString::NormalizationForm_D).mid(3), "Å髙①ｶﾞゔé"},
            {"\u3099か\u3099あ\u3099", "\u3099があ\u3099"},
            {"葛\U000E0100城\u200b市\ufeff", "葛城市"},
            {"⻑い江⼾⽊", "長い江戸木"},
        };
        for (const auto& [text, common] : cases)
            QCOMPARE(Text::toCommonLetters(text), common);
        QCOMPARE(Text::toHyphens("−‐‑—–―ー－ｰ一"), "---------一");
        QCOMPARE(Text::toKeys("１、２３４。５ー６・７"), "1,234.5-6/7");
    }

    void width() {
        QCOMPARE(Text::toWide("A1 -ｶﾞﾊﾟｱﾞ\"工"), "Ａ１　－ガパア゛”工");
        QCOMPARE(Text::toNarrow("Ａ１　－”ガ工"), "A1 -\"ガ工");
        QCOMPARE(Text::typedNumber("ー１２。５ｃｍ"), -12.5);
        QCOMPARE(Text::compareIgnoringCase(u"Ａbc", u"ａBC"), 0);
        QVERIFY(Text::compareIgnoringCase(u"a", u"B") < 0);
    }
};

QTEST_GUILESS_MAIN(TestText)
#include "tst_Text.moc"
