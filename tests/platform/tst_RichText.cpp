/*
 * Checks that text with fonts survives the way into RTF and back, as plain text, as joined pieces
 * and through a QTextDocument, and that RTF from other programs is understood. A sample made from
 * a document serves several tests: it is turned back, joined, cut and damaged at random, and given
 * to a word processor. RTF is held in a QString with one character for each byte.
 */
#include "RichText.h"
#include "WorkTime.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QtTest>

class RichTextTest : public QObject {
    Q_OBJECT

private slots:
    void keepsTextAndFont();
    void keepsFormatsThroughDocument();
    void joins();
    void readsOtherPrograms_data();
    void readsOtherPrograms();
    void survivesBrokenInput();
    void isFastEnoughForAJob();
    void wordProcessorShowsIt();
};

namespace {

// The lowest byte of Color is the red one, so 0x0000ff is red and not blue.
CFont redBold() {
    CFont font;
    font.Bold = true;
    font.Color = 0x0000ff;
    return font;
}

// Two paragraphs: one with a bold red part, a tab and letters that Shift_JIS lacks; one at the right.
QString sample() {
    QTextDocument document;
    QTextCursor cursor(&document);
    CFont small;
    small.Size = 10.5;
    cursor.insertText(QStringLiteral("測点①\t"), RichText::charFormat(small));
    cursor.insertText(QStringLiteral("髙さ不足"), RichText::charFormat(redBold()));
    cursor.insertText(QStringLiteral(" {h\\2} 𠮷\u2028次の行"), RichText::charFormat(small));
    QTextBlockFormat right;
    right.setAlignment(Qt::AlignRight);
    CFont large{.Italic = true, .Name = QStringLiteral("ＭＳ 明朝"), .Size = 16, .Underline = true};
    cursor.insertBlock(right, RichText::charFormat(large));
    cursor.insertText(QStringLiteral("右寄せ"), RichText::charFormat(large));
    return RichText::fromDocument(document);
}

} // namespace

void RichTextTest::keepsTextAndFont() {
    const QString text = QStringLiteral("一行目\t①髙\r\n\r\nC:\\{写真}\r\n");
    CFont font{.Italic = true,
               .Name = QStringLiteral("ＭＳ Ｐ明朝"),
               .Size = 10.5,
               .Strikethrough = true,
               .Underline = true,
               .Color = 0x123456};
    const QString rtf = RichText::fromPlain(text, font);
    QVERIFY(RichText::isRtf(rtf));
    // Nothing is lost on the way through Latin-1, so the RTF can be stored byte for byte, as the
    // last test does.
    QCOMPARE(rtf, QString::fromLatin1(rtf.toLatin1()));
    QCOMPARE(RichText::toPlain(rtf), text);
    QCOMPARE(RichText::firstFont(rtf), font);
    QCOMPARE(RichText::fromPlain(QStringLiteral("一行目\t①髙\n\nC:\\{写真}\n"), font), rtf);

    // Empty text gives an empty string, not RTF without content. Text that isn't RTF comes back as
    // it is, and its font is the one passed along.
    QCOMPARE(RichText::fromPlain({}, font), QString());
    QCOMPARE(RichText::toPlain(QStringLiteral("ただの文字\n")), QStringLiteral("ただの文字\n"));
    QCOMPARE(RichText::firstFont(QStringLiteral("ただの文字"), font), font);
}

void RichTextTest::keepsFormatsThroughDocument() {
    const QString rtf = sample();
    QCOMPARE(RichText::toPlain(rtf), QStringLiteral("測点①\t髙さ不足 {h\\2} 𠮷\r\n次の行\r\n右寄せ"));

    QTextDocument document;
    RichText::toDocument(rtf, document);
    QCOMPARE(document.blockCount(), 2);
    QCOMPARE(document.lastBlock().blockFormat().alignment(), Qt::AlignRight);
    QTextCursor cursor(&document);
    // A cursor tells the format of the letter before it. Position 6 follows さ, and the red part
    // goes from 4 to 7 (測点① and the tab are 0 to 3).
    cursor.setPosition(6);
    const CFont inRed = RichText::fontOf(cursor.charFormat(), document);
    QCOMPARE(inRed, redBold());
    // QFontInfo tells the family that is really used, not the one asked for.
    QCOMPARE(QFontInfo(cursor.charFormat().font()).family(), QStringLiteral("IPAGothic"));
    // What is shown and taken back unchanged must not look changed.
    QCOMPARE(RichText::fromDocument(document), rtf);

    RichText::toDocument(QStringLiteral("一\r\n二"), document, redBold());
    QCOMPARE(document.toPlainText(), QStringLiteral("一\n二"));
    QCOMPARE(RichText::fromDocument(document), RichText::fromPlain(QStringLiteral("一\n二"), redBold()));

    // Text typed into an emptied field is in the font of its place.
    RichText::toDocument({}, document, redBold());
    // An emptied field is stored as an empty string although the document keeps a font for the
    // next letter.
    QCOMPARE(RichText::fromDocument(document), QString());
    QTextCursor(&document).insertText(QStringLiteral("新"));
    QCOMPARE(RichText::firstFont(RichText::fromDocument(document)), redBold());
}

void RichTextTest::joins() {
    CFont large;
    large.Size = 20;
    const QString stored = RichText::fromPlain("掘削\r\n{完了}", redBold());
    // The font beside a piece is for plain text only. The stored piece is RTF and keeps its own
    // red and bold, which the comparison with fromPieces shows.
    const QString joined =
        RichText::joined({{"題名: ", large}, {stored, large}, {"\r\n", large}, {"No.1", {}}});
    QCOMPARE(RichText::toPlain(joined), "題名: 掘削\r\n{完了}\r\nNo.1");
    QCOMPARE(joined, RichText::fromPieces(
                         {{"題名: ", large}, {"掘削\r\n{完了}", redBold()}, {"\r\n", large}, {"No.1", {}}}));
    // An empty piece leaves no trace, not even its font.
    QCOMPARE(RichText::joined({{"", large}, {stored, large}}), stored);
    QCOMPARE(RichText::joined({{sample(), large}}), sample()); // with its paragraph at the right
    QCOMPARE(RichText::joined({}), "");
}

void RichTextTest::readsOtherPrograms_data() {
    QTest::addColumn<QByteArray>("rtf");
    QTest::addColumn<QString>("text");
    const auto row = [](const char* name, const char* rtf, const char16_t* text) {
        QTest::newRow(name) << QByteArray(rtf) << QString::fromUtf16(text);
    };
    // The second byte of 表 is a backslash, written here as an escaped one, and that of ゴ is a bare
    // S. So bytes must be gathered across escapes before they are decoded.
    row("Shift_JIS, second bytes escaped or not",
        "{\\rtf1\\ansi\\ansicpg932\\deff0{\\fonttbl{\\f0\\fnil\\fcharset128 \\'82l\\'82r "
        "\\'83S\\'83V\\'83b\\'83N;}}\r\n\\uc1\\pard\\lang1041\\f0\\fs20 \\'95\\\\\\'8e\\'a6\\'83S\\par\r\n}",
        u"表示ゴ");
    row("Unicode with a fallback of two bytes",
        "{\\rtf1\\ansi\\uc2 \\u12354\\'82\\'a0b\\u-10187??\\u-8375??}", u"あb𝝉");
    row("fallback ends with its group", "{\\rtf1{\\uc5\\u12354 x}yz}", u"あyz");
    // The three braces after \bin3 are data and close no group.
    row("groups that aren't text",
        "{\\rtf1{\\stylesheet{\\s0 Normal;}}{\\info{\\title t}}{\\*\\generator g;}{\\pict\\wmetafile8 00ff}"
        "a{\\field{\\*\\fldinst HYPERLINK x}{\\fldrslt b}}{\\footnote n}{\\bin3 }}}c}",
        u"abc");
    row("marks and breaks", "{\\rtf1 a\\~b\\endash c\\line d\\\re\\emdash\\tab f\\par}",
        u"a\u00a0b–c\r\nd\r\ne—\tf");
    // The byte c4 is Д only through the character set 204 of the font chosen before it.
    row("Cyrillic", "{\\rtf1{\\fonttbl{\\f0 A;}{\\f1\\fcharset204 B;}}\\f1\\'c4\\f0 a}", u"Дa");
}

void RichTextTest::readsOtherPrograms() {
    QFETCH(QByteArray, rtf);
    QFETCH(QString, text);
    QCOMPARE(RichText::toPlain(QString::fromLatin1(rtf)), text);
}

void RichTextTest::survivesBrokenInput() {
    const QString rtf = sample();
    // The first five characters, {\rtf, stay whole so that the rest is still read as RTF. Nothing
    // is compared: each cut only has to be read to its end.
    for (qsizetype length = 5; length < rtf.size(); ++length)
        RichText::toPlain(rtf.left(length));

    // With a fixed seed each run damages the sample in the same way, so a failure can be repeated.
    QRandomGenerator random(1);
    for (int i = 0; i < 20000; ++i) {
        QString broken = rtf;
        for (int change = 0; change < 4; ++change)
            broken[random.bounded(5, int(broken.size()))] = QChar("{}\\'*;u-9 f"[random.bounded(11)]);
        const QString text = RichText::toPlain(broken);
        // What was read once is read the same again.
        const QString again = RichText::joined({{broken, {}}});
        QCOMPARE(RichText::toPlain(again), text);
    }
    // A reader that called itself for each group would run out of stack on three million of them.
    const QString deep(3'000'000, u'{');
    QCOMPARE(RichText::toPlain(QStringLiteral("{\\rtf1 a") + deep), QStringLiteral("a"));
    // The number after \bin is more than 32 bits hold and more than what follows, so everything
    // after the a counts as data.
    QCOMPARE(RichText::toPlain(QStringLiteral("{\\rtf1 a\\bin99999999999 b\\fs-5\\f99999999999\\cf77 c}")),
             QStringLiteral("a"));
    QCOMPARE(RichText::toPlain(QStringLiteral("{\\rtf1\\cf77\\fs0\\f12 c}")), QStringLiteral("c"));
}

void RichTextTest::isFastEnoughForAJob() {
    const WorkTime timer;
    qsizetype length = 0;
    for (int i = 0; i < 10000; ++i) {
        const QString text = QStringLiteral("№%1 基礎コンクリート打設状況　測点No.3+10.0").arg(i);
        length += RichText::toPlain(RichText::fromPlain(text, {})).size();
    }
    qInfo("10,000 captions made and read in %lld ms", timer.elapsed());
    QVERIFY(length > 0);
    QVERIFY(timer.elapsed() < 1000);
}

// With LibreOffice installed and KEEP_PICTURES set, leaves a PDF file of the sample there to look at.
void RichTextTest::wordProcessorShowsIt() {
    const QString folder = qEnvironmentVariable("KEEP_PICTURES");
    const QString office = QStandardPaths::findExecutable(QStringLiteral("soffice"));
    if (folder.isEmpty() || office.isEmpty()) QSKIP("needs KEEP_PICTURES and LibreOffice");
    const QString path = folder + QStringLiteral("/richtext.rtf");
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(sample().toLatin1());
    file.close();
    // execute() waits for the program to end, so the PDF file can be looked for at once.
    QCOMPARE(QProcess::execute(office, {"--headless", "--convert-to", "pdf", "--outdir", folder, path}), 0);
    QVERIFY(QFile::exists(folder + QStringLiteral("/richtext.pdf")));
}

// Fonts and text documents need a QGuiApplication, which the variant without a GUI doesn't make.
QTEST_MAIN(RichTextTest)
#include "tst_RichText.moc"
