// The label designer and its dialogs: no text is cut, no control out of its place. KEEP_PICTURES=FOLDER
// leaves a picture of each window there: look at them.
#include "LabelDesigner.h"
#include "WindowLook.h"

#include <QPointer>
#include <QTabWidget>

class tst_labelwindows : public QObject {
    Q_OBJECT

private slots:
    void everyWindow_data() {
        QTest::addColumn<QString>("command"); // by which the designer opens it
        QTest::addColumn<int>("tab");
        QTest::addColumn<QString>("next"); // what leads on to the window that is meant
        QTest::newRow("label designer") << "" << 0 << "";
        QTest::newRow("label layouts") << "IDM_MNUFILEOPEN" << 0 << "";
        QTest::newRow("label new layout") << "IDM_MNUFILENEW" << 0 << "";
        QTest::newRow("label positions") << "IDM_MNUFILEPRTPOS" << 0 << "";
        QTest::newRow("label preview") << "IDM_MNUFILEPREV" << 0 << "";
        QTest::newRow("label properties") << "IDM_MNUVIEWPRO" << 0 << "";
        QTest::newRow("label background") << "IDM_MNUFMTPIC" << 0 << "";
        QTest::newRow("label page setup") << "IDM_MNUFILEPREV" << 0 << "PageSet";
        QTest::newRow("label import") << "IDM_MNUFILEREFER" << 0 << "accept";
        for (int tab = 0; tab < 4; ++tab)
            QTest::addRow("label data %d", tab + 1) << "IDM_MNUTOOLKOJI" << tab << "";
        for (int tab = 0; tab < 2; ++tab)
            QTest::addRow("label options %d", tab + 1) << "IDM_MNUTOOLOPT" << tab << "";
    }
    void everyWindow() {
        QFETCH(QString, command);
        QFETCH(int, tab);
        QFETCH(QString, next);
        LabelDesigner user;
        user.open();
        LabelDesigner::window()->showNormal();
        LabelDesigner::window()->resize(1366, 740);
        LabelDesigner::run("IDM_MNUEDITALL");

        bool isLedOn = next.isEmpty();
        QPointer<QWidget> before;
        if (!isLedOn)
            LabelDesigner::whenOpen("", [&](QWidget& first) {
                isLedOn = true;
                before = &first;
                if (auto* commands = first.findChild<CommandBars*>())
                    commands->click(next);
                else
                    QMetaObject::invokeMethod(&first, qPrintable(next));
            });
        QString found = "no window";
        QTimer eye;
        connect(&eye, &QTimer::timeout, this, [&] {
            QWidget* shown = QApplication::activeModalWidget();
            for (QWidget* window : QApplication::topLevelWidgets())
                if (!shown && window->isVisible() && window->windowType() == Qt::Tool) shown = window;
            if (command.isEmpty()) shown = LabelDesigner::window();
            if (!shown || !isLedOn || shown == before) return; // it is still to come
            eye.stop();
            if (auto* tabs = shown->findChild<QTabWidget*>()) tabs->setCurrentIndex(tab);
            QTest::qWait(50);
            found = WindowLook::faults(*shown, QTest::currentDataTag());
            if (!command.isEmpty()) shown->close();
            if (QWidget* below = QApplication::activeModalWidget()) below->close();
        });
        eye.start(100);
        if (!command.isEmpty()) LabelDesigner::run(command);
        QTRY_VERIFY(found != "no window");
        QCOMPARE(found, QString());
    }
};

QTEST_MAIN(tst_labelwindows)
#include "tst_labelwindows.moc"
