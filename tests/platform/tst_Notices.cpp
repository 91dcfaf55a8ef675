// What is told beside the user's work: he types on, whatever window he is in.
#include "Application.h"
#include "Notices.h"

#include <QCheckBox>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QShortcut>
#include <QTest>
#include <QTimer>

class TestNotices : public QObject {
    Q_OBJECT

    static QWidget* shown() {
        for (QWidget* window : QApplication::topLevelWidgets())
            if (window->objectName() == "Notice" && window->isVisible()) return window;
        return nullptr;
    }
    static QString textsIn(const QWidget* notice) {
        QStringList texts;
        for (const QLabel* label : notice->findChildren<QLabel*>())
            if (label->isVisible() && !label->text().isEmpty()) texts << label->text();
        for (const QPlainTextEdit* list : notice->findChildren<QPlainTextEdit*>())
            if (list->isVisible()) texts << list->toPlainText();
        return texts.join('|');
    }
    static void click(const QWidget* control) {
        QWidget* window = control->window();
        QTest::mouseClick(window->windowHandle(), Qt::LeftButton, {},
                          control->mapTo(window, QPoint(8, control->height() / 2)));
    }

private slots:
    void keysStayWithTheField() {
        QWidget window;
        auto* field = new QLineEdit(&window);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        field->setFocus();
        Notices::tell("元のままです。");
        QTRY_VERIFY(shown());
        for (const char key : QByteArray("Road works"))
            QTest::keyClick(window.windowHandle(), key);
        QCOMPARE(field->text(), "Road works");
        QVERIFY(shown() && field->hasFocus());
        QTest::keyClick(window.windowHandle(), Qt::Key_Escape);
        QTRY_VERIFY(!shown());
    }

    // Also with a dialog in front, which keeps the user from all other windows.
    void oneNoticeTellsAll() {
        QDialog dialog;
        auto* field = new QLineEdit(&dialog);
        dialog.open();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        field->setFocus();
        bool isOff = false;
        const auto convert = [&](const QString& change) {
            Notices::tell(
                {"変換されました。", "変換", {change}, "今後表示しない", [&](bool on) { isOff = on; }});
        };
        convert("１");
        QTRY_VERIFY(shown());
        convert("２");
        convert("１");
        Notices::tell("元のままです。");
        QTRY_VERIFY(shown());
        QCOMPARE(textsIn(shown()), "変換|変換されました。|元のままです。|１\n２");
        click(shown()->findChild<QCheckBox*>());
        QVERIFY(isOff);
        click(shown()->findChild<QPushButton*>());
        QVERIFY(!shown());
        QVERIFY(dialog.isVisible() && field->hasFocus());
    }

    // It may lie over what the user wants to click.
    void aClickOnItClosesIt() {
        QWidget window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        Notices::tell({"変換されました。", "変換", {"１"}});
        QTRY_VERIFY(shown());
        click(shown()->findChild<QPlainTextEdit*>()->viewport()); // he may copy from it
        QVERIFY(shown());
        click(shown()->findChild<QLabel*>());
        QVERIFY(!shown());
    }

    // Escape takes it away, and opens the question whether to leave: there it isn't told again.
    void itStaysAwayFromTheNextQuestion() {
        QWidget window;
        QShortcut leave(Qt::Key_Escape, &window);
        bool isBack = true;
        connect(&leave, &QShortcut::activated, &window, [&] {
            QDialog question(&window);
            QLineEdit field(&question);
            QTimer::singleShot(200, &question, [&] {
                isBack = shown();
                question.reject();
            });
            question.exec();
        });
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        Notices::tell("元のままです。");
        QTRY_VERIFY(shown());
        QTest::keyClick(window.windowHandle(), Qt::Key_Escape);
        QVERIFY(!isBack);
    }

    // In a window that fills the screen it lies over fields, but never over the one in use.
    void itKeepsOutOfTheWay() {
        QWidget window;
        window.setWindowFlag(Qt::FramelessWindowHint);
        window.setGeometry(window.screen()->availableGeometry());
        QLineEdit first(&window), last(&window);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        last.move(0, window.height() - last.height());
        first.setFocus();
        Notices::tell("元のままです。");
        const auto covers = [](const QWidget& field) {
            return shown()->geometry().intersects({field.mapToGlobal(QPoint()), field.size()});
        };
        QTRY_VERIFY(shown() && covers(last));
        last.setFocus();
        QTRY_VERIFY(shown() && !covers(last));
        click(shown()->findChild<QPushButton*>());
    }

    // What was told at the end of a dialog is read beside the window below it.
    void itOutlivesItsWindow() {
        QWidget window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        {
            QDialog dialog(&window);
            dialog.open();
            QVERIFY(QTest::qWaitForWindowActive(&dialog));
            Notices::tell("元のままです。");
            QTRY_VERIFY(shown());
        }
        window.activateWindow();
        QTRY_VERIFY(shown() && shown()->windowHandle()->transientParent() == window.windowHandle());
        shown()->close(); // as the desktop does on Wayland when a dialog goes
        QTRY_VERIFY(shown());
        click(shown()->findChild<QPushButton*>());
        Notices::tell("次の通知"); // the closed one isn't deleted yet
        QTRY_VERIFY(shown());
        QCOMPARE(textsIn(shown()), "次の通知");
    }
};

int main(int argc, char** argv) {
    Application app(argc, argv);
    TestNotices test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_Notices.moc"
