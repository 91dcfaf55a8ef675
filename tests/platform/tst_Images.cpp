/*
 * Checks how pictures are recognised, loaded, turned, shrunk and converted, and what becomes of
 * damaged or made-up files. Most tests paint a picture with a known colour in each quarter, send
 * it through the code and compare the letters of its four corners, which shows turns, mirroring
 * and wrong colours at once. Scans come from a helper that builds TIFF files with chosen tags.
 * Files go into one temporary folder shared by all slots, where a later file of the same name
 * replaces the earlier one.
 */
#include "Failure.h"
#include "Images.h"
#include "SampleScan.h"

#include <QImageReader>
#include <QImageWriter>
#include <QPainter>
#include <QtTest>

#include <cstdio>
#include <jpeglib.h>

class ImagesTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase() { QVERIFY(m_folder.isValid()); }
    void recognisesByContent_data();
    void recognisesByContent();
    void fitsAndTurns();
    void makesBothThumbnails();
    void servesManyThreads();
    void damagedFilesGiveNothing();
    void madeUpFilesTakeNoMore();
    void readsPrintersInks();
    void convertsToJpeg();
    void shrinksAndConvertsScannedDrawings();
    void keepsThinLinesWhole();
    void setsScansUpright();
    void keepsAllPages();
    void leavesRawFilesOut();

private:
    QString path(const QString& name) const { return m_folder.filePath(name); }
    // Red, green / blue, white: each quarter of the picture.
    QString quarters(const QString& name, QSize size, const char* format = nullptr) const;
    QTemporaryDir m_folder;
};

namespace {

QByteArray contentOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// A failed check in here leaves only this helper, and the calling test goes on.
void write(const QString& path, const QByteArray& content) {
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(content);
}

// The colours of the four corners, by their first letters: clockwise from the top left.
QString corners(const QImage& image) {
    QString letters;
    // The places lie two pixels inside the edges, away from the blur of scaling and JPEG. The
    // picture must be at least three pixels wide and high.
    const int right = image.width() - 3, bottom = image.height() - 3;
    for (const QPoint place : {QPoint(2, 2), QPoint(right, 2), QPoint(right, bottom), QPoint(2, bottom)}) {
        const QColor color = image.pixelColor(place);
        const bool red = color.red() > 128, green = color.green() > 128, blue = color.blue() > 128;
        // White is asked for first because it would pass as red too. Mixed colours go by the first
        // match, so yellow counts as red.
        letters += QChar(red && green && blue ? 'w' : red ? 'r' : green ? 'g' : blue ? 'b' : 'k');
    }
    return letters;
}

// As picture editors store photos for the press: four inks, and 255 means none of an ink.
void writeInks(const QString& path, const QImage& picture) {
    std::FILE* file = std::fopen(QFile::encodeName(path).constData(), "wb");
    QVERIFY(file);
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    // This standard handler ends the whole program on an error, so nothing after it checks for
    // one.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, file);
    jpeg.image_width = picture.width();
    jpeg.image_height = picture.height();
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_CMYK;
    // The defaults depend on the colour space set above, so this call has to come after it.
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < picture.height(); ++y) {
        QByteArray line;
        for (int x = 0; x < picture.width(); ++x) {
            const QColor color = picture.pixelColor(x, y);
            // With 255 for no ink, red, green and blue can stand as they are for cyan, magenta and
            // yellow. Red (255, 0, 0) means no cyan but full magenta and yellow, which prints red.
            // The fourth byte leaves black out.
            line.append(char(color.red()))
                .append(char(color.green()))
                .append(char(color.blue()))
                .append('\xff');
        }
        auto* row = reinterpret_cast<JSAMPROW>(line.data());
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    // This writes out what is still buffered, so the file may only be closed afterwards.
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::fclose(file);
}

} // namespace

QString ImagesTest::quarters(const QString& name, QSize size, const char* format) const {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    const int x = size.width() / 2, y = size.height() / 2;
    painter.fillRect(0, 0, x, y, Qt::red);
    // The width is what remains rather than x, so that an odd size leaves no white gap.
    painter.fillRect(x, 0, size.width() - x, y, QColor(0, 255, 0));
    painter.fillRect(0, y, x, size.height() - y, Qt::blue);
    painter.end();
    // Without a format Qt goes by the name's ending.
    image.save(path(name), format, 95);
    return path(name);
}

void ImagesTest::recognisesByContent_data() {
    QTest::addColumn<QByteArray>("format");
    QTest::addColumn<Images::Kind>("kind");
    QTest::newRow("JPEG") << QByteArray("jpeg") << Images::Kind::Jpeg;
    QTest::newRow("TIFF") << QByteArray("tiff") << Images::Kind::Tiff;
    QTest::newRow("BMP") << QByteArray("bmp") << Images::Kind::Bmp;
    QTest::newRow("PNG") << QByteArray("png") << Images::Kind::Png;
}

void ImagesTest::recognisesByContent() {
    QFETCH(QByteArray, format);
    QFETCH(Images::Kind, kind);
    // The name says JPEG for every row, so only the content can give the right kind.
    const QString file = quarters("写真.JPG", {64, 48}, format.constData());
    const Images::Info info = Images::info(file);
    QCOMPARE(info.kind, kind);
    QCOMPARE(info.size, QSize(64, 48));
    QCOMPARE(info.depth, 24);
    QCOMPARE(corners(Images::load(file)), "rgwb");
}

void ImagesTest::fitsAndTurns() {
    const QString file = quarters("turn.jpg", {800, 600});
    // Turns go clockwise: after one, the blue of the bottom left is at the top left.
    QCOMPARE(corners(Images::load(file, {}, 1)), "brgw");
    QCOMPARE(corners(Images::load(file, {}, 3)), "gwbr");
    // The box holds the turned picture.
    const QImage turned = Images::load(file, {200, 200}, 1);
    // 800 x 600 becomes 600 x 800 by the turn and then a quarter of that. Fitting before turning
    // would give 200 x 150 and, turned, the same size here, but the box has to hold the final
    // picture.
    QCOMPARE(turned.size(), QSize(150, 200));
    QCOMPARE(corners(turned), "brgw");
    QCOMPARE(Images::load(file, {400, 3000}, 2).size(), QSize(400, 300));
    // A box larger than the picture doesn't enlarge it.
    QCOMPARE(Images::load(file, {2000, 2000}).size(), QSize(800, 600));
}

void ImagesTest::makesBothThumbnails() {
    const Images::Thumbnails wide = Images::thumbnails(quarters("wide.jpg", {4000, 3000}));
    // The wide picture is bound by a width of 350, with 262.5 rounded up to 263; the high one
    // below is bound by a height of 375, with 112.5 rounded up to 113. The small ones are bound by
    // 112 and 120 in the same way.
    QCOMPARE(wide.medium.size(), QSize(350, 263));
    QCOMPARE(wide.small.size(), QSize(112, 84));
    QCOMPARE(corners(wide.small), "rgwb");
    const Images::Thumbnails high = Images::thumbnails(quarters("high.png", {300, 1000}));
    QCOMPARE(high.medium.size(), QSize(113, 375));
    QCOMPARE(high.small.size(), QSize(36, 120));

    Images::saveThumbnail(wide.medium, path("P0000001.TNM"));
    QCOMPARE(Images::info(path("P0000001.TNM")).size, QSize(350, 263));
}

void ImagesTest::servesManyThreads() {
    const QStringList files = {quarters("thread.jpg", {1200, 900}), quarters("thread.png", {800, 600}),
                               quarters("thread.tif", {800, 600})};
    std::atomic<int> right = 0;
    QThreadPool pool;
    pool.setMaxThreadCount(8);
    for (int i = 0; i < 120; ++i)
        pool.start([&, file = files[i % 3]] {
            const Images::Thumbnails thumbnails = Images::thumbnails(file);
            right += corners(thumbnails.small) == "rgwb" && Images::quarterTurnsOf(file) == 0;
        });
    pool.waitForDone();
    QCOMPARE(right, 120);
}

void ImagesTest::damagedFilesGiveNothing() {
    const QByteArray photo = contentOf(quarters("whole.jpg", {640, 480}));
    const QString damaged = path("damaged.jpg");

    // Only the end mark is missing: nothing of the picture is.
    write(damaged, photo.chopped(2));
    QVERIFY(!Images::load(damaged).isNull());

    for (const QByteArray& content :
         {photo.left(photo.size() / 2), photo.left(300), photo.left(3), QByteArray(), QByteArray("text")}) {
        write(damaged, content);
        QVERIFY(Images::load(damaged).isNull());
        QVERIFY(Images::thumbnails(damaged).medium.isNull());
    }
    // The file still holds the last content of the loop, the plain text.
    QCOMPARE(Images::info(damaged).kind, Images::Kind::Unknown);
    QVERIFY(Images::load(path("missing.jpg")).isNull());
    QVERIFY(Images::load(m_folder.path()).isNull());

    // A small file that claims to be the largest picture there can be.
    QByteArray huge = photo;
    // In the frame header, two bytes of marker, two of length and one of precision come before
    // height and width, hence the 5. FF DC is 65500, the limit of libjpeg for either side.
    const qsizetype frame = huge.indexOf("\xff\xc0");
    huge.replace(frame + 5, 4, "\xff\xdc\xff\xdc");
    write(damaged, huge);
    QVERIFY(Images::load(damaged).isNull());

    // A bitmap of two colours whose pixels name others.
    QImage bitmap(4, 4, QImage::Format_Indexed8);
    bitmap.setColorTable({qRgb(255, 255, 255), qRgb(255, 0, 0)});
    bitmap.fill(200);
    bitmap.save(damaged, "BMP");
    const QImage read = Images::load(damaged);
    // The pixels name colour 200 of a table of two. Either the table is gone, as the picture was
    // converted, or it has been filled up far enough for a lookup to stay inside.
    QVERIFY(!read.isNull() && (read.colorCount() == 0 || read.colorCount() > 200));

    QRandomGenerator random(1);
    for (int i = 0; i < 300; ++i) {
        QByteArray broken = photo;
        for (int change = 0; change < 5; ++change)
            broken[random.bounded(int(broken.size()))] = char(random.generate());
        // Rounds that hit height or width are passed over, so the header still says 640 x 480 in
        // those that are read. For them it is enough that loading returns.
        if (const QByteArray size = broken.mid(frame + 5, 4); size != photo.mid(frame + 5, 4)) continue;
        write(damaged, broken);
        Images::load(damaged, {100, 100});
    }
}

// A small file may hold gigabytes of packed words, or go through its picture thousands of times.
void ImagesTest::madeUpFilesTakeNoMore() {
    const QString file = path("made up");
    QImage picture(640, 480, QImage::Format_RGB32);
    picture.fill(Qt::red);
    picture.setText("words", QString(5000, u'a'));
    QVERIFY(picture.save(file, "PNG"));
    // Qt's plain reading finds the words, which proves that the file holds them and that load
    // leaves them out.
    QVERIFY(!QImage(file).textKeys().isEmpty());
    QCOMPARE(Images::info(file).size, picture.size());
    const QImage read = Images::load(file);
    QVERIFY(read.textKeys().isEmpty());
    QCOMPARE(read.convertToFormat(QImage::Format_RGB32), picture);

    QImageWriter writer(file, "jpeg");
    // A progressive JPEG stores its picture in several passes, each beginning with FF DA.
    writer.setProgressiveScanWrite(true);
    QVERIFY(writer.write(picture));
    const QByteArray photo = contentOf(file);
    const QByteArray lastPass = photo.mid(photo.lastIndexOf("\xff\xda")).chopped(2);
    for (const int more : {0, 50, 200}) { // cameras make about ten
        // The end mark is taken off, the last pass added again and again, and the mark put back.
        // Fifty more passes are still read and 200 refused, so the limit lies between.
        write(file, photo.chopped(2) + lastPass.repeated(more) + photo.right(2));
        QCOMPARE(Images::load(file).isNull(), more == 200);
    }
}

// Photos from printing houses hold four inks.
void ImagesTest::readsPrintersInks() {
    const QString file = path("inks.jpg");
    // Were the inks taken the other way round, the white quarter would come out black.
    writeInks(file, QImage(quarters("screen.png", {64, 48})));
    QCOMPARE(corners(Images::load(file)), "rgwb");
}

void ImagesTest::convertsToJpeg() {
    QImage glass(40, 30, QImage::Format_ARGB32);
    glass.fill(Qt::transparent);
    const QString file = path("in place.jpg");
    QVERIFY(glass.save(file, "png"));
    // Source and target are one file here, so it must be read in full before it is written. JPEG
    // knows no transparency, and white has to take its place.
    Images::convertToJpeg(file, file);
    QCOMPARE(Images::info(file).kind, Images::Kind::Jpeg);
    QCOMPARE(corners(Images::load(file)), "wwww");

    const QByteArray before = contentOf(file);
    write(path("text"), "text");
    QVERIFY_THROWS_EXCEPTION(Failure, Images::convertToJpeg(path("text"), file));
    // A failed conversion must leave the target as it was.
    QCOMPARE(contentOf(file), before);
}

void ImagesTest::shrinksAndConvertsScannedDrawings() {
    // A drawing on white paper with a black square in its top left quarter.
    QImage drawing(4000, 3000, QImage::Format_Mono);
    drawing.setColorTable({qRgb(0, 0, 0), qRgb(255, 255, 255)});
    drawing.fill(1);
    for (int y = 0; y < 1500; ++y)
        memset(drawing.scanLine(y), 0, 250);
    QVERIFY(drawing.save(path("scan.tif"), "tiff"));
    QCOMPARE(Images::info(path("scan.tif")).depth, 1);

    Images::convertToTiffG4(path("scan.tif"), path("g4.tif"), "drawing\r2024");
    const QByteArray content = contentOf(path("g4.tif"));
    QVERIFY(content.contains("drawing\r2024"));
    // Unpacked, the drawing takes 4000 / 8 * 3000 = 1.5 million bytes, so this fails if it is
    // stored without compression.
    QVERIFY(content.size() < 3000);
    // Qt's limit of memory is meant for colours.
    const int limit = QImageReader::allocationLimit();
    // The limit holds for the whole program. The guard puts it back even when a failed check
    // leaves the slot early.
    const auto restore = qScopeGuard([limit] { QImageReader::setAllocationLimit(limit); });
    // One megabyte is less than the drawing needs even at one bit a pixel.
    QImageReader::setAllocationLimit(1);
    for (const QString& file : {path("scan.tif"), path("g4.tif")}) {
        const QImage small = Images::load(file, {400, 400});
        QCOMPARE(small.size(), QSize(400, 300));
        QCOMPARE(corners(small), "kwww");
        QCOMPARE(corners(Images::load(file)), "kwww");
    }
    QVERIFY_THROWS_EXCEPTION(Failure,
                             Images::convertToTiffG4(quarters("colour.png", {64, 48}), path("g4.tif"), {}));
    QCOMPARE(contentOf(path("g4.tif")), content);
}

void ImagesTest::keepsThinLinesWhole() {
    QImage drawing(1654, 400, QImage::Format_Mono); // as wide as A4 at 200 dots an inch
    drawing.setColorTable({qRgb(255, 255, 255), qRgb(0, 0, 0)});
    drawing.fill(0);
    for (int y = 0; y < drawing.height(); ++y)
        for (int x = 0; x < drawing.width(); x += 37)
            drawing.setPixel(x, y, 1);
    // The same drawing with a byte for each pixel, so that both kinds of scan are held to the same
    // result.
    const QImage palette = drawing.convertToFormat(QImage::Format_Indexed8);
    for (const QImage& scan : {drawing, palette})
        for (const int width : {3000, 1500, 1000, 500}) {
            const QSize box(width, width);
            const QImage seen =
                (width > scan.width() ? Images::enlarged(scan, box) : Images::fitted(scan, box))
                    .convertToFormat(QImage::Format_Grayscale8);
            QCOMPARE(seen.width(), width);
            // The drawing has only upright lines, so all its rows are equal, and they must stay
            // equal at any scale. A line that breaks or shifts on its way down makes a row differ
            // from the first. In grey a pixel is one byte, so comparing the width in bytes covers
            // the whole row.
            for (int y = 1; y < seen.height(); ++y)
                QVERIFY2(memcmp(seen.constScanLine(0), seen.constScanLine(y), size_t(width)) == 0,
                         qPrintable(QString("%1 wide, line %2").arg(width).arg(y)));
        }
}

void ImagesTest::setsScansUpright() {
    // Where the black corner of the scan ends up for TIFF orientations 1 to 8. The last four also
    // swap width and height, so 64 x 48 becomes 48 x 64.
    const char* const upright[] = {"kwww", "wkww", "wwkw", "wwwk", "kwww", "wkww", "wwkw", "wwwk"};
    for (quint32 orientation = 1; orientation <= 8; ++orientation) {
        write(path("turned.tif"), scan({{.orientation = orientation}}));
        const QImage whole = Images::load(path("turned.tif"));
        QCOMPARE(corners(whole), upright[orientation - 1]);
        QCOMPARE(whole.size(), orientation < 5 ? QSize(64, 48) : QSize(48, 64));
        QCOMPARE(Images::info(path("turned.tif")).size, whole.size());
        // Both shapes have a longer side of 64, so a box of 32 halves them.
        QCOMPARE(Images::load(path("turned.tif"), {32, 32}).size(), whole.size() / 2);
    }
}

void ImagesTest::keepsAllPages() {
    // Between the pages lies a small picture of the first one.
    const QByteArray pages =
        scan({{.width = 64}, {.width = 16, .kind = 1}, {.width = 96, .orientation = 6}, {.width = 128}});
    write(path("pages.tif"), pages);
    // Four pictures are stored but three count, as the small one is no page.
    QCOMPARE(Images::info(path("pages.tif")).pages, 3);
    QVERIFY(Images::isComplete(path("pages.tif")));
    for (const int turns : {0, 1}) {
        Images::convertToTiffG4(path("pages.tif"), path("all.tif"), {}, turns);
        QCOMPARE(Images::info(path("all.tif")).pages, 3);
        QImageReader reader(path("all.tif"));
        // The second page is 96 x 48 with orientation 6, so it stands upright as 48 x 96.
        const QSize sizes[] = {{64, 48}, {48, 96}, {128, 48}};
        for (int page = 0; page < 3; ++page) {
            QVERIFY(reader.jumpToImage(page));
            const QImage image = reader.read();
            QCOMPARE(image.size(), turns ? sizes[page].transposed() : sizes[page]);
            // Orientation 6 is a quarter turn clockwise of its own. Just one of the two turns
            // brings the black corner to the top right, both together to the bottom right, and
            // none leaves it at the top left.
            QCOMPARE(corners(image), (page == 1) != (turns == 1) ? "wkww" : page == 1 ? "wwkw" : "kwww");
        }
    }
    write(path("pages.tif"), pages.chopped(200)); // the last page is described at the end
    QVERIFY(!Images::isComplete(path("pages.tif")));
}

void ImagesTest::leavesRawFilesOut() {
    const QByteArray canon("II*\0\x10\0\0\0CR\2\0", 12);
    // The lengths are given because the zero bytes would end the text early. The last one is split
    // in two, as the f of ftyp would otherwise be read as part of the hexadecimal number before
    // it.
    for (const QByteArray& content : {scan({{.kind = 1}}), canon,
                                      QByteArray("\0\0\0\x18"
                                                 "ftypcrx ",
                                                 12)}) {
        write(path("camera.nef"), content);
        QCOMPARE(Images::kindOf(path("camera.nef")), Images::Kind::Unknown);
        // The message tells users that the file is RAW and has to be converted to JPEG before they
        // import it.
        QCOMPARE(Images::whyUnknown(path("camera.nef")),
                 "RAW 形式です。JPEG 形式に変換してから取り込んでください。");
    }
}

QTEST_MAIN(ImagesTest)
#include "tst_Images.moc"
