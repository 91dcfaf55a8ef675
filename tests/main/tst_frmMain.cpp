// The main window without a job.
#include "FolderPane.h"
#include "basRegCtrlEx.h"
#include "frmMain.h"

#include <QRegularExpression>
#include <QTest>

class tst_frmMain : public QObject {
    Q_OBJECT

private slots:
    void onlyFinishedCommandsCanBeChosen() {
        QTest::failOnWarning(QRegularExpression(".")); // an id in a menu without its command
        const frmMain window;
        QVERIFY(window.atbMain->isEnabled("IDM_QUIT"));
        QVERIFY(window.atbMain->isEnabled("IDM_VERSION"));
        QVERIFY(!window.atbMain->isEnabled("EDIT_REDO"));
    }

    void aCommandRunsItsHandlerFromEveryMenu() {
        frmMain window;
        QString ran;
        window.handle("EDIT_SELALL", [&] { ran += "all "; });
        window.handle(
            "EDIT_DELETE", [&] { ran += "folder "; }, window.folders); // the pane used last
        window.handle(
            "EDIT_DELETE", [&] { ran += "photo "; }, &window);
        for (const char* id : {"EDIT_SELALL", "EDIT_SELALLB", "EDIT_DELETE", "EDIT_REDO"})
            window.run(id);
        QCOMPARE(ran, "all all folder ");

        const JobSession::Busy busy(window.session);
        window.run("EDIT_SELALL");
        QVERIFY(!window.close());
        QCOMPARE(ran, "all all folder ");
    }

    void thePlaceIsKept() {
        {
            frmMain window;
            QVERIFY(window.isMaximized());
            window.showNormal();
            window.move(60, 40);
            window.resize(700, 500);
            window.atbMain->click("IDM_QUIT");
            QTRY_VERIFY(!window.isVisible());
        }
        QCOMPARE(basRegCtrlEx::GetAppSettingLong("Common", "State", 2), 0);
        const frmMain again;
        QCOMPARE(QRect(again.pos(), again.size()), QRect(60, 40, 700, 500));
    }
};

QTEST_MAIN(tst_frmMain)
#include "tst_frmMain.moc"
