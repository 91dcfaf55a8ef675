// What fields take, from the keyboard, the clipboard and the input method, and what the small dialogs give
// back.
#include "CSHBF.h"
#include "CountBox.h"
#include "DateField.h"
#include "FieldWalk.h"
#include "NameDialog.h"
#include "Notices.h"
#include "NumberBox.h"
#include "TextBox.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"
#include "frmReplaceDisk.h"

#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QDragEnterEvent>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPushButton>
#include <QScreen>
#include <QScrollBar>
#include <QShortcut>
#include <QSignalSpy>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QToolButton>
#include <QToolTip>
#include <QUrl>
#include <QVBoxLayout>

// A date, and the field behind it.
class DateWindow : public QWidget {
public:
    // The layout hands both fields to the window, which deletes them, so the two pointers need no
    // clean-up. Keys go to QApplication::focusWidget(), which is null while no window is active,
    // hence the wait. Its result is dropped, so a window that stays inactive shows up in the
    // checks of the test.
    DateWindow() : field(new DateField), next(new QLineEdit) {
        auto* layout = new QVBoxLayout(this);
        layout->addWidget(field);
        layout->addWidget(next);
        show();
        activateWindow();
        (void)QTest::qWaitForWindowActive(this);
    }

    // Looked up by type on each call, as the field has no accessor used here for its inner editor.
    QLineEdit* edit() const { return field->findChild<QLineEdit*>(); }

    // Counts of characters in a text such as 2025/03/31: 2 ends behind "20", 6 behind "2025/0" and
    // 9 behind "2025/03/3". They hold for yyyy/MM/dd with its leading zeros, and must change with
    // that format.
    enum Part { Year = 2, Month = 6, Day = 9 }; // where they stand in the text
    void click(Part part) const {
        // The width of the characters before the place, in the font of the editor, gives the x to
        // click at. It counts from the left edge of the widget and leaves out frame and margin. An
        // empty text gives 0, whatever the part.
        const int before = edit()->fontMetrics().horizontalAdvance(edit()->text().left(part));
        QTest::mouseClick(edit(), Qt::LeftButton, {}, {before + 4, edit()->height() / 2});
    }

    // Wherever the keys lead.
    static void type(const QString& keys) {
        // The focus is asked for again at each key, because a tab among the keys moves it and the
        // rest belongs to the next field. Keys pass through toLatin1(), so Japanese text can't be
        // sent this way; for that the tests use input method events.
        for (const QChar key : keys)
            QTest::keyClick(QApplication::focusWidget(), key.toLatin1());
    }

    DateField* field;
    QLineEdit* next;
};

// Qt Test runs the private slots one after the other in one application, so they share the
// clipboard, the active window and the tool tip. A test therefore sets what it reads from these
// itself, and waits for its window to be active before it sends keys that depend on the focus.
class tst_Fields : public QObject {
    Q_OBJECT

    // Answers the next modal dialog.
    static void whenAsked(std::function<void(QDialog*)> answer) {
        // A modal dialog blocks its caller, so the answer has to be arranged before the call that
        // opens it. The timer fires as soon as events are handled, which is then in the loop of
        // the dialog. Were events handled earlier, there would be no modal widget and the answer
        // would get a null pointer.
        QTimer::singleShot(0,
                           [answer] { answer(qobject_cast<QDialog*>(QApplication::activeModalWidget())); });
    }

private slots:
    void numbersOnly_data() {
        // Rows give their values in the order of these columns, and numbersOnly() fetches them by
        // these names and types. "committed" arrives in one piece behind "before", and "after" is
        // what the box must then hold.
        QTest::addColumn<KeyFilter::Kind>("kind");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("committed");
        QTest::addColumn<QString>("after");

        QTest::newRow("digit") << KeyFilter::Digits << "1"
                               << "2"
                               << "12";
        // Full-width digits are turned into plain ones and not refused: "1" and "２３" give "123".
        QTest::newRow("full-width") << KeyFilter::Digits << "1"
                                    << "２３"
                                    << "123";
        QTest::newRow("letters") << KeyFilter::Digits << "1"
                                 << "二"
                                 << "1";
        QTest::newRow("no sign") << KeyFilter::Digits << "1"
                                 << "-"
                                 << "1";
        // A sign alone is no number yet, but it has to be let in, or nobody could begin a negative
        // one.
        QTest::newRow("sign") << KeyFilter::SignedInteger << ""
                              << "－"
                              << "-";
        // This minus is another character than the one in the row before. Both must end as "-",
        // and the full-width zero, point and three become plain in the same commit.
        QTest::newRow("minus of an input method") << KeyFilter::SignedDecimal << ""
                                                  << "−０．３"
                                                  << "-0.3";
        QTest::newRow("second sign") << KeyFilter::SignedInteger << "-5"
                                     << "-"
                                     << "-5";
        QTest::newRow("point") << KeyFilter::Decimal << "1"
                               << "．5"
                               << "1.5";
        // The full stop that a Japanese keyboard layout gives in place of the point counts as a
        // point.
        QTest::newRow("point of Japanese") << KeyFilter::Decimal << "1"
                                           << "。5"
                                           << "1.5";
        // What is refused leaves the text as it was, so the number keeps the point it has.
        QTest::newRow("second point") << KeyFilter::SignedDecimal << "-1.5"
                                      << "."
                                      << "-1.5";
    }

    void numbersOnly() {
        QFETCH(KeyFilter::Kind, kind);
        QFETCH(QString, before);
        QFETCH(QString, committed);
        QLineEdit box;
        // The box owns the filter, which goes with it at the end of the row.
        box.setValidator(new KeyFilter(kind, &box));
        box.setText(before);
        // A commit brings several characters at once, past the key events, so a filter that looked
        // at keys alone would miss it.
        QInputMethodEvent event;
        event.setCommitString(committed);
        QApplication::sendEvent(&box, &event);
        QTEST(box.text(), "after");
        // setText() resets the flag, so it tells of the commit alone. In the row "letters" the
        // text is "1" before and after, and the box must not count as changed.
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
        // These are 3 bytes of 6. At the caret behind "a" there is room for 3 more: 工 takes two,
        // and 事 would make it 7, so one kanji goes in and 終 stays behind it.
        box.setText("a終");
        box.setCursorPosition(1);
        commit("工事名");
        QCOMPARE(box.text(), "a工終");
        QVERIFY(box.isModified());
        // The signal carries the text as it would have been without the limit. takeFirst() also
        // removes it from the spy, so that the later checks for an empty spy speak of new signals.
        QCOMPARE(cut.takeFirst().value(0), "a工事名終");
        // The box holds 5 bytes. "b" fills it up and "c" is left out, which brings a tool tip but
        // no signal as yet.
        QTest::keyClicks(&box, "bc"); // one key too many is told beside the box
        QTRY_VERIFY(QToolTip::text().contains("半角 6 文字"));
        QVERIFY(cut.isEmpty());
        // Leaving the box gives the signal for the lost key, with the "c" in its place. Coming
        // back and leaving again without typing must give no second one.
        box.clearFocus(); // and once more, as he may not have looked up
        QCOMPARE(cut.takeFirst().value(0), "a工bc終");
        box.setFocus();
        box.clearFocus();
        QVERIFY(cut.isEmpty());
        // What is selected makes room: the three kanji are exactly 6 bytes once the old text is
        // counted out.
        box.selectAll();
        commit("工事名");
        QCOMPARE(box.text(), "工事名");

        // The limit holds for what the user inserts, not for what the program sets. A text of 21
        // letters stays whole, can be shortened to 20, and takes nothing more while it is over the
        // limit.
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
        // Without a layout both boxes would lie at the same place, and the click could hit the
        // wrong one.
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
        // Gives a selection that was put off to the event loop the time to happen. If it came
        // after the first key, "2" would replace "1".
        QTest::qWait(1);
        QTest::keyClick(first, '2');
        other.show();
        QVERIFY(QTest::qWaitForWindowActive(&other));
        // The focus comes back to the first box without the user having entered it anew. If that
        // selected the text, "3" would replace "12".
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QTest::qWait(1);
        QTest::keyClick(first, '3');
        QCOMPARE(first->text(), "123");
    }

    // Wherever he clicks, a digit is added to no number that the user hasn't begun himself.
    void aClickedNumberIsReplaced() {
        QWidget window;
        auto* line = new QLineEdit("10");
        basStandardCtrl::SelectAllOnFocus(line);
        auto* list = new QComboBox;
        basComboBox::MakeEditable(list);
        list->setEditText("10");
        auto* length = new NumberBox(0, 100, 0, {});
        length->setSuffix(" mm");
        length->show(10);
        auto* count = new CountBox;
        count->setValue(10);
        auto* layout = new QVBoxLayout(&window);
        for (QWidget* field : std::initializer_list<QWidget*>{line, list, length, count})
            layout->addWidget(field);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // This finds the editors inside the list and the number boxes too, so the same steps run
        // on each kind of field.
        for (auto* text : window.findChildren<QLineEdit*>()) {
            // Keys go to the widget with the focus, which need not be the editor itself, while the
            // result is read from the editor. The unit is taken off so that one expected text fits
            // the fields with and without it.
            const auto type = [&](const char* digits) {
                QTest::keyClicks(QApplication::focusWidget(), digits);
                return text->text().remove(" mm");
            };
            const auto click = [&] { QTest::mouseClick(text, Qt::LeftButton, {}, {6, text->height() / 2}); };
            click();
            QCOMPARE(type("8"), "8");
            // The number is now the user's own, so a click sets the caret and selects nothing. The
            // click may land on either side of the 8; the caret is put behind it by hand so that
            // "5" gives "85".
            click(); // into his own number
            QVERIFY(!text->hasSelectedText());
            text->setCursorPosition(1);
            QCOMPARE(type("5"), "85");
            text->selectAll(); // as Enter, a refusal and the arrows of a number do
            click();
            QCOMPARE(type("3"), "3");
            // The first click keeps the selection that was there, and the second one gives it up.
            // With one click alone the user could replace the number but not correct a digit.
            text->selectAll();
            click();
            click(); // the second one sets the caret
            QVERIFY(!text->hasSelectedText());
        }
    }

    // It moves the mouse by less than a letter, from one to the next.
    void anUnsteadyHandClicks() {
        DateWindow window;
        window.field->setDate({2025, 3, 12});
        auto* title = new TextBox(TextBox::Plain);
        title->setSelectsNewText(true);
        title->setContent("12.400");
        auto* length = new QLineEdit("12.400");
        basStandardCtrl::SelectAllOnFocus(length);
        for (QWidget* box : std::initializer_list<QWidget*>{title, length}) {
            window.layout()->addWidget(box);
            box->show();
        }
        // The added boxes get their places when the layout runs in the event loop. Before that,
        // mapTo() would give points that are no longer right at the click.
        QTest::qWait(1);
        const auto click = [&](const QWidget* box, int x) {
            // The points are sent to the native window and not to the box, so that Qt finds the
            // widget under the mouse and handles press, move and release as one drag. The drag is
            // 4 pixels long.
            const QPoint from = box->mapTo(&window, QPoint(x, box->height() / 2)), to = from + QPoint(4, 0);
            QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, from);
            QTest::mouseMove(window.windowHandle(), to);
            QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {}, to);
        };
        // Three starting points, 10, 12 and 14, so that the short drag meets the letters at
        // different places. A plain line edit would select the letter in between; here the whole
        // text is expected, and in the date its year.
        for (int x = 10; x < 16; x += 2) {
            click(title, x);
            QCOMPARE(title->textCursor().selectedText(), "12.400");
            click(length, x);
            QCOMPARE(length->selectedText(), "12.400");
            click(window.edit(), x);
            QCOMPARE(window.edit()->selectedText(), "2025");
        }
        // On a plain line edit a double click selects the word under the mouse. A number with a
        // point must be selected whole.
        QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {},
                           length->mapTo(&window, QPoint(12, length->height() / 2)));
        QCOMPARE(length->selectedText(), "12.400");
    }

    void captionsTakeLettersThatPrintersHave() {
        TextBox caption(TextBox::Rich);
        // カ and ト are followed by a separate voicing mark, which must join them to ガ and ド. The
        // sign before さ is a radical that merely looks like 長, and is replaced by the real letter.
        QGuiApplication::clipboard()->setText("カ\u3099ート\u3099⻑さ");
        caption.paste();
        QCOMPARE(caption.text(), "ガード長さ");

        // Cells of a spreadsheet stay apart: a point and a distance would make another point. The end of
        // their row would push the text out of a box for one line.
        caption.clear();
        // The tab becomes a space and the line end goes. Without the space, "No.12" and "5" would
        // read as "No.125".
        QGuiApplication::clipboard()->setText("No.12\t5\r\n");
        caption.paste();
        QCOMPARE(caption.text(), "No.12 5");
    }

    // Their tables and pictures may name files of this computer. Only our own texts keep their fonts.
    void captionsTakeOnlyLettersOfOtherPrograms() {
        TextBox own(TextBox::Rich), caption(TextBox::Rich);
        own.setContent("太字", {.Bold = true});
        // Copying takes the selection, so without this nothing would reach the clipboard and the
        // paste would find what an earlier test left there.
        own.selectText();
        own.copy();
        caption.paste();
        QVERIFY(caption.textCursor().charFormat().font().bold());

        caption.clear();
        caption.resize(200, 60);
        caption.show();
        QMimeData page;
        // Both forms are offered, as browsers do. The box must take the plain one, though a rich
        // text edit prefers HTML.
        page.setText("注意");
        page.setHtml("<table border=1><tr><td><b>注意</b><img src='file:///etc/logo.png'></td></tr></table>");
        // A scrolling widget gets its drags at the viewport, and the enter event comes before the
        // drop as in a real drag.
        QDragEnterEvent enter({5, 5}, Qt::CopyAction, &page, Qt::LeftButton, {});
        QApplication::sendEvent(caption.viewport(), &enter);
        QDropEvent drop({5, 5}, Qt::CopyAction, &page, Qt::LeftButton, {});
        QApplication::sendEvent(caption.viewport(), &drop);
        QCOMPARE(caption.text(), "注意");
        QVERIFY(!caption.toHtml().contains("<table"));

        // Some file managers give the addresses of files as their text, others have Qt make one.
        for (const char* text : {"", "/photos/P1.JPG\n/photos/P 2.JPG\n", "file:///photos/P1.JPG"}) {
            // The clipboard takes ownership of the data below, so each round needs a new object on
            // the heap.
            auto* files = new QMimeData;
            files->setUrls({QUrl("file:///photos/P1.JPG"), QUrl("file:///photos/P 2.JPG")});
            // With no text set, QMimeData makes one of the addresses. That is the first of the
            // three cases.
            if (*text) files->setText(text);
            QDragEnterEvent over({5, 5}, Qt::CopyAction, files, Qt::LeftButton, {});
            QApplication::sendEvent(caption.viewport(), &over);
            QVERIFY(!over.isAccepted());
            QGuiApplication::clipboard()->setMimeData(files);
            // With everything selected, a paste that got through would replace the text and so be
            // seen.
            caption.selectText();
            caption.paste();
            QCOMPARE(caption.text(), "注意");
        }
    }

    void aLineOfLargeLettersStaysInTheMiddle() {
        TextBox caption(TextBox::Rich);
        caption.resize(200, 20);
        caption.setContent("施工状況", {.Size = 20});
        caption.show();
        const QScrollBar* bar = caption.verticalScrollBar();
        // The letters are higher than the box of 20 pixels, so there is something to scroll.
        // Without this check, the comparison with half of 0 would pass and prove nothing.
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
        // Four characters for a box of three: the first three go in and the tool tip names the
        // limit. It may appear a little later, so the check is repeated until it is there.
        box.insert("長い名前");
        QCOMPARE(box.text(), "長い名");
        QTRY_VERIFY(QToolTip::text().startsWith("3 文字"));
    }

    void aDateCanBeEmpty() {
        DateField field("yyyy/MM/dd", true);
        // The three calls below each change the date, the empty one included, which makes three
        // signals.
        QSignalSpy changes(&field, &DateField::dateChanged);
        field.setDate({2024, 4, 1});
        field.setDate({});
        QCOMPARE(field.date(), QDate());
        field.setDate({2024, 5, 1});
        QCOMPARE(field.date(), QDate(2024, 5, 1));
        QCOMPARE(changes.size(), 3);

        // Without the second argument a field can't be empty: the null date is passed over and the
        // last one stays.
        DateField required;
        required.setDate({2024, 4, 1});
        required.setDate({});
        QCOMPARE(required.date(), QDate(2024, 4, 1));
    }

    // Key by key as from the clipboard, wherever the user has clicked; Tab then leads to the next field.
    void datesAreTypedAsTexts() {
        // The old date lends what isn't typed: "4/30" takes its year, and "2024", which has no
        // month 20, takes its month and day. "R8" is 2018 + 8 = 2026, "h30" is 1988 + 30 = 2018.
        // Rows that give this same date are the refused ones, so no row with a good date may lead
        // to it.
        const QDate old(2025, 3, 31);
        for (const auto& [keys, date] :
             std::initializer_list<std::pair<QString, QDate>>{{"2026/7/9", {2026, 7, 9}},
                                                              {"260613", {2026, 6, 13}},
                                                              {"20260613", {2026, 6, 13}},
                                                              {"26/6/13", {2026, 6, 13}},
                                                              {"2026-06-13", {2026, 6, 13}},
                                                              {"R8.10.5", {2026, 10, 5}},
                                                              {"h30/5/6", {2018, 5, 6}},
                                                              {"4/30", {2025, 4, 30}},
                                                              {"1224", {2025, 12, 24}},
                                                              {"2024", {2024, 3, 31}},
                                                              {"8.10.5", old},
                                                              {"1850/1/1", old},
                                                              {"2606/1/3", old}})
            for (const std::optional<DateWindow::Part> part : {std::optional<DateWindow::Part>(),
                                                               {DateWindow::Year},
                                                               {DateWindow::Month},
                                                               {DateWindow::Day}}) {
                const Notices::Reader notices;
                DateWindow window;
                window.field->setDate(old);
                part ? window.click(*part) : window.field->setFocus(Qt::TabFocusReason);
                // The tab ends the date, and "next" shows that the focus went on even when the
                // date was refused.
                window.type(keys + "\tnext");
                QVERIFY2(window.field->date() == date, qPrintable(keys));
                QCOMPARE(window.edit()->text(), date.toString("yyyy/MM/dd"));
                QCOMPARE(window.next->text(), "next");
                QCOMPARE(notices.told.size(), date == old);
                // A refused date makes the first finishAll() fail and tells a second time, which
                // makes two notices. The call at the end of the round succeeds, so a refusal holds
                // up one command and not the ones after it.
                QCOMPARE(DateField::finishAll(window), date != old); // told again: he may not have looked up
                QCOMPARE(notices.told.size(), 2 * (date == old));
                if (date == old) QCOMPARE(notices.told.last().details, QStringList(keys));
                QVERIFY(DateField::finishAll(window));
            }
    }

    // Up to two digits change only the part that was clicked, however the user goes on; the arrows step it.
    void aPartOfADateIsTyped() {
        DateWindow window;
        using enum DateWindow::Part;
        // Digits and '/' have the same codes as their Qt keys, so both can stand in one list.
        // Steps carry over: the day after 31 March is 1 April. A shorter month cuts the day for
        // good: 31 March, 28 February, 28 January. End and Backspace turn 31 into 3.
        for (const auto& [part, keys, date] :
             std::initializer_list<std::tuple<DateWindow::Part, QList<int>, QDate>>{
                 {Year, {'2', '6'}, {2026, 3, 31}},
                 {Month, {'5'}, {2025, 5, 31}},
                 {Month, {'1', '2', '/'}, {2025, 12, 31}},
                 {Month, {'0', '4', Qt::Key_Right, '1', '7'}, {2025, 4, 17}},
                 {Day, {'7', Qt::Key_Left, Qt::Key_Left, '4'}, {2025, 4, 7}},
                 {Day, {'9', Qt::Key_Up}, {2025, 3, 10}},
                 {Day, {Qt::Key_Up}, {2025, 4, 1}},
                 {Month, {'4', Qt::Key_Right, '3', Qt::Key_Down, Qt::Key_Down}, {2025, 4, 1}},
                 {Month, {Qt::Key_Down, Qt::Key_Down}, {2025, 1, 28}},
                 {Year, {'2', '0', '2', '4', Qt::Key_Down}, {2023, 3, 31}},
                 {Day, {Qt::Key_End, Qt::Key_Backspace}, {2025, 3, 3}},
                 {Day, {Qt::Key_PageUp, Qt::Key_PageDown}, {2025, 3, 31}},
             }) {
            window.field->setDate({2025, 3, 31});
            window.click(part);
            for (const int key : keys)
                QTest::keyClick(QApplication::focusWidget(), Qt::Key(key));
            // A part with one digit could still get a second, so the entry is ended before the
            // date is compared.
            window.type("\t");
            QCOMPARE(window.field->date(), date);
        }
        // The last row has left 31 March 2025 here, so one step up in the year gives 2026.
        window.field->setFocus(); // by Tab the user comes to the year
        QTest::keyClick(window.edit(), Qt::Key_Up);
        QCOMPARE(window.field->date(), QDate(2026, 3, 31));

        QSignalSpy changes(window.field, &DateField::dateChanged);
        window.type("2025/4/3");
        // date() already reads what stands there, while the signal waits for the end of the entry.
        // So 3 April can be seen but isn't announced, and after "0" and Enter the one date told is
        // the 30th.
        QCOMPARE(window.field->date(), QDate(2025, 4, 3));
        QVERIFY(changes.isEmpty()); // nobody stores half a date
        window.type("0");
        QTest::keyClick(window.edit(), Qt::Key_Return);
        QCOMPARE(changes.takeLast().value(0).toDate(), QDate(2025, 4, 30));
    }

    // A date that the photo hasn't yet begins on its check box; what is none leaves it empty.
    void typingOnTheBoxBeginsADate() {
        const Notices::Reader notices;
        DateWindow window;
        QSignalSpy changes(window.field, &DateField::dateChanged);
        window.field->clear();
        // An empty field has no date to complete a short one from, so the year of the proposal is
        // used: "7/9" becomes 9 July 2026.
        window.field->setProposal({2026, 5, 17});
        for (const auto& [keys, date] : {std::pair("8.10.5\t", QDate()),
                                         {"x\t", {}},
                                         {"7/9\t", {2026, 7, 9}},
                                         {"r8.7.10\t", {2026, 7, 10}}}) {
            changes.clear();
            window.field->findChild<QCheckBox*>()->setFocus();
            window.type(keys);
            QCOMPARE(window.field->date(), date);
            QCOMPARE(window.field->findChild<QCheckBox*>()->isChecked(), date.isValid());
            // A good date is announced once and a refused one not at all, as the field was empty
            // before and still is.
            QCOMPARE(changes.size(), date.isValid());
            QVERIFY(window.next->hasFocus());
        }
        window.next->setFocus(); // past the check box of a date that is there: who types means the next field
        QTest::keyClick(window.next, Qt::Key_Backtab);
        QVERIFY(window.edit()->hasFocus());
        // Going back from the date skips its check box and wraps round to the other field, as the
        // window has nothing else to stop at.
        QTest::keyClick(window.edit(), Qt::Key_Backtab);
        QVERIFY(window.next->hasFocus());
        window.field->setFocus(); // erased, it is none again
        QTest::keyClick(window.edit(), Qt::Key_Delete);
        window.type("\t");
        QCOMPARE(window.field->date(), QDate());
    }

    // A search begins by Enter, wherever the keyboard is; a look at another window ends no date.
    void commandsFindTheTypedDate() {
        const Notices::Reader notices;
        DateWindow window;
        QDate found;
        // Stands for a search command. finishAll() has to come first, as it ends the date still
        // being typed; if it refuses, nothing is looked up.
        connect(new QShortcut(Qt::Key_Return, &window), &QShortcut::activated, &window, [&] {
            if (DateField::finishAll(window)) found = window.field->date();
        });
        window.field->setFocus();
        window.type("2026/7/1");
        QWidget other;
        other.show();
        QVERIFY(QTest::qWaitForWindowActive(&other));
        // Setting the date that is already there must leave the unfinished text and its caret
        // alone, for the "0" below has to turn 1 July into 10 July.
        window.field->setDate(window.field->date()); // stored in the meantime, and read again
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        window.type("0");
        QTest::keyClick(window.edit(), Qt::Key_Return);
        QCOMPARE(found, QDate(2026, 7, 10));
        // Cleared, so that the earlier date can't pass for a result. "8.7.10" has no era and is
        // refused, hence nothing is found.
        found = {};
        window.field->selectText();
        window.type("8.7.10");
        QTest::keyClick(window.edit(), Qt::Key_Return);
        QCOMPARE(found, QDate());
    }

    void aRefusedDateIsShownOnItsPage() {
        const Notices::Reader notices;
        auto* pages = new QTabWidget;
        // It opens as a window of its own, and addTab() then makes it a page and takes it over.
        // The dialog on the stack deletes the lot.
        auto* window = new DateWindow;
        pages->addTab(window, "工期");
        pages->addTab(new QLineEdit, "発注者");
        QWidget dialog;
        (new QVBoxLayout(&dialog))->addWidget(pages);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        window->field->setFocus();
        DateWindow::type("99");
        // The date is now on a hidden page, which can't take the focus. finishAll() has to turn
        // back to that page before it sets the caret there.
        pages->setCurrentIndex(1);
        QVERIFY(!DateField::finishAll(dialog));
        QCOMPARE(pages->currentIndex(), 0);
        QVERIFY(window->edit()->hasFocus());
    }

    void datesArePasted() {
        DateWindow window;
        for (const char* text : {"令和6年2月29日", "2024/2/29\r\n", "2024-02-29 10:15"})
            for (const auto part : {DateWindow::Year, DateWindow::Month, DateWindow::Day}) {
                // 29 February doesn't exist in 2025. A paste that filled in the day before the
                // year would be refused or cut, so the text has to be read as a whole, whichever
                // part was clicked.
                window.field->setDate({2025, 3, 31});
                window.click(part);
                QGuiApplication::clipboard()->setText(text);
                QTest::keySequence(window.edit(), QKeySequence::Paste);
                // The date counts at once. Leaving the field then brings the text into its own
                // format.
                QCOMPARE(window.field->date(), QDate(2024, 2, 29));
                window.type("\t");
                QCOMPARE(window.edit()->text(), "2024/02/29");
            }
    }

    // Input methods on Linux heed no hint to stay closed.
    void datesComeFromInputMethods() {
        DateWindow window;
        auto* edit = window.edit();
        // An input method first shows its text as provisional and then commits it with the
        // provisional text empty. The field must take the second and not count the first as well.
        const auto compose = [edit](const QString& text, const QString& committed) {
            QInputMethodEvent composing(text, {}), end;
            end.setCommitString(committed);
            QApplication::sendEvent(edit, &composing);
            QApplication::sendEvent(edit, &end);
        };
        for (const QStringList& texts : {QStringList{"２０２４／２／２９"},
                                         {"２０２４", "０２", "２９"},
                                         {"20240229"},
                                         {"令和6年2月29日"},
                                         {"2月29日"}}) {
            // The last text has no year and takes it from the field, so that one starts in 2024,
            // where 29 February exists. The others start in 2025 and must change the year too.
            window.field->setDate({texts.size() == 1 && texts[0].startsWith("2月") ? 2024 : 2025, 3, 31});
            window.click(DateWindow::Year);
            // Three separate commits fill year, month and day in turn, without a key between them
            // to go on to the next part.
            for (const QString& text : texts)
                compose(text, text);
            QTest::keyClick(edit, Qt::Key_Return);
            QCOMPARE(window.field->date(), QDate(2024, 2, 29));
        }
    }

    void aDateIsTypedAfterOneClick() {
        for (const QDate& before : {QDate(), QDate(2025, 3, 31)}) {
            DateField field("yyyy-MM-dd", true);
            field.setDate(before);
            field.show();
            QVERIFY(QTest::qWaitForWindowActive(&field));
            const auto* edit = field.findChild<QLineEdit*>();
            // The field is a window of its own here, so the click goes through its native window,
            // to a point near the start of the text. It must work on an empty field as well as on
            // one with a date.
            QTest::mouseClick(field.windowHandle(), Qt::LeftButton, {},
                              edit->mapTo(&field, QPoint(12, edit->height() / 2)));
            QTest::keyClicks(QApplication::focusWidget(), "2024-02-29");
            QCOMPARE(field.date(), QDate(2024, 2, 29));
        }
    }

    // The calendar and the list close, also when it comes from an input method.
    void whatIsTypedWhileTheyAreOpenIsTheFields() {
        // The widget with the focus is asked for twice, because the first event may close the
        // popup and the second one then belongs to the field.
        const auto compose = [](const QString& text) {
            QInputMethodEvent composing(text, {}), end;
            end.setCommitString(text);
            QApplication::sendEvent(QApplication::focusWidget(), &composing);
            QApplication::sendEvent(QApplication::focusWidget(), &end);
        };
        for (const auto& enter :
             std::initializer_list<std::function<void(const QString&)>>{DateWindow::type, compose}) {
            DateWindow window;
            auto* year = new QComboBox;
            basComboBox::MakeEditable(year);
            year->addItems({"2024", "2025"});
            window.layout()->addWidget(year);
            year->show();
            // Twice, to see that both can be opened again after they were closed by typing.
            for (int i = 0; i < 2; ++i) {
                QTest::mouseClick(window.edit()->findChild<QToolButton*>(), Qt::LeftButton);
                QInputMethodEvent space; // by whoever means the day in the calendar
                space.setCommitString("　");
                QApplication::sendEvent(QApplication::focusWidget(), &space);
                // A space begins no date, so the calendar stays open and the text counts as
                // untouched.
                QVERIFY(QApplication::activePopupWidget() && !window.edit()->isModified());
                enter("2010/7/1");
                QVERIFY(!QApplication::activePopupWidget());
                QCOMPARE(window.field->date(), QDate(2010, 7, 1));
                year->setFocus();
                year->showPopup();
                // A year that isn't in the list, so it can't have come from choosing an entry.
                enter("2008");
                QVERIFY(!QApplication::activePopupWidget());
                QCOMPARE(year->currentText(), "2008");
            }
        }
    }

    void windowsStayInTheWorkArea() {
        const QRect area = QGuiApplication::primaryScreen()->availableGeometry();
        QWidget window;
        // Sizes are given in twips, 15 to the pixel here: 6000 by 3000 is 400 by 200. The place
        // far outside is pulled back until the corner meets that of the work area.
        basMoveForm::MoveFormInWorkArea(&window, 1e6, 1e6, 6000, 3000);
        QCOMPARE(window.size(), QSize(400, 200));
        QCOMPARE(window.geometry().bottomRight(), area.bottomRight());
        basMoveForm::MoveFormInWorkArea(&window, -500, -500, 1e6, 1e6);
        QCOMPARE(window.geometry(), area);
        // Centred by sum alone, a window 100 pixels too wide would begin 50 pixels left of the
        // area. Its left edge has to stay in sight.
        window.resize(area.width() + 100, 100);
        basMoveForm::CenterForm(&window);
        QCOMPARE(window.x(), area.left());
    }

    // Desktops take the frame away from a hidden window.
    void windowsKeepTheirPlace() {
        const QRect chosen(300, 200, 500, 400);
        // The first window is moved and closed, the second must open there and is closed
        // maximised, and the third must open at the normal size again and not at the maximised
        // one.
        for (int start = 0; start < 3; ++start) {
            QWidget window;
            // Called before the window is shown. Nothing else in the loop stores the place, so
            // this call also has to see to it that closing does.
            basMoveForm::RestoreForm(&window, "tst_Fields", {0, 0, 6000, 3000});
            window.show();
            QVERIFY(QTest::qWaitForWindowExposed(&window));
            if (start == 0) {
                window.move(chosen.topLeft());
                window.resize(chosen.size());
            }
            QCOMPARE(QRect(window.pos(), window.size()), chosen);
            if (start == 1) window.showMaximized();
            window.close();
        }
    }

    void aMinimisedWindowComesForward() {
        QWidget window;
        window.showMinimized();
        basMoveForm::BringForward(&window);
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QVERIFY(!window.isMinimized());
    }

    void namesInARow() {
        QStringList names;
        NameDialog dialog(nullptr, "フォルダの追加");
        dialog.setAdding(true);
        // Notes the name first and then answers, so that a refused name is on the list as well.
        // The value behind the comma is the answer.
        dialog.acceptName = [&](const QString& name) { return names << name, name != "既存"; };
        dialog.show();
        auto* box = dialog.findChild<QLineEdit*>();
        for (const QString name : {"測量", "既存"}) {
            box->setText(name);
            // While names are added in a row, accept() leaves the dialog open for the next one.
            // text() gives the last name that was accepted, not what stands in the box.
            dialog.accept();
        }
        QVERIFY(dialog.isVisible());
        QCOMPARE(names, QStringList({"測量", "既存"}));
        QCOMPARE(dialog.text(), "測量");
        QCOMPARE(box->selectedText(), "既存"); // refused: what is typed next replaces it
    }

    void aRefusedNumberIsReplaced() {
        QDialog dialog;
        auto* layout = new QVBoxLayout(&dialog);
        auto* box = new NumberBox(0, 100, 1, "%1 ～ %2");
        // The program may show a number outside the range of 0 to 100. If it weren't selected when
        // the window opens, typing 12 would lengthen it and not replace it.
        box->show(297);
        layout->addWidget(box);
        layout->addWidget(new QLineEdit);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        const auto type = [](const QString& text, Qt::Key key) {
            QTest::keyClicks(QApplication::focusWidget(), text);
            QTest::keyClick(QApplication::focusWidget(), key);
            QTest::qWait(10); // the text is selected a moment later
        };
        QTest::qWait(10);
        type("12", Qt::Key_Return); // the first field of a new window
        QCOMPARE(box->value(), 12);
        for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Return}) {
            // Arranged before the keys, as the message about 120 opens within the last of them and
            // blocks until it is answered.
            whenAsked([](QDialog* message) { message->accept(); });
            type("120", key);
            dialog.activateWindow();
            QVERIFY(QTest::qWaitForWindowActive(&dialog));
            // After the refusal the focus must be back in the box with 120 selected, by Tab as by
            // Enter. Otherwise 13 would go to the next field or behind the old digits.
            type("13", Qt::Key_Return);
            QCOMPARE(box->value(), 13);
        }
    }

    void theNextDisc() {
        frmReplaceDisk prompt(nullptr, frmReplaceDisk::Choice::ResumeOrIgnore);
        // Closing the window without a choice counts as Cancel. The same prompt is used again
        // below, so each exec() has to forget the last answer.
        whenAsked([](QDialog* dialog) { dialog->close(); });
        prompt.exec();
        QVERIFY(prompt.Cancel());
        // Enter goes on, also behind a path that was typed.
        for (const char* place : {"cmdResume", "txtPath"}) {
            // The name is captured by value, as the answer runs later, in the loop of the dialog.
            whenAsked([place](QDialog* dialog) {
                auto* control = dialog->findChild<QWidget*>(place);
                control->setFocus();
                QTest::keyClick(control, Qt::Key_Return);
            });
            prompt.exec();
            QVERIFY(!prompt.Cancel());
            QVERIFY(!prompt.Ignore());
        }
        const QString found = FieldWalk::faults(
            [](const FieldWalk::User& user) {
                // A new dialog for each call, which lives until the user is done with it. An empty
                // result means that no fault was found.
                frmReplaceDisk opened(nullptr);
                opened.show();
                user(opened);
            },
            FieldWalk::Keeps::Nothing);
        QCOMPARE(found, QString());
    }

    void choosesAFolder() {
        QTemporaryDir folder;
        CSHBF browser;
        browser.RootID = -1;
        browser.Path = folder.path();
        // Accepted without a choice, the dialog returns the folder it was opened with.
        whenAsked([](QDialog* dialog) { dialog->accept(); });
        QCOMPARE(browser.Show(), folder.path());
        browser.Path = "/missing";
        whenAsked([](QDialog* dialog) { dialog->reject(); });
        QCOMPARE(browser.Show(), QString());
        // Giving up returns an empty text, but the path that was set stays, even though that
        // folder isn't there.
        QCOMPARE(browser.Path, "/missing");

        const QString found = FieldWalk::faults(
            [&](const FieldWalk::User& user) {
                // Show() returns when the dialog is closed, so the walk has to happen inside the
                // answer, and the dialog is rejected afterwards or the call would wait without
                // end.
                whenAsked([&](QDialog* dialog) {
                    user(*dialog);
                    dialog->reject();
                });
                browser.Show();
            },
            FieldWalk::Keeps::Nothing);
        QCOMPARE(found, QString());
    }
};

// Makes the QApplication that widgets need before any test runs. The moc file has to be included
// below, since the class with Q_OBJECT is declared in a source file and not in a header.
QTEST_MAIN(tst_Fields)
#include "tst_Fields.moc"
