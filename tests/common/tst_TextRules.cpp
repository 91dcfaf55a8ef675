// Character rules of the standards, and the conversion that makes texts obey them.
#include "LXCMLIB8.h"
#include "mdlCheckXMLString.h"
#include "mdlCreateObject.h"

#include <QTest>

using namespace mdlCheckXMLString;

class TextRules : public QObject {
    Q_OBJECT

private slots:
    void findings_data();
    void findings();
    void conversion_data();
    void conversion();
    void commonLetters();
    void convertedTextPasses();
};

// A result is a sum of findings, 0 if there are none. The casts are needed because the column is
// declared as int and Qt Test insists on exactly that type; a sum of two enumerators is an int
// already.
void TextRules::findings_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<int>("characterClass");
    QTest::addColumn<int>("maxBytes");
    QTest::addColumn<int>("expected");

    // An empty text is reported before the class is looked at, so the unknown 99 doesn't show.
    QTest::newRow("empty, whatever the class") << "" << 99 << 8 << int(Empty);
    QTest::newRow("unknown class") << "abc" << 99 << 8 << int(UnknownClass);
    QTest::newRow("number") << "123.45" << 1 << 8 << 0;
    QTest::newRow("letter among digits") << "12a" << 1 << 8 << int(ForbiddenCharacter);
    QTest::newRow("lower case") << "abc" << 2 << 8 << int(ForbiddenCharacter);
    QTest::newRow("tilde") << "~" << 2 << 8 << 0;
    // Length counts in Shift_JIS bytes: two kanji take four, one more than allowed.
    QTest::newRow("too long") << "工事" << 6 << 3 << int(TooLong);
    QTest::newRow("full-width letter and digit") << "工事Ａ１" << 6 << 99 << FullWidthLetter + FullWidthDigit;
    QTest::newRow("half-width letter in a full-width text")
        << "工事A" << 4 << 99 << NotFullWidth + OtherHalfWidth;
    QTest::newRow("slash in a name") << "工事/1" << 7 << 99 << NotFullWidth + FileNameCharacter;
    QTest::newRow("tab and line break") << "a\tb\nc" << 6 << 99 << Tab + LineBreak;
    QTest::newRow("ringed digit") << "①" << 6 << 99 << int(VendorCharacter1);
    QTest::newRow("NEC selected kanji") << "髙" << 6 << 99 << int(VendorCharacter3);
    // Two bytes for the kanji and one for the question mark make three, just within the limit.
    QTest::newRow("no Shift_JIS form counts as a question mark") << "工😀" << 6 << 3 << 0;
}

void TextRules::findings() {
    QFETCH(QString, text);
    QFETCH(int, characterClass);
    QFETCH(int, maxBytes);
    QFETCH(int, expected);
    QCOMPARE(CheckXMLString(text, characterClass, maxBytes), expected);
}

void TextRules::conversion_data() {
    using LXCMLIB8::StringCtrl;
    QTest::addColumn<QString>("source");
    QTest::addColumn<int>("mode");
    QTest::addColumn<int>("limit");
    QTest::addColumn<int>("options");
    QTest::addColumn<QString>("expected");

    QTest::newRow("conforms") << "No.1+20 掘削" << 6 << 80 << 0 << "No.1+20 掘削";
    // The half-width kana and its voicing mark are two characters and become one ガ. Letters and
    // digits turn half-width, while the full stop keeps its full width.
    QTest::newRow("widths") << "Ｎｏ．１ ｶﾞｰﾄﾞﾚｰﾙ" << 6 << 80 << 0 << "No．1 ガードレール";
    QTest::newRow("makers' characters") << "①㈱髙﨑㎡" << 6 << 80 << 0 << "(1)(株)高崎m2";
    QTest::newRow("kanji in today's forms")
        << "充塡剝離 土囊 軀体 揭示" << 6 << 80 << 0 << "充填剥離 土嚢 躯体 掲示";
    // Each kanji takes two bytes, so two fit into five; half of the third is never kept.
    QTest::newRow("cut between characters") << "掘削状況" << 6 << 5 << 0 << "掘削";
    QTest::newRow("one line") << "a\r\nb\tc" << 6 << 80 << 0 << "a b c";
    QTest::newRow("lines kept") << "a\r\nb" << 6 << 80 << int(StringCtrl::KeepLineBreaks) << "a\r\nb";
    QTest::newRow("upper case") << "photo1" << 5 << 80 << 0 << "PHOTO1";
    QTest::newRow("date") << "２０２６/12-31" << 7 << 10 << 0 << "202612-31";
    QTest::newRow("full width only") << "1号-A" << 15 << 80 << 0 << "一号－エー";
    QTest::newRow("file name") << "A/B:C?" << 13 << 255 << 0 << "A／B：C？";
    // Mode 0 leaves the ringed digits as they are, yet the limit still holds: four bytes are two
    // of them.
    QTest::newRow("not converted, but cut") << "①②③" << 0 << 4 << 0 << "①②";
    // A limit of 0 means no cut. The line break becomes a space and the escape character vanishes,
    // but letters that Shift_JIS lacks remain.
    QTest::newRow("delivery file") << "a\r\nb𠮷\x1b½¥" << 0 << 0 << int(StringCtrl::ForDeliveryFile)
                                   << "a b𠮷½¥";
    QTest::newRow("marks of other keyboards") << "¥1—2·5µm 〜" << 6 << 80 << 0 << "￥1―2・5μm 〜";
    // Three ways out, by what there is: a common form of the same kanji, a spelling such as 1/2,
    // and 〓 where neither exists.
    QTest::newRow("what Shift_JIS lacks") << "𠮷田 ½ 😀" << 6 << 80 << 0 << "吉田 1/2 〓";
    QTest::newRow("ringed numbers") << "①⑳㉑㊿" << 6 << 80 << 0 << "(1)(20)(21)(50)";
    QTest::newRow("dashes in a number") << "２６−００３ー１ｰ2—3‑4" << 3 << 80 << 0 << "26-003-1-2-3-4";
    // The half-width mark after a kana is a long vowel and becomes ー; the dashes between letters
    // stay dashes.
    QTest::newRow("dashes in a name") << "ガードレールｰA－B−C" << 6 << 80 << 0 << "ガードレールーA－B−C";
    // The fraction is first spelled 1/2, then each character gets its full-width form for this
    // mode, digits as kanji.
    QTest::newRow("half in full width") << "½" << 15 << 80 << 0 << "一／二";
}

void TextRules::conversion() {
    QFETCH(QString, source);
    QFETCH(int, mode);
    QFETCH(int, limit);
    QFETCH(int, options);
    const auto converter = mdlCreateObject::CreateStringCtrl();
    QVERIFY(converter);
    const auto converted = converter->ConvertString(source, mode, limit, options);
    QTEST(converted.text, "expected");
    // Holds both ways: a changed text must list its changes, and an unchanged one must list none.
    // Letters that change unsaid break this rule, so they belong in commonLetters and not in the
    // rows above.
    QCOMPARE(converted.changes.isEmpty(), converted.text == source);
}

// Letters that only other systems write look the same as the common ones: they change unsaid, and also where
// nothing else is converted.
void TextRules::commonLetters() {
    const auto converter = mdlCreateObject::CreateStringCtrl();
    QVERIFY(converter);
    // Form D splits ガ into カ and a combining mark, so the text looks the same but has more
    // characters.
    const QString mac = QString("ガードレール").normalized(QString::NormalizationForm_D);
    // Mode 0 converts nothing else and mode 6 does; the result has to be the same in both. The
    // other two samples carry a variation selector and a radical that looks like the kanji 長.
    for (const int mode : {0, 6})
        for (const auto& [text, common] :
             {std::pair(mac, "ガードレール"), {"葛\U000E0100城市", "葛城市"}, {"⻑さ", "長さ"}}) {
            const auto converted = converter->ConvertString(text, mode, 80, 0);
            QCOMPARE(converted.text, common);
            QVERIFY(converted.changes.isEmpty());
        }
}

// Whatever goes in: what comes out passes the check of its class.
void TextRules::convertedTextPasses() {
    const auto converter = mdlCreateObject::CreateStringCtrl();
    QVERIFY(converter);
    // Pairs of conversion mode and the class its result must pass. They mostly have the same
    // number, but 7 is checked as 10 and 15 as 4.
    const QPair<int, int> classOfMode[] = {{1, 1}, {3, 3}, {4, 4}, {5, 5}, {6, 6}, {7, 10}, {15, 4}};
    for (const auto& [mode, characterClass] : classOfMode) {
        for (char32_t code = 0x20; code < 0x10000; ++code) {
            // Surrogates are halves of characters and no text by themselves.
            if (code >= 0xD800 && code < 0xE000) continue;
            const QString converted =
                converter->ConvertString(QString::fromUcs4(&code, 1), mode, 254, 0).text;
            // A character may be dropped altogether, and the check would report the empty text as
            // a finding.
            if (converted.isEmpty()) continue;
            const int findings = CheckXMLString(converted, characterClass, 254);
            // The comparison below would show only the sum of findings, so the warning names the
            // character and the mode.
            if (findings) qWarning("U+%04X in mode %d: findings %d", unsigned(code), mode, findings);
            QCOMPARE(findings, 0);
        }
    }
}

QTEST_GUILESS_MAIN(TextRules)
#include "tst_TextRules.moc"
