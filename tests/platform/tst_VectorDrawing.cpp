// Metafiles and DXF files with Japanese texts, written here byte by byte.
#include "Images.h"
#include "Text.h"
#include "VectorDrawing.h"

#include <QPainter>
#include <QRandomGenerator>
#include <QRawFont>
#include <QTest>
#include <QtEndian>

using Images::Kind;

namespace {

const QString text = QStringLiteral("断面図");
constexpr QSize box(400, 300);

// The type named in the call decides how many bytes each number takes, so it has to match the
// field: add<quint16> writes 1 as 01 00, add<quint32> as 01 00 00 00.
template <typename Number>
void add(QByteArray& to, std::initializer_list<Number> numbers) {
    for (const Number number : numbers) {
        const Number stored = qToLittleEndian(number);
        to.append(reinterpret_cast<const char*>(&stored), sizeof stored);
    }
}

// An outline, with the text in it.
QByteArray dxf(const QByteArray& version, const QByteArray& words) {
    // DXF is made of pairs of lines, a group code and its value: 10 and 20 give the start of a
    // line, 11 and 21 its end. The two lines drawn below run along the bottom and the left side
    // and stretch the drawing to 400 by 300, the size of box.
    const auto line = [](const char* corners) { return QByteArray("0\nLINE\n8\n0\n") + corners; };
    return "999\nmade by a test\n0\nSECTION\n2\nHEADER\n9\n$ACADVER\n1\n" + version +
           "\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n" + line("10\n0\n20\n0\n11\n400\n21\n0\n") +
           line("10\n0\n20\n0\n11\n0\n21\n300\n") + "0\nTEXT\n8\n0\n10\n50\n20\n100\n40\n60\n1\n" + words +
           "\n0\nENDSEC\n0\nEOF\n";
}

QByteArray wmf(quint8 charset, QByteArray words, bool isScaledAway = false) {
    QByteArray file;
    add<quint16>(file, {1, 9, 0x300, 0, 0, 1, 0, 0, 0});
    const auto record = [&](quint16 function, const QByteArray& data) {
        // A record's size counts 16-bit words and includes its own six bytes of size and function,
        // hence the 3: the four bytes of extent give 3 + 2 = 5. Data must therefore have an even
        // length, which is why odd words get a zero byte below.
        add<quint32>(file, {quint32(3 + data.size() / 2)});
        add<quint16>(file, {function});
        file += data;
    };
    QByteArray extent, font, out;
    // WMF stores these parameters in reverse, height before width; the text position further down
    // is likewise y before x.
    add<qint16>(extent, {300, 400});
    add<qint16>(font, {-60, 0, 0, 0, 400, 0, qint16(charset << 8), 0, 0});
    const quint16 length = quint16(words.size());
    add<quint16>(out, {length});
    out += words + (words.size() % 2 ? QByteArray(1, '\0') : QByteArray());
    add<qint16>(out, {100, 50});
    record(0x020C, extent);
    // Both factors are 0/1, which would shrink the extent to nothing. unboundedFiles expects the
    // same picture as without this record.
    if (isScaledAway) record(0x0410, QByteArray("\1\0\0\0\1\0\0\0", 8));
    record(0x02FB, font + QByteArray("IPAGothic\0", 10));
    record(0x012D, QByteArray(2, '\0'));
    record(0x0521, out);
    record(0, {});
    return file;
}

QByteArray emfOf(const QByteArray& records, quint32 count) {
    QByteArray file;
    // The sizes must agree: 1600 pixels over 400 mm are 4 pixels per mm, so the frame of 10000
    // hundredths of a mm is 100 mm or 400 pixels wide. The total length covers the 88 bytes here
    // and the 20 of the end record, and count + 2 includes these two records, so callers pass only
    // the number of their own.
    add<quint32>(file, {1,
                        88,
                        0,
                        0,
                        400,
                        300,
                        0,
                        0,
                        10000,
                        7500,
                        0x464D4520,
                        0x10000,
                        quint32(88 + records.size() + 20),
                        count + 2,
                        1,
                        0,
                        0,
                        0,
                        1600,
                        1200,
                        400,
                        300});
    file += records;
    add<quint32>(file, {14, 20, 0, 16, 20});
    return file;
}

QByteArray emfFont(const QString& face) {
    QByteArray out;
    add<quint32>(out, {82, 332, 1, quint32(-40), 0, 0, 0, 400, 0, 0});
    for (const QChar letter : face)
        add<quint16>(out, {letter.unicode()});
    // The padding fills the record to the 332 bytes it declares and ends the face name with zeros.
    // The second record selects the font, so this adds two to the count that emf passes on.
    return out.leftJustified(332, '\0') + QByteArray("\x25\0\0\0\x0c\0\0\0\1\0\0\0", 12); // selected
}

enum class Told { Letters, NumbersInFont };

QByteArray emf(const QString& words, const QString& face = "IPAGothic", Told told = Told::Letters) {
    const bool isNumbers = told == Told::NumbersInFont;
    QByteArray string;
    if (isNumbers)
        for (const quint32 number : QRawFont::fromFont(QFont(face)).glyphIndexesForString(words))
            add<quint16>(string, {quint16(number)});
    else
        for (const QChar letter : words)
            add<quint16>(string, {letter.unicode()});
    // What follows the string must start at a multiple of four. Three letters take 6 bytes and are
    // padded to 8, so the spacings begin at 76 + 8 = 84 and the record is 84 + 3 * 4 = 96 bytes
    // long.
    if (string.size() % 4) string += QByteArray(2, '\0');
    // One number per letter is assumed, so words must hold no surrogate pairs and no letters that
    // the font joins.
    const auto count = quint32(words.size());
    QByteArray out;
    constexpr quint32 head = 76;
    add<quint32>(out,
                 {84, quint32(head + string.size() + 4 * count), 0, 0, 400, 300, 1, 0x3f800000, 0x3f800000,
                  50, 100, count, head, isNumbers ? 0x10u : 0, 0, 0, 0, 0, quint32(head + string.size())});
    out += string;
    for (quint32 i = 0; i < count; ++i)
        add<quint32>(out, {16});
    return emfOf(emfFont(face) + out, 3);
}

// Two sides of a triangle, drawn as a path.
QByteArray emfPath(bool isClosed) {
    QByteArray out;
    // Begin path, move to (50, 50), then lines to (350, 50) and (350, 250). With the end and the
    // stroke that makes 6 records, or 7 with the one that closes the figure.
    add<quint32>(out, {59, 8, 27, 16, 50, 50, 54, 16, 350, 50, 54, 16, 350, 250});
    if (isClosed) add<quint32>(out, {61, 8});
    add<quint32>(out, {60, 8, 64, 24, 0, 0, 400, 300});
    return emfOf(out, isClosed ? 7 : 6);
}

// A file that can't be read gives a null image. Two of those compare equal, so equality says
// something only where a picture is known to be there; textsInAnyCharacterSet asks for ink first.
QImage shown(const QByteArray& file) {
    const auto drawing = VectorDrawing::read(file);
    return drawing ? drawing->render(box) : QImage();
}

// The rim of five pixels is left out so that the outline in dxf() doesn't count as ink. A null
// image has no pixels and gives 0.
int inkOf(const QImage& image) {
    int dark = 0;
    for (int y = 5; y < image.height() - 5; ++y)
        for (int x = 5; x < image.width() - 5; ++x)
            dark += qGray(image.pixel(x, y)) < 128;
    return dark;
}

} // namespace

class tst_VectorDrawing : public QObject {
    Q_OBJECT

private slots:
    void textsInAnyCharacterSet() {
        const QByteArray sjis = Text::toCp932(text);
        const QImage older = shown(dxf("AC1009", sjis)), newer = shown(dxf("AC1021", text.toUtf8()));
        QVERIFY(inkOf(older) > 500);
        QCOMPARE(older, newer);
        // Other words must give another picture, or equal images could merely mean that each
        // letter was drawn as the same empty box.
        QVERIFY(older != shown(dxf("AC1009", Text::toCp932(QString("平面図")))));

        constexpr quint8 japanese = 128, chinese = 134, unnamed = 0;
        const QImage metafile = shown(wmf(japanese, sjis));
        QVERIFY(inkOf(metafile) > 500);
        QCOMPARE(shown(wmf(unnamed, sjis)), metafile);
        QCOMPARE(shown(wmf(chinese, "\xb6\xcf\xc3\xe6\x87\xed")), metafile);

        QVERIFY(inkOf(shown(emf(text))) > 50);
        QVERIFY(shown(emf(text)) != shown(emf("平面図")));
    }

    void lettersToldByTheirNumbersInTheFont() {
        QImage other(box, QImage::Format_RGB32);
        QPainter(&other).drawText(50, 50, "한글 ไทย"); // in fonts that Qt looks for, and remembers
        for (const char* face : {"IPAGothic", "IPAMincho"})
            QCOMPARE(shown(emf(text, face, Told::NumbersInFont)), shown(emf(text, face)));
    }

    void openLinesStayOpen() {
        // The closing side would run from (350, 250) to (50, 50), with its middle at (200, 150).
        // The cut-out is centred there and touches neither of the other two sides.
        const auto thirdSide = [](const QImage& image) { return inkOf(image.copy(150, 100, 100, 100)); };
        QVERIFY(thirdSide(shown(emfPath(true))) > 50);
        const QImage open = shown(emfPath(false));
        QVERIFY(inkOf(open) > 300);
        QCOMPARE(thirdSide(open), 0);
    }

    void arcsMayBeClipped() {
        QByteArray out;
        add<quint32>(out, {30, 24, 0, 0, 400, 300});
        add<quint32>(out, {47, 40, 50, 50, 350, 250, 350, 150, 200, 50}); // a sector
        QVERIFY(inkOf(shown(emfOf(out, 2))) > 100);
    }

    void kinds() {
        const QTemporaryDir place;
        const std::tuple<QByteArray, Kind> cases[] = {{dxf("AC1009", "A"), Kind::Dxf},
                                                      {wmf(0, "A"), Kind::Wmf},
                                                      {emf("A"), Kind::Emf},
                                                      {"0\nSECTION", Kind::Unknown}, // nothing to see
                                                      {"0\n1\n2\n", Kind::Unknown}};
        for (const auto& [content, kind] : cases) {
            QFile file(place.filePath("drawing"));
            QVERIFY(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
            file.close();
            const Images::Info info = Images::info(file.fileName());
            QCOMPARE(int(info.kind), int(kind));
            if (kind == Kind::Unknown) continue;
            QVERIFY(info.size.width() == 1024 || info.size.height() == 768);
            Images::convertToJpeg(file.fileName(), place.filePath("paper.jpg"));
            const QSize paper = Images::info(place.filePath("paper.jpg")).size;
            // The long side of A4 is 297 mm, and 297 / 25.4 * 200 gives 2338.6, rounded to 2339.
            QCOMPARE(std::max(paper.width(), paper.height()), 2339); // A4 at 200 dots an inch
        }
    }

    // A few lines may ask for more than any machine can draw, or for a scale without end.
    void unboundedFiles() {
        // Codes 70 and 71 ask for 30 columns and 30 rows, 900 copies for one insert. Six blocks
        // that each insert the next come to 900^6, about 5 * 10^17 copies of the last, so the
        // reader has to stop early and still show the plain line.
        const auto insert = [](int block) {
            return "0\nINSERT\n8\n0\n2\nB" + QByteArray::number(block) + "\n10\n0\n20\n0\n70\n30\n71\n30\n";
        };
        QByteArray file = "0\nSECTION\n2\nBLOCKS\n";
        for (int block = 1; block <= 6; ++block)
            file += "0\nBLOCK\n8\n0\n2\nB" + QByteArray::number(block) + "\n10\n0\n20\n0\n" +
                    insert(block + 1) + "0\nENDBLK\n";
        file += "0\nENDSEC\n0\nSECTION\n2\nENTITIES\n0\nLINE\n8\n0\n10\n0\n20\n0\n11\n400\n21\n300\n" +
                insert(1) + "0\nENDSEC\n0\nEOF\n";
        QVERIFY(inkOf(shown(file)) > 100);

        const QByteArray within = "0\nSECTION\n2\nBLOCKS\n0\nBLOCK\n8\n0\n2\nB1\n10\n0\n20\n0\n"
                                  "0\nTEXT\n8\n0\n10\n50\n20\n100\n40\n60\n1\nABC\n" +
                                  insert(1) + "0\nENDBLK\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n" + insert(1) +
                                  "0\nENDSEC\n0\nEOF\n";
        QVERIFY(inkOf(shown(within)) > 100); // a block that holds itself

        // Letters told by their numbers, also very many of them.
        QCOMPARE(shown(dxf("AC1021", "\\U+65AD\\U+9762%%c")), shown(dxf("AC1021", "断面φ")));
        // Code 3 carries the pieces of a long text that come before the last one under code 1.
        // With 3000 pieces of 100 letters, 300,000 have to be decoded.
        const QByteArray blanks = "3\n" + QByteArray("\\U+0020").repeated(100) + '\n';
        QVERIFY(!shown(dxf("AC1021", "A")
                           .replace("0\nTEXT", "0\nMTEXT")
                           .replace("1\nA", blanks.repeated(3000) + "1\nA"))
                     .isNull());

        // As long as 342 Japanese letters are; and in comments.
        QVERIFY(!shown(dxf("AC1021", text.toUtf8().repeated(114))).isNull());
        QCOMPARE(shown("999\n" + QByteArray(2000, 'x') + '\n' + dxf("AC1009", "A")),
                 shown(dxf("AC1009", "A")));

        // Room for as many points would fill the memory, or is reckoned too small.
        for (const char* shape : {"LWPOLYLINE\n90", "SPLINE\n72", "SPLINE\n73", "SPLINE\n74", "LEADER\n76"})
            for (const char* count : {"1000000000", "1073741825", "1431655766", "-2147483648", "3"}) {
                // The counts are chosen to overflow: 1073741825 * 4 and 1431655766 * 3 wrap in 32
                // bits to 4 and 2, so too little room would seem enough. The drawing is refused
                // for these and for the negative count, while 3 is accepted although only one
                // point follows.
                const QByteArray points = QByteArray("0\n") + shape + '\n' + count + "\n10\n1\n20\n2\n";
                const QByteArray drawing = dxf("AC1009", "A").replace("0\nTEXT", points + "0\nTEXT");
                QCOMPARE(shown(drawing).isNull(), qstrlen(count) > 1);
            }

        const QByteArray words = Text::toCp932(text);
        QCOMPARE(shown(wmf(0, words, true)), shown(wmf(0, words)));
    }

    void damagedFiles() {
        QRandomGenerator random(1);
        for (const QByteArray& whole : {dxf("AC1009", "A"), wmf(0, "A"), emf("A")})
            for (int i = 0; i < 300; ++i) {
                // The fixed seed repeats the same damage in every run, so a failure can be found
                // again. The cut keeps at least 30 bytes and drops at least the last one, before
                // up to four bytes are overwritten.
                QByteArray damaged = whole.first(random.bounded(30, int(whole.size())));
                for (int change = 0; change < 4; ++change)
                    damaged[random.bounded(int(damaged.size()))] = char(random.bounded(256));
                shown(damaged); // must come back
            }

        // A damaged comment (EMF+) in a drawing of another program.
        QFile drawing(QFINDTESTDATA("../support/damaged/crash.emf"));
        QVERIFY(drawing.open(QIODevice::ReadOnly));
        const QByteArray content = drawing.readAll();
        for (int i = 0; i < 3; ++i)
            shown(content);
    }
};

QTEST_MAIN(tst_VectorDrawing)
#include "tst_VectorDrawing.moc"
