// The files of label styles, byte by byte, and what becomes of them when something goes wrong.
#include "Failure.h"
#include "Text.h"
#include "basDesignFileIO.h"

#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

namespace {

// A style with one object of each kind. Blanks and what follows a ";" don't count.
const char* const head = "0400 566F726E 0100 ; Vorn, 1.";
const char* const texts = R"(
    01000000             ; works
    02000000             ; two addresses
    0400 32303033 FFFF   ; 2003, follows the job
    0300 412D31 0000     ; A-1, its own
    0000 FFFF
    0400 8D488E96 FFFF   ; 工事
    0000 FFFF
    0100 02000000 00000000 0500 3133313031 0000  ; 13101 and nothing
    0100 02000000 00000000 0000 0200 8BE6        ; nothing and 区
    FFFF
    0800 3230303330343031 FFFF  0000 FFFF        ; 20030401 and no end
    0000 FFFF 0000 FFFF 0000 FFFF 0000 FFFF 0000 FFFF 0000 FFFF 0000 FFFF 0000 FFFF
    0000 FFFF 0000 FFFF 0000 FFFF
    0000 0100 33 0000 0000 0000 0000             ; three labels
    0000 0000 0000 0000 0000 0000 0000 0000 0000 0100 5A  ; Z, the tenth in reserve
)";
const char* const sheet = R"(
    01000000 0100 01000000 00000000 0100 41      ; one sheet: A
    0100 41 2A000000 B0190000 B1190000           ; its paper: 42, 6576 x 6577
    00000000 01000000 05000000 06000000 07000000 08000000
    00004040 000080C0                            ; 3 to the right, 4 up
    09000000 01000000 0100 42 0100 43            ; across, B, C
    0100                                         ; one page
    01000000 02000000 03000000 04000000 0000000000000000
    0100 44 00004842 05000000 06000000           ; D at 50 %
)";
// file() fills the two gaps: %1 takes the direction, %2 the reserve at the end. An older file has
// neither, so both gaps close up without leaving a byte.
const char* const label = R"(0100
    01000000 0100 61 FFFF %1 08 0000 0B000000 02
    01000000 02000000 03000000 04000000
    0100 66 00002841 FFFF 0000 FFFF 563412 00 FF000000 %2)";
// Has the same two gaps as the label, so that both kinds of text box differ between the versions
// in the same way.
const char* const data = R"(0100
    00000000 02 03000000 01000000 0000 0000 %1 04 FFFF 00000000 00
    01000000 02000000 03000000 04000000
    0000 00006041 0000 0000 0000 00000000 00000000 %2)";
const char* const rest = R"(
    0100 00000000 0000803F 00000040 00004040 00008040 01 02 03000000  ; a line from 1, 2 to 3, 4
    0100 00000000 01000000 01000000 02000000 03000000 04000000 05 06 07000000 01000000
    0100 00000000 1120 0100 03000000 00000000 414243 02000000
         01000000 02000000 03000000 04000000 00 01 05000000           ; a picture that nothing can read
    0100 00000000 E8030000 01000000 02000000 D1070000 D2070000 0000003F 0000803F 00 01 00000000 04000000
)";

// Cuts each line at its first ";" and joins the rest before it turns the digits into bytes. The
// cut has to come first: fromHex skips what isn't a hex digit, blanks included, but it would take
// the "e", "a" and "e" of "one page" for digits and shift all that follows.
QByteArray bytes(QString text) {
    QByteArray hex;
    for (const QString& line : text.split(u'\n'))
        hex += line.section(u';', 0, 0).toLatin1();
    return QByteArray::fromHex(hex);
}

// Builds a whole file, either of the current version, 1.1, or of the older 1.0. They differ in the
// minor number behind the head, and in the direction and the reserve of each text box: 4 and 26
// bytes, the latter from 52 zeros. Everything else is the same, which lets readsOlderVersions
// compare the two.
QByteArray file(bool isCurrent) {
    const QString direction = isCurrent ? QStringLiteral("01000000") : QString();
    const QString reserved = isCurrent ? QString(52, u'0') : QString();
    return bytes(head) + bytes(isCurrent ? "0100" : "0000") + bytes(texts) + bytes(sheet) +
           bytes(QString::fromUtf8(label).arg(direction, reserved)) +
           bytes(QString::fromUtf8(data).arg(direction, reserved)) + bytes(rest);
}

} // namespace

// Qt Test calls each private slot as a test of its own. A slot that ends in _data fills the table
// for the slot of the same name, which then runs once for each row.
class tst_LabelFile : public QObject {
    Q_OBJECT

private slots:
    // A photo that was taken upright lies on its side in its file.
    void showsPhotosUpright() {
        QImage photo(40, 20, QImage::Format_RGB32);
        photo.fill(Qt::white);
        QBuffer jpeg;
        photo.save(&jpeg, "JPEG");
        // A JPEG opens with a marker of two bytes, and the segment that tells the orientation may
        // only come behind it: hence the insertion at 2.
        const QByteArray turned = QByteArray::fromHex("ffe1 0022 457869660000 49492a0008000000 0100"
                                                      "1201 0300 01000000 06000000 00000000");
        const LabelPicture picture(QByteArray(jpeg.data()).insert(2, turned));
        QCOMPARE(picture.image().size(), QSize(20, 40));
        // The size counts 15 to a pixel, and it is taken after the turn: 20 x 40 pixels give 300 x
        // 600.
        QCOMPARE(picture.size(), QSizeF(300, 600));
    }

    // Looks at single fields from the start to the end of the file, because a field read with a
    // wrong length would shift those behind it. The comparison at the end covers the fields that
    // aren't named here.
    void readsAndWritesEveryByte() {
        const LabelStyle style = basDesignFileIO::decode(file(true));
        QCOMPARE(style.data.KojiName.Value, "工事");
        QVERIFY(!style.data.KojiNo.FollowsDb);
        QCOMPARE(style.data.KojiAddress.List.size(), 2);
        QCOMPARE(style.data.KojiAddress.List[1].Name, "区");
        QCOMPARE(style.data.KojiReserve[9], "Z");
        const LabelSheet& read = style.sheets.at(0);
        // Up is negative: the 4 up of the sheet's bytes arrive as -4.
        QCOMPARE(read.Margin, QPoint(3, -4));
        QCOMPARE(read.PosName, "C");
        const LabelPage& page = read.DPages.at(0);
        QCOMPARE(page.Labels.at(0).Direct, 1);
        QCOMPARE(page.Labels.at(0).Font.Size, 10.5);
        // The file has the lowest byte first, 56 34 12, so a reader that turned the order round
        // would give 0x563412.
        QCOMPARE(page.Labels.at(0).Font.Color, 0x123456u);
        QCOMPARE(page.Datas.at(0).StartRow, 1);
        QCOMPARE(page.Lines.at(0).Y2, 4);
        QCOMPARE(page.Squares.at(0).BorderStyle, 5);
        QCOMPARE(page.Cirs.at(0).EdAn, 1.0f);
        // Writing always gives the current version, so only file(true) can come back byte for
        // byte.
        QCOMPARE(basDesignFileIO::encode(style), file(true));
    }

    // Labels of older versions are only written across, and have nothing in reserve.
    void readsOlderVersions() {
        // What an older file lacks has to read as 0. The expected style is therefore the current
        // one with both directions set back, and the comparison takes in the whole style.
        LabelStyle expected = basDesignFileIO::decode(file(true));
        expected.sheets[0].DPages[0].Labels[0].Direct = 0;
        expected.sheets[0].DPages[0].Datas[0].Direct = 0;
        QCOMPARE(basDesignFileIO::decode(file(false)), expected);
    }

    void refusesWhatIsDamaged() {
        const QByteArray whole = file(true);
        // Tries every shorter beginning, from no byte at all to all but the last one. Wherever the
        // file breaks off, decode has to throw and not return half a style.
        for (qsizetype length = 0; length < whole.size(); ++length)
            QVERIFY_THROWS_EXCEPTION(Failure, basDesignFileIO::decode(whole.first(length)));
        // One byte too many is damage as well: decode has to end exactly where the file does.
        QVERIFY_THROWS_EXCEPTION(Failure, basDesignFileIO::decode(whole + 'x'));
    }

    void knowsItsFiles_data() {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QByteArray>("head");
        QTest::addColumn<QString>("answer");
        // Makes the start of a file: the length of the tag in two bytes, the tag, then both
        // numbers in two bytes each, the low byte first. Tag and numbers have to stay below 128 to
        // fit a char.
        const auto version = [](const char* tag, char major, char minor) {
            return QByteArray(1, char(strlen(tag))) + QByteArray(1, 0) + tag + QByteArray(1, major) +
                   QByteArray(1, 0) + QByteArray(1, minor) + QByteArray(1, 0);
        };
        QTest::newRow("current") << "a.ZTD" << version("Vorn", 1, 1) << "yes";
        QTest::newRow("older, in capitals") << "a.ztd" << version("VORN", 0, 5) << "yes";
        // 1.1 is the newest version that is read. One step more in either number has to be refused
        // with the advice to get a newer system, not called a foreign file.
        QTest::newRow("newer") << "a.ztd" << version("Vorn", 1, 2) << "新しいシステム";
        QTest::newRow("much newer") << "a.ztd" << version("Vorn", 2, 0) << "新しいシステム";
        // The first four letters are right; only a comparison of the whole tag notices the fifth.
        QTest::newRow("longer tag") << "a.ztd" << version("Vorn1", 1, 1) << "スタイルファイルではありません";
        QTest::newRow("empty") << "a.ztd" << QByteArray() << "スタイルファイルではありません";
        // The content is valid here, so the ending alone decides, and the answer is a plain no
        // without a Failure.
        QTest::newRow("other ending") << "a.txt" << version("Vorn", 1, 1) << "no";
    }
    void knowsItsFiles() {
        QFETCH(QString, name);
        QFETCH(QByteArray, head);
        QFETCH(QString, answer);
        QTemporaryDir folder;
        QFile made(folder.filePath(name));
        QVERIFY(made.open(QFile::WriteOnly));
        made.write(head);
        // Closing writes out what is still buffered; before that, the check could find an empty
        // file.
        made.close();
        QString given;
        try {
            given = basDesignFileIO::CheckStyleFile(made.fileName()) ? "yes" : "no";
        } catch (const Failure& failure) {
            given = failure.description();
        }
        QVERIFY2(given.contains(answer), qPrintable(given));
        QVERIFY(!basDesignFileIO::CheckStyleFile(folder.filePath("none.ztd")));
    }

    void namesWhatTheFileCannotKeep() {
        LabelStyle style;
        // The last kanji of the name before 工事 takes two UTF-16 units, and the list has to name it
        // whole and not in halves. 髙 isn't in the list, so the file's encoding has a place for it.
        style.data.KojiName.Value = "髙橋𠮷工事";
        QStringList lacking;
        basDesignFileIO::encode(style, &lacking);
        QCOMPARE(lacking, QStringList{"𠮷"});
    }

    // Other systems wrap a picture file into something else.
    void findsPictures() {
        QImage image(20, 10, QImage::Format_RGB32);
        image.fill(Qt::red);
        for (const char* format : {"BMP", "ICO", "PNG", "JPG"}) {
            QByteArray content;
            QBuffer buffer(&content);
            buffer.open(QBuffer::WriteOnly);
            QVERIFY(image.save(&buffer, format));
            // Bytes that belong to no picture stand in front, so the picture has to be found by
            // its own beginning, whatever the format.
            const LabelPicture picture(QByteArray::fromHex("0352e30b918fce116c740000") + "pic" + content);
            QCOMPARE(picture.image().size(), QSize(20, 10));
            QCOMPARE(picture.size(), QSizeF(300, 150));
        }
        // A metafile with a rectangle, 400 by 300.
        const LabelPicture drawing(
            bytes("0352e30b 0100 0900 0003 0000 0000 0100 0000 0000 0000"
                  "05000000 0C02 2C01 9001  07000000 1B04 2801 8601 0A00 0A00  03000000 0000"));
        QVERIFY(!drawing.image().isNull());
        // The size doesn't follow the 400 by 300 of the drawing: 1024 x 768 at 15 to a pixel make
        // 15360 x 11520.
        QCOMPARE(drawing.size(), QSizeF(1024, 768) * 15);
    }
};

// No window system is needed: QImage works with a bare QCoreApplication, while a QPixmap in these
// tests would need a QGuiApplication.
QTEST_GUILESS_MAIN(tst_LabelFile)
#include "tst_LabelFile.moc"
