// What event handlers run into: failures that become messages, the mouse pointer, steps put off.
#include "Application.h"
#include "Composition.h"
#include "Deferred.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "WindowStyle.h"
#include "basErrTrap.h"

#include <QAbstractItemView>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDateEdit>
#include <QDialog>
#include <QDialogButtonBox>
#include <QDoubleSpinBox>
#include <QGraphicsScene>
#include <QGraphicsTextItem>
#include <QGraphicsView>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QIntValidator>
#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QProcess>
#include <QProxyStyle>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QScreen>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTemporaryFile>
#include <QTest>
#include <QTextEdit>
#include <QToolButton>
#include <QVBoxLayout>
#include <QWheelEvent>

#include <array>
#include <functional>
#include <new>
#include <utility>

using basErrTrap::Form;

// One after the other.
static void workIn(std::initializer_list<QWidget*> windows) {
    // The wait lies inside the loop, so a window is active before the next one is shown. The order
    // of use is then known, and the last window of the list ends up with the keyboard.
    for (QWidget* window : windows) {
        window->show();
        window->activateWindow();
        QTRY_COMPARE(QApplication::activeWindow(), window);
    }
}

// The slots run inside the Application that main() sets up, and share its style, clipboard and
// pointer. Apart from that they have only the list of messages in common.
class TestApplication : public QObject {
    Q_OBJECT

    QStringList messages;

private slots:
    // QtTest calls this before each slot and also before each row of wording_data(), so a row
    // never sees the message of the row before.
    void init() { messages.clear(); }

    void wording_data() {
        QTest::addColumn<int>("number");
        QTest::addColumn<int>("form");
        QTest::addColumn<QString>("text");
        // The row's name holds both number and form, because the same number comes up with several
        // forms: 53, for instance, with the main form and the viewer.
        const auto row = [](int number, Form form, const char* text) {
            QTest::addRow("%d in form %d", number, int(form)) << number << int(form) << QString(text);
        };
        // In these rows the number in brackets belongs to the main form alone. The same failure
        // ends with "(#53)" here and without it in the viewer.
        row(Failure::FileNotFound, Form::Main, "Lumidex 8.0: ファイルが見つかりません。 (#53)");
        row(Failure::FileNotFound, Form::Viewer, "Lumidex 8.0: ファイルが見つかりません。");
        // The main form passes on the description given with the failure, here 説明. The next row
        // has the same number, but Form::Label puts a wording of its own in its place.
        row(Failure::Overflow, Form::Main, "Lumidex 8.0: 説明 (#6)");
        row(Failure::Overflow, Form::Label,
            "Lumidex 8.0: 入力データが不正です。計算は正しく行われませんでした。");
        row(Failure::DiskFull, Form::Viewer, "Lumidex 8.0: ディスクがいっぱいです。");
        row(Failure::InvalidFileNameChosen, Form::Viewer,
            "Lumidex 8.0: 説明\nファイル名、ディレクトリが正しいか確認して下さい。");
        // An empty text means that no message comes at all: the list stays empty, and so does what
        // is joined from it. The number 0 in the next row is treated alike.
        row(Failure::DialogCancelled, Form::Main, "");
        row(0, Form::Main, "");
    }
    void wording() {
        QFETCH(int, number);
        QFETCH(int, form);
        // The title goes into the record too, since the rows expect it in front of the text. The
        // value returned is the button that counts as pressed.
        const Messages::Answers answers([&](const Messages::Message& message) {
            messages += message.title + ": " + message.text;
            return QMessageBox::Ok;
        });
        // The description is the same for each row. Where 説明 is missing from the expected text,
        // the wording came from the number and the form.
        basErrTrap::ShowErrorMessage(Failure(number, "説明"), Form(form));
        QTEST(messages.join(u'|'), "text");
    }

    void wordingNamesTheFile() {
        const Messages::Answers answers([&](const Messages::Message& message) {
            messages += message.text;
            return QMessageBox::Ok;
        });
        // EACCES has to come out as a sentence about overwriting, and the path has to begin a new
        // line. The check looks for these two parts only, so the rest of the wording may change.
        basErrTrap::ShowErrorMessage(Failure::fromErrno(EACCES, "/工事/P0000001.JPG"), Form::Main);
        QVERIFY2(messages[0].contains("上書きできません") && messages[0].contains("\n/工事/P0000001.JPG"),
                 qPrintable(messages[0]));
        // The form is left to its default. The hint at the repair isn't part of the description
        // passed in, so it can only have been added on the way to the message.
        basErrTrap::ShowErrorMessage(Failure(Failure::DatabaseDamaged, "壊れています。\n/工事/Photo.lxg"));
        QVERIFY2(messages[1].contains("データの最適化/修復"), qPrintable(messages[1]));
    }

    void noWindowIsLargerThanTheScreen() {
        QDialog dialog;
        auto* layout = new QVBoxLayout(&dialog);
        layout->addWidget(new QTextEdit);
        layout->addWidget(new QPushButton("OK"));
        // Larger than the usual desktop in both directions. No events are awaited between show()
        // and the check, so the size and place must be right when show() returns.
        dialog.resize(9000, 9000);
        dialog.show();
        const QRect desk = dialog.screen()->availableGeometry();
        QVERIFY(desk.contains(dialog.geometry()));

        // One that is only too wide stays as high on the screen as it was.
        QDialog low;
        low.resize(desk.width() + 10, 100);
        low.move(0, desk.height() / 2);
        low.show();
        QVERIFY(desk.contains(low.geometry()));
        QCOMPARE(low.y(), desk.height() / 2);
    }

    // As on Wayland while the only monitor sleeps. Qt has one screen then, without any area.
    void windowsKeepTheirSizeWithoutAScreen() {
        // On a usual screen the test starts its own program once more, for this slot alone, on
        // Qt's offscreen platform with a screen of 0 by 0 pixels. There the geometry is empty, so
        // the child skips this block and makes the checks below it.
        if (!QGuiApplication::primaryScreen()->geometry().isEmpty()) {
            QTemporaryFile screens;
            QVERIFY(screens.open());
            screens.write(R"({"screens": [{"name": "asleep", "width": 0, "height": 0}]})");
            // Closing writes the text out before the child reads it. The file itself stays until
            // the object goes at the end of the block.
            screens.close();
            const QByteArray usual = qgetenv("QT_QPA_PLATFORM");
            qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + QFile::encodeName(screens.fileName()));
            // QTest::qExec() returns the number of failures and main() passes it on, so 0 means
            // that the child's checks held. A child that can't start or crashes gives a negative
            // number.
            const int failures =
                QProcess::execute(QCoreApplication::applicationFilePath(), {QTest::currentTestFunction()});
            // Put back before the comparison, which leaves the function when it fails.
            qputenv("QT_QPA_PLATFORM", usual);
            QCOMPARE(failures, 0);
            return;
        }
        QWidget window;
        window.resize(300, 200);
        window.show();
        QCOMPARE(window.size(), QSize(300, 200));
        int width = 0;
        // Messages::inform() doesn't return before its box is closed. The timer fires in the loop
        // of that box, so the width is read while it is still open.
        QTimer::singleShot(0, [&] {
            width = QApplication::activeModalWidget()->width();
            QApplication::activeModalWidget()->close();
        });
        Messages::inform(&window, "提出データを作成しました。");
        QVERIFY(width > 100);
    }

    // As Xfce leaves windows when the outer screen is unplugged: a strip of them is still in view.
    void windowsComeBackFromAScreenThatIsGone() {
        QWidget usual, maximised, well;
        const QRect desk = usual.screen()->availableGeometry();
        // A window moved here has only 29 columns in view, from desk.right() - 28 to desk.right(),
        // of its 300.
        const QPoint strip(desk.right() - 28, desk.top() + 200);
        for (QWidget* window : {&usual, &maximised, &well})
            window->resize(300, 200);
        usual.show();
        usual.move(strip);
        maximised.showMaximized();
        // With 300 by 200 pixels and a distance of 320 and 220 from the corner, this one lies
        // within the desktop. It is there to show that a window in a good place isn't touched.
        well.move(desk.bottomRight() - QPoint(320, 220));
        well.show();
        const QPoint place = well.pos();
        // The signal is sent by hand while the screen stays, so the desktop itself moves nothing
        // and what happens next is the program's doing.
        emit qApp->screenRemoved(usual.screen());
        QTRY_VERIFY(desk.contains(usual.frameGeometry()));
        QVERIFY(maximised.isMaximized());
        QCOMPARE(well.pos(), place);
        // A maximised window is left alone at first. Its normal place may still be on the lost
        // screen, so it has to be brought back when it leaves that state, without a second signal.
        maximised.showNormal();
        maximised.move(strip);
        QTRY_VERIFY(desk.contains(maximised.frameGeometry()));
    }

    // A busy desktop places it later. Until then it seems to lie in a corner.
    void aWindowThatGrowsBeforeItHasItsPlaceStaysThere() {
        QDialog message;
        message.show();
        // The place is slightly outside the screen, so a correction made too early would change
        // it.
        message.move(-1, -18);
        message.setFixedSize(message.size() * 2);
        // Delivers the calls queued for this window now. A correction that was put off to the
        // event loop would otherwise come after the check and go unnoticed.
        QCoreApplication::sendPostedEvents(&message, QEvent::MetaCall);
        QCOMPARE(message.pos(), QPoint(-1, -18));
    }

    void aDialogOpensOverItsOwner() {
        QWidget owner;
        owner.setGeometry(500, 300, 600, 400);
        owner.show();
        QDialog dialog(&owner);
        dialog.move(0, -1); // as if a panel of the desktop lay above
        // move() marks the place as chosen by the program. Without that mark, show() is free to
        // find a place itself, which is what the test needs.
        dialog.setAttribute(Qt::WA_Moved, false);
        dialog.show();
        QVERIFY(owner.geometry().contains(dialog.geometry().center()));
    }

    // What it shows may be more than the screen holds, from the start or after a click.
    void largeWindowsScrollAboveTheirButtons() {
        // With SetFixedSize the window follows its contents, with the default constraint it keeps
        // a size of its own. Growing takes different ways through the layout, so both are tried.
        for (const auto constraint : {QLayout::SetFixedSize, QLayout::SetDefaultConstraint}) {
            QDialog dialog;
            auto* layout = new QVBoxLayout(&dialog);
            auto* field = new QLineEdit;
            auto* more = new QLabel;
            auto* ok = new QPushButton("OK");
            ok->setDefault(true);
            for (QWidget* each : std::initializer_list<QWidget*>{field, more, ok})
                layout->addWidget(each);
            layout->setSizeConstraint(constraint);
            const QRect desk = dialog.screen()->availableGeometry();
            // As high as the whole desktop, so together with the field and the button it can't fit
            // and something has to scroll.
            more->setFixedSize(200, desk.height());
            more->hide();
            dialog.move(desk.center());
            dialog.show();
            QVERIFY(QTest::qWaitForWindowActive(&dialog));
            // While the high part is hidden the dialog fits, so it must stay where it was put.
            // Only growth may move it.
            QCOMPARE(dialog.pos(), desk.center());
            field->setFocus();
            more->show();
            // More than half the desktop's height shows that the window has really grown, and
            // hasn't just been pushed into view at its small size.
            QTRY_VERIFY(desk.contains(dialog.frameGeometry()) && dialog.height() > desk.height() / 2);
            // The button's visible part equals its whole area only if it isn't cut off, so it
            // can't lie in the part that scrolls out of view.
            QTRY_COMPARE(ok->visibleRegion().boundingRect(), ok->rect());
            // The full width of 200 must be visible too: a vertical scroll bar has to get room
            // beside the contents and not on top of them.
            QTRY_COMPARE(more->visibleRegion().boundingRect().width(), 200);
            // The field had the focus before the contents became scrollable, and whoever was
            // typing must be able to go on.
            QTRY_VERIFY(field->hasFocus());
            more->hide(); // a window of a fixed size gets small again
            if (constraint == QLayout::SetFixedSize) QTRY_VERIFY(dialog.height() < desk.height() / 2);
        }
    }

    void longMessagesShowTheirButton() {
        for (const auto buttons : {QMessageBox::StandardButtons(QMessageBox::Ok),
                                   QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel}) {
            QMessageBox box(QMessageBox::Warning, "写真", QString("P0000001.JPG\n").repeated(200), buttons);
            // Detailed text makes Qt add one more button and a part that unfolds, so the box has
            // more to lay out than text and buttons.
            box.setDetailedText("1");
            box.show();
            QVERIFY(QTest::qWaitForWindowActive(&box));
            const QWidget* ok = box.buttons().first();
            QVERIFY(box.screen()->availableGeometry().contains(box.frameGeometry()));
            QTRY_COMPARE(ok->visibleRegion().boundingRect(), ok->rect());
            // The label is found by the name that Qt gives it inside a message box. Over 200
            // pixels of it must show, so the button isn't kept visible by squeezing out the text.
            QVERIFY(box.findChild<QLabel*>("qt_msgbox_label")->visibleRegion().boundingRect().height() > 200);
        }
    }

    void messagesDoNotEndWithAFewLetters() {
        const QString address = "https://example.jp/" + QString(20, u'x');
        for (int length = 20; length < 80; ++length) {
            int fitting = 0, room = 0;
            // Runs while the box is open and fills in both numbers from the label as it is laid
            // out. They are ready when Messages::inform() returns.
            QTimer::singleShot(0, [&] {
                QWidget* box = QApplication::activeModalWidget();
                const auto* text = box->findChild<QLabel*>("qt_msgbox_label");
                const QFontMetrics font = text->fontMetrics();
                // Japanese letters are of equal width, so this is the number of them that goes on
                // one line.
                fitting = text->contentsRect().width() / font.horizontalAdvance(u'字');
                room = text->contentsRect().width() - font.horizontalAdvance(address);
                box->close();
            });
            Messages::inform(nullptr, QString(length, u'字') + u'\n' + address);
            // The remainder is one less than the letters on the last line. With 30 to a line, 33
            // letters leave 3 and give 32 % 30 = 2, which fails; 34 leave 4 and give 3, which
            // passes. A text that fits on one line is exempt.
            QVERIFY(length <= fitting || (length - 1) % fitting > 2);
            // The address has no blank to break at, so the label must be at least as wide as the
            // address.
            QVERIFY(room >= 0);
        }
    }

    // At a logout the desktop waits for the answer.
    void whoLogsOutIsAsked() {
        // Refuses to close until mayGo is set, as a dialog with unsaved entries would.
        struct Record : QDialog {
            bool mayGo = false;
            void closeEvent(QCloseEvent* event) override { event->setAccepted(mayGo); }
        } record;
        QWidget window;
        window.show();
        record.open();
        // One refusal makes the whole call fail, and the window behind the dialog has to stay open
        // as well.
        QVERIFY(!Application::closeWindows());
        QVERIFY(record.isVisible() && window.isVisible());
        record.mayGo = true;
        QVERIFY(Application::closeWindows());
        QVERIFY(!record.isVisible() && !window.isVisible());
    }

    // An album waits for the layout editor that was opened from it.
    void theNewestWindowIsClosedFirst() {
        struct Editor : QWidget {
            std::function<void()> closed;
            void closeEvent(QCloseEvent*) override {
                // Queued, so the album hears of it only when events run after closeEvent() has
                // returned. closeWindows() must let that happen before it asks the album, which
                // otherwise refuses.
                QMetaObject::invokeMethod(this, closed, Qt::QueuedConnection);
            }
        };
        struct Album : QWidget {
            bool isBusy = true;
            // A member without a parent widget, so it is a window of its own that closeWindows()
            // has to find and close by itself.
            Editor editor;
            Album() {
                editor.closed = [this] { isBusy = false; };
            }
            void closeEvent(QCloseEvent* event) override { event->setAccepted(!isBusy); }
        };
        // With four pairs a wrong order is unlikely to pass by luck.
        std::array<Album, 4> albums; // Qt keeps windows in no order
        for (Album& album : albums) {
            album.show();
            album.editor.show();
        }
        QVERIFY(Application::closeWindows());
    }

    void exceptionsOfHandlersAreTold() {
        const Messages::Answers answers([&](const Messages::Message& message) {
            messages += message.text;
            // What fails behind the message brings no second one.
            QTimer::singleShot(0, [] { throw Failure(1, "behind it"); });
            // Lets events run while the first message counts as open, so the second exception is
            // thrown during the handling of the first.
            QTest::qWait(10);
            return QMessageBox::Ok;
        });
        // One line in the log is expected for each of the two exceptions. QtTest also fails the
        // slot if one of them doesn't come, so the second is known to have been caught although it
        // brings no message.
        QTest::ignoreMessage(QtWarningMsg, QRegularExpression("Failure .*"));
        QTest::ignoreMessage(QtWarningMsg, QRegularExpression("Failure .*"));
        // The hourglass is still alive at the last check. That there is no pointer by then shows
        // that a caught exception takes the wait pointer away, since the user must be able to
        // answer the message.
        const PointerHourglass hourglass;
        QTimer::singleShot(0, [] { throw std::bad_alloc(); });
        QTest::qWait(10);
        QCOMPARE(
            messages,
            QStringList("メモリが不足しています。\n他のウインドウを閉じてもう一度実行してください。 (#7)"));
        QVERIFY(!ScreenPointer::current());
    }

    // What is typed next finds what the click has opened.
    void accessKeysClickAtOnce() {
        QDialog dialog;
        auto* layout = new QVBoxLayout(&dialog);
        auto* box = new QCheckBox("写真タイトル(&T)");
        auto* title = new QLineEdit;
        auto* label = new QLabel("代表写真(&M)");
        auto* flag = new QCheckBox;
        auto* search = new QPushButton("検索開始(&R)");
        // The box has no text and so no key of its own. Alt+M belongs to the label and has to
        // click the box, not just lead to it.
        label->setBuddy(flag);
        title->hide();
        for (QWidget* widget : std::initializer_list<QWidget*>{search, box, title, label, flag})
            layout->addWidget(widget);
        connect(box, &QCheckBox::toggled, title, [title] {
            title->show();
            title->setFocus();
        });
        QStringList sought;
        connect(search, &QPushButton::clicked, title, [&] { sought << title->text(); });
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        const auto press = [](Qt::Key key, Qt::KeyboardModifiers modifiers) {
            // The receiver is looked up for each key, so a key goes to whatever the key before has
            // opened.
            QTest::keyClick(QApplication::focusWidget(), key, modifiers);
        };
        // Alt+T shows the title and puts the cursor there, 7 goes in, and Alt+R searches for "7"
        // at once. The focus stays in the title, so 8 makes it "78" but isn't part of the search.
        press(Qt::Key_T, Qt::AltModifier);
        press(Qt::Key_7, Qt::NoModifier);
        press(Qt::Key_R, Qt::AltModifier);
        press(Qt::Key_8, Qt::NoModifier);
        QCOMPARE(sought, QStringList("7"));
        QCOMPARE(title->text(), "78");
        press(Qt::Key_M, Qt::AltModifier);
        QVERIFY(flag->isChecked());

        QMessageBox question(QMessageBox::Question, {}, "削除しますか？", QMessageBox::Yes | QMessageBox::No);
        question.show();
        // In a message box the letter of a button is enough without Alt.
        QTest::keyClick(&question, Qt::Key_Y);
        QVERIFY(!question.isVisible());
        QCOMPARE(question.result(), int(QMessageBox::Yes));
    }

    void enterPressesTheButtonInUse() {
        QDialog dialog;
        auto* layout = new QHBoxLayout(&dialog);
        auto* ok = new QPushButton("OK");
        ok->setDefault(true);
        auto* cancel = new QPushButton("キャンセル");
        // Without autoDefault Qt passes Enter on to the default button even while this one has the
        // focus. OK would then be clicked instead of what the user sees in use.
        cancel->setAutoDefault(false);
        auto* help = new QToolButton;
        help->setText("?");
        QStringList clicked;
        for (QAbstractButton* button : std::initializer_list<QAbstractButton*>{ok, cancel, help}) {
            layout->addWidget(button);
            connect(button, &QAbstractButton::clicked, this, [&, button] { clicked << button->text(); });
        }
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        // The default button comes last, so a wrong click on it for one of the other two would
        // show as "OK" too early in the list.
        for (QWidget* button : std::initializer_list<QWidget*>{cancel, help, ok}) {
            button->setFocus();
            QTest::keyClick(button, Qt::Key_Return);
        }
        QCOMPARE(clicked, QStringList({"キャンセル", "?", "OK"}));
        struct TitledBox : QGroupBox { // as GNOME has it
            // Accepting the key ends its way up to the dialog, which would normally press the
            // default button.
            void keyPressEvent(QKeyEvent* event) override { event->accept(); }
        };
        auto* box = new TitledBox;
        layout->addWidget(box);
        auto* field = new QLineEdit(box);
        box->show();
        field->setFocus();
        // A line edit lets Enter through to its parent, here the box that swallows it. OK must be
        // clicked all the same.
        QTest::keyClick(field, Qt::Key_Return);
        // The first three entries are from the loop above.
        QCOMPARE(clicked.mid(3), QStringList("OK"));
    }

    // Alt alone makes a key a command, so b is dropped. Together with Ctrl it still writes, as {
    // can't be typed otherwise on such keyboards.
    void altWritesNothing() {
        QLineEdit field;
        field.show();
        QVERIFY(QTest::qWaitForWindowActive(&field));
        QTest::keyClick(&field, 'a');
        QTest::keyClick(&field, 'b', Qt::AltModifier);
        QTest::keyClick(&field, '{', Qt::AltModifier | Qt::ControlModifier); // as some keyboards have it
        QCOMPARE(field.text(), "a{");
    }

    void aFieldMayRefuseItsTextWhenAMenuOpens() {
        QMainWindow window;
        auto* field = new QSpinBox;
        window.setCentralWidget(field);
        window.menuBar()->addMenu("ファイル(&F)")->addAction("開く");
        field->setMaximum(9999);
        // The value changes only when the input ends, not with each key. So it is the opening of
        // the menu that brings the message below.
        field->setKeyboardTracking(false);
        int told = 0, opened = 0;
        connect(field, &QSpinBox::valueChanged, this, [&] {
            // The message runs its own event loop in the middle of opening the menu. The menu has
            // to come after it nevertheless.
            QDialog message(&window);
            QTimer::singleShot(0, &message, &QDialog::accept);
            message.exec();
            ++told;
        });
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        field->setFocus();
        QTimer closing;
        // Closes whichever menu is open and counts it. A timer has to do this, since the context
        // menu keeps the test waiting until it is closed.
        connect(&closing, &QTimer::timeout, this, [&] {
            QWidget* menu = QApplication::activePopupWidget();
            if (menu && menu->close()) ++opened;
        });
        closing.start(20);
        QTest::keyClick(field, '5');
        // The 5 becomes the value now, the message comes and goes, and only then can the menu open
        // and be counted.
        QTest::keyClick(field, Qt::Key_F, Qt::AltModifier);
        QTRY_COMPARE(opened, 1);
        field->setFocus();
        window.activateWindow();
        QTRY_VERIFY(field->hasFocus());
        QTest::keyClick(field, '6');
        QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, field->mapToGlobal(QPoint(5, 5)));
        QApplication::sendEvent(field, &click); // comes back when the menu has closed
        QCOMPARE(opened, 2);
        // One message for each of the two values typed. Moving the focus about in between adds
        // none.
        QCOMPARE(told, 2);
    }

    void enterOnAChoicePressesTheDefaultButton() {
        struct Choice : QRadioButton { // as on GNOME, where these take the key
            void keyPressEvent(QKeyEvent* event) override { event->accept(); }
        };
        struct List : QComboBox {
            void keyPressEvent(QKeyEvent* event) override { event->accept(); }
        };
        QDialog dialog;
        auto* layout = new QHBoxLayout(&dialog);
        auto* ok = new QPushButton("OK");
        ok->setDefault(true);
        connect(ok, &QPushButton::clicked, &dialog, &QDialog::accept);
        const QList<QWidget*> choices{new Choice, new List};
        for (QWidget* choice : choices)
            layout->addWidget(choice);
        layout->addWidget(ok);
        for (QWidget* choice : choices) {
            // The last round left the dialog accepted, which would make the check below pass
            // without a click.
            dialog.setResult(QDialog::Rejected);
            dialog.show();
            QVERIFY(QTest::qWaitForWindowActive(&dialog));
            choice->setFocus();
            QTest::keyClick(choice, Qt::Key_Return);
            QCOMPARE(dialog.result(), int(QDialog::Accepted));
        }
    }

    void enterThatChoosesInAListPressesNoButton() {
        QDialog dialog;
        auto* layout = new QHBoxLayout(&dialog);
        auto* list = new QComboBox;
        list->addItems({"縦", "横"});
        auto* ok = new QPushButton("OK");
        ok->setDefault(true);
        connect(ok, &QPushButton::clicked, &dialog, &QDialog::accept);
        layout->addWidget(list);
        layout->addWidget(ok);
        workIn({&dialog});
        // Opens the list and chooses with Enter. The list has to close while the dialog stays, so
        // the same key mustn't reach the default button as well.
        const auto choose = [&] {
            list->showPopup();
            // The open list is a window of its own. The key is sent to that window and not to a
            // widget, so it takes the way of a real one.
            QTest::keyClick(list->view()->window()->windowHandle(), Qt::Key_Return);
            QVERIFY(!list->view()->isVisible());
            QVERIFY(dialog.isVisible());
        };
        choose();
        // This message opens while Enter is still being handled and has its own event loop. The
        // choice is tried again with it, because the key must not be passed on to OK then either.
        connect(list, &QComboBox::activated, &dialog, [&] { // the choice is refused, say
            QDialog message(&dialog);
            QTimer::singleShot(50, &message, &QDialog::accept);
            message.exec();
        });
        choose();
    }

    // A busy desktop gives it the keyboard late.
    void whatIsTypedWaitsForTheWindowThatOpens() {
        for (const bool isModal : {false, true}) {
            QDialog window, opened(&window);
            auto *list = new QLineEdit(&window), *title = new QLineEdit(&opened);
            window.show();
            QVERIFY(QTest::qWaitForWindowActive(&window));
            list->setFocus();
            // Speaks to whichever object has the focus at that moment, as an input method does.
            // The first text is shown as being composed, the second one is entered.
            const auto compose = [](const QString& text, const QString& entered = {}) {
                QInputMethodEvent event(text, {});
                event.setCommitString(entered);
                QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
            };
            opened.setModal(isModal);
            opened.show();
            // Sent to the window behind, right after show() and before the new window has been
            // seen to be active. The letter must still turn up in the new one.
            QTest::keyClick(window.windowHandle(), 'N');
            compose("ごう");
            QTRY_VERIFY(opened.isActiveWindow());
            compose({}, "号");
            QTest::keyClick(opened.windowHandle(), '7');
            // N was typed and ごう composed before the window was active, 号 and 7 came after. The
            // result must keep this order, with nothing lost or entered twice.
            QCOMPARE(title->text(), "N号7");
            opened.hide();
            window.activateWindow();
            QVERIFY(QTest::qWaitForWindowActive(&window));
            // With the second window gone nothing may be held back any more: a key and a text from
            // the input method both arrive at once.
            QTest::keyClick(window.windowHandle(), '.');
            compose({}, "、");
            QCOMPARE(list->text(), ".、");
        }
    }

    // Fcitx 5 ends it in the field where it began, once the new window has the keyboard.
    void whatIsComposedMeanwhileIsEnteredInTheWindowThatOpens() {
        QDialog window, opened(&window);
        auto *list = new QLineEdit(&window), *title = new QLineEdit(&opened);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        opened.open();
        QInputMethodEvent composing("ごう", {});
        QCoreApplication::sendEvent(list, &composing);
        // Plays the input method that ends its text in the old field. The signal arrives just when
        // the new field gets the keyboard, which is the moment in question.
        connect(qGuiApp, &QGuiApplication::focusObjectChanged, list, [=](const QObject* field) {
            if (field != title) return;
            QInputMethodEvent end;
            end.setCommitString("ごう");
            QCoreApplication::sendEvent(list, &end);
        });
        // The text has moved to the new field, and the old one keeps neither the letters nor a
        // copy of them.
        QTRY_COMPARE(title->text(), "ごう");
        QCOMPARE(list->text(), QString());
    }

    void whatIsTypedAfterAMenuWaitsForTheWindowThatOpens() {
        for (const bool isModal : {false, true}) {
            QDialog window, opened(&window);
            auto *list = new QLineEdit(&window), *title = new QLineEdit(&opened);
            opened.setModal(isModal);
            QMenu menu(&window);
            connect(menu.addAction("情報(&J)"), &QAction::triggered, &opened, &QWidget::show);
            window.show();
            QVERIFY(QTest::qWaitForWindowActive(&window));
            menu.popup(window.pos());
            QTRY_COMPARE(QGuiApplication::focusWindow(), menu.windowHandle());
            // The letter in brackets chooses the command, which shows the second window. The next
            // key is sent to the first window without waiting, as from someone who types fast.
            QTest::keyClick(menu.windowHandle(), 'j');
            QTest::keyClick(window.windowHandle(), 'N');
            QVERIFY(QTest::qWaitForWindowActive(&opened));
            QCOMPARE(title->text(), "N");
            QCOMPARE(list->text(), "");
        }
    }

    // Else the user could close it, or drop something there.
    void aDialogBlocksTheWindowBehindItOnceItHasTheKeyboard() {
        struct Keys : QObject {
            bool eventFilter(QObject*, QEvent* event) override {
                number += event->type() == QEvent::KeyPress;
                return false;
            }
            int number = 0;
        } heard;
        QDialog window, opened(&window);
        new QLineEdit(&opened);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // The filter sits on the native window, so it counts the keys that get through to it
        // whether or not a widget uses them.
        window.windowHandle()->installEventFilter(&heard);
        opened.open();
        QTRY_VERIFY(opened.isActiveWindow());
        // Keys for the window behind are let through for a while after the dialog has the
        // keyboard. A shorter wait would count one that is still allowed.
        QTest::qWait(2300); // for keys that are still on their way
        QTest::keyClick(window.windowHandle(), 'a');
        QCOMPARE(heard.number, 0);
        opened.hide();
        // Once the dialog is hidden the block has to end at once, so there is no wait here.
        QTest::keyClick(window.windowHandle(), 'a');
        QCOMPARE(heard.number, 1);
    }

    // Also when the window behind was to be blocked just then.
    void aClickIsHeardHoweverLongTheButtonIsHeld() {
        QDialog window, opened(&window);
        new QLineEdit(&opened);
        auto* ok = new QPushButton("OK", &opened);
        const QSignalSpy clicks(ok, &QPushButton::clicked);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        opened.open();
        QTRY_VERIFY(opened.isActiveWindow());
        QTest::mousePress(opened.windowHandle(), Qt::LeftButton, {}, {5, 5});
        // The button is held down over the time at which the window behind gets blocked. That step
        // mustn't swallow the release, or the click would be lost.
        QTest::qWait(2300);
        QTest::mouseMove(opened.windowHandle(), {6, 6});
        QTest::mouseRelease(opened.windowHandle(), Qt::LeftButton, {}, {6, 6});
        QCOMPARE(clicks.size(), 1);
    }

    // Else the desktop would see many windows, of which some can stay blocked by a later dialog.
    void aMessageLeavesItsOwnerInOnePiece() {
        QWidget owner;
        const QWidget list(&owner);
        owner.show();
        QTimer::singleShot(0, [] { QApplication::activeModalWidget()->close(); });
        Messages::inform(&owner, "見つかりませんでした。");
        // A child has a window handle only after it has become a native window. A message that
        // turned its owner's children into native ones would be noticed here.
        QVERIFY(!list.windowHandle());
    }

    void nothingIsDroppedBehindADialog() {
        struct Photos : QWidget {
            Photos() { setAcceptDrops(true); }
            void dragEnterEvent(QDragEnterEvent* event) override { event->accept(); }
        } photos;
        QDialog opened(&photos);
        new QLineEdit(&opened);
        photos.show();
        QVERIFY(QTest::qWaitForWindowActive(&photos));
        opened.open();
        const QMimeData files;
        QDragEnterEvent enter({5, 5}, Qt::CopyAction, &files, Qt::LeftButton, {});
        QDragMoveEvent move({5, 5}, Qt::CopyAction, &files, Qt::LeftButton, {}); // Qt sends both
        // Tried before and after the dialog has the keyboard, since the window behind is blocked
        // in different ways at these times.
        for (const bool hasKeyboard : {false, true}) {
            if (hasKeyboard) QTRY_VERIFY(opened.isActiveWindow());
            for (QDragMoveEvent* event : {static_cast<QDragMoveEvent*>(&enter), &move}) {
                // Accepted beforehand, so the check below holds only if the event is refused
                // outright and not merely ignored.
                event->accept();
                // Sent to the native window, where drags from the desktop arrive, and not to the
                // widget.
                QCoreApplication::sendEvent(photos.windowHandle(), event);
                QVERIFY(!event->isAccepted());
            }
        }
    }

    // Nobody has read it yet.
    void whatIsTypedPressesNoButtonOfAWindowThatOpens() {
        QDialog window, question(&window);
        auto* list = new QLineEdit(&window);
        auto* yes = new QPushButton("はい", &question);
        connect(yes, &QPushButton::clicked, &question, &QDialog::accept);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        question.open();
        // A blank or Enter would press はい, the only button. The a is there to see that letters
        // don't fall back into the list behind.
        for (const char key : {'a', ' ', '\r'})
            QTest::keyClick(window.windowHandle(), key);
        QTRY_VERIFY(question.isActiveWindow());
        QCOMPARE(question.result(), int(QDialog::Rejected));
        // The keys are dropped altogether: they neither answer the question nor write in the
        // window behind.
        QVERIFY(question.isVisible() && list->text().isEmpty());
    }

    // Some window managers leave it to no window when two dialogs close at once.
    void theWindowBelowADialogGetsTheKeyboard() {
        QWidget window, opened;
        {
            // With the signals of the application blocked, nothing that listens to them learns
            // that this window was active. It must get the keyboard back later nevertheless.
            const QSignalBlocker neverActive(qApp); // as when a dialog comes right at the program's start
            window.show();
            QVERIFY(QTest::qWaitForWindowActive(&window));
        }
        // The upper dialog goes first and the lower one right after it, with no events in between.
        // For a moment the keyboard would belong to a window that is also about to go.
        const auto closeTwo = [&] {
            QDialog record(&window), question(&record);
            for (QDialog* dialog : {&record, &question}) {
                dialog->open();
                QVERIFY(QTest::qWaitForWindowActive(dialog));
            }
            question.hide();
            record.hide();
        };
        closeTwo();
        QTRY_VERIFY(window.isActiveWindow());
        opened.show();
        QTRY_VERIFY(opened.isActiveWindow());
        // The window used last before the dialogs is hidden now, so the keyboard has to go to the
        // other one.
        opened.hide(); // it was the last one
        closeTwo();
        QTRY_VERIFY(window.isActiveWindow());
        closeTwo();
        // This window comes up right after both dialogs have closed. The keyboard that is being
        // given back mustn't be taken from it again.
        opened.show(); // what the user asked for in them
        // A fixed wait instead of QTRY_VERIFY, which would be content with the first moment. The
        // window must still be active when steps that were put off have run.
        QTest::qWait(300);
        QVERIFY(opened.isActiveWindow());
    }

    // The designers begin with a list of what there is to open.
    void aWindowThatBeginsWithADialogGetsTheKeyboardAfterIt() {
        QWidget main, opened;
        main.show();
        QVERIFY(QTest::qWaitForWindowActive(&main));
        // The list belongs to the new window, which thus never has the keyboard before the dialog.
        // It can't be recognised as the window in use by having been active earlier.
        QDialog list(&opened);
        opened.show();
        list.open();
        QVERIFY(QTest::qWaitForWindowActive(&list));
        list.hide();
        main.activateWindow(); // as some desktops do
        QTest::qWait(300);
        QVERIFY(opened.isActiveWindow());
    }

    void theHelpLeavesTheKeyboardToTheWindowBelowADialog() {
        QWidget main, help;
        QDialog dialog(&main);
        main.show();
        QVERIFY(QTest::qWaitForWindowActive(&main));
        dialog.open();
        help.show();
        // The mark is set after the window was shown, so it has to be looked up when the keyboard
        // is given back and not remembered from the showing.
        help.windowHandle()->setProperty("isAside", true); // it stands there only now
        dialog.activateWindow();
        QTRY_VERIFY(dialog.isActiveWindow());
        dialog.hide();
        QTest::qWait(300);
        QVERIFY(main.isActiveWindow());
    }

    // Xfce gives it to the main window.
    void theWindowInUseGetsTheKeyboardBack() {
        QWidget main, used(&main, Qt::Dialog);
        const QLineEdit list(&main), field(&used);
        // In the first round main becomes active without having been asked for, and the keyboard
        // returns to the window in use. In the second one raise() shows that the program wants
        // main, which then keeps it.
        for (const bool isBrought : {false, true}) {
            QDialog dialog(&used);
            dialog.setModal(true);
            workIn({&main, &used, &dialog});
            dialog.hide();
            if (isBrought) main.raise(); // by the program itself
            main.activateWindow();
            // Typed before the keyboard has been put right. So the key itself has to be led to the
            // proper field, too.
            QTest::keyClick(main.windowHandle(), 'a');
            QCOMPARE((isBrought ? list : field).text(), "a");
            QTest::qWait(300);
            QCOMPARE(QApplication::activeWindow(), isBrought ? &main : &used);
        }
    }

    // So the desktop needn't choose one, and none is left without it.
    void theWindowBelowHasTheKeyboardBeforeTheDialogGoes() {
        QWidget main, used(&main, Qt::Dialog);
        QDialog dialog(&used);
        const QLineEdit name(&dialog);
        dialog.setModal(true);
        workIn({&main, &used, &dialog});
        dialog.hide();
        // One pass through the events without waiting. The window below has to be active by then,
        // not after a delay.
        QCoreApplication::processEvents();
        QVERIFY(used.isActiveWindow());
    }

    // KDE's Wayland gives it to the lower one after a click below both.
    void theUpperDialogKeepsTheKeyboard() {
        QWidget main;
        // Each dialog has the one before as its parent, so the upper one blocks the lower one and
        // must win when that is activated.
        QDialog lower(&main), upper(&lower);
        lower.setModal(true);
        upper.setModal(true);
        workIn({&main, &lower, &upper});
        lower.activateWindow();
        QTest::qWait(300);
        QVERIFY(upper.isActiveWindow());
    }

    void aWindowThatIsHiddenOrGreyLeavesTheKeyboard() {
        QWidget main, info(&main, Qt::Dialog), designer;
        info.setWindowState(Qt::WindowMaximized);
        for (QWidget* used : {&info, &designer}) {
            workIn({&main, used});
            main.activateWindow();
            QTest::qWait(300);
            QVERIFY(used->isActiveWindow());
            // For the second round the first window in use is hidden and main takes no input, so
            // neither may count as the place where the user works. The designer must keep the
            // keyboard.
            info.hide();
            main.setEnabled(false); // for as long as the designer is open
        }
    }

    // Xfce's list of programs and Alt+Tab lead to the main window only.
    void theWindowInUseHasTheKeyboardAfterAnotherProgram() {
        QWidget main, used(&main, Qt::Dialog);
        const QLineEdit list(&main), field(&used);
        for (const bool isClicked : {false, true}) {
            workIn({&main, &used});
            // Tells listeners that no window of the program has the keyboard, which is how a
            // change to another program looks from inside.
            emit qGuiApp->focusWindowChanged(nullptr);
            main.activateWindow();
            QTRY_COMPARE(QApplication::activeWindow(), &main);
            // A click in main means that the user wants this window. Without it the activation
            // counts as the desktop's choice, and both the key and the keyboard go to the window
            // in use.
            if (isClicked) QTest::mouseClick(main.windowHandle(), Qt::LeftButton);
            QTest::keyClick(main.windowHandle(), 'a');
            QCOMPARE((isClicked ? list : field).text(), "a");
            QTest::qWait(300);
            QCOMPARE(QApplication::activeWindow(), isClicked ? &main : &used);
        }
    }

    void theWindowInUseHasTheKeyboardAfterTheHelp() {
        QWidget main, used(&main, Qt::Dialog), help;
        // Makes the native window now, as there is no handle to carry the mark before that.
        help.winId();
        help.windowHandle()->setProperty("isAside", true);
        workIn({&main, &used, &help});
        help.hide();
        main.activateWindow(); // as Xfce does
        QTest::qWait(300);
        QVERIFY(used.isActiveWindow());
    }

    // Wayland lets fields have the keyboard before their window is active. So does this style, for tool
    // windows.
    void aClickLeadsBackToTheFieldInUse() {
        // With this hint a widget may have the focus although its window isn't the active one.
        struct Early : QProxyStyle {
            int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                          QStyleHintReturn* more) const override {
                return hint == SH_Widget_ShareActivation ||
                       QProxyStyle::styleHint(hint, option, widget, more);
            }
        } early;
        // Notes why the field got the focus, in the order of the events. It lets them pass
        // unchanged.
        struct Reasons : QObject {
            bool eventFilter(QObject*, QEvent* event) override {
                if (event->type() == QEvent::FocusIn) heard << static_cast<QFocusEvent*>(event)->reason();
                return false;
            }
            QList<Qt::FocusReason> heard;
        } reasons;
        QWidget window(nullptr, Qt::Tool);
        QLineEdit title(&window);
        title.setStyle(&early);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        title.setFocus();
        QWindow other; // no widget of the program is active then, as with another one's
        other.show();
        other.requestActivate();
        QTRY_VERIFY(!QApplication::focusWidget());
        title.installEventFilter(&reasons);
        QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, {5, 5});
        // Exactly one event, and for the reason that the window became active. A mouse reason or a
        // second event would mean that the field was treated as newly entered.
        QCOMPARE(reasons.heard, {Qt::ActiveWindowFocusReason});
    }

    void theFieldBelowADialogKeepsTheInputMethod() {
        QWidget window;
        auto* field = new QLineEdit(&window);
        window.show();
        // Held by a pointer because the dialog must be destroyed in the middle of the test, after
        // the field has the focus again.
        auto dialog = std::make_unique<QDialog>(&window);
        new QLineEdit(dialog.get());
        dialog->open();
        QVERIFY(QTest::qWaitForWindowActive(dialog.get()));
        dialog->hide();
        dialog->windowHandle()->destroy();
        window.activateWindow();
        QTRY_VERIFY(field->hasFocus());
        // Listens only from here on. What it hears then comes from the end of the dialog and not
        // from the change of focus before.
        const QSignalSpy served(qGuiApp, &QGuiApplication::focusObjectChanged);
        dialog.reset();
        // The input method has to be told of the field again once the dialog is destroyed, though
        // the focus hasn't moved.
        QVERIFY(served.contains({QVariant::fromValue<QObject*>(field)}));
    }

    // IBus ends a text itself that was ended for it, a moment later and wherever the keyboard is by then.
    void whatIsComposedIsEnteredOnceWhereItWasTyped() {
        QWidget window;
        auto* layout = new QVBoxLayout(&window);
        auto *first = new QLineEdit, *second = new QLineEdit;
        auto* next = new QPushButton("次");
        // A click on this button leaves the focus in the field, so no loss of focus ends the
        // composing. It has to be ended because of the click itself.
        next->setFocusPolicy(Qt::NoFocus);
        next->setShortcut(QKeySequence("Ctrl+N"));
        for (QWidget* each : std::initializer_list<QWidget*>{first, second, next})
            layout->addWidget(each);
        QStringList saved;
        // Saves the text and replaces it, like a step to the next photo. What is being composed
        // must be in the field before this runs, and mustn't come into the new text afterwards.
        connect(next, &QPushButton::clicked, this, [&] {
            saved << first->text();
            first->setText("次の写真");
        });
        first->setContextMenuPolicy(Qt::CustomContextMenu);
        connect(first, &QWidget::customContextMenuRequested, next, &QPushButton::click);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        const auto input = [](const QString& composed, const QString& entered = {}) {
            QInputMethodEvent event(composed, {});
            event.setCommitString(entered);
            QApplication::sendEvent(QGuiApplication::focusObject(), &event);
        };
        const auto click = [&](const QWidget* target) {
            QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, target->geometry().center());
            input({}); // what the input method says to it
            // The text was already entered when the click ended it. Both of these late copies have
            // to be dropped, wherever the focus is.
            input({}, "工事");
            input({}, "工事");
        };
        first->setFocus();
        input("こうじ");
        input("工事");
        click(second);
        QCOMPARE(first->text() + '/' + second->text(), "工事/");
        // The same letters are composed and confirmed twice in the regular way. They are no late
        // copies, so both count and the field reads 工事工事.
        input("工事"); // once more, and confirmed
        input({}, "工事");
        input({});
        input("工事");
        input({}, "工事");
        input({});
        QCOMPARE(second->text(), "工事工事");

        first->setFocus();
        // Four ways to run the same command while a text is being composed: the mouse, a shortcut,
        // the menu key and a call by the program.
        const std::function<void()> commands[] = {
            [&] { click(next); },
            [&] { QTest::keyClick(window.windowHandle(), Qt::Key_N, Qt::ControlModifier); },
            [&] {
                QContextMenuEvent menuKey(QContextMenuEvent::Keyboard, {}, {});
                QApplication::sendEvent(first, &menuKey);
            },
            [&] {
                // A click by the program comes with no user event that could end the composing, so
                // this has to be asked for first.
                Composition::endCurrent();
                next->click();
            },
        };
        for (const auto& run : commands) {
            first->clear();
            input("工事");
            run();
            // The exchange empties the list for the next round. One entry with the composed text
            // shows that it was in the field in time and that the command ran once.
            QCOMPARE(std::exchange(saved, {}), QStringList("工事"));
            QCOMPARE(first->text(), "次の写真");
        }
        first->clear();
        input("工事");
        // With a field given, composing ends only if it goes on in that field. The text in first
        // stays unconfirmed, and text() doesn't contain it.
        Composition::endCurrent(second); // a field that is closed while the user writes in another one
        QCOMPARE(first->text(), "");
    }

    // On GNOME's Wayland the input method says nothing then, and composes anew when he is back.
    void whatIsComposedIsEnteredBeforeTheUserLooksAtAnotherWindow() {
        QLineEdit title, other;
        title.show();
        QVERIFY(QTest::qWaitForWindowActive(&title));
        const auto compose = [&](const QString& text) {
            QInputMethodEvent event(text, {});
            QCoreApplication::sendEvent(&title, &event);
        };
        compose("かわ");
        other.show();
        QVERIFY(QTest::qWaitForWindowActive(&other));
        title.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&title));
        compose("やま");
        // かわ was entered when the other window opened. やま is still being composed, so it isn't
        // part of the text, and かわ isn't there twice.
        QCOMPARE(title.text(), "かわ");
    }

    // Input methods tell a field so that gets the keyboard. A title would count as begun by the user.
    void nothingIsEnteredByAnEmptyText() {
        QTextEdit title;
        QSignalSpy changed(&title, &QTextEdit::textChanged);
        // Neither composes nor enters anything. The field mustn't report a change for it, even
        // though it is an event of the input method.
        QInputMethodEvent nothing;
        QCoreApplication::sendEvent(&title, &nothing);
        QCOMPARE(changed.size(), 0);
    }

    // Fcitx 5 does so when the user goes to another window.
    void whatEndsInAFieldThatWasLeftIsEnteredOnce() {
        QWidget window;
        auto *first = new QLineEdit("甲", &window), *second = new QLineEdit("乙", &window);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // The first event composes, end enters 工事, and givenUp has neither text, as when the user
        // cancels.
        QInputMethodEvent composing("こうじ", {}), end, givenUp;
        end.setCommitString("工事");
        const auto compose = [&](QLineEdit* field) {
            field->setFocus();
            field->selectAll();
            QCoreApplication::sendEvent(field, &composing);
        };
        compose(first);
        compose(second);
        // 乙 was selected and composed over. Giving up brings it back, selected as before.
        QCoreApplication::sendEvent(second, &givenUp);
        QCOMPARE(second->selectedText(), "乙");
        compose(first);
        second->setFocus();
        // The end arrives after the focus has gone to the other field. It must take the place of
        // what was composed, so that the result is 工事 and not こうじ工事.
        QCoreApplication::sendEvent(first, &end);
        QTest::keyClick(window.windowHandle(), Qt::Key_End);
        QCOMPARE(first->text(), "工事");
    }

    // Be it that the user gives up, or that the field takes no such letters.
    void whatIsComposedOverComesBackWhenNothingIsEntered() {
        QWidget window;
        QLineEdit line("着工前", &window), number("12", &window);
        // Takes digits only, so a text entered by an input method can be refused here.
        number.setValidator(new QIntValidator(&number));
        QTextEdit text("着工<b>前</b>", &window);
        QComboBox list(&window);
        list.setEditable(true);
        list.setEditText("着工前");
        QGraphicsScene scene;
        QGraphicsView sheet(&scene, &window);
        QGraphicsTextItem* caption = scene.addText("着工\n前");
        caption->setTextInteractionFlags(Qt::TextEditorInteraction);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // Begins to compose over what is selected and then ends. Without a second argument nothing
        // is entered, which is the case of giving up.
        const auto compose = [](QWidget* field, const QString& entered = {}) {
            field->setFocus();
            QInputMethodEvent begin("か", {}), end;
            end.setCommitString(entered);
            QApplication::sendEvent(field, &begin);
            QApplication::sendEvent(field, &end);
        };
        line.selectAll();
        compose(&line);
        QCOMPARE(line.selectedText(), "着工前");
        // Taking the letters away and putting them back must not count as a change by the user.
        QVERIFY(!line.isModified());
        list.lineEdit()->selectAll();
        compose(&list);
        QCOMPARE(list.lineEdit()->selectedText(), "着工前");
        text.selectAll();
        compose(&text);
        QCOMPARE(text.textCursor().selectedText(), "着工前");
        QVERIFY(!text.document()->isModified());
        caption->setFocus();
        QTextCursor all(caption->document());
        all.select(QTextCursor::Document);
        caption->setTextCursor(all);
        // The event goes to the view, which hands it to the text that has the focus in the scene.
        // So the caption is reached in the way an input method reaches it.
        compose(&sheet);
        QCOMPARE(caption->toPlainText(), "着工\n前");
        QVERIFY(caption->textCursor().hasSelection());
        number.selectAll();
        // The validator refuses 蚊, so the old number has to come back selected. The 3 that follows
        // is accepted and replaces it.
        compose(&number, "蚊");
        QCOMPARE(number.selectedText(), "12");
        compose(&number, "3");
        QCOMPARE(number.text(), "3");

        // The new text may be as long as what stood around the selected one, which goes, too.
        connect(&line, &QLineEdit::textEdited, &line, [&line] { line.setText(line.text().remove("着工")); });
        line.setText("着工前");
        // Only 前 is selected. Entering 完成 gives 着工完成, from which the handler removes 着工 and leaves
        // 完成. Nothing old may be put back then, though the length is that of the text around the
        // selection.
        line.setSelection(2, 1);
        compose(&line, "完成");
        QCOMPARE(line.text(), "完成");
    }

    // As without an input method; so does what is entered at once.
    void whatIsComposedOverLettersLooksAsTheyDid() {
        QWidget window;
        QTextEdit text(&window);
        QGraphicsScene scene;
        QGraphicsView sheet(&scene, &window);
        QGraphicsTextItem* caption = scene.addText({});
        caption->setTextInteractionFlags(Qt::TextEditorInteraction);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // Written for both kinds of text, which share these functions but no common base class for
        // them. The second argument is the widget that receives the events.
        const auto check = [](auto& edit, QWidget* field) {
            // The first list composes in two steps and then enters, the second one enters at once.
            // An empty part marks the entering in both.
            for (const QStringList& composed : {QStringList{"か", "かん", {}}, QStringList{QString()}}) {
                edit.setHtml("<b>着工前</b>");
                edit.setFocus();
                QTextCursor all(edit.document());
                all.select(QTextCursor::Document);
                edit.setTextCursor(all);
                for (const QString& part : composed) {
                    QInputMethodEvent event(part, {});
                    if (part.isEmpty()) event.setCommitString("完成");
                    QApplication::sendEvent(field, &event);
                }
                QCOMPARE(edit.toPlainText(), "完成");
                // The new letters are bold like those they replace. The format has to be kept from
                // before the composing, since the letters that had it are gone by then.
                QCOMPARE(edit.textCursor().charFormat().fontWeight(), int(QFont::Bold));
            }
        };
        check(text, &text);
        sheet.setFocus();
        check(*caption, &sheet);
    }

    void inputMethodsLeaveLockedFieldsAlone() {
        QLineEdit line;
        QTextEdit text;
        for (QWidget* field : {static_cast<QWidget*>(&line), static_cast<QWidget*>(&text)})
            for (const bool isLocked : {false, true}) {
                // Set by name because the two classes have this property each for itself and not
                // from QWidget.
                field->setProperty("readOnly", isLocked);
                QInputMethodQueryEvent query(Qt::ImEnabled);
                QApplication::sendEvent(field, &query);
                // A locked field has to tell the input method that it takes no text, so that
                // nothing is composed there in the first place.
                QCOMPARE(query.value(Qt::ImEnabled).toBool(), !isLocked);
            }
    }

    void aNoticeThatClosesEndsNoComposition() {
        QLineEdit title;
        title.show();
        QVERIFY(QTest::qWaitForWindowActive(&title));
        QInputMethodEvent composing("こうじ", {});
        QApplication::sendEvent(&title, &composing);
        // A window of its own that doesn't take the focus. Its closing mustn't be mistaken for the
        // end of the field's window.
        QWidget notice(nullptr, Qt::ToolTip);
        notice.show();
        notice.close();
        QCOMPARE(title.text(), QString());
        // When the window of the field itself closes, the text is entered, so nothing typed is
        // lost.
        title.close();
        QCOMPARE(title.text(), "こうじ");
    }

    void theWheelTurnsOnlyTheFieldInUse() {
        QWidget window;
        auto* list = new QComboBox(&window);
        list->addItems({"1", "2", "3"});
        new QLineEdit(&window);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        const auto turn = [list] {
            // One step of a usual wheel, downwards. A list that listens to it goes on to the next
            // entry.
            QWheelEvent event({}, {}, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
            QApplication::sendEvent(list, &event);
            return list->currentIndex();
        };
        // First the other field has the focus and the list stays at 0. With the focus the same
        // turn brings it to 1.
        window.findChild<QLineEdit*>()->setFocus();
        QCOMPARE(turn(), 0);
        list->setFocus();
        QCOMPARE(turn(), 1);
    }

    void pageKeysTurnPagesAndNoValues() {
        QDialog window;
        auto* tabs = new QTabWidget(&window);
        auto* page = new QWidget;
        auto* list = new QComboBox(page);
        list->addItems({"2026", "2027"});
        auto* date = new QDateEdit(QDate(2026, 10, 1), page);
        tabs->addTab(page, "1");
        tabs->addTab(new QLineEdit, "2");
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        for (QWidget* field : std::initializer_list<QWidget*>{list, date}) {
            field->setFocus();
            QTest::keyClick(field, Qt::Key_PageDown, Qt::ControlModifier);
            QCOMPARE(tabs->currentIndex(), 1);
            // The first field is on the hidden page now, so the way back has to begin at the
            // widget that has the focus on the second page.
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_PageUp, Qt::ControlModifier);
            QCOMPARE(tabs->currentIndex(), 0);
        }
        // Out of the tabs there is no page to turn. The keys must then do nothing at all, and not
        // fall back to changing the list or the date.
        page->setParent(&window); // without tabs
        page->show();
        for (QWidget* field : std::initializer_list<QWidget*>{list, date})
            QTest::keyClick(field, Qt::Key_PageDown, Qt::ControlModifier);
        QCOMPARE(list->currentIndex(), 0);
        QCOMPARE(date->date(), QDate(2026, 10, 1));
    }

    // As when the user looks at another window. What he has selected is pasted over.
    void menusEndInputAndKeepTheSelection() {
        QMainWindow window;
        QMenu* menu = window.menuBar()->addMenu("ファイル(&F)");
        menu->addAction("保存(&S)");
        auto* field = new QLineEdit;
        window.setCentralWidget(field);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        field->setFocus();
        QSignalSpy ended(field, &QLineEdit::editingFinished);
        // Setting the text drops the selection. What is selected must come back although the field
        // rewrites itself as its input ends.
        connect(field, &QLineEdit::editingFinished, this, [&] { field->setText("10"); }); // as it conforms
        int opened = 0;
        const auto seeMenu = [&](const std::function<void()>& open) {
            // An edit by the user, so there is input that the menu has to end.
            QTest::keyClick(field, '9');
            field->selectAll();
            open();
            QTRY_VERIFY(QApplication::activePopupWidget());
            // The input ends exactly once for each menu, and it has ended by the time the menu is
            // open.
            QCOMPARE(ended.size(), ++opened);
            QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Escape);
            QTRY_VERIFY(!QApplication::activePopupWidget());
            window.activateWindow();
            field->setFocus();
            // The text is the 10 that the handler has set, and all of it is selected, as the 9 was
            // before.
            QCOMPARE(field->selectedText(), "10");
            // Closing the menu and coming back to the field doesn't end the input a second time.
            QCOMPARE(ended.size(), opened);
        };
        // Menus open in four ways: by the program, by a letter with Alt, by the right mouse
        // button, and from the menu bar once that has the keyboard.
        seeMenu([&] { menu->popup({}); });
        seeMenu([&] { QTest::keyClick(field, Qt::Key_F, Qt::AltModifier); });
        seeMenu([&] {
            QContextMenuEvent click(QContextMenuEvent::Mouse, {5, 5}, field->mapToGlobal(QPoint(5, 5)));
            QApplication::sendEvent(field, &click);
        });
        seeMenu([&] {
            window.menuBar()->setFocus(Qt::MenuBarFocusReason); // by Alt
            window.menuBar()->setActiveAction(menu->menuAction());
        });
    }

    // Who is still typing would close it unread.
    void messagesHearNoKeyWhileTheUserTypes() {
        QTimer user;
        QStringList read;
        // Plays the user. The first blank and Enter come while typing is still going on and must
        // leave the box open; its text is then noted. After a pause of 600 ms the same keys close
        // it.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
            if (!box || !box->isActiveWindow()) return;
            QTest::keyClick(box->windowHandle(), Qt::Key_Space);
            QTest::keyClick(box->windowHandle(), Qt::Key_Return);
            if (!box->isVisible()) return;
            read << box->text();
            user.start(600);
        });
        user.start(20);
        Messages::warn(nullptr, "数値を入力してください。");
        // One entry means that the box withstood the first keys and closed with the next ones.
        QCOMPARE(read, QStringList("数値を入力してください。"));
    }

    // As when an input method brings more letters to a field that takes none.
    void messagesAreNotShownTwiceAtOnce() {
        const auto tell = [] { Messages::warn(nullptr, "変更できません。\r\n読み取り専用です。"); };
        QTimer user;
        int closed = 0;
        connect(&user, &QTimer::timeout, this, [&] {
            QWidget* box = QApplication::activeModalWidget();
            if (box && box->close()) ++closed;
        });
        user.start(100);
        // This call is put off and runs in the event loop of the box that the next line opens. The
        // same text is on the screen at that time, so no second box may appear, and the timer
        // closes just one.
        QTimer::singleShot(0, tell);
        tell();
        QCOMPARE(closed, 1);
    }

    // A spreadsheet's cell comes with the end of its row.
    void linesArePastedWithoutTheirEnd() {
        QGuiApplication::clipboard()->setText("12\r\n");
        QLineEdit line;
        QComboBox list;
        list.setEditable(true);
        QDoubleSpinBox number;
        number.setSuffix(" mm");
        // Three kinds of fields, since lists and number fields hold a line edit inside and must
        // treat the pasted text like a plain one.
        for (QWidget* field : std::initializer_list<QWidget*>{&line, &list, &number}) {
            QTest::keySequence(field, QKeySequence::SelectAll);
            QTest::keySequence(field, QKeySequence::Paste);
        }
        QCOMPARE(line.text() + '/' + list.currentText() + '/' + number.text(), "12/12/12 mm");

        // Only the last line end goes. The one in between becomes a blank, so "a b" is added to
        // the 12 that is there.
        QGuiApplication::clipboard()->setText("a\nb\n");
        // Qt leaves this menu to the caller, who has to delete it.
        const std::unique_ptr<QMenu> menu(line.createStandardContextMenu());
        menu->popup({});
        // The command is found by its translated name. Only the beginning is compared, as the
        // shortcut may follow it.
        for (QAction* command : menu->actions())
            if (command->text().startsWith(QLineEdit::tr("&Paste"))) command->trigger();
        QCOMPARE(line.text(), "12a b");
        menu->close();
    }

    void textIsDraggedFromNoField() {
        QWidget window;
        auto* layout = new QVBoxLayout(&window);
        auto* text = new QTextEdit("護岸工");
        auto* lines = new QPlainTextEdit("護岸工");
        layout->addWidget(text);
        layout->addWidget(lines);
        window.show();
        const auto hold = [&](const QAbstractScrollArea* field) {
            // A point a little inside the field, on its first letters, in the coordinates of the
            // window that gets the click.
            const QPoint letter = field->viewport()->mapTo(&window, QPoint(12, 12));
            QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, letter);
        };
        text->selectAll();
        hold(text);
        // Qt normally keeps the selection when it is pressed on, because a drag may begin there.
        // That it is gone at the press shows that no drag is prepared.
        QVERIFY(!text->textCursor().hasSelection());
        lines->selectAll();
        hold(lines);
        QVERIFY(!lines->textCursor().hasSelection());
    }

    void textsAreNoMarkup() {
        // The second label shows the same letters as markup, which leaves just a bold A. The first
        // one has to show the tags too, so it must be more than twice as wide.
        QLabel name("<b>A</b>"), own(name.text());
        own.setTextFormat(Qt::RichText);
        QVERIFY(name.sizeHint().width() > 2 * own.sizeHint().width());
    }

    void pointersNest() {
        {
            const PointerHourglass outer;
            {
                // The inner object takes the hourglass away only for its own lifetime. When its
                // block ends the wait pointer is back, and when the outer one ends there is none.
                const PointerDefault inner;
                QVERIFY(!ScreenPointer::current());
            }
            QCOMPARE(*ScreenPointer::current(), Qt::WaitCursor);
        }
        QVERIFY(!ScreenPointer::current());
    }

    void manyRequestsRunOnce() {
        int runs = 0;
        Deferred deferred([&] { ++runs; });
        for (int i = 0; i < 5; ++i)
            deferred.request();
        // A request only notes that the work is wanted. It runs when events are next handled, once
        // for all five requests.
        QCOMPARE(runs, 0);
        QTest::qWait(10);
        QCOMPARE(runs, 1);
        deferred.request();
        // Cancelled before events could run, so the number of runs stays at 1.
        deferred.cancel();
        QTest::qWait(10);
        QCOMPARE(runs, 1);
    }

    void colorsAreLightOnADarkDesktop() {
        // The style in use has to be a proxy around another one, whose name is then compared.
        // Without the proxy there would be nothing to ask for it.
        const auto* style = qobject_cast<QProxyStyle*>(QApplication::style());
        QVERIFY(style);
        QCOMPARE(style->baseStyle()->name(), "fusion"); // others have colours of their own
        const QPalette colors = QLabel().palette();
        // Lightness goes from 0 to 255: grounds have to lie above 200 here and letters below 150,
        // so the two can't come close.
        for (const auto role : {QPalette::Window, QPalette::Base, QPalette::Button, QPalette::ToolTipBase})
            QVERIFY2(colors.color(role).lightness() > 200, qPrintable(QString::number(role)));
        for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText,
                                QPalette::ToolTipText, QPalette::PlaceholderText, QPalette::Link})
            QVERIFY2(colors.color(role).lightness() < 150, qPrintable(QString::number(role)));
    }

    // What KDE does when the user changes to a dark look while the program runs.
    void colorsStayLightWhenTheDesktopChanges() {
        const QPalette dark(Qt::black);
        QMainWindow window;
        window.menuBar()->addMenu("ファイル");
        window.show();
        // The colours are noted before the change and must be the very same afterwards.
        const QPalette colors = window.menuBar()->palette();
        // With that property set, the palette of the application is left as it is. The style and
        // the menu bar are changed in either case.
        if (qApp->property("KDE_COLOR_SCHEME_PATH").toString().isEmpty()) QApplication::setPalette(dark);
        QApplication::setStyle("Windows");
        window.menuBar()->setPalette(dark);
        // Setting the plain style has removed the proxy. Its return is put off to the event loop,
        // so it has to be awaited before the colours are compared.
        QTRY_VERIFY(qobject_cast<QProxyStyle*>(QApplication::style()));
        QCOMPARE(window.menuBar()->palette(), colors);
        colorsAreLightOnADarkDesktop();
    }

    void desktopsChangeNoHabits() {
        struct Desktop : QProxyStyle { // as KDE and GNOME have it
            // Answers 1 to each question. An answer of 0 below can therefore only come from
            // WindowStyle itself, and WinLayout is 0 as well.
            int styleHint(StyleHint, const QStyleOption*, const QWidget*, QStyleHintReturn*) const override {
                return 1;
            }
        };
        WindowStyle style;
        // The proxy takes ownership of its base style, so this one isn't deleted here.
        style.setBaseStyle(new Desktop);
        QCOMPARE(style.styleHint(QStyle::SH_ItemView_ActivateItemOnSingleClick), 0);
        QCOMPARE(style.styleHint(QStyle::SH_DialogButtonLayout), int(QDialogButtonBox::WinLayout));
    }

    void framesAreWholeAtEveryScale() {
        for (const double scale : {1.0, 1.25, 1.5}) {
            // At a scale of 1.5 the places 4 and 6 fall on the whole pixels 6 and 9, while 5 and 7
            // fall on 7.5 and 10.5.
            for (const int place : {4, 5, 6, 7}) { // whole and half pixels of the screen
                QWidget window;
                window.resize(60, 60);
                QTextEdit box(&window);
                box.setGeometry(place, place, 30 + place, 31);
                // The picture counts in pixels of the screen: 60 becomes 75 at a scale of 1.25.
                // The ratio set on it makes render() draw at that scale.
                QImage picture(window.size() * scale, QImage::Format_RGB32);
                picture.setDevicePixelRatio(scale);
                window.render(&picture);
                const int background = qGray(picture.pixel(0, 0));
                // Dark pixels on a line through the middle: one side, then the other.
                const auto sides = [&](bool across) {
                    const QPointF middle = QRectF(box.geometry()).center() * scale;
                    // The far edge of the box in pixels of the picture. With place 5 and scale 1.5
                    // it is (5 + 35) * 1.5 = 60 across, and the loop looks two pixels past the
                    // edge's start.
                    const int end = int((across ? box.x() + box.width() : box.y() + box.height()) * scale);
                    int found = 0;
                    for (int i = 0, last = background; i < end + 2; ++i) {
                        const int grey = qGray(across ? picture.pixel(i, int(middle.y()))
                                                      : picture.pixel(int(middle.x()), i));
                        // Counts only the step from light to dark, so a side two pixels thick is
                        // still one. A side that isn't drawn makes the count 1 instead of 2.
                        if (grey < background - 15 && last >= background - 15) ++found;
                        last = grey;
                    }
                    return found;
                };
                QCOMPARE(sides(true), 2);
                QCOMPARE(sides(false), 2);
            }
        }
    }
};

int main(int argc, char** argv) {
    const QTemporaryDir data; // KDE's, with its colours
    QDir(data.path()).mkdir("color-schemes");
    // Opening it for writing is enough to create the file. It stays empty and is closed at the end
    // of the statement.
    QFile(data.filePath("color-schemes/BreezeLight.colors")).open(QFile::WriteOnly);
    // The folder comes first in the list, so it is searched before those of the system.
    qputenv("XDG_DATA_DIRS", QFile::encodeName(data.path()) + ":/usr/local/share:/usr/share");
    // This palette and the style in the next line have to be set before the Application is made.
    // The tests on colours then see whether it overrides both from the start.
    QApplication::setPalette(QPalette(Qt::black)); // a dark desktop's
    qputenv("QT_STYLE_OVERRIDE", "Windows");
    Application app(argc, argv);
    TestApplication test;
    // The number of failures becomes the exit code, which windowsKeepTheirSizeWithoutAScreen()
    // reads from the copy it starts.
    return QTest::qExec(&test, argc, argv);
}

#include "tst_Application.moc"
