// Nodes keep their keys, order and openness; only the user's own choices are told as clicks.
#include "Failure.h"
#include "basMSComctlLib.h"

#include <QDialog>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>
#include <QVBoxLayout>

using namespace basMSComctlLib;

// Drives a TreeView and the node helpers around it over one small tree, which the test functions
// share and init() builds anew before each of them. order() flattens the tree into a line of keys,
// so that one comparison covers what is there and in which sequence, and click() sends mouse
// events to the viewport, because choices by the user and calls from code must be told apart.
// Tests that need a dying tree, a second one or one in a dialog make their own.
class tst_TreeView : public QObject {
    Q_OBJECT

    TreeView tree;

    // Follows GetNextNode from the root until it gives null. The result shows the sequence but not
    // the nesting, so levels and parents are checked separately.
    QString order() const {
        QStringList keys;
        for (TreeNode* node = tree.root(); node; node = GetNextNode(node))
            keys << node->key();
        return keys.join(u' ');
    }

    // Aims 5 pixels inside the left edge, at half the height, so that the click meets the label
    // however wide the row is. The node must be scrolled into view.
    void click(TreeNode* node, Qt::MouseButton button = Qt::LeftButton) {
        const QPoint place = tree.visualItemRect(node).center();
        QTest::mouseClick(tree.viewport(), button, {}, {tree.visualItemRect(node).left() + 5, place.y()});
    }

private slots:
    void init() {
        tree.clear();
        TreeNode* job = tree.add(nullptr, TreeView::Last, "koji", "工事");
        tree.add(job, TreeView::Child, "camera", "取り込み");
        tree.add(job, TreeView::Child, "K1", "工事");
        tree.add(tree.node("K1"), TreeView::Child, "K2", "施工状況写真");
        tree.add(tree.node("K1"), TreeView::Next, "K3", "測量");
        // Goes in before K1 although it is added last, which puts it after camera: "koji camera
        // dustbin K1 K2 K3".
        tree.add(tree.node("K1"), TreeView::Previous, "dustbin", "ごみ箱");
        // The tests count on open folders: Key_Up from K3 reaches K2 only while K1 is open.
        tree.expandAll();
    }

    void walksInBothDirections() {
        QCOMPARE(order(), "koji camera dustbin K1 K2 K3");
        // The way back enters the sibling before: from K3 it leads to K2, the last node below K1,
        // and not to K1 itself.
        QCOMPARE(GetPreviousNode(tree.node("K3"))->key(), "K2");
        QCOMPARE(GetPreviousNode(tree.node("camera"))->key(), "koji");
        QVERIFY(!GetPreviousNode(tree.root()) && !GetNextNode(tree.node("K3")));
        // Levels count from 1: koji is 1, K1 is 2, K2 is 3.
        QCOMPARE(GetNodeLevel(tree.node("K2")), 3);
        QVERIFY(!tree.node("k1"));
    }

    void keysAreUniqueAndFollowTheNodes() {
        // K2 lies deep in the tree and the new node would be a root, so a key is unique in the
        // whole tree and not just among siblings.
        QVERIFY_THROWS_EXCEPTION(Failure, tree.add(nullptr, TreeView::Last, "K2", ""));
        tree.setKey(tree.node("K2"), "K9");
        QVERIFY(tree.node("K9") && !tree.node("K2"));
        // Takes the renamed child along. Its key must go too, or a lookup would hand out a node
        // that is deleted.
        tree.remove(tree.node("K1"));
        QVERIFY(!tree.node("K9"));
    }

    void goesWithoutAWord() { // to a window that is half gone by then
        auto* dying = new TreeView;
        dying->select(dying->add(nullptr, TreeView::Last, "K1", "工事"));
        int told = 0;
        // Connected after select(), so that only changes during the destruction are counted.
        // Removing the current node could otherwise still signal.
        connect(dying, &TreeView::currentItemChanged, dying, [&] { ++told; });
        delete dying;
        QCOMPARE(told, 0);
    }

    void aMovedFolderStaysOpenAndSelected() {
        tree.select(tree.node("K1"));
        // A node that is taken out of a Qt tree loses its openness and its selection, so both have
        // to be put back after the move.
        tree.move(tree.node("K1"), tree.node("K3"), TreeView::Next);
        QCOMPARE(order(), "koji camera dustbin K3 K1 K2");
        QVERIFY(tree.node("K1")->isExpanded());
        QCOMPARE(tree.selectedNode(), tree.node("K1"));
        tree.move(tree.node("K1"), tree.node("K2"), TreeView::Child); // into itself
        QCOMPARE(order(), "koji camera dustbin K3 K1 K2");
    }

    void copiesWithAllBelow() {
        TreeView clip;
        // Two nodes are copied, K1 and K2. They can keep their keys because keys need to be unique
        // only within one tree.
        QCOMPARE(CopyNodeTree(&clip, nullptr, TreeView::Last, tree.node("K1"), CopyKeys), 2);
        QCOMPARE(clip.node("K2")->parentNode()->text(), "工事");
    }

    void onlyTheUserClicks() {
        tree.resize(300, 300);
        tree.show();
        QVERIFY(QTest::qWaitForWindowExposed(&tree));
        QSignalSpy clicks(&tree, &TreeView::nodeClick);
        tree.select(tree.node("K1"));
        QCOMPARE(clicks.size(), 0);
        click(tree.node("K1"));
        click(tree.node("K3"), Qt::RightButton);
        click(tree.node("K3"), Qt::RightButton); // selected already
        QTest::keyClick(&tree, Qt::Key_Up);
        // Three mouse clicks and one key make four actions, but only three are told. select() from
        // code added none.
        QCOMPARE(clicks.size(), 3);
        QCOMPARE(tree.selectedNode()->key(), "K2");

        const auto place = [this](const char* key) {
            return tree.visualItemRect(tree.node(key)).topLeft() + QPoint(5, 5);
        };
        QTest::mousePress(tree.viewport(), Qt::LeftButton, {}, place("K1")); // and the hand slips
        QTest::mouseMove(tree.viewport(), place("K3"));
        QTest::mouseRelease(tree.viewport(), Qt::LeftButton, {}, place("K3"));
        // Press and release on different nodes still make one click, and the node it names is the
        // one that ends up selected.
        QCOMPARE(clicks.size(), 4);
        QCOMPARE(clicks.last()[0].value<TreeNode*>(), tree.selectedNode());

        QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, tree.viewport()->rect().bottomRight());
        QVERIFY(tree.selectedNode()->isSelected()); // what commands would change is still marked
        // In Qt, Ctrl and a click can take the mark off a selected node, which would leave a
        // selected node that looks unselected.
        QTest::mouseClick(tree.viewport(), Qt::LeftButton, Qt::ControlModifier, place("K3"));
        QVERIFY(tree.selectedNode()->isSelected());
    }

    void aLabelCanBeRefused() {
        // Gets the text that was typed. False leaves the node with its old one.
        tree.acceptLabel = [](TreeNode*, const QString& text) { return text != "測量"; };
        for (const QString name : {"測量", "調査"}) {
            tree.startLabelEdit(tree.node("K1"));
            auto* editor = tree.findChild<QLineEdit*>();
            QVERIFY(editor);
            editor->setText(name);
            QTest::keyClick(editor, Qt::Key_Return);
            // The editor may be deleted only once events are handled. Without waiting, the second
            // round could find the first editor.
            QTRY_VERIFY(!tree.findChild<QLineEdit*>());
            QCOMPARE(tree.node("K1")->text(), name == "調査" ? "調査" : "工事");
        }
        // The tree is shared, so the check would otherwise also apply to later tests.
        tree.acceptLabel = nullptr;
    }

    // A field that is left for the editor asks the user something first.
    void aMessageLeavesTheEditorAlone() {
        QDialog window;
        auto* layout = new QVBoxLayout(&window);
        auto* field = new QLineEdit;
        auto* own = new TreeView;
        layout->addWidget(field);
        layout->addWidget(own);
        connect(field, &QLineEdit::editingFinished, &window, [&] {
            QDialog message(&window);
            // Started before exec(), which blocks. The timer fires in the event loop of the
            // message and closes it.
            QTimer::singleShot(50, &message, &QDialog::accept);
            message.exec();
        });
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        field->setFocus();
        // A line edit that loses the keyboard reports editingFinished only when its text has
        // changed, so something must be typed first.
        QTest::keyClick(field, Qt::Key_A);
        // Opening the editor takes the keyboard from the field, so the message runs its own event
        // loop in the middle of this call. The editor must outlive that.
        own->startLabelEdit(own->add(nullptr, TreeView::Last, "K1", "工事"));
        auto* editor = own->findChild<QLineEdit*>();
        QVERIFY(editor);
        editor->setText("測量");
        QTest::keyClick(editor, Qt::Key_Return);
        QTRY_COMPARE(own->node("K1")->text(), "測量");
    }
};

QTEST_MAIN(tst_TreeView)
#include "tst_TreeView.moc"
