// The way from a job to its labels: the main window waits for the designer, and comes back with it.
#include "CommandBars.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "SampleJob.h"
#include "frmMain.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QTest>
#include <QTimer>

// Fills a sample job, opens it in the main window and starts label printing from its toolbar
// twice, ending once at the designer and once at the main window. While the designer is up, the
// main window has to be disabled and its session busy. A refused close must leave designer and job
// as they are. A timer answers the layout dialog, so the test goes on even if the click on the
// command blocks in it.
class tst_LabelCommands : public QObject {
    Q_OBJECT

private:
    // Looked up afresh at each call, so a hidden or closed designer gives null and no pointer
    // outlives its window.
    static QWidget* designer() {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->objectName() == u"frmDesign" && window->isVisible()) return window;
        return nullptr;
    }

private slots:
    void theMainWindowWaits() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        SampleJob job;
        job.fill();
        job.close();
        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        QVERIFY(main.atbMain->isEnabled("TOOL_LABELPRINT"));

        QTimer chooses;
        connect(&chooses, &QTimer::timeout, this, [] {
            QWidget* dialog = QApplication::activeModalWidget();
            if (dialog && dialog->objectName() == u"frmSelectLayout")
                QMetaObject::invokeMethod(dialog->findChild<QWidget*>("cmdEdit"), "click");
        });
        // Keeps ticking through both rounds, since each click on the command brings the dialog up
        // again.
        chooses.start(20);
        QMessageBox::StandardButton answer = QMessageBox::Cancel;
        // Takes the answer by reference: what is assigned further down decides the next question.
        const Messages::Answers answers([&](const Messages::Message&) { return answer; });
        for (const bool closesMain : {false, true}) {
            main.atbMain->click("TOOL_LABELPRINT");
            QTRY_VERIFY(designer() && designer()->windowTitle().contains("デザイン"));
            QVERIFY(!main.isEnabled() && main.session.isBusy());

            // Something is changed, and the user thinks better of closing.
            auto* bars = designer()->findChild<CommandBars*>();
            bars->click("IDM_MNUEDITALL");
            QTest::qWait(10);
            bars->click("IDM_MNUEDITDEL");
            QTest::qWait(10);
            answer = QMessageBox::Cancel;
            QVERIFY(!main.close());
            QVERIFY(designer() && main.session.isOpen());
            answer = QMessageBox::No;
            // Closing the main window has to take the designer and the job with it; closing the
            // designer leaves the job open.
            QWidget* closed = closesMain ? &main : designer();
            QVERIFY(closed->close());
            QTRY_VERIFY(!designer() && main.isEnabled() && !main.session.isBusy());
            QCOMPARE(main.session.isOpen(), !closesMain);
        }
    }
};

QTEST_MAIN(tst_LabelCommands)
#include "tst_LabelCommands.moc"
