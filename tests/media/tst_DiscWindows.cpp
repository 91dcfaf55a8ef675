// A user who is asked for discs in the middle of a wizard's work: he may name another folder, and giving up
// is asked about before the work ends.
#include "DiscWindows.h"
#include "Messages.h"
#include "WizardFrame.h"
#include "frmReplaceDisk.h"

#include <QTest>
#include <QTimer>

// Runs a wizard whose work asks for decisions and discs, and plays the user from two queues: a
// timer serves the disc prompts from folders, and the message handler takes its replies from
// answers. Both are used up strictly in order, so the calls in the run page must match them.
class tst_DiscWindows : public QObject {
    Q_OBJECT

private slots:
    void asksForDiscs() {
        QStringList folders{"/media/2/", "", ""}; // empty: Cancel
        QTimer hand;
        // The timer repeats because several prompts open during one run; a tick without a prompt
        // takes nothing from the queue.
        connect(&hand, &QTimer::timeout, this, [&] {
            auto* prompt = qobject_cast<frmReplaceDisk*>(QApplication::activeModalWidget());
            if (!prompt) return;
            const QString folder = folders.takeFirst();
            if (folder.isEmpty()) return prompt->reject();
            prompt->setPath(folder);
            prompt->accept();
        });
        hand.start(5);
        // Abort and No make the first decision Retry, and Ignore is the second. The last No and
        // Yes follow the two cancelled prompts for the third disc: No brings the prompt back, Yes
        // gives up.
        QList<QMessageBox::StandardButton> answers{QMessageBox::Abort, QMessageBox::No, QMessageBox::Ignore,
                                                   QMessageBox::No, QMessageBox::Yes};
        const Messages::Answers user([&](const Messages::Message&) { return answers.takeFirst(); });

        using Answer = DiscPrompts::Answer;
        QString folder = "/media/1";
        QList<Answer> decided;
        QList<bool> inserted;
        WizardFrame wizard("作成ウィザード");
        wizard.addPage({.key = "start", .title = "開始"});
        wizard.addRunPage({"progress", "作成"}, "作成しています。", [&] {
            DiscWindows prompts(wizard);
            // The operands of << are evaluated from left to right since C++17, which the order of
            // the answers relies on.
            decided << prompts.decide("空き容量が足りません。", false) // thinks better of giving up
                    << prompts.decide("空き容量が足りません。", false);
            inserted << prompts.insertDisc("2枚目", DiscPrompts::Use::Write, folder)
                     << prompts.insertDisc("3枚目", DiscPrompts::Use::Write, folder);
            // Passes the cancelled state on as the result, so that the test can check below that
            // giving up reached the wizard.
            return WizardFrame::Outcome{wizard.isCancelled(), {}};
        });
        wizard.addFinishPage({"finish", "終了"});
        wizard.show();
        wizard.goNext();
        QTRY_COMPARE(wizard.currentPage(), "finish");
        QCOMPARE(decided, (QList<Answer>{Answer::Retry, Answer::Ignore}));
        QCOMPARE(inserted, (QList<bool>{true, false}));
        // The accepted prompt changed the folder; the cancelled one left it alone.
        QCOMPARE(folder, "/media/2");
        QVERIFY(wizard.outcome().succeeded);
        QVERIFY(answers.isEmpty() && folders.isEmpty());
    }
};

QTEST_MAIN(tst_DiscWindows)
#include "tst_DiscWindows.moc"
