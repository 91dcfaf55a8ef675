// Commands run in the order in which they were given, and look the same in every place where they stand.
#include "CommandBars.h"

#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QTest>
#include <QToolBar>

class tst_CommandBars : public QObject {
    Q_OBJECT

    QMainWindow window;
    CommandBars* bars = nullptr;

private slots:
    void init() {
        delete bars;
        window.menuBar()->clear();
        bars = new CommandBars(&window,
                               {{"FILE", "ファイル(&F)"},
                                {"NEW", "新規作成(&N)... ", "新しく工事を作成します", "new", "Ctrl+N"},
                                {"OPEN", "工事一覧(&O)..."},
                                {"SEND", "送る"},
                                {"MAIL", "メール"},
                                {"ONE", "&1 枚表示", {}, {}, {}, CommandBars::Toggle, "size"},
                                {"TWO", "&2 分割表示", {}, {}, {}, CommandBars::Toggle, "size"}},
                               {{"FILE", "NEW OPEN - SEND"}, {"SEND", "MAIL"}});
    }

    // Also while the program is busy, and hears of the next key before it comes to anything else.
    void eachCommandRunsBeforeTheNextKey() {
        bars->fillMenuBar(window.menuBar(), "FILE");
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QStringList done;
        connect(bars, &CommandBars::run, this, [&](const QString& id) { done << id; });
        // What enables a command is found out late, or just in time.
        bars->setEnabled("NEW", false);
        connect(bars, &CommandBars::coming, this, [&] { bars->setEnabled("NEW", done.size() != 2); });
        bars->click("OPEN");
        QTest::keyClick(&window, Qt::Key_N, Qt::ControlModifier);
        QTest::keyClick(&window, Qt::Key_N, Qt::ControlModifier); // disabled now
        bars->click("NEW");
        bars->click("SEND"); // a submenu
        bars->click("missing");
        QCOMPARE(done, (QStringList{"OPEN", "NEW"}));
    }

    // Else it would go on after the key is let go.
    void whatAHeldKeyRepeatsDuringItsCommandIsPassedOver() {
        int runs = 0;
        connect(bars, &CommandBars::run, this, [&] {
            ++runs;
            QTest::qSleep(20);
        });
        const auto press = [this](bool isRepeated) {
            QKeyEvent key(QEvent::ShortcutOverride, Qt::Key_N, Qt::ControlModifier, {}, isRepeated);
            QCoreApplication::sendEvent(&window, &key);
            bars->click("NEW");
        };
        press(false);
        press(false); // the user means each of them
        QCOMPARE(runs, 2);
        for (int i = 0; i < 9; ++i)
            press(true);
        QCOMPARE(runs, 2);
        QTest::qWait(30); // still held
        press(true);
        QCOMPARE(runs, 3);
    }

    void stateIsTheSameEverywhere() {
        QToolBar* tools = bars->addToolBar("表示", "NEW - ONE TWO");
        bars->fillMenuBar(window.menuBar(), "FILE");
        QCOMPARE(window.menuBar()->actions().constFirst()->menu()->actions().size(), 4);
        QCOMPARE(tools->actions().size(), 4);
        QCOMPARE(bars->action("NEW")->iconText(), "新規作成");
        QCOMPARE(bars->action("ONE")->iconText(), "1 枚表示");

        bars->setCaption("NEW", "工事情報(&K)...");
        QCOMPARE(tools->actions().constFirst()->iconText(), "工事情報");
        bars->enable("NEW OPEN missing", false);
        QVERIFY(!tools->actions().constFirst()->isEnabled());
    }

    void togglesOfOneGroupReleaseEachOther() {
        bars->setPressed("ONE", true);
        bars->setPressed("TWO", true);
        QVERIFY(!bars->isPressed("ONE") && bars->isPressed("TWO"));
        bars->setPressed("TWO", false);
        QVERIFY(!bars->isPressed("ONE") && !bars->isPressed("TWO"));
    }
};

QTEST_MAIN(tst_CommandBars)
#include "tst_CommandBars.moc"
