// The grid as its users meet it: by keys, mouse, input method and clipboard.
#include "FlexGrid.h"
#include "Messages.h"
#include "Notices.h"
#include "ProgramTest.h"
#include "basFlexGrid.h"
#include "frmInputCalender.h"

#include <QClipboard>
#include <QInputMethod>
#include <QIntValidator>
#include <QLineEdit>
#include <QScopeGuard>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <QWheelEvent>

// Tests FlexGrid as a shown widget that gets real key, mouse, input method and drop events. Apart
// from the test of the row source, each test begins with make(), which puts a new grid into the
// shared member and gives it the focus; cleanup() destroys it afterwards. Keys go to whatever has
// the focus, be it the grid or the editor it opened, while clicks go to the viewport at places
// taken from cellRect(). Cells filled with their own "row/column" show after a move, paste or
// deletion where a text came from. The last tests pass the same grid to the helpers of
// basFlexGrid.
class tst_FlexGrid : public QObject {
    Q_OBJECT

    std::unique_ptr<FlexGrid> grid;

    // A heading row, a column of numbers, and cells that say where they are.
    void make(int rows, int columns) {
        grid = std::make_unique<FlexGrid>();
        grid->resize(420, 300);
        grid->setColumnCount(columns);
        grid->setRowCount(rows);
        grid->setFixedRows(1);
        grid->setFixedColumns(1);
        grid->setEditable(true);
        // Row 0 and column 0 get no text here. make(3, 3) fills four cells, "1/1" to "2/2".
        for (int row = 1; row < rows; ++row) {
            for (int column = 1; column < columns; ++column)
                grid->setText(row, column, name(row, column));
        }
        grid->show();
        QVERIFY(QTest::qWaitForWindowExposed(grid.get()));
        grid->activateWindow();
        grid->setFocus();
        // The focus arrives with the window's activation, which may take a moment. Without it
        // keys() and type() would have no widget to send to.
        QTRY_VERIFY(grid->hasFocus());
    }

    static QString name(int row, int column) { return QStringLiteral("%1/%2").arg(row).arg(column); }
    void keys(std::initializer_list<Qt::Key> keys) {
        // The focus widget is looked up anew for each key, as a key may open or close an editor
        // and so change who gets the next one.
        for (Qt::Key key : keys)
            QTest::keyClick(QApplication::focusWidget(), key);
    }
    void type(const QString& text) {
        // Letters go one by one for the same reason: the first may open the editor, and the rest
        // belong in it.
        for (QChar letter : text)
            QTest::keyClicks(QApplication::focusWidget(), letter);
    }
    QPoint middle(int row, int column) const { return grid->cellRect(row, column).center(); }
    void click(int row, int column, Qt::KeyboardModifiers modifiers = {}) {
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, modifiers, middle(row, column));
    }
    QString current() const { return name(grid->currentRow(), grid->currentColumn()); }

private slots:
    void cleanup() { grid.reset(); }

    // All keys of a fast typist still come to the calendar, which closes by the first one.
    void aDateIsTypedOverItsCalendar() {
        make(3, 3);
        grid->setCurrentCell(1, 1);
        frmInputCalender calendar(grid.get());
        calendar.ShowAt({grid->mapToGlobal(QPoint(50, 50)), QSize(80, 20)});
        // Unlike in type(), the focus widget is looked up once, before the first letter. All eight
        // letters go to it, even after the calendar has hidden itself.
        QTest::keyClicks(QApplication::focusWidget(), "2010/7/1");
        QVERIFY(!calendar.isVisible());
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(1, 1), "2010/7/1");
    }

    // The scroll bars of a longer list, say, take some of the room. And the user may look at other rows.
    void anEditOutlastsAnotherSizeAndScrolling() {
        make(60, 3);
        grid->setCurrentCell(8, 1);
        type("12");
        // Both changes come in the middle of the edit: the grid shrinks, and a higher row 1 pushes
        // row 8 down. The editor has to follow its cell.
        grid->resize(300, 200);
        grid->setRowHeight(1, 60);
        // Lets layout work that waits in the event loop run before the positions are compared.
        QTest::qWait(1);
        type("34");
        QCOMPARE(grid->editor()->geometry().topLeft(), grid->cellRect(8, 1).topLeft());
        grid->verticalScrollBar()->setValue(grid->verticalScrollBar()->maximum());
        QVERIFY(grid->editor()->visibleRegion().isEmpty()); // nor does it cover the headings
        // Typing brings the cell back into view, and the editor with it. The three pieces "12",
        // "34" and "56" end up as one text.
        type("56");
        QVERIFY(grid->viewport()->rect().contains(grid->cellRect(8, 1)));
        QCOMPARE(grid->editor()->geometry().topLeft(), grid->cellRect(8, 1).topLeft());
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(8, 1), "123456");
    }

    void editsByKeys() {
        make(4, 3);
        grid->setCurrentCell(1, 1);
        // Typing on a cell replaces its text, so "1/1" becomes "12" and not "1/112". F2 further
        // down keeps the text and appends to it, which gives "2/1!".
        type("12");
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(1, 1), "12");
        QCOMPARE(current(), "2/1");
        type("x");
        keys({Qt::Key_Escape});
        QCOMPARE(grid->text(2, 1), "2/1");
        keys({Qt::Key_F2});
        type("!");
        keys({Qt::Key_Tab});
        QCOMPARE(grid->text(2, 1), "2/1!");
        QCOMPARE(current(), "2/2");
        keys({Qt::Key_Tab}); // past the row's end
        QCOMPARE(current(), "3/1");
        keys({Qt::Key_Delete});
        QCOMPARE(grid->text(3, 1), "");
        QVERIFY(grid->hasFocus());
    }

    void editIsCheckedAndMayBeRefused() {
        make(4, 3);
        connect(grid.get(), &FlexGrid::editStarting,
                [](int, int column, bool& refuse) { refuse = column == 2; });
        // The text is passed by reference, so what the handler writes there is what gets stored:
        // "good" becomes "GOOD". The comparison comes before toUpper(), or "bad" would never
        // match.
        connect(grid.get(), &FlexGrid::validating, [](int, int, QString& text, bool& refuse) {
            refuse = text == QLatin1String("bad");
            text = text.toUpper();
        });
        QSignalSpy edited(grid.get(), &FlexGrid::cellEdited);
        grid->setCurrentCell(1, 2);
        type("a");
        QVERIFY(!grid->isEditing());
        grid->setCurrentCell(1, 1);
        type("bad");
        keys({Qt::Key_Return});
        QVERIFY(grid->isEditing());
        click(3, 1); // nothing gets past the refused text
        QCOMPARE(current(), "1/1");
        QLineEdit other(grid.get());
        other.show();
        // Another widget takes the focus while the text is still refused. The editor must get it
        // back with the old text ready to be replaced, since type() writes wherever the focus is
        // and the cell must hold "GOOD" alone.
        other.setFocus(Qt::MouseFocusReason);
        QCoreApplication::processEvents();
        type("good"); // in its place
        click(3, 1);
        QCOMPARE(grid->text(1, 1), "GOOD");
        QCOMPARE(current(), "3/1");
        // The refused attempts emit nothing; the one accepted text counts once.
        QCOMPARE(edited.size(), 1);
    }

    // While a message is in front, no widget has the focus. The editor that goes must not pass it on to
    // others.
    void keepsTheFocusAfterAMessage() {
        QWidget window;
        // A second widget that could take the focus. If the closing editor passed the focus along,
        // it might land here instead of on the grid.
        new QLineEdit(&window);
        make(4, 3);
        // The grid is owned by the member and soon also by its parent window. The guard is
        // declared after the window and so runs before the window's destructor, which would
        // otherwise delete the grid a first time and leave the member to delete it again.
        const auto first = qScopeGuard([this] { grid.reset(); });
        grid->setParent(&window);
        // setParent() hides a widget, so the grid has to be shown again.
        grid->show();
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        grid->setFocus();
        QWidget other;
        // The second window plays the message: it becomes active while the edit is being checked.
        // As context of the connection it also ends it when it is destroyed.
        connect(grid.get(), &FlexGrid::validating, &other, [&] {
            other.show();
            other.activateWindow();
            QVERIFY(QTest::qWaitForWindowActive(&other));
        });
        grid->setCurrentCell(1, 1);
        type("a");
        keys({Qt::Key_Return});
        // This asks for the focus widget kept inside the window, which is known even while another
        // window is active.
        QCOMPARE(window.focusWidget(), grid.get());
    }

    // Several lines come back as they were, unless they are changed; so does what a limit would cut.
    void editingWithoutChangeKeepsTheText() {
        make(4, 3);
        // A limit of three letters would cut "longer" to "lon", and a line edit can't keep line
        // breaks as they are. Ending the edit must therefore not write back what the editor shows
        // if the user typed nothing.
        connect(grid.get(), &FlexGrid::editorOpened, [](int, int, QWidget* editor) {
            if (auto* line = qobject_cast<QLineEdit*>(editor)) line->setMaxLength(3);
        });
        QSignalSpy edited(grid.get(), &FlexGrid::cellEdited);
        for (const QString& text :
             {QStringLiteral("a\r\nb"), QStringLiteral("a\nb"), QStringLiteral("longer")}) {
            grid->setText(1, 1, text);
            grid->setCurrentCell(1, 1);
            QVERIFY(grid->startEdit());
            keys({Qt::Key_Return});
            QCOMPARE(grid->text(1, 1), text);
        }
        for (const bool byKey : {false, true}) {
            grid->setText(1, 1, "old");
            grid->setCurrentCell(1, 1);
            // The cast makes both branches void, as keys() returns nothing.
            byKey ? keys({Qt::Key_F2}) : void(grid->startEdit());
            QVERIFY(grid->isEditing());
            // The editor was opened on "old" and hasn't been touched. Ending it must not put "old"
            // over the newer text.
            grid->setText(1, 1, "new"); // from elsewhere
            QVERIFY(grid->endEdit());
            QCOMPARE(grid->text(1, 1), "new");
        }
        QCOMPARE(edited.size(), 0);
    }

    void inputMethodWritesIntoTheCell() {
        make(4, 3);
        grid->setCurrentCell(2, 1);
        QVERIFY(grid->inputMethodQuery(Qt::ImEnabled).toBool());
        // Sends what an input method would: a preedit text still being composed, a committed text,
        // or neither, which clears the composition.
        const auto compose = [](const QString& preedit, const QString& commit) {
            QInputMethodEvent event(preedit, {});
            if (!commit.isEmpty()) event.setCommitString(commit);
            QApplication::sendEvent(QApplication::focusWidget(), &event);
        };
        compose(QStringLiteral("は"), {});
        QVERIFY(grid->isEditing());
        const QRect caret = QGuiApplication::inputMethod()->cursorRectangle().toRect(); // in the window
        // The caret is given in window coordinates and cellRect() in those of the viewport, so the
        // viewport's offset within the grid is taken off first.
        QVERIFY(grid->cellRect(2, 1).contains(caret.translated(-grid->viewport()->pos())));
        compose(QStringLiteral("はば"), {});
        compose({}, QStringLiteral("幅"));
        QCOMPARE(QApplication::focusWidget(), grid.get()); // or the letter under way would be lost
        compose(QStringLiteral("い"), {});
        compose({}, QStringLiteral("員"));
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(2, 1), QStringLiteral("幅員"));

        grid->select({1, 1, 3, 1});
        compose(QStringLiteral("ま"), {});
        compose({}, {}); // given up by Backspace, which was held a moment too long
        // With three cells selected, a Backspace that reached the grid as an ordinary key could
        // empty them. Their texts must survive it.
        keys({Qt::Key_Backspace, Qt::Key_Escape});
        QCOMPARE(grid->text(1, 1), "1/1");
        QCOMPARE(grid->text(2, 1), QStringLiteral("幅員"));
        compose({}, QStringLiteral("\u3000")); // the space bar alone
        QVERIFY(!grid->isEditing());

        // The connection is kept so that it can be cut before the later steps, whose editors must
        // not get this validator.
        const auto digits = connect(grid.get(), &FlexGrid::editorOpened, [](int, int, QWidget* editor) {
            static_cast<QLineEdit*>(editor)->setValidator(new QIntValidator(editor));
        });
        grid->setText(1, 1, "12");
        compose(QStringLiteral("ま"), {});
        // The committed character is no number. The validator has to hold for input methods as
        // well as for keys, so the cell keeps "12".
        compose({}, QStringLiteral("間"));
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(1, 1), "12");
        disconnect(digits);

        grid->setCheck(1, 2, false);
        grid->setChoices(2, 2, {{"A", "B"}});
        for (const int row : {1, 2}) { // keys come there as they stand
            grid->setCurrentCell(row, 2);
            QVERIFY(!grid->inputMethodQuery(Qt::ImEnabled).toBool());
        }

        // A read-only editor takes no composed text either: the input method is turned off and
        // Return leaves the cell as it was.
        connect(grid.get(), &FlexGrid::editorOpened,
                [](int, int, QWidget* editor) { static_cast<QLineEdit*>(editor)->setReadOnly(true); });
        grid->setCurrentCell(3, 1);
        compose(QStringLiteral("は"), {});
        QVERIFY(!grid->inputMethodQuery(Qt::ImEnabled).toBool());
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(3, 1), "3/1");
    }

    // They lie over cells where the table fills the screen.
    void noticesKeepOffTheCellInUse() {
        make(60, 3);
        grid->setGeometry(grid->screen()->geometry());
        Notices::tell("変換されました。");
        // Gives the place of the visible notice on the screen, or a null rectangle while there is
        // none. Callers have to check for null, since a null rectangle intersects nothing and
        // would pass for a notice that keeps its distance.
        const auto place = [] {
            for (const QWidget* window : QApplication::topLevelWidgets())
                if (window->objectName() == "Notice" && window->isVisible()) return window->geometry();
            return QRect();
        };
        QTRY_VERIFY(!place().isNull());
        int row = 1;
        // Walks down to the first row whose middle is level with the notice's centre or below it,
        // so that the edit starts where the notice would be in the way.
        while (middle(row, 1).y() < grid->viewport()->mapFromGlobal(place().center()).y())
            ++row;
        grid->setCurrentCell(row, 1);
        type("1");
        // The notice is a window of its own, so the editor's rectangle is brought to screen
        // coordinates before the two are compared.
        const QRect cell(grid->editor()->mapToGlobal(QPoint()), grid->editor()->size());
        QTRY_VERIFY(!place().isNull() && !place().intersects(cell));
        keys({Qt::Key_Escape, Qt::Key_Escape});
    }

    void picksFromTheList() {
        make(4, 3);
        grid->setChoices(FlexGrid::All, 1, {{"A", "B", "C"}});
        // The second value lets the cell take texts that aren't in the list, which "free" needs
        // further down.
        grid->setChoices(FlexGrid::All, 2, {{"A", "B", "C"}, true});
        grid->setCurrentCell(1, 1);
        QVERIFY(grid->startEdit());
        QVERIFY(grid->endEdit()); // nothing picked: a text that isn't in the list stays
        QCOMPARE(grid->text(1, 1), "1/1");
        grid->setText(1, 1, "A");
        QTest::keyClick(grid.get(), Qt::Key_Down, Qt::AltModifier);
        QTRY_VERIFY(QApplication::activePopupWidget());
        // The list opens on the cell's text "A", so one step down reaches "B".
        keys({Qt::Key_Down, Qt::Key_Return});
        QTRY_COMPARE(grid->text(1, 1), "B");
        QVERIFY(grid->hasFocus());
        grid->setCurrentCell(1, 2);
        type("free");
        // One notch downwards. An editable list that took the wheel for itself would move to
        // another entry and lose "free".
        QWheelEvent turn({}, {}, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(grid->editor(), &turn); // for the table
        keys({Qt::Key_Return});
        QCOMPARE(grid->text(1, 2), "free");
        grid->setCurrentCell(1, 2);
        const QRect cell = grid->cellRect(1, 2);
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, {cell.right() - 6, cell.center().y()});
        QTRY_VERIFY(QApplication::activePopupWidget()); // at the first click on the arrow
        keys({Qt::Key_Down, Qt::Key_Return});
        QVERIFY(grid->endEdit());
        QCOMPARE(grid->text(1, 2), "B");
    }

    void checkBoxTogglesOnce() {
        make(4, 3);
        grid->setText(1, 1, {});
        grid->setCheck(1, 1, false);
        QSignalSpy edited(grid.get(), &FlexGrid::cellEdited);
        click(1, 1); // beside the box
        QCOMPARE(grid->check(1, 1), false);
        // With the box centred, a click at the same spot now hits it.
        grid->setAlignment(1, 1, Qt::AlignCenter);
        click(1, 1);
        QCOMPARE(grid->check(1, 1), true);
        keys({Qt::Key_Space});
        QCOMPARE(grid->check(1, 1), false);
        // One change by the click on the box and one by the space bar; the first click, beside it,
        // adds none.
        QCOMPARE(edited.size(), 2);
        type("haba  "); // blanks that convert a text which the cell doesn't take
        QCOMPARE(edited.size(), 2);
        // Going down and back up ends the text begun by "haba". The next blank is a key of its own
        // again and turns the box on.
        keys({Qt::Key_Down, Qt::Key_Up, Qt::Key_Space});
        QCOMPARE(grid->check(1, 1), true);
        type("haba");
        grid->clearFocus(); // the text is over
        grid->setFocus();
        keys({Qt::Key_Space});
        QCOMPARE(grid->check(1, 1), false);
    }

    void copiesAndPastes() {
        make(6, 5);
        grid->setText(1, 2, QStringLiteral("a\tb\r\n\"c\""));
        grid->setColumnHidden(3, true);
        grid->select({1, 1, 2, 4});
        // Columns are parted by tabs and rows by a carriage return. A text that contains such
        // characters is put in quotes, with its own quotes doubled. Column 3 is hidden, so "1/4"
        // follows directly.
        QCOMPARE(grid->clipText(), "1/1\t\"a\tb\r\n\"\"c\"\"\"\t1/4\r2/1\t2/2\t2/4");
        QTest::keyClick(grid.get(), Qt::Key_C, Qt::ControlModifier);
        grid->setCurrentCell(4, 1);
        QTest::keyClick(grid.get(), Qt::Key_V, Qt::ControlModifier);
        // The copied block has two rows and three visible columns. Pasted at 4/1 it lands in rows
        // 4 and 5, columns 1, 2 and 4.
        QCOMPARE(grid->text(4, 2), grid->text(1, 2));
        QCOMPARE(grid->text(5, 4), "2/4");
        QCOMPARE(grid->text(5, 3), "5/3"); // hidden: neither copied nor written

        // A block fills a selection that is a multiple of it, and stops at the grid's edge.
        grid->select({1, 1, 4, 1});
        // Two rows go twice into the four selected ones, which gives x, y, x, y.
        grid->pasteCells({{"x"}, {"y"}});
        QCOMPARE(grid->text(3, 1), "x");
        QCOMPARE(grid->text(4, 1), "y");
        grid->setCurrentCell(5, 4);
        // 5/4 is the last cell of this grid, so "1" has a place and the other three values are
        // dropped.
        grid->pasteCells({{"1", "2"}, {"3", "4"}});
        QCOMPARE(grid->text(5, 4), "1");
    }

    void selectsByMouseAndKeys() {
        make(30, 12);
        click(2, 1);
        click(4, 2, Qt::ShiftModifier);
        QCOMPARE(grid->selection(), (GridRange{2, 1, 4, 2}));
        QTest::keyClick(grid.get(), Qt::Key_Right, Qt::ShiftModifier);
        QCOMPARE(grid->selection(), (GridRange{2, 1, 4, 3}));
        QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, middle(1, 1));
        QTest::mouseMove(grid->viewport(), middle(3, 3));
        // This event states itself that the left button is held, so the drag doesn't depend on
        // what mouseMove() reports.
        QMouseEvent move(QEvent::MouseMove, middle(3, 3), grid->viewport()->mapToGlobal(middle(3, 3)),
                         Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(grid->viewport(), &move);
        QTest::mouseRelease(grid->viewport(), Qt::LeftButton, {}, middle(3, 3));
        QCOMPARE(grid->selection(), (GridRange{1, 1, 3, 3}));
        click(0, 2); // a heading selects its column
        // The selection begins at row 1: the fixed row that was clicked isn't part of it.
        QCOMPARE(grid->selection(), (GridRange{1, 2, 29, 2}));

        QTest::keyClick(grid.get(), Qt::Key_End, Qt::ControlModifier);
        QCOMPARE(current(), "29/11");
        QVERIFY(grid->viewport()->rect().contains(grid->cellRect(29, 11)));
        QVERIFY(grid->topRow() > 1);
        int row, column;
        QVERIFY(grid->cellAt({5, 5}, row, column)); // fixed cells stay where they are
        QCOMPARE(name(row, column), "0/0");
        // cellAt() also finds fixed cells, while HitTestVisibleCell turns them down.
        QVERIFY(!basFlexGrid::HitTestVisibleCell(*grid, {5, 5}, row, column));
        QVERIFY(basFlexGrid::HitTestVisibleCell(*grid, middle(29, 11), row, column));
        QCOMPARE(name(row, column), "29/11");
    }

    void rowsKeepTheOrderOfTheirSelection() {
        make(9, 3);
        grid->setSelectionMode(FlexGrid::SelectionMode::MultiRows);
        click(5, 1);
        click(2, 1, Qt::ControlModifier);
        click(7, 2, Qt::ControlModifier);
        // The rows come in the order of the clicks, not sorted by number.
        QCOMPARE(grid->selectedRows(), (QList<int>{5, 2, 7}));
        click(2, 1, Qt::ControlModifier);
        QCOMPARE(grid->selectedRows(), (QList<int>{5, 7}));
        // Row 7 moves up to 6 and row 5 stays. The two rows then inserted at row 1 push them on to
        // 7 and 8.
        grid->removeRows(6);
        QCOMPARE(grid->selectedRows(), (QList<int>{5, 6}));
        grid->insertRows(1, 2);
        QCOMPARE(grid->selectedRows(), (QList<int>{7, 8}));
    }

    void columnsAreResizedWithinTheirLimits() {
        make(4, 4);
        grid->setResizing(FlexGrid::ResizeColumns);
        grid->setColumnLimits(18, 100);
        QSignalSpy resized(grid.get(), &FlexGrid::columnResized);
        const QRect heading = grid->cellRect(0, 1);
        const QPoint edge(heading.right(), heading.center().y());
        QTest::mousePress(grid->viewport(), Qt::LeftButton, {}, edge);
        // Each step is measured from the first edge, not from the step before. The three stand for
        // a width within the limits, one above them and one below.
        for (int by : {20, 300, -300}) {
            const QPoint to = edge + QPoint(by, 0);
            QMouseEvent move(QEvent::MouseMove, to, grid->viewport()->mapToGlobal(to), Qt::NoButton,
                             Qt::LeftButton, {});
            QApplication::sendEvent(grid->viewport(), &move);
        }
        QCOMPARE(resized.size(), 3);
        // The new width is the pointer's distance from the column's left side. right() is the last
        // pixel inside, at width - 1, so 20 further makes width + 19.
        QCOMPARE(resized[0][1].toInt(), heading.width() + 19);
        QCOMPARE(resized[1][1].toInt(), 100);
        QCOMPARE(grid->columnWidth(1), 18);
    }

    void sourceFillsOnlyWhatIsSeen() {
        grid = std::make_unique<FlexGrid>();
        QList<int> filled;
        grid->resize(300, 220);
        grid->setColumnCount(3);
        grid->setRowCount(10001);
        grid->setFixedRows(1);
        grid->setRowHeight(FlexGrid::All, 20);
        grid->setRowSource([&](int row) {
            filled << row;
            grid->setText(row, 0, QString::number(row));
            grid->setCheck(row, 1, row == 5000);
        });
        // The source sets this box to true when it fills row 5000. A value set before that must
        // not outlive the filling.
        grid->setCheck(5000, 1, false); // not filled yet: the source knows better
        grid->show();
        QVERIFY(QTest::qWaitForWindowExposed(grid.get()));
        QTRY_VERIFY(!filled.isEmpty());
        // Some eleven rows of 20 pixels fit into a height of 220. The bound leaves slack for that
        // but none for filling the list ahead.
        QVERIFY(filled.size() < 20);
        grid->setTopRow(5000);
        QTRY_VERIFY(filled.contains(5000));
        QCOMPARE(grid->topRow(), 5000);
        QCOMPARE(grid->check(5000, 1), true);
        QVERIFY(filled.size() < 40);
        QCOMPARE(grid->text(9999, 0), "9999"); // read without having been seen

        // Reading all of them keeps only some, and each comes back.
        for (int row = 1; row <= 10000; ++row)
            QCOMPARE(grid->text(row, 0), QString::number(row));
        filled.clear();
        // After 10000 other reads row 1 is no longer kept. Asking for it calls the source once,
        // for that row alone.
        QCOMPARE(grid->text(1, 0), "1");
        QCOMPARE(filled, QList<int>{1});
        grid->removeRows(1);
        // Not "2", as it would be if the kept texts had moved up: the source is asked by the row's
        // present number.
        QCOMPARE(grid->text(1, 0), "1"); // the rows moved: asked again
        QCOMPARE(filled.size(), 2);
    }

    void groupsFold() {
        make(1, 4);
        const char* groups[] = {"A", "A", "B", "B", "B", "C"};
        for (const char* group : groups) {
            const int row = grid->appendRow({QStringLiteral("item")});
            grid->setText(row, 0, QLatin1String(group));
        }
        grid->groupByColumn(0);
        // Each group gets a heading row above it: A at 1 with rows 2 and 3, B at 4 with 5 to 7, C
        // at 8 with 9. With the fixed row that makes ten.
        QCOMPARE(grid->groupRows(), (QList<int>{1, 4, 8}));
        QCOMPARE(grid->text(4, 1), "B");
        grid->setCurrentCell(5, 1);
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, middle(4, 0));
        QVERIFY(grid->isCollapsed(4));
        QVERIFY(grid->isRowHidden(7));
        QCOMPARE(grid->currentRow(), 4); // not left in a row that can't be seen
        keys({Qt::Key_Down});
        // Rows 5 to 7 are folded away, so one step down from the heading of B reaches that of C.
        QCOMPARE(grid->currentRow(), 8);
        QCOMPARE(grid->cellRect(8, 1).top(), grid->cellRect(4, 1).bottom() + 1);
        grid->setCollapsed(FlexGrid::All, true);
        QCOMPARE(grid->isRowHidden(2) && grid->isRowHidden(9), true);
        grid->setCollapsed(FlexGrid::All, false);
        QVERIFY(!grid->isRowHidden(9));
        grid->groupByColumn(0); // again: the old headings go
        QCOMPARE(grid->rowCount(), 10);
    }

    void dropsWhereTheHandlerAllows() {
        make(5, 3);
        grid->setAcceptDrops(true);
        // The handler gets the drop by reference and allows it by setting an action. For row 2 it
        // sets none, so the drop there isn't accepted and dropped isn't emitted.
        connect(grid.get(), &FlexGrid::dragOver, [](FlexGrid::Drop& drop) {
            if (drop.row == 3 && drop.data->hasText()) drop.action = Qt::CopyAction;
        });
        QStringList drops;
        connect(grid.get(), &FlexGrid::dropped, [&](const FlexGrid::Drop& drop) {
            drops << name(drop.row, drop.column) + drop.data->text();
        });
        QMimeData data;
        data.setText("!");
        for (int row : {2, 3}) {
            QDragEnterEvent enter(middle(row, 2), Qt::CopyAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(grid->viewport(), &enter);
            QDropEvent event(middle(row, 2), Qt::CopyAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(grid->viewport(), &event);
            QCOMPARE(event.isAccepted(), row == 3);
        }
        QCOMPARE(drops, QStringList{"3/2!"});
    }

    // basFlexGrid

    void knowsFilledRows() {
        make(5, 3);
        grid->clearTexts({1, 0, 4, 2});
        QCOMPARE(basFlexGrid::GetUsedRowCount(*grid, 1), 0);
        grid->setText(3, 2, "last column");
        QVERIFY(basFlexGrid::IsGridRowFilled(*grid, 3));
        QVERIFY(!basFlexGrid::IsGridRowFilled(*grid, 2));
        // With row 3 alone filled the result is 4 and not 1, so the empty rows above it count too.
        // With nothing filled it was 0.
        QCOMPARE(basFlexGrid::GetUsedRowCount(*grid, 1), 4);
        grid->setText(2, 0, "fixed");
        // A text in the fixed column doesn't make a row filled unless the last argument asks for
        // it.
        QVERIFY(!basFlexGrid::IsGridRowFilled(*grid, 2));
        QVERIFY(basFlexGrid::IsGridRowFilled(*grid, 2, true));
    }

    void deletesRowsAfterAsking_data() {
        QTest::addColumn<QMessageBox::StandardButton>("answer");
        QTest::addColumn<int>("result");
        QTest::addColumn<QString>("third"); // what stands in row 3 then
        // Yes removes rows 3 and 4, so row 5 moves up to 3. No leaves the rows where they are but
        // empties them, and Cancel changes nothing.
        QTest::newRow("yes") << QMessageBox::Yes << 1 << "5/1";
        QTest::newRow("no") << QMessageBox::No << 2 << "";
        QTest::newRow("cancel") << QMessageBox::Cancel << 0 << "3/1";
    }
    void deletesRowsAfterAsking() {
        QFETCH(QMessageBox::StandardButton, answer);
        make(7, 3);
        grid->select({3, 1, 4, 2});
        const Messages::Answers answers([&](const Messages::Message&) { return answer; });
        QTEST(int(basFlexGrid::DeleteGridRows(*grid)), "result");
        QTEST(grid->text(3, 1), "third");
        // The number of rows stays the same even after Yes: the end is made up with empty rows.
        // The last one still has its number 6 in column 0 and nothing in column 1.
        QCOMPARE(grid->rowCount(), 7);
        if (answer == QMessageBox::Yes) QCOMPARE(grid->text(6, 0) + grid->text(6, 1), "6");
    }

    void hidesButtonsWhileLocked() {
        make(3, 3);
        grid->setButton(FlexGrid::All, 1, true);
        grid->setCurrentCell(1, 1);
        int clicks = 0;
        connect(grid.get(), &FlexGrid::buttonClicked, this, [&clicks] { ++clicks; });
        for (const bool isEditable : {true, false}) {
            grid->setEditable(isEditable);
            const QRect cell = grid->cellRect(1, 1);
            QTest::mouseClick(grid->viewport(), Qt::LeftButton, {},
                              QPoint(cell.right() - 6, cell.center().y()));
            // The count stays at 1 in the second round too, as a click at the same place does
            // nothing once the grid is locked.
            QCOMPARE(clicks, 1);
        }
    }

    void movesCellsAndRows() {
        make(4, 4);
        grid->setColumnHidden(2, true);
        grid->setCurrentCell(1, 1);
        QStringList way;
        for (int i = 0; i < 6; ++i) {
            basFlexGrid::MoveToNextCell(*grid);
            way << current();
        }
        // Hidden column 2 is passed over, a row's end leads to the next row, and at the last cell
        // a further step stays there.
        QCOMPARE(way.join(' '), "1/3 2/1 2/3 3/1 3/3 3/3");
        // False comes with a move that was made: the last row is now row 2. Its texts went along,
        // but the numbers in column 0 stay in order.
        QVERIFY(!basFlexGrid::MoveGridRowUp(*grid));
        QCOMPARE(grid->currentRow(), 2);
        QCOMPARE(grid->text(2, 0) + ' ' + grid->text(2, 1), "2 3/1");
        QCOMPARE(grid->text(3, 0) + ' ' + grid->text(3, 1), "3 2/1");
        QVERIFY(!basFlexGrid::MoveGridRowDown(*grid));
        // The row is back at the bottom after the step before, and true says that it can't go
        // further.
        QVERIFY(basFlexGrid::MoveGridRowDown(*grid));
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_FlexGrid>(count, arguments);
}

#include "tst_FlexGrid.moc"
