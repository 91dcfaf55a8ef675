// A page looks alike on a screen at any zoom and in a PDF: lines of text break at the same letters, lines
// keep their width, photos come as fine as paper shows.
#include "Images.h"
#include "PagePainter.h"
#include "PagePictures.h"
#include "RichText.h"
#include "Twips.h"

#include <QImage>
#include <QPainter>
#include <QPdfWriter>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

namespace {

// Draws with PagePainter into images and a PDF and measures what comes out. drawn paints on a
// white image at a given zoom, inkOf finds the rectangle that was painted, and output runs a
// command line tool and returns its text. Places on a page are in twips, 1440 to an inch, so one
// dot at zoom 1 is 15 twips. Most checks divide dots by the zoom or compare two zooms, because the
// layout must not depend on it.
QImage drawn(double zoom, const std::function<void(PagePainter&)>& draw) {
    // At zoom 1 the image shows 600 dots, or 9000 twips, each way. What lies beyond is cut off and
    // not measured.
    QImage image(int(600 * zoom), int(600 * zoom), QImage::Format_RGB32);
    image.fill(Qt::white);
    // 96 dots to an inch, given per metre. It stays the same at any zoom, as the painter gets the
    // zoom by itself.
    image.setDotsPerMeterX(qRound(96 / 0.0254));
    image.setDotsPerMeterY(qRound(96 / 0.0254));
    QPainter painter(&image);
    PagePainter page(painter, zoom);
    draw(page);
    return image;
}

// Where something other than white is.
QRect inkOf(const QImage& image) {
    // Grows dot by dot and stays empty on a white image. Dots from 250 up count as white, which
    // leaves out the faintest smoothing.
    QRect ink;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qGray(image.pixel(x, y)) < 250) ink |= QRect(x, y, 1, 1);
    return ink;
}

QString output(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    // Waits 30 seconds at most. A tool that can't be started gives an empty text, on which the
    // caller's checks fail.
    process.waitForFinished();
    return QString::fromUtf8(process.readAllStandardOutput());
}

} // namespace

class tst_PagePainter : public QObject {
    Q_OBJECT

private slots:
    void drawsLinesOfAWidth() {
        // One inch from the top and two inches long: 192 dots at zoom 1.
        const QLineF line(0, 1440, 2880, 1440);
        const auto heightAt = [&](double zoom, double mm) {
            return inkOf(drawn(zoom,
                               [&](PagePainter& page) {
                                   page.drawLine(line, {Qt::black, mm});
                               }))
                .height();
        };
        QCOMPARE(heightAt(1, 2.54), 10); // 9.6 dots
        // 0.1 mm at this zoom is less than a tenth of a dot, yet one row has to be seen.
        QCOMPARE(heightAt(0.2, 0.1), 1); // thin ones stay on small pictures
        const QImage dashes = drawn(1, [&](PagePainter& page) {
            // 12.7 mm are 48 dots: the dash ends at 48, the gap at 96, the next dash at 144. The
            // three dots checked below lie well inside these parts.
            page.drawLine({0, 720, 2880, 720}, {Qt::black, 1, {12.7, 12.7}});
        });
        QVERIFY(dashes.pixelColor(20, 48) == Qt::black);
        QVERIFY(dashes.pixelColor(70, 48) == Qt::white);
        QVERIFY(dashes.pixelColor(120, 48) == Qt::black);
    }

    void hatchesByTheMillimetre() {
        const auto linesAt = [](double zoom) {
            QPainterPath box;
            box.addRect(100, 100, Twips::fromMm(21), Twips::fromMm(21));
            const QImage image =
                drawn(zoom, [&](PagePainter& page) { page.fill(box, Qt::black, Filling::Horizontal); });
            // Counts the steps from white to dark down one column, so a hatch line counts once
            // however thick the zoom makes it. The column at 40 dots lies inside the box, which
            // reaches from about 7 to 86.
            int lines = 0;
            for (int y = 1; y < image.height(); ++y)
                lines += qGray(image.pixel(int(40 * zoom), y)) < 250 &&
                         qGray(image.pixel(int(40 * zoom), y - 1)) > 250;
            return lines;
        };
        // The same number at both zooms shows that the gaps are measured on the page and not in
        // dots.
        QCOMPARE(linesAt(1), 11);
        QCOMPARE(linesAt(3), 11);
    }

    void breaksLinesAlike() {
        const CFont font{.Name = QStringLiteral("ＭＳ Ｐゴシック"), .Size = 10.5};
        const QString text =
            QStringLiteral("基礎工の型枠を組み立てた状況。WIDTH=1,200mm、高さは設計値のとおり。").repeated(4);
        // 3000 twips are 200 dots at zoom 1; the height leaves room for whatever lines come.
        const PageText layout = PageText::rich(RichText::fromPlain(text, font), {3000, 1e5});
        QVERIFY(layout.lineCount() > 5);
        QVERIFY(layout.size().width() <= 3000);
        for (const double zoom : {0.4, 1.0, 2.5}) {
            const QRect ink = inkOf(drawn(zoom, [&](PagePainter& page) { page.drawText(layout, {0, 0}); }));
            // The layout is in twips, so 15 of them make a dot. The ink may end a little off the
            // layout's height, as letters don't fill their line.
            QVERIFY(std::abs(ink.bottom() / zoom - layout.size().height() / 15) < 4 + 1 / zoom);
            // No letter may pass the right edge, except for the one dot that rounding takes.
            QVERIFY(ink.right() / zoom <= 3000 / 15.0 + 1 / zoom);
        }
    }

    void showsBoldLetters() {
        // Adds up how dark the dots are: white adds 0 and black 255.
        const auto blackness = [](bool bold) {
            const QImage image = drawn(1, [&](PagePainter& page) {
                page.drawText({100, 100, 5000, 1000}, QStringLiteral("工事写真"), {.Bold = bold, .Size = 24});
            });
            qint64 sum = 0;
            for (int y = 0; y < image.height(); ++y)
                for (int x = 0; x < image.width(); ++x)
                    sum += 255 - qGray(image.pixel(x, y));
            return sum;
        };
        // 15 % more ink, so that a font which only calls itself bold doesn't pass.
        QVERIFY(blackness(true) > blackness(false) * 1.15);
    }

    // On lines 9 mm apart, in a box 50 mm high. Letters of 10 points need 3.7 mm.
    void setsCaptionsOnAPitch_data() {
        QTest::addColumn<QList<double>>("sizes"); // of the lines' letters, points
        QTest::addColumn<int>("shown");
        QTest::addColumn<double>("pitch");
        QTest::newRow("with room") << QList<double>(5, 10) << 5 << 9.0;
        // Six lines at 9 mm would need 54 mm, so they move together until they fill the 50 mm.
        QTest::newRow("closer together") << QList<double>(6, 10) << 6 << 50 / 6.0;
        // The large line needs about 7.4 mm. That leaves some 42.6 mm for ten steps of about 4.3
        // mm.
        QTest::newRow("one of large letters")
            << QList<double>{20, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10} << 11 << 4.27;
        // 20 lines would need 74 mm even when set tight. 13 of them fit, and the rest is left out.
        QTest::newRow("too many") << QList<double>(20, 10) << 13 << 50 / 13.0;
    }
    void setsCaptionsOnAPitch() {
        QFETCH(QList<double>, sizes);
        // One piece for each size; the break in front of all but the first gives each its own
        // line.
        QList<RichText::Piece> pieces;
        for (const double size : sizes)
            pieces.append({pieces.isEmpty() ? "あ" : "\r\nあ", {.Name = "IPAGothic", .Size = size}});
        const PageText text =
            PageText::rich(RichText::fromPieces(pieces), {2000, Twips::fromMm(50), Twips::fromMm(9)});
        QTEST(text.lineCount(), "shown");
        // isWhole has to tell when lines were left out, as with 13 of 20.
        QCOMPARE(text.isWhole(), text.lineCount() == sizes.size());
        QFETCH(double, pitch);
        const QList<double> bottoms = text.lineBottoms();
        // The mean step from the first line to the last. It needs at least two lines, which each
        // row has.
        const double found = Twips::toMm(bottoms.last() - bottoms.first()) / double(bottoms.size() - 1);
        QVERIFY2(std::abs(found - pitch) < 0.1, qPrintable(QString::number(found)));
        QVERIFY(bottoms.last() <= Twips::fromMm(50) + 1);
    }
    void standsOnRuledLines() {
        // One line on a pitch of 1440 twips, so the ruled line is 96 dots down. The filled square
        // has to stand just above it.
        const PageText first =
            PageText::rich(RichText::fromPlain(QStringLiteral("■"), {}), {2000, 1e4, 1440});
        const QRect ink = inkOf(drawn(1, [&](PagePainter& page) { page.drawText(first, {0, 0}); }));
        QVERIFY2(ink.bottom() > 90 && ink.bottom() <= 96, qPrintable(QString::number(ink.bottom())));
    }

    void drawsPhotosFineEnough() {
        QTemporaryDir folder;
        const QString photo = folder.filePath(QStringLiteral("photo.jpg"));
        // Far finer than needed, so that the sizes in the PDF show whether photos are reduced.
        QImage camera(4000, 3000, QImage::Format_RGB32);
        camera.fill(Qt::darkGreen);
        Images::saveJpeg(camera, photo);
        const QString pdf = folder.filePath(QStringLiteral("page.pdf"));
        {
            // The block ends the painter and then the writer, which completes the file before the
            // tools below read it.
            QPdfWriter writer(pdf);
            writer.setResolution(1200);
            QPainter painter(&writer);
            PagePictures pictures;
            // Used twice, to prepare the pictures and to paint, so that both runs ask for the same
            // photos at the same sizes.
            const auto draw = [&](PagePainter& page) {
                QVERIFY(page.drawPicture({0, 0, 5760, 4320}, photo)); // 4 inches wide
                QVERIFY(page.drawPicture({0, 5000, 1440, 1440}, photo, 9000, PictureFit::Cut));
                page.drawText({0, 7000, 5000, 500}, QStringLiteral("検索できる文字"), {});
            };
            // The scale is in dots per twip: 1200 dots to the 1440 twips of an inch.
            pictures.prepare(1200 / 1440.0, draw);
            PagePainter page(painter, 1, &pictures);
            draw(page);
            // A missing photo is told by the result and doesn't stop the page.
            QVERIFY(!page.drawPicture({0, 0, 100, 100}, folder.filePath(QStringLiteral("none.jpg"))));
        }
        const QStringList list =
            output(QStringLiteral("pdfimages"), {QStringLiteral("-list"), pdf}).split(u'\n');
        QCOMPARE(list.size(), 5); // two lines of headings, two pictures, the end
        // The columns after page, number and type are width and height. 1600 dots on 4 inches are
        // 400 to an inch, and the cut photo has the same 400 on its one inch.
        QCOMPARE(list[2].split(u' ', Qt::SkipEmptyParts).mid(3, 2), QStringList({"1600", "1200"}));
        QCOMPARE(list[3].split(u' ', Qt::SkipEmptyParts).mid(3, 2), QStringList({"400", "400"}));
        // Letters have to stay text in the PDF, not become shapes.
        QVERIFY(output(QStringLiteral("pdftotext"), {pdf, QStringLiteral("-")})
                    .contains(QStringLiteral("検索できる文字")));
    }
};

QTEST_MAIN(tst_PagePainter)
#include "tst_PagePainter.moc"
