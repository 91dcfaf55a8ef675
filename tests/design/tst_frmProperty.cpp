// The property window: what is typed goes to the objects for which it was meant, and a refused value can be
// mended.
#include "FlexGrid.h"
#include "frmProperty.h"

#include <QLineEdit>
#include <QTest>

class tst_frmProperty : public QObject {
    Q_OBJECT

private slots:
    void edits() {
        QString name = "一", taken;
        const auto set = [&](const QString& text) {
            if (text.isEmpty()) return false;
            taken = name + text;
            return true;
        };
        QWidget owner;
        QLineEdit other(&owner);
        owner.show();
        frmProperty window(&owner, "Test", [&]() -> PropertyPage {
            return {"題",
                    {{"名前", name, set}, {"高さ", "1"}, {"方向", "0 - 縦", set, {"0 - 縦", "1 - 横"}}}};
        });
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        auto* grid = window.findChild<FlexGrid*>("faProperty");
        QCOMPARE(window.windowTitle(), "題");
        const auto click = [&](int row) {
            QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, grid->cellRect(row, 1).center());
            QTest::qWait(1);
        };
        const auto type = [&](const QString& text) {
            QTest::keyClick(grid->editor(), Qt::Key_A, Qt::ControlModifier);
            QTest::keyClick(grid->editor(), Qt::Key_Delete);
            QTest::keyClicks(grid->editor(), text);
        };

        click(0);
        QVERIFY(!grid->isEditing());
        click(0);
        QVERIFY(grid->isEditing());
        type("");
        QTest::keyClick(grid->editor(), Qt::Key_Return);
        QVERIFY(grid->isEditing()); // refused
        type("two");
        QTest::keyClick(grid->editor(), Qt::Key_Return);
        QVERIFY(!grid->isEditing());
        QCOMPARE(taken, "一two");

        click(1);
        click(1);
        QVERIFY(!grid->isEditing()); // it is only shown

        // Another window comes forward: the value still goes to the old selection.
        click(0);
        click(0);
        type("three");
        other.setFocus();
        owner.activateWindow();
        QTRY_COMPARE(taken, "一three");
        name = "別";
        window.ShowProperty();
        QTRY_COMPARE(grid->text(0, 1), "別");
    }
};

QTEST_MAIN(tst_frmProperty)
#include "tst_frmProperty.moc"
