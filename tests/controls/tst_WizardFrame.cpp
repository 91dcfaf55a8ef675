// The way through a wizard: checks on leaving, work that fails or is given up, and closing at every point.
#include "Failure.h"
#include "Messages.h"
#include "ProgressWindow.h"
#include "WizardFrame.h"

#include <QApplication>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QTest>
#include <QVBoxLayout>

// Leads a WizardFrame through its pages by keys, buttons, calls and the close box. The nested
// Wizard sets up a start page, a page with a check, a run page and a finish page, so that a test
// only brings the work; other tests fill a bare frame with pages and callbacks of their own. The
// work returns an Outcome, which the frame keeps and which tells success from failure on the
// finish page. Where questions may come up, a Messages::Answers object replies for the user as
// long as it lives.
class tst_WizardFrame : public QObject {
    Q_OBJECT

    // A wizard of three pages whose work is the test's.
    struct Wizard : WizardFrame {
        // Read anew at each attempt to leave "saveto", so a test can switch the check while the
        // wizard is open.
        bool valid = true;
        // Set by the callback of the finish page, which shows that the wizard was completed and
        // not merely closed.
        bool finished = false;

        // The work is copied into the run page's function, since the parameter is gone by the time
        // the page is reached. It is handed the wizard itself, so that it can press buttons while
        // it runs.
        explicit Wizard(std::function<Outcome(Wizard&)> work) : WizardFrame("作成ウィザード") {
            addPage({"start", "開始", {}, nullptr, Outer});
            addPage({"saveto", "保存先", {}, nullptr, Inner, {}, [this] { return valid; }});
            addRunPage({"progress", "作成"}, "作成しています。", [this, work] { return work(*this); });
            addFinishPage({"finish", "終了"}, [this] { finished = true; });
            show();
        }
        QPushButton* button(const char* name) const { return findChild<QPushButton*>(name); }
    };

private slots:
    void staysUntilThePageIsRight() {
        Wizard wizard([](Wizard&) { return WizardFrame::Outcome{true, "正常"}; });
        QVERIFY(!wizard.button("cmdBack")->isVisible());
        // Enter on a page counts as Next and leads from "start" to "saveto".
        QTest::keyClick(&wizard, Qt::Key_Return);
        QCOMPARE(wizard.currentPage(), "saveto");
        wizard.valid = false;
        wizard.goNext();
        QCOMPARE(wizard.currentPage(), "saveto");
        wizard.valid = true;
        // Passes the check and reaches the run page, which goes on to "finish" by itself once the
        // work has returned. Hence the waiting comparison.
        wizard.goNext();
        QTRY_COMPARE(wizard.currentPage(), "finish");
        // On the last page the cancel button is the one that completes the wizard, so its caption
        // changes.
        QCOMPARE(wizard.button("cmdCancel")->text(), "完了(&F)");
        QVERIFY(wizard.outcome().succeeded);

        QTest::keyClick(&wizard, Qt::Key_Return);
        QVERIFY(wizard.finished && !wizard.isVisible());
        QCOMPARE(wizard.QDialog::result(), int(QDialog::Accepted));
    }

    // Also where a choice has the same letter: the user has made his.
    void theKeyOfNextOnlyGoesOn() {
        WizardFrame wizard("作成");
        auto* page = new QWidget;
        auto* choices = new QVBoxLayout(page);
        // Has the same Alt+N as the Next button. Qt treats a letter used twice as ambiguous and
        // would press neither of them by itself.
        auto* optWhole = new QRadioButton("データを分割しない(&N)");
        auto* optDivide = new QRadioButton("データを分割して保存する(&Y)");
        choices->addWidget(optWhole);
        choices->addWidget(optDivide);
        optDivide->setChecked(true);
        wizard.addPage({"division", "分割", {}, page});
        wizard.addPage({"next", "次"});
        wizard.show();
        // Shortcuts and keyboard focus work only in an active window.
        QVERIFY(QTest::qWaitForWindowActive(&wizard));
        QTest::keyClick(&wizard, Qt::Key_N, Qt::AltModifier);
        QTRY_COMPARE(wizard.currentPage(), "next");
        QVERIFY(optDivide->isChecked());
    }

    // The button for the choice has the keyboard, then Next. Enter never gives up.
    void enterGoesOnAfterAChoice() {
        const Messages::Answers user([](const Messages::Message& message) {
            // No question is expected here. QFAIL returns without a value, which a function with a
            // result can't do, so it sits in a lambda of its own.
            [&] { QFAIL(qPrintable(message.text)); }();
            return QMessageBox::No;
        });
        int choices = 0;
        WizardFrame wizard("復元");
        auto* page = new QWidget;
        auto* cmdSelect = new QPushButton("選択(&S)...", page);
        // Keeps Enter from pressing this button while it has the keyboard. Space still does.
        cmdSelect->setAutoDefault(false);
        connect(cmdSelect, &QPushButton::clicked, page, [&] {
            ++choices;
            wizard.setNextEnabled(true);
            WizardFrame::offerNext(page);
        });
        wizard.addPage({.key = "start", .title = "開始"});
        wizard.addPage({.key = "select", .title = "選択", .content = page, .entered = [&] {
                            // Decided at each entry: Next stays off until something has been
                            // chosen.
                            wizard.setNextEnabled(choices > 0);
                        }});
        wizard.addRunPage({.key = "progress", .title = "復元"}, "復元しています。", [&] {
            // Presses Enter in the middle of the work, wherever the keyboard is then. If that
            // reached the cancel button, the question would fail the test.
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
            return WizardFrame::Outcome{wizard.step(0.5), {}};
        });
        wizard.addFinishPage({.key = "finish", .title = "終了"});
        wizard.show();
        QVERIFY(QTest::qWaitForWindowActive(&wizard));
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QCOMPARE(wizard.currentPage(), "select");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return); // nothing is chosen yet
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTRY_COMPARE(wizard.currentPage(), "finish");
        // Only Space chose. The Enter before it neither pressed the button nor went on, and the
        // one after it went to Next.
        QCOMPARE(choices, 1);
        QVERIFY(wizard.outcome().succeeded);
    }

    void theCloseBoxEndsItLikeTheButton() {
        Wizard wizard([](Wizard&) { return WizardFrame::Outcome{true, {}}; });
        wizard.setQuestions("終了しますか?", {}, QMessageBox::No);
        int questions = 0;
        const Messages::Answers user([&](const Messages::Message& message) {
            ++questions;
            // Replies as Enter would. Here that is No, so the wizard stays open after the first
            // close.
            return message.preselected; // Enter
        });
        wizard.QWidget::close();
        QVERIFY(wizard.isVisible() && questions == 1);
        wizard.goTo("finish");
        wizard.QWidget::close();
        // On the last page the close box completes the wizard: the callback runs and the count of
        // questions stays at 1.
        QVERIFY(wizard.finished && !wizard.isVisible() && questions == 1);
    }

    void comesBackAsItWas() {
        int entered = 0;
        WizardFrame wizard("作成ウィザード");
        wizard.addPage({.key = "start", .title = "開始", .entered = [&] { ++entered; }});
        wizard.show();
        QCOMPARE(entered, 1);
        QShowEvent restored; // from the task bar
        // Events from the window system are marked as spontaneous. That is what sets a restored
        // window apart from one that is shown by code.
        QSpontaneKeyEvent::setSpontaneous(&restored);
        // sendEvent() would clear the mark, so the event goes through notify().
        qApp->notify(&wizard, &restored);
        QCOMPARE(entered, 1);
    }

    // Whatever a page does while it opens.
    void oneStepAtATime() {
        bool left = false;
        WizardFrame wizard("作成ウィザード");
        wizard.addPage({.key = "start", .title = "開始"});
        wizard.addPage({.key = "select",
                        .title = "選択",
                        .entered =
                            [&] {
                                // Both calls come while the page is still being entered and must
                                // do nothing. A step taken here would ask "leaving" and set left.
                                wizard.goNext();
                                wizard.goBack();
                            },
                        .leaving = [&] { return left = true; }});
        wizard.addPage({.key = "saveto", .title = "保存先"});
        wizard.goNext();
        QVERIFY(!left);
        QCOMPARE(wizard.currentPage(), "select");
        // Once the page is open, steps count again: "leaving" assigns true, which is also its
        // answer, and the wizard moves on.
        wizard.goNext();
        QCOMPARE(wizard.currentPage(), "saveto");
    }

    void aFailureIsToldAsOne() {
        // The result type is spelled out because a lambda that only throws would otherwise return
        // void.
        Wizard wizard(
            [](Wizard&) -> WizardFrame::Outcome { throw Failure(Failure::DiskFull, "空きがありません"); });
        wizard.goTo("progress");
        QTRY_COMPARE(wizard.currentPage(), "finish");
        QVERIFY(!wizard.outcome().succeeded);
        // The text of the exception reaches the finish page unchanged.
        QCOMPARE(wizard.findChild<QPlainTextEdit*>()->toPlainText(), "空きがありません");
    }

    // After No the work runs to its end. After Yes the cancel button still leads to the finish
    // page, while the close box closes the window.
    void theWorkIsGivenUpOnlyAfterYes_data() {
        QTest::addColumn<QMessageBox::StandardButton>("answer");
        QTest::addColumn<bool>("byClosing");
        QTest::addColumn<QString>("endsOn"); // empty: closed

        QTest::newRow("cancel, no") << QMessageBox::No << false << "finish";
        QTest::newRow("cancel, yes") << QMessageBox::Yes << false << "finish";
        QTest::newRow("close, no") << QMessageBox::No << true << "finish";
        QTest::newRow("close, yes") << QMessageBox::Yes << true << "";
    }

    void theWorkIsGivenUpOnlyAfterYes() {
        QFETCH(QMessageBox::StandardButton, answer);
        QFETCH(bool, byClosing);
        QFETCH(QString, endsOn);
        int questions = 0;
        const Messages::Answers user([&](const Messages::Message& message) {
            ++questions;
            // No is preselected, so a hasty Enter doesn't throw the work away.
            [&] { QCOMPARE(message.preselected, QMessageBox::No); }();
            return answer;
        });
        bool closedTooEarly = false;
        Wizard wizard([&](Wizard& self) {
            if (byClosing)
                self.QWidget::close();
            else
                self.button("cmdCancel")->click();
            // Taken right after the answer. Even after Yes the window must stay until the work has
            // returned, because the work runs inside it.
            closedTooEarly = !self.isVisible();
            // step() returns false once the user has said Yes, which makes the outcome a failure.
            return WizardFrame::Outcome{self.step(0.5), {}};
        });
        wizard.goTo("progress");
        if (endsOn.isEmpty())
            QTRY_VERIFY(!wizard.isVisible());
        else
            QTRY_COMPARE(wizard.currentPage(), endsOn);
        QVERIFY(!closedTooEarly);
        QCOMPARE(questions, 1);
        QCOMPARE(wizard.outcome().succeeded, answer == QMessageBox::No);
    }

    void progressEndsAfterYes() {
        // One answer for each reject(), in this order. A third question would find the list empty.
        QList<QMessageBox::StandardButton> answers{QMessageBox::No, QMessageBox::Yes};
        const Messages::Answers user([&](const Messages::Message& message) {
            [&] { QCOMPARE(message.preselected, QMessageBox::No); }();
            return answers.takeFirst();
        });
        ProgressWindow window(nullptr, "取り込み", "取り込みを中止しますか？");
        window.reject();
        QVERIFY(window.step(0.1, "1"));
        window.reject();
        // Yes doesn't interrupt anything by itself: the caller learns of it from the next step()
        // and has to stop there.
        QVERIFY(!window.step(0.2, "2"));
    }
};

QTEST_MAIN(tst_WizardFrame)
#include "tst_WizardFrame.moc"
