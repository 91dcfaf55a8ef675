// The layout editor and its dialogs: no text is cut, no control out of its place. KEEP_PICTURES=FOLDER leaves
// a picture of each window there: look at them.
#include "InstallFolder.h"
#include "LayoutEditor.h"
#include "WindowLook.h"
#include "mdlLX6App.h"

#include <QTimer>

class tst_layoutwindows : public QObject {
    Q_OBJECT

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void everyWindow_data() {
        QTest::addColumn<QString>("command"); // by which the editor opens it
        QTest::newRow("layout editor") << "";
        QTest::newRow("layout properties") << "IDM_MNUVIEWPRO";
        QTest::newRow("layout move bar") << "IDM_MNUVIEWMOVETOOL";
        QTest::newRow("layout copy") << "IDM_MNUEDITFUKUSHA";
        QTest::newRow("layout zoom") << "IDM_MNUVIEWZOOM";
        QTest::newRow("layout options") << "IDM_MNUTOOLOPT";
        QTest::newRow("layout preview") << "IDM_MNUFILEPREV";
    }
    void everyWindow() {
        QFETCH(QString, command);
        LayoutEditor editor;
        editor.task->SamplePho = mdlLX6App::GetAppPath() + "/SAMPLEP.JPG";
        editor.task->SamplePic = mdlLX6App::GetAppPath() + "/SAMPLEF.GIF";
        editor.openNew("護岸用", 3);
        LayoutEditor::window()->showNormal();
        LayoutEditor::window()->resize(1200, 900);
        LayoutEditor::press(Qt::Key_Tab);
        LayoutEditor::run("IDM_MNUEDITALL");

        QString found = "no window";
        const auto look = [&] {
            QWidget* shown = QApplication::activeModalWidget();
            for (QWidget* window : QApplication::topLevelWidgets())
                if (!shown && window->isVisible() && window->windowType() == Qt::Tool) shown = window;
            if (!shown) shown = LayoutEditor::window();
            found = WindowLook::faults(*shown, QTest::currentDataTag());
            if (!command.isEmpty()) shown->close();
        };
        QTimer::singleShot(300, look);
        if (!command.isEmpty()) LayoutEditor::run(command);
        QTRY_VERIFY(found != "no window");
        editor.answer = QMessageBox::No;
        LayoutEditor::window()->close();
        QCOMPARE(found, QString());
    }
};

QTEST_MAIN(tst_layoutwindows)
#include "tst_layoutwindows.moc"
