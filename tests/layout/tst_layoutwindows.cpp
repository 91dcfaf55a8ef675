// The layout editor and its dialogs: no text is cut, no control out of its place. KEEP_PICTURES=FOLDER leaves
// a picture of each window there: look at them.
#include "FieldWalk.h"
#include "InstallFolder.h"
#include "LayoutEditor.h"
#include "ProgramTest.h"
#include "WindowLook.h"
#include "mdlLX6App.h"

#include <QPointer>
#include <QTimer>

// Opens the editor and the windows reached from it, one for each row, and has WindowLook check
// their looks and FieldWalk their fields. Both go through the visit function, which brings the
// editor into a known state, opens the window and hands it to the callback. As a modal window
// blocks the command that opens it, a timer started beforehand does the finding and the handing
// over.
class tst_layoutwindows : public QObject {
    Q_OBJECT

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void everyWindow_data() {
        QTest::addColumn<QString>("command"); // by which the editor opens it
        QTest::addColumn<FieldWalk::Keeps>("keeps");
        using enum FieldWalk::Keeps;
        // An empty command stands for the editor's own window.
        QTest::newRow("layout editor") << "" << Some;
        QTest::newRow("layout properties") << "IDM_MNUVIEWPRO" << All;
        QTest::newRow("layout move bar") << "IDM_MNUVIEWMOVETOOL" << All;
        QTest::newRow("layout copy") << "IDM_MNUEDITFUKUSHA" << Nothing;
        QTest::newRow("layout zoom") << "IDM_MNUVIEWZOOM" << Nothing;
        QTest::newRow("layout options") << "IDM_MNUTOOLOPT" << All;
        QTest::newRow("layout preview") << "IDM_MNUFILEPREV" << All;
    }
    void everyWindow() {
        QFETCH(QString, command);
        QFETCH(FieldWalk::Keeps, keeps);
        LayoutEditor editor;
        editor.task->SamplePho = mdlLX6App::GetAppPath() + "/SAMPLEP.JPG";
        editor.task->SamplePic = mdlLX6App::GetAppPath() + "/SAMPLEF.GIF";
        QPoint place(250, 100); // of the first photo
        const auto visit = [&](const FieldWalk::User& user) {
            if (!LayoutEditor::window())
                editor.file().isEmpty() ? editor.openNew("護岸用", 3) : editor.open(1);
            LayoutEditor::window()->showNormal();
            // The same size at each visit keeps the click below on the same spot of the sheet.
            LayoutEditor::window()->resize(1200, 900);
            QTest::mouseClick(LayoutEditor::window()->findChild<QWidget*>("qt_scrollarea_viewport"),
                              Qt::LeftButton, {}, place);

            bool isSeen = false;
            QTimer eye;
            connect(&eye, &QTimer::timeout, this, [&] {
                QPointer<QWidget> shown = QApplication::activeModalWidget();
                for (QWidget* window : QApplication::topLevelWidgets())
                    if (!shown && window->isVisible() && window->windowType() == Qt::Tool) shown = window;
                if (command.isEmpty()) shown = LayoutEditor::window();
                if (!shown) return; // it is still to come
                // The callback may run events of its own; a timer still going would then call it
                // again.
                eye.stop();
                user(*shown);
                isSeen = true;
                // The callback may have closed and destroyed the window; the QPointer is null in
                // that case.
                if (!command.isEmpty() && shown) shown->close();
            });
            eye.start(20);
            if (!command.isEmpty()) LayoutEditor::run(command);
            // After a window that isn't modal the command returns at once, perhaps before the
            // timer has seen anything.
            QTRY_VERIFY_WITH_TIMEOUT(isSeen, 60000);
        };
        QString found;
        visit([&](QWidget& window) { found = WindowLook::faults(window, QTest::currentDataTag()); });
        QCOMPARE(found, QString());
        QCOMPARE(FieldWalk::faults(visit, keeps), QString());
        // The visit function holds this by reference, so the next visits click here and select no
        // photo.
        place = {5, 5}; // on the sheet, which has other properties
        if (command == u"IDM_MNUVIEWPRO") QCOMPARE(FieldWalk::faults(visit), QString());
        editor.answer = QMessageBox::No;
        if (LayoutEditor::window()) LayoutEditor::window()->close();
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_layoutwindows>(count, arguments);
}
#include "tst_layoutwindows.moc"
