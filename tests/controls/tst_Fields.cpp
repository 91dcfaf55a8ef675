// What fields take, from the keyboard, the clipboard and the input method, and what the small dialogs give
// back.
#include "CSHBF.h"
#include "DateField.h"
#include "NameDialog.h"
#include "TextBox.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"
#include "frmReplaceDisk.h"

#include <QApplication>
#include <QClipboard>
#include <QDateEdit>
#include <QDragEnterEvent>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPushButton>
#include <QScreen>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QToolTip>

class tst_Fields : public QObject {
    Q_OBJECT

    // Answers the next modal dialog.
    static void whenAsked(std::function<void(QDialog*)> answer) {
        QTimer::singleShot(0,
                           [answer] { answer(qobject_cast<QDialog*>(QApplication::activeModalWidget())); });
    }

private slots:
    void numbersOnly_data() {
        QTest::addColumn<KeyFilter::Kind>("kind");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("committed");
        QTest::addColumn<QString>("after");

        QTest::newRow("digit") << KeyFilter::Digits << "1"
                               << "2"
                               << "12";
        QTest::newRow("full-width") << KeyFilter::Digits << "1"
                                    << "２３"
                                    << "123";
        QTest::newRow("letters") << KeyFilter::Digits << "1"
                                 << "二"
                                 << "1";
        QTest::newRow("no sign") << KeyFilter::Digits << "1"
                                 << "-"
                                 << "1";
        QTest::newRow("sign") << KeyFilter::SignedInteger << ""
                              << "－"
                              << "-";
        QTest::newRow("minus of an input method") << KeyFilter::SignedDecimal << ""
                                                  << "−０．３"
                                                  << "-0.3";
        QTest::newRow("second sign") << KeyFilter::SignedInteger << "-5"
                                     << "-"
                                     << "-5";
        QTest::newRow("point") << KeyFilter::Decimal << "1"
                               << "．5"
                               << "1.5";
        QTest::newRow("second point") << KeyFilter::SignedDecimal << "-1.5"
                                      << "."
                                      << "-1.5";
    }

    void numbersOnly() {
        QFETCH(KeyFilter::Kind, kind);
        QFETCH(QString, before);
        QFETCH(QString, committed);
        QLineEdit box;
        box.setValidator(new KeyFilter(kind, &box));
        box.setText(before);
        QInputMethodEvent event;
        event.setCommitString(committed);
        QApplication::sendEvent(&box, &event);
        QTEST(box.text(), "after");
        QCOMPARE(box.isModified(), before != box.text()); // by which windows know that something was typed
    }

    // Bytes of the text as it will stand, two for a kanji; what fits of a longer insertion goes in.
    void byteLimitCutsWhatIsInserted() {
        QLineEdit box;
        box.show();
        QVERIFY(QTest::qWaitForWindowActive(&box));
        auto* limit = new ByteLimit(6, &box);
        box.setValidator(limit);
        QSignalSpy cut(limit, &ByteLimit::cut);
        const auto commit = [&box](const QString& text) {
            QInputMethodEvent event;
            event.setCommitString(text);
            QApplication::sendEvent(&box, &event);
        };
        box.setText("a終");
        box.setCursorPosition(1);
        commit("工事名");
        QCOMPARE(box.text(), "a工終");
        QVERIFY(box.isModified());
        QCOMPARE(cut.takeFirst().value(0), "a工事名終");
        QTest::keyClicks(&box, "bc"); // one key too many is told beside the box
        QTRY_VERIFY(QToolTip::text().contains("半角 6 文字"));
        QVERIFY(cut.isEmpty());
        box.selectAll();
        commit("工事名");
        QCOMPARE(box.text(), "工事名");

        box.setText("longer from the start");
        QCOMPARE(box.text(), "longer from the start");
        box.backspace();
        box.insert("ab");
        QCOMPARE(box.text(), "longer from the star");
    }

    void aSelectedSignCanBeReplaced() {
        QLineEdit box;
        basStandardCtrl::FilterSignedIntegerKey(&box);
        box.setText("-5");
        box.setSelection(0, 1);
        QTest::keyClicks(&box, "-");
        QCOMPARE(box.text(), "-5");
    }

    void enteredBoxesSelectTheirText() {
        QWidget window, other;
        auto* first = new QLineEdit("abc", &window);
        auto* second = new QLineEdit("abc", &window);
        second->move(0, 40);
        for (QLineEdit* box : {first, second})
            basStandardCtrl::SelectAllOnFocus(box);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QTest::mouseClick(second, Qt::LeftButton);
        QCOMPARE(second->selectedText(), "abc");

        // What is typed at once stays, and so does what was typed before a look at another window.
        first->setFocus();
        QTest::keyClick(first, '1');
        QTest::qWait(1);
        QTest::keyClick(first, '2');
        other.show();
        QVERIFY(QTest::qWaitForWindowActive(&other));
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QTest::qWait(1);
        QTest::keyClick(first, '3');
        QCOMPARE(first->text(), "123");
    }

    void captionsTakeLettersThatPrintersHave() {
        TextBox caption(TextBox::Rich);
        QGuiApplication::clipboard()->setText("カ\u3099ート\u3099⻑さ");
        caption.paste();
        QCOMPARE(caption.text(), "ガード長さ");

        // Cells of a spreadsheet stay apart: a point and a distance would make another point. The end of
        // their row would push the text out of a box for one line.
        caption.clear();
        QGuiApplication::clipboard()->setText("No.12\t5\r\n");
        caption.paste();
        QCOMPARE(caption.text(), "No.12 5");
    }

    // Their tables and pictures may name files of this computer. Only our own texts keep their fonts.
    void captionsTakeOnlyLettersOfOtherPrograms() {
        TextBox own(TextBox::Rich), caption(TextBox::Rich);
        own.setContent("太字", {.Bold = true});
        own.selectText();
        own.copy();
        caption.paste();
        QVERIFY(caption.textCursor().charFormat().font().bold());

        caption.clear();
        caption.resize(200, 60);
        caption.show();
        QMimeData page;
        page.setText("注意");
        page.setHtml("<table border=1><tr><td><b>注意</b><img src='file:///etc/logo.png'></td></tr></table>");
        QDragEnterEvent enter({5, 5}, Qt::CopyAction, &page, Qt::LeftButton, {});
        QApplication::sendEvent(caption.viewport(), &enter);
        QDropEvent drop({5, 5}, Qt::CopyAction, &page, Qt::LeftButton, {});
        QApplication::sendEvent(caption.viewport(), &drop);
        QCOMPARE(caption.text(), "注意");
        QVERIFY(!caption.toHtml().contains("<table"));
    }

    void aLineOfLargeLettersStaysInTheMiddle() {
        TextBox caption(TextBox::Rich);
        caption.resize(200, 20);
        caption.setContent("施工状況", {.Size = 20});
        caption.show();
        const QScrollBar* bar = caption.verticalScrollBar();
        QVERIFY(bar->maximum() > 1);
        QCOMPARE(bar->value(), bar->maximum() / 2);
        caption.moveCursor(QTextCursor::End); // scrolls to it
        QCOMPARE(bar->value(), bar->maximum() / 2);
    }

    void aLongTextIsCutAloud() {
        QLineEdit box;
        basStandardCtrl::SetMaxLength(&box, 3);
        box.show();
        QVERIFY(QTest::qWaitForWindowActive(&box));
        box.insert("長い名前");
        QCOMPARE(box.text(), "長い名");
        QTRY_VERIFY(QToolTip::text().startsWith("3 文字"));
    }

    void aDateCanBeEmpty() {
        DateField field("yyyy/MM/dd", true);
        QSignalSpy changes(&field, &DateField::dateChanged);
        field.setDate({2024, 4, 1});
        field.setDate({});
        QCOMPARE(field.date(), QDate());
        field.setDate({2024, 5, 1});
        QCOMPARE(field.date(), QDate(2024, 5, 1));
        QCOMPARE(changes.size(), 3);

        DateField required;
        required.setDate({2024, 4, 1});
        required.setDate({});
        QCOMPARE(required.date(), QDate(2024, 4, 1));
    }

    void datesAreTypedWithOrWithoutSlashes() {
        DateField field;
        field.show();
        QVERIFY(QTest::qWaitForWindowActive(&field));
        const auto typed = [&field](const char* keys) {
            field.setDate({2025, 3, 31});
            auto* edit = field.findChild<QDateEdit*>();
            edit->setFocus();
            edit->setSelectedSection(QDateTimeEdit::YearSection);
            QTest::keyClicks(edit, keys);
            return field.date();
        };
        const QDate day(2024, 2, 29);
        for (const char* keys : {"20240229", "2024/02/29", "2024/2/29"})
            QCOMPARE(typed(keys), day);
        QCOMPARE(typed("/4/30"), QDate(2025, 4, 30));

        field.setDate({2025, 3, 31});
        auto* edit = field.findChild<QDateEdit*>();
        edit->selectAll();
        QTest::keyClicks(edit, "2024/02/29");
        QCOMPARE(field.date(), day);

        field.setDate({2025, 3, 31});
        QGuiApplication::clipboard()->setText("令和6年2月29日");
        QTest::keySequence(edit, QKeySequence::Paste);
        QCOMPARE(field.date(), day);
        QCOMPARE(edit->currentSection(), QDateTimeEdit::DaySection);
    }

    // Input methods on Linux heed no hint to stay closed.
    void datesComeFromInputMethods() {
        DateField field;
        field.show();
        QVERIFY(QTest::qWaitForWindowActive(&field));
        auto* edit = field.findChild<QDateEdit*>();
        for (const QStringList& texts : {QStringList{"２０２４／２／２９"},
                                         {"２０２４", "０２", "２９"},
                                         {"20240229"},
                                         {"令和6年2月29日"},
                                         {"2月29日"}}) {
            field.setDate({texts.size() == 1 && texts[0].startsWith("2月") ? 2024 : 2025, 3, 31});
            edit->setFocus();
            edit->setSelectedSection(QDateTimeEdit::YearSection);
            for (const QString& text : texts) {
                QInputMethodEvent composing(text, {}), end;
                end.setCommitString(text);
                QApplication::sendEvent(edit, &composing);
                QApplication::sendEvent(edit, &end);
            }
            QTest::keyClick(edit, Qt::Key_Return);
            QCOMPARE(field.date(), QDate(2024, 2, 29));
        }
    }

    void aDateIsTypedAfterOneClick() {
        for (const QDate& before : {QDate(), QDate(2025, 3, 31)}) {
            DateField field("yyyy-MM-dd", true);
            field.setDate(before);
            field.show();
            QVERIFY(QTest::qWaitForWindowActive(&field));
            auto* edit = field.findChild<QDateEdit*>();
            QTest::mouseClick(field.windowHandle(), Qt::LeftButton, {},
                              edit->mapTo(&field, QPoint(12, edit->height() / 2)));
            QTest::keyClicks(QApplication::focusWidget(), "2024-02-29");
            QCOMPARE(field.date(), QDate(2024, 2, 29));
        }
    }

    void windowsStayInTheWorkArea() {
        const QRect area = QGuiApplication::primaryScreen()->availableGeometry();
        QWidget window;
        basMoveForm::MoveFormInWorkArea(&window, 1e6, 1e6, 6000, 3000);
        QCOMPARE(window.size(), QSize(400, 200));
        QCOMPARE(window.geometry().bottomRight(), area.bottomRight());
        basMoveForm::MoveFormInWorkArea(&window, -500, -500, 1e6, 1e6);
        QCOMPARE(window.geometry(), area);
        window.resize(area.width() + 100, 100);
        basMoveForm::CenterForm(&window);
        QCOMPARE(window.x(), area.left());
    }

    void namesInARow() {
        QStringList names;
        NameDialog dialog(nullptr, "フォルダの追加");
        dialog.setAdding(true);
        dialog.acceptName = [&](const QString& name) { return names << name, name != "既存"; };
        dialog.show();
        auto* box = dialog.findChild<QLineEdit*>();
        for (const QString name : {"測量", "既存"}) {
            box->setText(name);
            dialog.accept();
        }
        QVERIFY(dialog.isVisible());
        QCOMPARE(names, QStringList({"測量", "既存"}));
        QCOMPARE(dialog.text(), "測量");
        QCOMPARE(box->text(), "既存"); // refused: stays to be mended
    }

    void theNextDisc() {
        frmReplaceDisk prompt(nullptr, frmReplaceDisk::Choice::ResumeOrIgnore);
        whenAsked([](QDialog* dialog) { dialog->close(); });
        prompt.exec();
        QVERIFY(prompt.Cancel());
        // Enter goes on, also behind a path that was typed.
        for (const char* place : {"cmdResume", "txtPath"}) {
            whenAsked([place](QDialog* dialog) {
                auto* control = dialog->findChild<QWidget*>(place);
                control->setFocus();
                QTest::keyClick(control, Qt::Key_Return);
            });
            prompt.exec();
            QVERIFY(!prompt.Cancel());
            QVERIFY(!prompt.Ignore());
        }
    }

    void choosesAFolder() {
        QTemporaryDir folder;
        CSHBF browser;
        browser.RootID = -1;
        browser.Path = folder.path();
        whenAsked([](QDialog* dialog) { dialog->accept(); });
        QCOMPARE(browser.Show(), folder.path());
        browser.Path = "/missing";
        whenAsked([](QDialog* dialog) { dialog->reject(); });
        QCOMPARE(browser.Show(), QString());
        QCOMPARE(browser.Path, "/missing");
    }
};

QTEST_MAIN(tst_Fields)
#include "tst_Fields.moc"
