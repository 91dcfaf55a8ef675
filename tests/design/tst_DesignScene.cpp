// The objects of a designer's sheet: selecting, moving, copying, and taking back exactly what a step changed.
#include "DesignScene.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QSignalSpy>
#include <QTest>

namespace {

// Checks the scene without a canvas: a step is run on three known boxes, laid out afresh by init
// before each test and data row, and the page is then mostly compared as one string of kinds and
// places. Two tables drive the undo tests: a step in undoes_data can be taken back once, while a
// change in leavesOlderStepsAlone_data can't, and also bars the way to the step before it.
class Box : public DesignObject {
public:
    Box(int kind, const QRectF& place) : m_kind(kind), m_place(place) {}
    std::shared_ptr<DesignObject> clone() const override { return std::make_shared<Box>(*this); }
    int kind() const override { return m_kind; }
    QRectF bounds() const override { return m_place; }
    // Kept as it comes, so the whole numbers that the tests expect are the scene's own rounding.
    void setBounds(const QRectF& bounds) override { m_place = bounds; }
    void draw(PagePainter&, int) const override {}

private:
    int m_kind;
    QRectF m_place;
};

constexpr QSizeF A4(11907, 16840);

} // namespace

class tst_DesignScene : public QObject {
    Q_OBJECT

    DesignScene scene;

    // Each object's place by its kind and left upper corner, in the order of the page.
    QString places() const {
        QStringList places;
        for (const auto& object : scene.objects())
            places << QStringLiteral("%1:%2,%3")
                          .arg(object->kind())
                          .arg(object->bounds().x())
                          .arg(object->bounds().y());
        return places.join(' ');
    }
    void select(const QList<int>& indexes) {
        // DesignScene::select adds to what is selected already.
        scene.clearSelection();
        for (const int index : indexes)
            scene.select(scene.objects()[index]);
    }

private slots:
    void init() {
        scene.setObjects(A4, {std::make_shared<Box>(1, QRectF(1000, 1000, 3000, 2000)),
                              std::make_shared<Box>(1, QRectF(1000, 4000, 3000, 2000)),
                              std::make_shared<Box>(2, QRectF(1100, 1100, 500, 500))});
    }

    void finds() {
        QCOMPARE(scene.objectAt({1200, 1200}), scene.objects()[2]); // what lies above
        // A box is still hit 20 twips outside its corner, but not 30.
        QCOMPARE(scene.objectAt({980, 980}), scene.objects()[0]);
        QCOMPARE(scene.objectAt({970, 980}), nullptr);
        scene.select(scene.objects()[2]);
        // Lowering changes what is found, not the list: the third object is still number 1 of its
        // kind, the second number 2 of its own.
        scene.raise(false);
        QCOMPARE(scene.objectAt({1200, 1200}), scene.objects()[0]);
        QCOMPARE(scene.numberOf(*scene.objects()[2]), 1);
        QCOMPARE(scene.numberOf(*scene.objects()[1]), 2);
    }

    void undoes_data() {
        using Edge = DesignScene::Edge;
        using Do = std::function<void(DesignScene&)>;
        QTest::addColumn<Do>("step");
        QTest::addColumn<QString>("after");
        const auto row = [](const char* name, const Do& step, const char* after) {
            QTest::newRow(name) << step << QString(after);
        };
        const auto by = DesignScene::By::Keys;
        row(
            "move",
            [=](DesignScene& scene) {
                scene.moveSelection({283.5, 0}, by);
            },
            "1:1284,1000 1:1000,4000 2:1384,1100");
        // The selected boxes reach to 4000 at most, so the small one, 500 wide, goes to 3500.
        row(
            "align", [](DesignScene& scene) { scene.align(Edge::Right); },
            "1:1000,1000 1:1000,4000 2:3500,1100");
        row(
            "delete", [](DesignScene& scene) { scene.deleteSelection(); }, "1:1000,4000");
        row(
            "copy beside",
            [](DesignScene& scene) {
                scene.duplicate({100, 200});
            },
            "1:1000,1000 1:1000,4000 2:1100,1100 1:1100,1200 2:1200,1300");
        row(
            "cut and paste",
            [](DesignScene& scene) {
                scene.copy();
                // The pasted boxes are 2000 high together and would end at 18000, below the
                // sheet's 16840. Starting at 14790 leaves 50 at the bottom, and the small box
                // keeps its 100 twips of distance from the other.
                scene.paste({5000, 16000}); // as near to it as the sheet allows
            },
            "1:1000,1000 1:1000,4000 2:1100,1100 1:5000,14790 2:5100,14890");
    }
    void undoes() {
        QFETCH(std::function<void(DesignScene&)>, step);
        const QString before = places();
        select({0, 2});
        step(scene);
        QTEST(places(), "after");
        QVERIFY(scene.canUndo());
        scene.undo();
        QCOMPARE(places(), before);
        QVERIFY(!scene.canUndo());
        // There was a single step to take back; a further undo must do nothing.
        scene.undo();
        QCOMPARE(places(), before);
    }

    // Even with a box that the step didn't touch, though it lies where the step took place.
    void undoKeepsTheRest() {
        select({0});
        // The box moves to 100 and still covers the small one at 1100 to 1600, which undo must
        // leave alone.
        scene.moveSelection({-900, 0}, DesignScene::By::Mouse);
        scene.undo();
        QCOMPARE(places(), "1:1000,1000 1:1000,4000 2:1100,1100");
    }

    // The user would lose what he did before the last change, for good.
    void leavesOlderStepsAlone_data() {
        using Do = std::function<void(DesignScene&)>;
        QTest::addColumn<Do>("change");
        const auto row = [](const char* name, const Do& change) { QTest::newRow(name) << change; };
        row("draw",
            [](DesignScene& scene) { scene.insert(std::make_shared<Box>(1, QRectF(0, 0, 200, 200))); });
        row("pull", [](DesignScene& scene) { scene.pull(scene.objects()[0], 7, {500, 500}, {}); });
        // Moved by keys or mouse, the same step could be taken back; typed, it can't.
        row("type a place", [](DesignScene& scene) {
            scene.moveSelection({300, 0}, DesignScene::By::Typing);
        });
        row("type a width", [](DesignScene& scene) { scene.setMeasure(DesignObject::Width, 700); });
        row("raise", [](DesignScene& scene) { scene.raise(true); });
        row("other paper", [](DesignScene& scene) { scene.setSheet({16840, 23811}); });
        row("anything else", [](DesignScene& scene) { scene.touch(); });
    }
    void leavesOlderStepsAlone() {
        QFETCH(std::function<void(DesignScene&)>, change);
        select({0});
        // This step could be taken back by itself, but no longer once the change has followed it.
        scene.duplicate({1000, 1000});
        change(scene);
        const QString after = places();
        QVERIFY(!scene.canUndo());
        scene.undo();
        QCOMPARE(places(), after);
    }

    void keepsOffTheEdges() {
        select({0, 1, 2});
        // The leftmost boxes start at 1000: 951 to the left would leave 49 twips to the edge, 950
        // leaves 50, which is allowed.
        QVERIFY(!scene.moveSelection({-951, 0}, DesignScene::By::Keys));
        QVERIFY(scene.moveSelection({-950, 0}, DesignScene::By::Keys));
        select({0});
        // 8857 and the width of 3000 end at 11857, again 50 short of the edge at 11907.
        QVERIFY(scene.setMeasure(DesignObject::Left, 8857));
        QVERIFY(!scene.setMeasure(DesignObject::Left, 8858));
        QVERIFY(!scene.setMeasure(DesignObject::Width, 49));
        QCOMPARE(scene.objects()[0]->bounds(), QRectF(8857, 1000, 3000, 2000));
        QVERIFY(!scene.setSheet({8392, 11907}));
        QCOMPARE(scene.sheet(), A4);
        // At 20 it is nearer to the edge than a move may bring it, yet the smaller sheet is
        // accepted.
        scene.setObjects(A4, {std::make_shared<Box>(3, QRectF(20, 500, 3000, 0))}); // a line
        QVERIFY(scene.setSheet({8392, 11907}));

        // The keys lead away from an edge where they mind only the one before them.
        select({0});
        // From 20 to 40 is still less than 50, so it is refused until only the edge ahead counts.
        // Going back from 40 to 20 leads towards the near edge and stays refused.
        QVERIFY(!scene.moveSelection({20, 0}, DesignScene::By::Keys));
        scene.setDistances({.keysMindOneEdge = true});
        QVERIFY(scene.moveSelection({20, 0}, DesignScene::By::Keys));
        QVERIFY(!scene.moveSelection({-20, 0}, DesignScene::By::Keys));
        // init doesn't reset the distances, and later tests use the same scene.
        scene.setDistances({});
    }

    void sizesByItsGrips() {
        const auto& box = scene.objects()[0]; // 1000, 1000 to 4000, 3000
        // Grip 0 is the upper left corner, 7 the lower right. This pull would leave a width of 50,
        // so it stops at 100.
        scene.pull(box, 0, {2950, 0}, {});
        QCOMPARE(box->bounds(), QRectF(3900, 1000, 100, 2000));
        // Pulls stop 90 from the edge, not 50, and the opposite corner stays at 4000, 3000.
        scene.pull(box, 0, {-9000, -9000}, {});
        QCOMPARE(box->bounds(), QRectF(90, 90, 3910, 2910));
        scene.pull(box, 7, {99000, 99000}, {});
        QCOMPARE(box->bounds(), QRectF(QPointF(90, 90), QPointF(11817, 16750)));
    }

    void keepsTheLastOfAKind() {
        scene.keepOne(1, "写真");
        QSignalSpy refused(&scene, &DesignScene::refused);
        select({0, 1, 2});
        // Of kind 1 the second box stays, the rest goes, and the user is told once for the whole
        // deletion.
        scene.deleteSelection();
        QCOMPARE(places(), "1:1000,4000");
        QCOMPARE(refused.size(), 1);
    }

    void clipboard() {
        // Replaces whatever an earlier test has copied.
        QGuiApplication::clipboard()->setText("text");
        QVERIFY(!DesignScene::canPaste());
        select({0});
        scene.cut();
        QVERIFY(DesignScene::canPaste());
        scene.setObjects({2900, 5000}, {});
        QSignalSpy refused(&scene, &DesignScene::refused);
        scene.paste({0, 0}); // wider than the sheet
        QCOMPARE(refused.size(), 1);
        QVERIFY(scene.objects().isEmpty());

        // What filled a sheet within another fills a sheet of its own, whatever became of the last twip.
        scene.setObjects(A4, {std::make_shared<Box>(3, QRectF(2665, 1247, 6577, 6577)),
                              std::make_shared<Box>(1, QRectF(3000, 2247, 500, 500))});
        select({0, 1});
        scene.copy();
        // One twip less than the box each way, yet the paste is taken and lands at 0, 0, with no
        // distance to the edge. The second box keeps its offset: 3000 - 2665 = 335 and 2247 - 1247
        // = 1000.
        scene.setObjects({6576, 6576}, {});
        scene.paste({300, 300});
        QCOMPARE(refused.size(), 1);
        QCOMPARE(places(), "3:0,0 1:335,1000");
    }
};

QTEST_MAIN(tst_DesignScene)
#include "tst_DesignScene.moc"
