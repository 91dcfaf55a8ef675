// What the picture pane of the information windows shows: by its pixels.
#include "PictureView.h"

#include <QFile>
#include <QGuiApplication>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTest>

// The tests share only the folder, which goes with this object; each makes a view of its own.
// Colours are looked up some pixels away from the border between the halves, because scaling blurs
// it.
class tst_PictureView : public QObject {
    Q_OBJECT

    QTemporaryDir m_folder;

    // Red on the left, blue on the right.
    QString picture(QSize size) {
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::blue);
        for (int y = 0; y < size.height(); ++y)
            for (int x = 0; x < size.width() / 2; ++x)
                image.setPixelColor(x, y, Qt::red);
        // Named by the width alone: a second picture 1200 wide overwrites the first, which
        // showsAnExpectedPictureAsItIsNow() uses to mend its file.
        const QString path = m_folder.filePath(QString("%1.png").arg(size.width()));
        image.save(path);
        return path;
    }

    // The point is in viewport coordinates and is taken as a pixel of the grabbed image, which
    // fits as long as the screen has a scale of 1.
    static QRgb at(PictureView& view, QPoint point) { return view.viewport()->grab().toImage().pixel(point); }

private slots:
    void fitsAfterTurning() {
        PictureView view;
        view.resize(204, 304);
        view.setFrameShape(QFrame::NoFrame);
        view.show();
        QVERIFY(view.load(picture({1200, 800}), 1));
        QCOMPARE(view.pictureSize(), QSize(800, 1200));
        // The turned picture is 800 x 1200: the width would allow 204 / 800 = 0.255, the height
        // 304 / 1200 = 0.2533, and the smaller one counts.
        QVERIFY(view.zoom() <= 0.2551);
        QCOMPARE(at(view, {102, 20}), QColor(Qt::red).rgb()); // the left side is on top now
        QCOMPARE(at(view, {102, 280}), QColor(Qt::blue).rgb());
        // Adds to the quarter turn from loading: 1 + 2 = 3 brings blue to the top. Two quarter
        // turns alone would lay the picture flat, and the point at y = 20 would be above it.
        view.turn(2);
        QCOMPARE(at(view, {102, 20}), QColor(Qt::blue).rgb());
        // A small picture isn't enlarged.
        QVERIFY(view.load(picture({40, 20})));
        QCOMPARE(view.zoom(), 1.0);
        // At zoom 1 the picture is 40 wide in the middle of 204, from 82 to 122, so x = 60 is
        // background.
        QCOMPARE(at(view, {60, 152}), view.palette().color(QPalette::Dark).rgb());
    }

    // It was read before it was wanted, and may have changed since then.
    void showsAnExpectedPictureAsItIsNow() {
        PictureView view;
        view.resize(200, 200);
        view.show();
        const QString path = picture({1200, 800});
        // In the first round the file stays as it was when expected; in the second it's
        // overwritten in between, and load() must not show the red one read ahead.
        for (const QColor color : {Qt::red, Qt::green}) {
            view.expect(path);
            // Gives the reading ahead time to finish, so that there is an outdated picture to fall
            // for.
            QTest::qWait(50);
            if (color == Qt::green) {
                QImage other({1200, 800}, QImage::Format_RGB32);
                other.fill(color);
                QVERIFY(other.save(path));
            }
            QVERIFY(view.load(path));
            QCOMPARE(view.pictureSize(), QSize(1200, 800));
            QCOMPARE(at(view, view.viewport()->rect().center() - QPoint(8, 0)), color.rgb());
        }
        QVERIFY(QFile::resize(path, 20)); // another program is still writing what was retouched there
        // Stands for the user coming back to the program, when the view looks at its file again.
        // The 20 bytes left are no picture, so it becomes empty.
        emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
        QVERIFY(view.isEmpty());
        picture({1200, 800});
        emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
        // No load() came in between: the view has kept the path although it was empty.
        QCOMPARE(at(view, view.viewport()->rect().center() - QPoint(8, 0)), QColor(Qt::red).rgb());
    }

    void zoomsWithinLimits() {
        PictureView view;
        view.resize(200, 200);
        view.show();
        view.setZoomLimits(0.1, 4);
        QVERIFY(view.load(picture({1200, 800})));
        view.setZoom(9);
        QCOMPARE(view.zoom(), 4.0);
        QVERIFY(!view.isFitted());
        // The middle stays in the middle: the border between the colours.
        const QPoint middle = view.viewport()->rect().center();
        QCOMPARE(at(view, middle - QPoint(8, 0)), QColor(Qt::red).rgb());
        QCOMPARE(at(view, middle + QPoint(8, 0)), QColor(Qt::blue).rgb());
        QTest::mousePress(view.viewport(), Qt::LeftButton, {}, middle);
        QTest::mouseMove(view.viewport(), middle + QPoint(50, 0));
        QTest::mouseRelease(view.viewport(), Qt::LeftButton, {}, middle + QPoint(50, 0));
        // The picture follows the mouse: the border is now 50 to the right of the middle, so 40 to
        // the right is red, where it was blue before.
        QCOMPARE(at(view, middle + QPoint(40, 0)), QColor(Qt::red).rgb());
        view.setFitted(true);
        QCOMPARE(view.horizontalScrollBar()->maximum(), 0);
    }

    // Scanned plans have many times the pixels of a photo, and two colours.
    void showsLargeScansWhole() {
        PictureView view;
        view.resize(200, 200);
        view.setFrameShape(QFrame::NoFrame);
        view.show();
        view.setZoomLimits(0.1, 4);
        QImage plan(4000, 3000, QImage::Format_Mono);
        plan.setColorTable({qRgb(255, 255, 255), qRgb(0, 0, 0)});
        plan.fill(0);
        // One bit per pixel makes 4000 / 8 = 500 bytes a line, so byte 250 begins with pixel 2000.
        // Bits that are set take the second colour, black.
        for (int y = 0; y < 3000; ++y)
            memset(plan.scanLine(y) + 250, 0xff, 250); // the right half
        QVERIFY(plan.save(m_folder.filePath("plan.tif")));
        QVERIFY(view.load(m_folder.filePath("plan.tif")));
        // To show all of it takes 200 / 4000 = 0.05, less than the lower limit of 0.1. The limit
        // gives way to the fitted zoom, and setZoom(0.01) below stops there, too.
        QCOMPARE(view.zoom(), 0.05);
        view.setZoom(0.01);
        QCOMPARE(view.zoom(), 0.05);
        for (const double zoom : {0.05, 0.3, 0.7, 1.0, 2.0}) {
            view.setZoom(zoom);
            // Asked for anew at each zoom, because scroll bars make the viewport smaller.
            const QPoint middle = view.viewport()->rect().center();
            QCOMPARE(at(view, middle - QPoint(12, 0)), QColor(Qt::white).rgb());
            QCOMPARE(at(view, middle + QPoint(12, 0)), QColor(Qt::black).rgb());
        }
    }

    void showsWhatIsScrolledTo() {
        PictureView view;
        view.resize(200, 200);
        view.show();
        QVERIFY(view.load(picture({1200, 800})));
        view.setZoom(1);
        const QPoint middle = view.viewport()->rect().center();
        view.horizontalScrollBar()->setValue(0);
        QCOMPARE(at(view, middle), QColor(Qt::red).rgb());
        // At zoom 1 the right end shows about the last 200 of 1200 pixels, far beyond the border
        // at 600, so even the left corner is blue.
        view.horizontalScrollBar()->setValue(view.horizontalScrollBar()->maximum());
        QCOMPARE(at(view, QPoint(5, 5)), QColor(Qt::blue).rgb());
    }

    // The point that is clicked comes into the middle.
    void zoomsByClicks() {
        PictureView view;
        view.resize(200, 200);
        view.show();
        view.setZoomLimits(0.1, 1);
        view.setDrag(PictureView::Drag::Clicks);
        QVERIFY(view.load(picture({1200, 800})));
        const double fitted = view.zoom();
        const auto middle = [&view] { return view.viewport()->rect().center(); }; // bars come
        QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, middle());
        QCOMPARE(view.zoom(), fitted * 1.25);
        QVERIFY(!view.isFitted());
        QTest::mouseDClick(view.viewport(), Qt::LeftButton, {}, middle()); // the second of two quick clicks
        QTest::mouseRelease(view.viewport(), Qt::LeftButton, {}, middle());
        // Qt reports the second press of two quick ones as a double click instead of a press. It
        // must count as a full step, or fast clicking would zoom only every other time.
        QCOMPARE(view.zoom(), fitted * 1.25 * 1.25);
        view.setZoom(1);
        QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, middle() + QPoint(60, 0)); // the limit
        // At the largest zoom the click does nothing at all: the border is still in the middle and
        // hasn't moved 60 to the left.
        QCOMPARE(at(view, middle() + QPoint(8, 0)), QColor(Qt::blue).rgb());
        QCOMPARE(at(view, middle() - QPoint(8, 0)), QColor(Qt::red).rgb());
        QTest::mouseClick(view.viewport(), Qt::RightButton, {}, middle() + QPoint(60, 0));
        QCOMPARE(view.zoom(), 0.8);
        // The right button zooms out by one step, 1 / 1.25 = 0.8, and brings the clicked point
        // into the middle. The border was 60 to the left of that point, now 60 * 0.8 = 48: blue at
        // 40, red at 56.
        QCOMPARE(at(view, middle() - QPoint(40, 0)), QColor(Qt::blue).rgb());
        QCOMPARE(at(view, middle() - QPoint(56, 0)), QColor(Qt::red).rgb());
    }

    void staysEmptyWithoutPicture() {
        PictureView view;
        view.show();
        QVERIFY(view.load(picture({40, 20})));
        QFile broken(m_folder.filePath("broken.jpg"));
        QVERIFY(broken.open(QFile::WriteOnly));
        broken.write("\xff\xd8\xff nothing");
        broken.close();
        // A load that fails must also take away the picture shown before, here the one of 40 x 20.
        for (const QString& path : {broken.fileName(), m_folder.filePath("missing.jpg"), QString()}) {
            QVERIFY(!view.load(path));
            QVERIFY(view.isEmpty());
            QCOMPARE(at(view, {30, 30}), view.palette().color(QPalette::Dark).rgb());
        }
    }
};

QTEST_MAIN(tst_PictureView)
#include "tst_PictureView.moc"
