// Mouse and keys on a designer's canvas, as a user moves them.
#include "DesignCanvas.h"
#include "PagePainter.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPointer>
#include <QScrollBar>
#include <QTest>

namespace {

// Plays mouse and keys on a canvas and reads the outcome from its scene. One scene and one canvas
// serve all the tests: init lays out two boxes again, unlocks the canvas and takes its tool away
// before each of them, while a test that changes the zoom or the text editing puts that back
// itself. The mouse works in dots of the viewport, the scene in twips, so at 100 % the boxes lie
// at 100 to 200 and 300 to 400 dots across and 100 to 200 down.
class Box : public DesignObject {
public:
    explicit Box(const QRectF& place = {}) : m_place(place) {}
    std::shared_ptr<DesignObject> clone() const override { return std::make_shared<Box>(*this); }
    int kind() const override { return 1; }
    QRectF bounds() const override { return m_place; }
    // Rounds to whole twips, so that the tests can compare places exactly.
    void setBounds(const QRectF& bounds) override { m_place = bounds.toRect(); }
    void draw(PagePainter& painter, int) const override { painter.fill(m_place, Qt::yellow); }
    QString* editableText() override { return &m_text; }

private:
    QRectF m_place;
    QString m_text;
};

} // namespace

// At 100 % of 96 dots to the inch a dot is 15 twips.
class tst_DesignCanvas : public QObject {
    Q_OBJECT

    DesignScene scene;
    DesignCanvas canvas{&scene};

    // The moves are hand-made events because QTest::mouseMove takes no modifiers. A stop halfway
    // shows the canvas a movement under way, not just its end. With givesUp, Escape comes while
    // the button is down, and the release still follows.
    void drag(const QPoint& from, const QPoint& to, Qt::KeyboardModifiers modifiers = {},
              bool givesUp = false) {
        QWidget* view = canvas.viewport();
        QTest::mousePress(view, Qt::LeftButton, modifiers, from);
        for (const QPoint& point : {(from + to) / 2, to}) {
            QMouseEvent move(QEvent::MouseMove, point, view->mapToGlobal(point), Qt::NoButton, Qt::LeftButton,
                             modifiers);
            QApplication::sendEvent(view, &move);
        }
        if (givesUp) QTest::keyClick(&canvas, Qt::Key_Escape);
        QTest::mouseRelease(view, Qt::LeftButton, modifiers, to);
    }
    QRectF box(int index) const { return scene.objects()[index]->bounds(); }

private slots:
    void initTestCase() {
        canvas.resize(900, 700);
        canvas.show();
        QVERIFY(QTest::qWaitForWindowExposed(&canvas));
    }
    void init() {
        scene.setObjects({11907, 16840}, {std::make_shared<Box>(QRectF(1500, 1500, 1500, 1500)),
                                          std::make_shared<Box>(QRectF(4500, 1500, 1500, 1500))});
        canvas.setTool({});
        canvas.setLocked(false);
    }

    void movesAndSizes() {
        drag({150, 150}, {160, 170});
        QCOMPARE(box(0), QRectF(1650, 1800, 1500, 1500));
        // The corner now lies at 210, 220 dots, so this press is 3 dots outside the box. The pull
        // adds 150 and 300 twips to its size.
        drag({213, 223}, {223, 243}); // its lower right grip
        QCOMPARE(box(0), QRectF(1650, 1800, 1650, 1800));
        // 650 dots are 9750 twips and would take the left side from 1650 to -8100; it stops at 90.
        drag({150, 150}, {-500, 150}); // not nearer to the edge than this
        QCOMPARE(box(0).left(), 90);
        canvas.setLocked(true);
        drag({350, 150}, {400, 150});
        QCOMPARE(box(1).left(), 4500);
    }

    void selects() {
        // Starts on the bare sheet and so spans a frame: the first box lies inside it, the second
        // begins at 300, outside.
        drag({50, 50}, {250, 250});
        QCOMPARE(scene.selection(), QList{scene.objects()[0]});
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, Qt::ShiftModifier, {350, 150});
        QCOMPARE(scene.selection().size(), 2);
        drag({350, 150}, {360, 150}); // both go together
        QCOMPARE(box(0).left(), 1650);
        QCOMPARE(box(1).left(), 4650);
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {250, 400});
        QVERIFY(scene.selection().isEmpty());
    }

    // A hand that isn't quite still while it clicks changes nothing.
    void clicks() {
        for (const Qt::KeyboardModifier modifier : {Qt::NoModifier, Qt::ControlModifier}) {
            // With Control a drag copies, so the count below makes sure that the slip leaves no
            // copy either.
            drag({150, 150}, {152, 151}, modifier);
            drag({203, 203}, {205, 204}, modifier); // a grip
            QCOMPARE(scene.objects().size(), 2);
            QCOMPARE(box(0), QRectF(1500, 1500, 1500, 1500));
        }
        QVERIFY(!scene.canUndo());
    }

    // Beside the sheet, or so near to its edge that nothing is left, there is nothing to see of a drawing.
    void drawsOnTheSheetAlone_data() {
        QTest::addColumn<QPoint>("from");
        QTest::addColumn<QPoint>("to");
        QTest::addColumn<int>("drawn");
        QTest::newRow("on it") << QPoint(20, 150) << QPoint(40, 170) << 1;
        QTest::newRow("out of it") << QPoint(100, 150) << QPoint(300, 300) << 1;
        QTest::newRow("beside it") << QPoint(250, 150) << QPoint(300, 170) << 0;
        QTest::newRow("into it") << QPoint(250, 150) << QPoint(100, 170) << 0;
        // Only 2 dots of this drawing would lie on the sheet, which ends at 200.
        QTest::newRow("over its corner") << QPoint(198, 198) << QPoint(300, 300) << 0;
        QTest::newRow("hardly") << QPoint(100, 150) << QPoint(106, 156) << 0;
    }
    void drawsOnTheSheetAlone() {
        QFETCH(QPoint, from);
        QFETCH(QPoint, to);
        scene.setObjects({3000, 3000}, {}); // 200 dots
        canvas.setTool([] { return std::make_shared<Box>(); });
        drag(from, to);
        QTEST(int(scene.objects().size()), "drawn");
    }

    void givesUpADrag() {
        scene.select(scene.objects()[0]);
        // First the box itself, then its grip, 3 dots beyond the corner at 200. The release after
        // Escape must not bring the change back.
        for (const QPoint& from : {QPoint(150, 150), {203, 203}}) {
            drag(from, from + QPoint(40, 40), {}, true);
            QCOMPARE(box(0), QRectF(1500, 1500, 1500, 1500));
        }
    }

    // The selected box is still there when the user looks closer.
    void zoomsToTheSelection() {
        // At 400 % a dot is 3.75 twips: the first box covers 400 to 800 dots both ways, the second
        // 1200 to 1600 across. Without scrolling neither would fit into a canvas of 900 by 700.
        for (const int index : {0, 1}) {
            scene.clearSelection();
            scene.select(scene.objects()[index]);
            canvas.setZoom(400);
            const QPoint scrolled(canvas.horizontalScrollBar()->value(), canvas.verticalScrollBar()->value());
            const QRectF view(scrolled, canvas.viewport()->size());
            QVERIFY(view.contains(QRectF(box(index).topLeft() / 3.75, box(index).size() / 3.75)));
            canvas.setZoom(100);
        }
    }

    void copiesWithControl() {
        drag({150, 150}, {150, 350}, Qt::ControlModifier);
        QCOMPARE(scene.objects().size(), 2); // nothing was selected
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {150, 150});
        // 200 dots down are 3000 twips, so the copy, last in the list, lies at 4500.
        drag({150, 150}, {150, 350}, Qt::ControlModifier);
        QCOMPARE(box(2), QRectF(1500, 4500, 1500, 1500));
        QCOMPARE(box(0), QRectF(1500, 1500, 1500, 1500));
    }

    void draws() {
        canvas.setTool([] { return std::make_shared<Box>(); });
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {100, 400});
        QCOMPARE(scene.objects().size(), 2);
        // 10 by 1 dots are 150 by 15 twips; the height is raised to 100.
        drag({100, 400}, {110, 401});
        QCOMPARE(box(2), QRectF(1500, 6000, 150, 100)); // no side is smaller
    }

    void opensTexts() {
        canvas.setTextEditing(true);
        // Refers to the box's own string, so each comparison sees what the editor has written by
        // then. It isn't read once the box is deleted.
        const QString& written = *scene.objects()[0]->editableText();
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {150, 150});
        QPointer<QPlainTextEdit> text;
        const auto type = [&](const QString& letters) {
            QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {150, 150});
            text = canvas.findChild<QPlainTextEdit*>();
            QVERIFY(text && text->isVisible());
            QTest::keyClicks(text, letters);
            QCOMPARE(written, letters);
        };
        type("abc");
        QTest::keyClick(text, Qt::Key_Return);
        QTRY_VERIFY(!text);
        // The box holds "abc" by now, yet the typed letter must replace it whole, and Escape must
        // bring it back.
        type("x");
        QTest::keyClick(text, Qt::Key_Escape);
        QCOMPARE(written, "abc");
        QTRY_VERIFY(!text);
        type("def");
        scene.deleteSelection(); // by a button, which leaves the text its focus
        QVERIFY(!text || !text->isVisible());
        canvas.setTextEditing(false);
    }

    void obeysTheKeys() {
        canvas.setFocus();
        QTest::mouseClick(canvas.viewport(), Qt::LeftButton, {}, {150, 150});
        // A plain arrow goes 284 twips here, one with Control goes 6 back. Control, Shift and Down
        // together must leave the top where it is.
        QTest::keyClick(&canvas, Qt::Key_Right);
        QCOMPARE(box(0).left(), 1784);
        QTest::keyClick(&canvas, Qt::Key_Left, Qt::ControlModifier);
        QCOMPARE(box(0).left(), 1778);
        QTest::keyClick(&canvas, Qt::Key_Down, Qt::ControlModifier | Qt::ShiftModifier);
        QCOMPARE(box(0).top(), 1500);
        QTest::keyClick(&canvas, Qt::Key_Delete);
        QCOMPARE(scene.objects().size(), 1);
    }
};

QTEST_MAIN(tst_DesignCanvas)
#include "tst_DesignCanvas.moc"
