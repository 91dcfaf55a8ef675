// The columns of a view come back in the user's order, with what he shows and how wide.
#include "WindowLook.h"
#include "frmSetCols.h"

#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTreeWidget>

using namespace mdlLX5RegView;

class tst_frmSetCols : public QObject {
    Q_OBJECT

private slots:
    void givesBackWhatTheUserMade() {
        const QList<ViewColumn> before = GetColumns(CheckView);
        frmSetCols dialog(CheckView, before);
        dialog.show();
        // click() does nothing on a disabled button, so that is checked first. A failure leaves
        // only this lambda, and the test goes on to its next line.
        const auto click = [&](const char* name) {
            auto* button = dialog.findChild<QPushButton*>(name);
            QVERIFY2(button->isEnabled(), name);
            button->click();
        };
        // The first column is the current one at the start and can't go further up.
        QVERIFY(!dialog.findChild<QPushButton*>("cmdUp")->isEnabled());
        auto* list = dialog.findChild<QTreeWidget*>("lvwList");
        // The third column goes up twice to the top and, after the dialog was accepted and shown
        // again, down once: 2, 0, 1 becomes 0, 2, 1.
        list->setCurrentItem(list->topLevelItem(2));
        click("cmdUp");
        click("cmdUp");
        click("cmdHide");
        QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
        QCOMPARE(dialog.result(), int(QDialog::Accepted));
        dialog.show();
        auto* width = dialog.findChild<QLineEdit*>("txtWidth");
        width->selectAll();
        // The field refuses the letter and takes three digits at most, so 234 remains. The old
        // width has to be selected first, or the digits would be added to it.
        QTest::keyClicks(width, "2x345");
        click("cmdDown");

        const QList<ViewColumn> after = dialog.columns();
        QCOMPARE(after.size(), before.size());
        QCOMPARE(after[0], before[0]);
        ViewColumn moved = before[2];
        moved.Size = 234;
        moved.Visible = 0;
        QCOMPARE(after[1], moved);
        QCOMPARE(after[2], before[1]);
        QCOMPARE(WindowLook::faults(dialog, "columns"), QString());
    }
};

QTEST_MAIN(tst_frmSetCols)
#include "tst_frmSetCols.moc"
