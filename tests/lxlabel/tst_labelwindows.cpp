// The label designer and its dialogs: no text is cut, no control out of its place. KEEP_PICTURES=FOLDER
// leaves a picture of each window there: look at them.
#include "FieldWalk.h"
#include "LabelDesigner.h"
#include "ProgramTest.h"
#include "WindowLook.h"

#include <QPointer>
#include <QTabWidget>

// Opens windows of the label designer by their commands, checks how they look and then walks
// through their fields. A row of data gives the command, the tab and the step that leads on, and a
// lambda named visit uses them to reach the window and hand it to whatever function it is given.
// The look check and the field walk both go through visit, so each gets a window that was opened
// afresh. A timer started before the command does the work, because a modal window may hold the
// command until it is closed.
class tst_labelwindows : public QObject {
    Q_OBJECT

private slots:
    void everyWindow_data() {
        QTest::addColumn<QString>("command"); // by which the designer opens it
        QTest::addColumn<int>("tab");
        QTest::addColumn<QString>("next"); // what leads on to the window that is meant
        QTest::addColumn<FieldWalk::Keeps>("keeps");
        using enum FieldWalk::Keeps;
        QTest::newRow("label designer") << "" << 0 << "" << Some;
        QTest::newRow("label layouts") << "IDM_MNUFILEOPEN" << 0 << "" << All;
        QTest::newRow("label new layout") << "IDM_MNUFILENEW" << 0 << "" << Nothing;
        QTest::newRow("label positions") << "IDM_MNUFILEPRTPOS" << 0 << "" << All;
        QTest::newRow("label preview") << "IDM_MNUFILEPREV" << 0 << "" << All;
        QTest::newRow("label properties") << "IDM_MNUVIEWPRO" << 0 << "" << All;
        QTest::newRow("label background") << "IDM_MNUFMTPIC" << 0 << "" << All;
        QTest::newRow("label page setup") << "IDM_MNUFILEPREV" << 0 << "PageSet" << All;
        QTest::newRow("label import") << "IDM_MNUFILEREFER" << 0 << "accept" << All;
        for (int tab = 0; tab < 4; ++tab)
            QTest::addRow("label data %d", tab + 1) << "IDM_MNUTOOLKOJI" << tab << "" << All;
        for (int tab = 0; tab < 2; ++tab)
            QTest::addRow("label options %d", tab + 1) << "IDM_MNUTOOLOPT" << tab << "" << All;
    }
    void everyWindow() {
        QFETCH(QString, command);
        QFETCH(int, tab);
        QFETCH(QString, next);
        QFETCH(FieldWalk::Keeps, keeps);
        LabelDesigner designer;
        QString found;
        const QPoint sheet(5, 5);
        QPoint place(100, 70); // of a label
        // Can be called again and again, as the field walk does: it opens the designer if it is
        // gone and brings it to the same size and selection each time.
        const auto visit = [&](const FieldWalk::User& user) {
            if (!LabelDesigner::window()) designer.open();
            LabelDesigner::window()->showNormal();
            LabelDesigner::window()->resize(1366, 740);
            for (const QPoint& at : {sheet, place}) // a second click on a label would open its text
                QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, {}, at);

            // Without a further step the first window is the one that is meant; otherwise the
            // timer has to wait until that step was taken.
            bool isLedOn = next.isEmpty(), isSeen = false;
            QPointer<QWidget> before;
            if (!isLedOn)
                LabelDesigner::whenOpen("", [&](QWidget& first) {
                    isLedOn = true;
                    before = &first;
                    // The same column holds two kinds of step: a command where the window has
                    // command bars, otherwise the name of a method called on the window.
                    if (auto* commands = first.findChild<CommandBars*>())
                        commands->click(next);
                    else
                        QMetaObject::invokeMethod(&first, qPrintable(next));
                });
            QTimer eye;
            connect(&eye, &QTimer::timeout, this, [&] {
                QPointer<QWidget> shown = QApplication::activeModalWidget();
                // A tool window isn't modal, so it is looked for among the visible top-level
                // windows, but only while no modal one is there.
                for (QWidget* window : QApplication::topLevelWidgets())
                    if (!shown && window->isVisible() && window->windowType() == Qt::Tool) shown = window;
                if (command.isEmpty()) shown = LabelDesigner::window();
                if (!shown || !isLedOn || shown == before) return; // it is still to come
                // Stopped before the window is used, or a tick while user runs would start it a
                // second time.
                eye.stop();
                if (auto* tabs = shown->findChild<QTabWidget*>()) tabs->setCurrentIndex(tab);
                user(*shown);
                isSeen = true;
                if (!command.isEmpty() && shown) shown->close();
                // With a step in between, the first window is still open below, as the preview is
                // under the page setup.
                if (QWidget* below = QApplication::activeModalWidget()) below->close();
            });
            eye.start(20);
            if (!command.isEmpty()) LabelDesigner::run(command);
            QTRY_VERIFY_WITH_TIMEOUT(isSeen, 60000);
        };
        visit([&](QWidget& window) { found = WindowLook::faults(window, QTest::currentDataTag()); });
        QCOMPARE(found, QString());
        if (tab == 0) QCOMPARE(FieldWalk::faults(visit, keeps), QString()); // of all tabs
        place = sheet;                                                      // which has other properties
        if (command == u"IDM_MNUVIEWPRO") QCOMPARE(FieldWalk::faults(visit), QString());
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_labelwindows>(count, arguments);
}
#include "tst_labelwindows.moc"
