// A second start of the program brings forward the window that the user can work in. What a start tells.
#include "Messages.h"
#include "UimNotice.h"
#include "basPreventMultInstances.h"
#include "frmSplash.h"

#include <QApplication>
#include <QDialog>
#include <QTest>
#include <QTimer>

class tst_Instances : public QObject {
    Q_OBJECT

private slots:
    void bringsTheUsableWindowForward() {
        QWidget main, designer, other;
        main.setObjectName("frmMain");
        const auto broughtForward = [&other] {
            other.setEnabled(false);
            other.activateWindow();
            QTest::qWait(10);
            basPreventMultInstances::ActivateInstanceWindow();
            QTest::qWait(10);
            return QApplication::activeWindow();
        };
        for (QWidget* window : {&other, &main})
            window->show();
        main.showMinimized();
        QCOMPARE(broughtForward(), &main);
        QVERIFY(!main.isMinimized());

        main.setEnabled(false);
        designer.show();
        QCOMPARE(broughtForward(), &designer);
        QDialog preview(&designer);
        preview.setModal(true);
        preview.show();
        QCOMPARE(broughtForward(), &preview);
    }

    // On Wayland the window would stay behind others without it.
    void passesTheRightToComeForwardOn() {
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        const char* right = "XDG_ACTIVATION_TOKEN";
        const basPreventMultInstances::Instance instance;
        qputenv(right, "of this start");
        QVERIFY(basPreventMultInstances::ActivatePrevInstance());
        qunsetenv(right);
        QTRY_COMPARE(qgetenv(right), "of this start");
        qunsetenv(right);
        QCOMPARE(told, QStringList()); // it runs the same files
    }

    void tellsOfUimOnce() {
        int told = 0;
        const Messages::Answers answers([&](const Messages::Message&) {
            ++told;
            return QMessageBox::Ok;
        });
        for (const char* method : {"ibus", "uim", "uim"}) {
            qputenv("QT_IM_MODULE", method);
            UimNotice::tell(nullptr);
        }
        qunsetenv("QT_IM_MODULE");
        QCOMPARE(told, 1);
    }

    // Else it would run on without a window, and whoever starts it again would get none.
    void endsWithTheMainWindowWhileItStarts() {
        frmSplash splash;
        splash.show();
        QWidget main;
        main.show();
        QTimer::singleShot(0, &main, &QWidget::close);
        QTimer::singleShot(3000, &main, [] { QApplication::exit(1); });
        QCOMPARE(QApplication::exec(), 0);
    }
};

QTEST_MAIN(tst_Instances)
#include "tst_Instances.moc"
