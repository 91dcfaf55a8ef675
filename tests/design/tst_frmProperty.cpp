// The property window: what is typed goes to the objects for which it was meant, and a refused value can be
// mended.
#include "Failure.h"
#include "FlexGrid.h"
#include "Messages.h"
#include "frmProperty.h"

#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QMenuBar>
#include <QSignalSpy>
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
                    {{"名前", name, set},
                     {"高さ", "1"},
                     {"方向", "0 - 縦", set, {"0 - 縦", "1 - 横"}},
                     {.caption = "図", .value = "", .button = [] {}}}};
        });
        QSignalSpy readOnly(&window, &frmProperty::readOnlyChosen);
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

        for (const int row : {1, 3}) { // one is only shown, the other has its button
            click(row);
            click(row);
            QVERIFY(!grid->isEditing());
        }
        QCOMPARE(readOnly.size(), 1);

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

    // No key changes a value outside its editor, and a list takes only what it offers.
    void keys() {
        QStringList taken;
        const auto set = [&](const QString& text) {
            if (text == "9") throw Failure(Failure::Overflow, "多すぎます。");
            taken << text;
            return true;
        };
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        QWidget owner;
        frmProperty window(&owner, "Test", [&]() -> PropertyPage {
            return {
                "題",
                {{"サイズ", "2 - B5", set, {"0 - A3", "1 - A4", "2 - B5", "4 - B4"}}, {"番号", "1", set}}};
        });
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        auto* grid = window.findChild<FlexGrid*>("faProperty");
        const auto type = [&](const QString& text) {
            for (const QChar letter : text)
                QTest::keyClick(grid->isEditing() ? grid->editor() : grid, letter.toLatin1());
            QTest::keyClick(grid->editor(), Qt::Key_Return);
        };

        grid->setCurrentCell(0, 1);
        for (const auto& [key, modifier] : {std::pair(Qt::Key_Delete, Qt::NoModifier),
                                            {Qt::Key_Backspace, Qt::NoModifier},
                                            {Qt::Key_X, Qt::ControlModifier}})
            QTest::keyClick(grid, key, modifier);
        QTest::keyClick(grid, Qt::Key_A, Qt::ControlModifier); // of the value, not of the objects
        QVERIFY(grid->isEditing());
        type("x");
        QCOMPARE(taken, QStringList());
        grid->setCurrentCell(0, 1);
        type("A4");
        QCOMPARE(taken, QStringList("1 - A4"));

        // The value that is shown can be given to others that are selected; looking at it changes nothing.
        QTRY_COMPARE(grid->text(0, 1), "2 - B5");
        taken.clear();
        const auto open = [&](int row) {
            grid->setCurrentCell(row, 1);
            return grid->startEdit();
        };
        for (const int row : {0, 1}) {
            QVERIFY(open(row));
            QVERIFY(grid->endEdit());
        }
        QCOMPARE(taken, QStringList());
        QVERIFY(open(0));
        QTest::keyClick(static_cast<QComboBox*>(grid->editor())->view(), Qt::Key_Return); // in the list
        grid->setCurrentCell(1, 1);
        type("1");
        QCOMPARE(taken, QStringList({"2 - B5", "1"}));

        // A value that fails is refused like any other.
        grid->setCurrentCell(1, 1);
        type("9");
        QVERIFY(grid->isEditing());
        QCOMPARE(told.size(), 1);
        type("8");
        QCOMPARE(taken.last(), "8");
    }

    // It may say that the boxes on the sheet are in the way: they have to be moved first.
    void aRefusalIsToldOnce() {
        QWidget owner;
        QLineEdit other(&owner); // what the user clicks
        other.setFocus();
        owner.show();
        int told = 0;
        frmProperty window(&owner, "Test", [&]() -> PropertyPage {
            return {"題", {{"幅", "11", [&](const QString&) { return ++told, false; }}}};
        });
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        auto* grid = window.findChild<FlexGrid*>("faProperty");
        for (int time = 1; time <= 2; ++time) {
            grid->setCurrentCell(0, 1);
            grid->setFocus();
            QTest::keyClick(grid, Qt::Key_5);
            owner.activateWindow();
            QTRY_COMPARE(told, time);
            QTRY_VERIFY(window.isActiveWindow()); // he is back in the editor
            QVERIFY(grid->isEditing());
            owner.activateWindow();
            QTRY_VERIFY(!grid->isEditing());
            QCOMPARE(told, time);
            QCOMPARE(grid->text(0, 1), "11");
            window.activateWindow();
            QVERIFY(QTest::qWaitForWindowActive(&window));
            QTest::qWait(20); // until the values are read again
        }
    }

    // Neither a command nor the closed window leaves an editor behind, and a menu that opens ends none.
    void whatWasRefusedIsGivenUp() {
        QWidget owner;
        QMenuBar menus(&owner);
        int asked = 0;
        frmProperty window(&owner, "Test", [&]() -> PropertyPage {
            return {"題", {{"幅", "11", [&](const QString&) { return ++asked, false; }}}};
        });
        auto* grid = window.findChild<FlexGrid*>("faProperty");
        const auto type = [&] {
            window.show();
            window.activateWindow();
            QVERIFY(QTest::qWaitForWindowActive(&window));
            grid->setCurrentCell(0, 1);
            QTest::keyClick(grid, Qt::Key_5);
        };
        type();
        emit qApp->focusChanged(grid->editor(), &menus);
        QVERIFY(grid->isEditing());
        QCOMPARE(asked, 0);
        window.take();
        QVERIFY(!grid->isEditing());
        type();
        window.hide();
        QVERIFY(!grid->isEditing());
        QCOMPARE(asked, 2);
    }

    // Copy and paste mean the chosen value, though the designer has the same keys for what lies on its sheet.
    void clipboard() {
        QString value = "1.5";
        QWidget owner;
        QStringList run;
        for (const QKeySequence::StandardKey key :
             {QKeySequence::Copy, QKeySequence::Cut, QKeySequence::Paste}) {
            auto* action = new QAction(&owner);
            action->setShortcut(key);
            connect(action, &QAction::triggered, this, [&, action] { run << action->shortcut().toString(); });
            owner.addAction(action);
        }
        owner.show();
        frmProperty window(&owner, "Test", [&]() -> PropertyPage {
            return {"題", {{"幅", value, [&](const QString& text) {
                                value = text;
                                return true;
                            }}}};
        });
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        auto* grid = window.findChild<FlexGrid*>("faProperty");
        grid->setFocus();
        const auto press = [&](Qt::Key key) { QTest::keyClick(grid, key, Qt::ControlModifier); };
        press(Qt::Key_C);
        QCOMPARE(run, QStringList("Ctrl+C")); // no value is chosen yet

        grid->setCurrentCell(0, 1);
        press(Qt::Key_C);
        QCOMPARE(QGuiApplication::clipboard()->text(), "1.5");
        press(Qt::Key_X);
        QGuiApplication::clipboard()->setText("2.5");
        press(Qt::Key_V);
        QVERIFY(grid->isEditing());
        QCOMPARE(value, "1.5"); // until the user has seen it
        QTest::keyClick(grid->editor(), Qt::Key_Return);
        QCOMPARE(value, "2.5");
        QCOMPARE(run.size(), 1);
    }
};

QTEST_MAIN(tst_frmProperty)
#include "tst_frmProperty.moc"
