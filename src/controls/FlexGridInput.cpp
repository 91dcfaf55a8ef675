// Selection, keys, mouse and dragging in the grid.
#include "CellEditor.h"
#include "Dragging.h"
#include "FlexGrid.h"
#include "GridCells.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QMetaMethod>
#include <QScrollBar>

// Turns keys, mouse events and drags into changes of one selection, held as an anchor cell (m_row,
// m_column) and an end cell, plus a list of rows in MultiRows mode. An m_row of -1 stands for no
// current cell. Most moves pass through moveTo, which calls setSelection and then scrolls the cell
// into view; setSelection first closes an open edit and gives up when the edit refuses to close. A
// mouse press notes in m_pressed what it caught, and the move and release events act on that note.
static constexpr int EdgeReach = 3; // how near the pointer must be to a border that it can drag
static constexpr int BoxReach = 4;  // ... and to a check box that it ticks

// Selection

int FlexGrid::currentRow() const {
    return m_row;
}
int FlexGrid::currentColumn() const {
    return m_column;
}
int FlexGrid::selectionEndRow() const {
    return m_endRow;
}
int FlexGrid::selectionEndColumn() const {
    return m_endColumn;
}

// A range that stood before shrinks to the current row when MultiRows begins. The anchor and end
// stay as they are, and no signal is emitted.
void FlexGrid::setSelectionMode(SelectionMode mode) {
    m_mode = mode;
    m_selectedRows.clear();
    if (mode == SelectionMode::MultiRows && m_row >= 0) m_selectedRows << m_row;
    touch();
}

// In the row modes the range runs across all non-fixed columns, whatever the anchor's column is.
// In MultiRows it still spans anchor to end, so isSelected and selectedRows ask m_selectedRows
// instead, whose rows needn't adjoin.
GridRange FlexGrid::selection() const {
    if (m_row < 0) return {};
    if (m_mode == SelectionMode::Cells) return GridRange::between(m_row, m_column, m_endRow, m_endColumn);
    return GridRange::between(m_row, fixedColumns(), m_endRow, columnCount() - 1);
}

bool FlexGrid::isSelected(int row, int column) const {
    if (m_mode == SelectionMode::MultiRows) return column >= fixedColumns() && m_selectedRows.contains(row);
    return selection().contains(row, column);
}

// MultiRows returns the rows in the order they were added, not sorted. The other modes walk the
// range and leave out hidden rows; the test for row >= 0 keeps a negative top from entering the
// loop.
QList<int> FlexGrid::selectedRows() const {
    if (m_mode == SelectionMode::MultiRows) return m_selectedRows;
    QList<int> rows;
    const GridRange range = selection();
    for (int row = range.top; row >= 0 && row <= range.bottom; ++row) {
        if (m_cells->isShown(row)) rows << row;
    }
    return rows;
}

// Outside MultiRows just the first and last entries count: {2, 5} gives a range from row 2 to row
// 5. In MultiRows, setSelection fills the list with that whole run, so the given rows must be put
// in afterwards, and selectionChanged is emitted once more for them.
void FlexGrid::setSelectedRows(const QList<int>& rows) {
    if (rows.isEmpty()) return setSelection(-1, -1, -1, -1);
    const int column = m_column < 0 ? fixedColumns() : m_column;
    setSelection(rows.first(), column, rows.last(), column);
    if (m_mode != SelectionMode::MultiRows) return;
    m_selectedRows = rows;
    touch();
    emit selectionChanged();
}

// Everything that changes the selection ends here.
void FlexGrid::setSelection(int row, int column, int endRow, int endColumn) {
    // Only a change of the anchor counts as moving. Stretching the range keeps an open edit and
    // doesn't emit currentCellChanged.
    const bool moved = row != m_row || column != m_column;
    // MultiRows is left out of this shortcut because the same anchor and end can go with another
    // list of rows after toggleRow, and that list has to be rebuilt.
    if (!moved && endRow == m_endRow && endColumn == m_endColumn && m_mode != SelectionMode::MultiRows)
        return;
    // Asked before a field changes, so a refusal leaves the old selection whole. Callers aren't
    // told of it.
    if (moved && !endEdit()) return;
    m_row = row;
    m_column = column;
    m_endRow = endRow;
    m_endColumn = endColumn;
    m_unheard = false;
    m_selectedRows.clear();
    if (m_mode == SelectionMode::MultiRows && row >= 0) {
        // Runs from the anchor towards the end in either direction: 7 to 5 adds 7, 6, 5. The exit
        // test comes after the row is added, so the end row is included and a single row works
        // too.
        for (int each = row;; each += endRow < row ? -1 : 1) {
            if (m_cells->isShown(each)) m_selectedRows << each;
            if (each == endRow) break;
        }
    }
    touch();
    // The signals come after all fields are set, so a handler that asks for the selection gets the
    // new one.
    if (moved) {
        updateMicroFocus();
        emit currentCellChanged(row, column);
    }
    emit selectionChanged();
}

// A cell that the grid doesn't have clears the selection instead of leaving it alone; select, by
// contrast, ignores a range that doesn't fit.
void FlexGrid::setCurrentCell(int row, int column) {
    if (!m_cells->has(row, column)) return setSelection(-1, -1, -1, -1);
    setSelection(row, column, row, column);
    ensureVisible(row, column);
}

// Makes the top left cell current and doesn't scroll. Checking the bottom right corner is enough
// for a valid range.
void FlexGrid::select(const GridRange& range) {
    if (!range.isValid() || !m_cells->has(range.bottom, range.right)) return;
    setSelection(range.top, range.left, range.bottom, range.right);
}

// Makes the first non-fixed cell current. A grid with nothing but fixed rows or columns keeps its
// selection.
void FlexGrid::selectAll() {
    if (rowCount() <= fixedRows() || columnCount() <= fixedColumns()) return;
    setSelection(fixedRows(), fixedColumns(), rowCount() - 1, columnCount() - 1);
}

// In MultiRows with Ctrl: the row joins the selection or leaves it.
void FlexGrid::toggleRow(int row) {
    // Copied first, because setSelection replaces m_selectedRows by the one row. With {2, 4} and a
    // toggle of 4, the copy becomes {2}, setSelection makes the list {4}, and then {2} is put
    // back: row 4 is current but not selected.
    QList<int> rows = m_selectedRows;
    if (!rows.removeOne(row)) rows << row;
    setSelection(row, m_column < 0 ? fixedColumns() : m_column, row, m_column);
    m_selectedRows = rows;
    touch();
    emit selectionChanged();
}

// Keys

int FlexGrid::shownRow(int row, int step) const {
    // Tests the given row itself before it goes on, so callers add the step when they want the
    // next one. The step must not be 0, or a hidden row would hold the loop forever. Fixed rows
    // count as outside and give -1.
    while (row >= fixedRows() && row < rowCount() && !m_cells->isShown(row))
        row += step;
    return row >= fixedRows() && row < rowCount() ? row : -1;
}

// Searches columns in the same way as shownRow does rows, with the same -1 when it runs out.
int FlexGrid::shownColumn(int column, int step) const {
    while (column >= fixedColumns() && column < columnCount() && isColumnHidden(column))
        column += step;
    return column >= fixedColumns() && column < columnCount() ? column : -1;
}

// Takes the -1 of shownRow and shownColumn as "nowhere to go", so callers can pass their results
// on unchecked. Extending without a current cell starts a new selection.
void FlexGrid::moveTo(int row, int column, bool extend) {
    if (row < 0 || column < 0) return;
    if (extend && m_row >= 0) {
        setSelection(m_row, m_column, row, column);
    } else {
        setSelection(row, column, row, column);
    }
    ensureVisible(row, column);
}

// What is in view may be what is left of a long list after its current row went.
void FlexGrid::enter() {
    // A negative topRow is raised to the first non-fixed row, and from there the search goes
    // downwards. A grid that has a current cell keeps it.
    if (m_row < 0)
        moveTo(shownRow(std::max(topRow(), fixedRows()), 1), shownColumn(fixedColumns(), 1), false);
}

// rows and columns are distances and search directions at once. From row 2 with row 3 hidden,
// step(1, 0, false) asks shownRow(3, 1) and lands on 4. With extend the end moves and the anchor
// stays. True means that there was a cell to go to; setSelection may still have refused it.
bool FlexGrid::step(int rows, int columns, bool extend) {
    const int row = extend ? m_endRow : m_row, column = extend ? m_endColumn : m_column;
    const int nextRow = rows ? shownRow(row + rows, rows) : row;
    const int nextColumn = columns ? shownColumn(column + columns, columns) : column;
    if (nextRow < 0 || nextColumn < 0) return false;
    moveTo(nextRow, nextColumn, extend);
    return true;
}

// To the next cell in reading order; false at the end, where the focus goes on to the next control.
bool FlexGrid::tab(bool back) {
    if (m_row < 0 || !m_editable) return false;
    const int way = back ? -1 : 1;
    if (step(0, way, false)) return true;
    // The row is used up, so go on in the next shown one: at its first column, or at its last when
    // going back.
    const int row = shownRow(m_row + way, way);
    if (row < 0) return false;
    moveTo(row, back ? shownColumn(columnCount() - 1, -1) : shownColumn(fixedColumns(), 1), false);
    return true;
}

// Adds up the heights of shown rows until they no longer fit below the fixed ones. With room for
// 100 and rows of 30, the sums 30, 60 and 90 pass and 120 stops, so it moves three rows. The first
// row is taken even if it is higher than the view, or paging would get stuck there.
void FlexGrid::page(int direction, bool extend) {
    const int from = extend ? m_endRow : m_row;
    const int height = viewport()->height() - fixedHeight();
    int row = from, passed = 0;
    for (int next = shownRow(row + direction, direction); next >= 0;
         next = shownRow(next + direction, direction)) {
        passed += rowHeight(next);
        if (passed > height && row != from) break;
        row = next;
    }
    moveTo(row, extend ? m_endColumn : m_column, extend);
}

bool FlexGrid::event(QEvent* event) {
    const QEvent::Type type = event->type();
    const bool isKey = type == QEvent::KeyPress || type == QEvent::KeyRelease;
    // A context menu asked for with the mouse isn't offered to the editor here; it goes the usual
    // way.
    const bool isMenuKey = type == QEvent::ContextMenu &&
                           static_cast<QContextMenuEvent*>(event)->reason() == QContextMenuEvent::Keyboard;
    if ((isKey || isMenuKey || type == QEvent::ShortcutOverride) && passToEditor(event)) {
        if (isKey) event->accept(); // the windows around have heard of it, too
        return true;
    }
    // Tab moves between cells before it leaves the grid.
    if (type == QEvent::KeyPress) {
        auto* key = static_cast<QKeyEvent*>(event);
        const bool back = key->key() == Qt::Key_Backtab;
        if ((key->key() == Qt::Key_Tab || back) &&
            !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier))) {
            // Called from here because the base class would use Tab to move the focus before
            // keyPressEvent saw it.
            keyPressEvent(key);
            // An ignored key means that tab found no further cell, so the focus goes to the
            // neighbouring control. Returning true keeps the base class from moving it a second
            // time.
            if (!key->isAccepted()) event->setAccepted(focusNextPrevChild(!back));
            return true;
        }
    }
    return QAbstractScrollArea::event(event);
}

void FlexGrid::keyPressEvent(QKeyEvent* event) {
    // Key events arrive accepted. Clearing that first makes an accepted event after keyPressing
    // mean that a handler has used the key.
    event->ignore();
    emit keyPressing(event);
    if (event->isAccepted()) return;

    if (event->matches(QKeySequence::Copy)) return event->accept(), copy();
    if (event->matches(QKeySequence::SelectAll)) return event->accept(), selectAll();
    if (m_editable && event->matches(QKeySequence::Cut)) return event->accept(), cut();
    if (m_editable && event->matches(QKeySequence::Paste)) return event->accept(), paste();

    const bool shift = event->modifiers() & Qt::ShiftModifier;
    const bool control = event->modifiers() & Qt::ControlModifier;
    const int firstRow = shownRow(fixedRows(), 1), lastRow = shownRow(rowCount() - 1, -1);
    const int firstColumn = shownColumn(fixedColumns(), 1), lastColumn = shownColumn(columnCount() - 1, -1);
    // Without a shown cell to go to, the key stays ignored and the parent widget may have it.
    if (firstRow < 0 || firstColumn < 0) return;
    // With Shift the end of the range moves, so the way is reckoned from there and not from the
    // anchor.
    const int row = shift ? m_endRow : m_row, column = shift ? m_endColumn : m_column;
    const bool wasNone = m_row < 0;
    if (event->modifiers() & Qt::AltModifier) { // Alt+Down drops a list down; the rest belongs to menus
        const GridChoices* choices = choicesOf(m_row, m_column);
        if (event->key() != Qt::Key_Down || !choices || !startEdit()) return;
        if (choices->free) m_editor->showList(); // else it dropped down by itself
        return event->accept();
    }

    // Taken as used from here on; the cases that have no use for the key ignore it again.
    event->accept();
    // m_unheard notes that printable text was typed that began no edit. The keys that get here
    // clear it, and Space and keys without text put it back below.
    const bool wasUnheard = std::exchange(m_unheard, false);
    switch (event->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const int way = event->key() == Qt::Key_Up ? -1 : 1;
        if (wasNone) return enter();
        if (control) return moveTo(way < 0 ? firstRow : lastRow, column, shift);
        step(way, 0, shift);
        return;
    }
    case Qt::Key_Left:
    case Qt::Key_Right: {
        const int way = event->key() == Qt::Key_Left ? -1 : 1;
        if (wasNone) return enter();
        // On a group row Left folds and Right unfolds; neither moves to another column, with or
        // without Ctrl.
        if (isGroupRow(m_row)) return setCollapsed(m_row, way < 0);
        if (control) return moveTo(row, way < 0 ? firstColumn : lastColumn, shift);
        step(0, way, shift);
        return;
    }
    case Qt::Key_Home:
        // In the row modes Home goes to the first row, in Cells mode it stays in its row unless
        // Ctrl is held. Without a current cell row is -1, which moveTo would turn down, so the
        // first row is taken then, too.
        return moveTo(control || m_mode != SelectionMode::Cells || wasNone ? firstRow : row, firstColumn,
                      shift);
    case Qt::Key_End:
        return moveTo(control || m_mode != SelectionMode::Cells || wasNone ? lastRow : row, lastColumn,
                      shift);
    case Qt::Key_PageUp:
        return wasNone ? enter() : page(-1, shift);
    case Qt::Key_PageDown:
        return wasNone ? enter() : page(1, shift);
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        // The result tells event() whether the focus must move on.
        return event->setAccepted(tab(event->key() == Qt::Key_Backtab));
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (!m_editable || wasNone) return event->ignore(); // the dialog's default button takes it
        // At the last row this does nothing, yet the key stays accepted and doesn't reach the
        // dialog.
        step(shift ? -1 : 1, 0, false);
        return;
    case Qt::Key_F2:
        if (m_editor) return;
        if (!openEditor({})) return event->ignore();
        return m_editor->moveToEnd();
    case Qt::Key_Space:
        m_unheard = wasUnheard; // it converts what was typed, and ticks nothing
        if (!m_unheard && !toggleCheck(m_row, m_column)) event->ignore();
        return;
    case Qt::Key_Delete:
    case Qt::Key_Backspace:
        if (!m_editable || event->modifiers() != Qt::NoModifier) return event->ignore();
        return clearSelectedTexts();
    default:
        break;
    }
    // Any other text begins an edit in place of the old one.
    const QString text = event->text();
    // Keys such as Escape carry a control character as text, which isPrint turns away.
    const bool isText = !control && !text.isEmpty() && text[0].isPrint();
    if (isText && startEdit(text)) return;
    // A key with empty text, such as Shift alone, keeps an earlier note. After a letter that began
    // no edit, Shift leaves m_unheard true and Escape makes it false.
    m_unheard = isText || (wasUnheard && text.isEmpty());
    event->ignore();
}

void FlexGrid::focusInEvent(QFocusEvent* event) {
    m_unheard = false;
    // Only arriving by Tab needs a current cell made for it; a click chooses one in
    // mousePressEvent.
    if (event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason) enter();
    if (m_editor) QCoreApplication::sendEvent(m_editor->widget(), event);
    touch();
    emit focusChanged(true);
}

// The edit ends when the user goes on elsewhere in the window, but not while he looks at another one.
void FlexGrid::focusOutEvent(QFocusEvent* event) {
    // The window remembers its focus widget while another window is active. So this is still the
    // grid when the user merely switches windows, and the edit stays open.
    const QWidget* now = window()->focusWidget();
    // Controls inside m_editTools belong to the edit, so moving the focus to them doesn't end it.
    const bool stays = now == this || (m_editTools && m_editTools->isAncestorOf(now));
    if (!stays && !endEdit()) return; // he is back in the cell, to type over what it doesn't take
    if (m_editor) QCoreApplication::sendEvent(m_editor->widget(), event);
    touch();
    emit focusChanged(false);
}

// Mouse

// The row or column whose far border is under the pointer and may be dragged; -1 when there is none.
int FlexGrid::edgeAt(const QPoint& position, Pressed& edge) const {
    int row, column;
    // A pointer just past a border already lies in the next cell, so the first probe goes back by
    // 3. With a border at 99 and the pointer at 101 it tests 98, finds the column that ends at 99,
    // 2 away, and takes it. The second probe looks ahead.
    for (int back : {EdgeReach, -EdgeReach}) {
        if ((m_resizing & ResizeColumns) && position.y() < fixedHeight()) {
            if (!cellAt(position - QPoint(back, 0), row, column)) continue;
            // Under a heading that spans several columns, the border belongs to the last of them,
            // and that one is resized.
            const int last = m_cells->spanEnd(row, column);
            if (std::abs(cellRect(row, column).right() - position.x()) > EdgeReach) continue;
            edge = Pressed::ColumnEdge;
            return last;
        }
        if ((m_resizing & ResizeRows) && position.x() < fixedWidth()) {
            if (!cellAt(position - QPoint(0, back), row, column) || row < fixedRows()) continue;
            if (std::abs(cellRect(row, column).bottom() - position.y()) > EdgeReach) continue;
            edge = Pressed::RowEdge;
            return row;
        }
    }
    return -1;
}

// A selection of cells is dragged at its border, so that pressing inside still selects; selected rows
// anywhere.
bool FlexGrid::isDragStart(const QPoint& position, int row, int column) const {
    static const QMetaMethod dragging = QMetaMethod::fromSignal(&FlexGrid::dragStarting);
    // Without a listener there is nobody to supply data, so a press on the selection then selects
    // as usual.
    if (!isSignalConnected(dragging) || !isSelected(row, column)) return false;
    if (m_mode != SelectionMode::Cells) return true;
    const GridRange range = selection();
    const QRect area = cellRect(range.top, range.left) | cellRect(range.bottom, range.right);
    // The frame is the outer 3 pixels of the range. If it covers x from 100 to 199, presses at 100
    // to 102 and 197 to 199 can drag, and 103 to 196 select.
    return !area.adjusted(EdgeReach, EdgeReach, -EdgeReach, -EdgeReach).contains(position);
}

// A press on a heading selects its column or row, as in a spreadsheet.
bool FlexGrid::pressHeader(int row, int column) {
    // False sends mousePressEvent on to treat the press as one on an ordinary cell; true ends it
    // there, even where a heading has nothing to select.
    if (!m_cells->isFixed(row, column)) return false;
    if (isGroupRow(row)) {
        setSelection(row, fixedColumns(), row, fixedColumns());
    } else if (m_mode != SelectionMode::Cells) {
        // In the row modes a heading at the side selects its row and keeps the current column; one
        // above the columns does nothing.
        if (row >= fixedRows()) moveTo(row, std::max(m_column, fixedColumns()), false);
    } else if (row >= fixedRows()) {
        setSelection(row, fixedColumns(), row, columnCount() - 1);
    } else if (rowCount() > fixedRows()) {
        if (column < fixedColumns()) {
            selectAll();
        } else {
            // A heading that spans columns 2 to 4 selects all three.
            setSelection(fixedRows(), column, rowCount() - 1, m_cells->spanEnd(row, column));
        }
    }
    return true;
}

void FlexGrid::mousePressEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    // The right button on a text that is being written: its menu comes next.
    if (m_editor && m_editor->widget()->geometry().contains(position)) return;
    // While the edit refuses to close, the press has no further effect.
    if (!endEdit()) return;
    m_unheard = false;
    int row, column;
    m_pressed = Pressed::Nothing;
    m_dragging->press(position);
    // Borders come before cells: a press that starts resizing neither selects nor emits
    // cellPressed. edgeAt sets m_pressed along with the index.
    if (event->button() == Qt::LeftButton && (m_edge = edgeAt(position, m_pressed)) >= 0) return;
    if (!cellAt(position, row, column)) return;
    emit cellPressed(row, column, event->button());
    if (!m_cells->has(row, column)) return; // the handler may have changed the grid

    if (event->button() != Qt::LeftButton) {
        // Another button inside the selection leaves it alone, so a menu can apply to the whole of
        // it.
        if (!m_cells->isFixed(row, column) && !isSelected(row, column)) setCurrentCell(row, column);
        return;
    }
    if (isGroupRow(row) && column == m_foldColumn) return setCollapsed(row, !isCollapsed(row));
    if (pressHeader(row, column)) return;
    if (buttonRect(row, column).contains(position)) {
        if (hasButton(row, column)) {
            emit buttonClicked(row, column);
        } else if (startEdit() && choicesOf(row, column)->free) {
            m_pressed = Pressed::Arrow; // the release would close the list again
        }
        return;
    }

    const bool shift = event->modifiers() & Qt::ShiftModifier;
    // Worked out before moveTo, which may scroll the cell away from under the pointer.
    const bool isOnBox =
        !(event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier)) &&
        checkRect(row, column).adjusted(-BoxReach, -BoxReach, BoxReach, BoxReach).contains(position);
    if (m_mode == SelectionMode::MultiRows && (event->modifiers() & Qt::ControlModifier)) {
        toggleRow(row);
    } else if (!shift && isDragStart(position, row, column)) {
        m_pressed = Pressed::Selection; // the release selects, when no drag comes of it
        return;
    } else {
        moveTo(row, column, shift);
    }
    if (isOnBox) toggleCheck(row, column);
    m_pressed = Pressed::Cells;
}

void FlexGrid::mouseMoveEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    // No drag is under way, so the move just sets the cursor that shows what a press here would
    // catch.
    if (m_pressed == Pressed::Nothing || m_pressed == Pressed::Arrow ||
        !(event->buttons() & Qt::LeftButton)) {
        Pressed edge = Pressed::Nothing;
        edgeAt(position, edge);
        viewport()->setCursor(edge == Pressed::ColumnEdge ? Qt::SplitHCursor
                              : edge == Pressed::RowEdge  ? Qt::SplitVCursor
                                                          : Qt::ArrowCursor);
        return;
    }
    if (m_pressed == Pressed::Cells) {
        m_dragging->follow(position);
        extendTo(position);
    } else if (m_pressed == Pressed::Selection) {
        // Until the drag has begun, the release can still make this a plain click.
        if (m_dragging->hasBegun(position)) startDrag();
    } else {
        dragResize(position);
    }
}

void FlexGrid::mouseReleaseEvent(QMouseEvent* event) {
    m_dragging->stop();
    // Reset before the early returns and the signals, so no way out leaves an old press behind.
    const Pressed pressed = std::exchange(m_pressed, Pressed::Nothing);
    int row, column;
    if (event->button() != Qt::LeftButton || !cellAt(event->position().toPoint(), row, column)) return;
    if (pressed == Pressed::ColumnEdge || pressed == Pressed::RowEdge) return;
    // The press had left the selection standing in case of a drag. None came, so the cell under
    // the pointer becomes the selection now.
    if (pressed == Pressed::Selection) moveTo(row, column, false);
    emit cellClicked(row, column);
    if (pressed == Pressed::Arrow && m_editor) m_editor->showList();
}

// The scroll bar itself would turn pages with a key held.
void FlexGrid::wheelEvent(QWheelEvent* event) {
    if (!(event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier)))
        return QAbstractScrollArea::wheelEvent(event);
    QWheelEvent across(event->position(), event->globalPosition(), event->pixelDelta(), event->angleDelta(),
                       event->buttons(), Qt::NoModifier, event->phase(), event->inverted());
    QCoreApplication::sendEvent(horizontalScrollBar(), &across);
    // The scroll bar received a copy, so the original has to be accepted separately.
    event->accept();
}

void FlexGrid::mouseDoubleClickEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    Pressed edge = Pressed::Nothing;
    int row, column;
    if (event->button() != Qt::LeftButton) return;
    if (const int index = edgeAt(position, edge); index >= 0) {
        // Double-clicking a column's border fits the column; on a row's border it does nothing.
        if (edge != Pressed::ColumnEdge) return;
        fitColumn(index);
        emit columnResized(index, columnWidth(index));
        return;
    }
    if (!cellAt(position, row, column)) return;
    // In m_foldColumn the first press has folded or unfolded the row already, and doing it again
    // would undo that.
    if (isGroupRow(row) && column != m_foldColumn) setCollapsed(row, !isCollapsed(row));
    emit cellDoubleClicked(row, column);
    // Asked after the signal: if a handler has made another cell current, no edit starts.
    if (row == m_row && column == m_column && !check(row, column) && !hasButton(row, column)) startEdit();
}

void FlexGrid::extendTo(const QPoint& position) {
    // Dragging::scrolled is connected to this as well, and may come when no cells are being
    // dragged over.
    if (m_pressed != Pressed::Cells) return;
    const QRect view = viewport()->rect().adjusted(fixedWidth(), fixedHeight(), -1, -1);
    // A pointer outside is pulled to the nearest visible spot beyond the fixed cells: with a view
    // from 50 to 300, x = 500 becomes 300. std::clamp needs its lower limit not above the upper
    // one, hence std::max for when the fixed cells fill the viewport.
    const QPoint inside(std::clamp(position.x(), view.left(), std::max(view.left(), view.right())),
                        std::clamp(position.y(), view.top(), std::max(view.top(), view.bottom())));
    int row, column;
    if (!cellAt(inside, row, column) || (row == m_endRow && column == m_endColumn)) return;
    // In MultiRows setSelection rebuilds the list each time. Without this, a small move within the
    // row after a Ctrl click would undo the toggle.
    if (m_mode == SelectionMode::MultiRows && row == m_endRow) return;
    setSelection(m_row, m_column, row, column);
}

void FlexGrid::dragResize(const QPoint& position) {
    const bool across = m_pressed == Pressed::ColumnEdge;
    if (across) {
        // Measured from the left of the column being resized, not of the whole heading: from 120
        // to a pointer at 200 is a width of 80, before the limits apply.
        const int start = cellRect(std::max(0, fixedRows() - 1), m_edge).left();
        const int width = std::clamp(position.x() - start, m_smallestColumn, m_largestColumn);
        setColumnWidth(m_edge, width);
        emit columnResized(m_edge, width);
    } else {
        const int height = std::clamp(position.y() - cellRect(m_edge, 0).top(), m_smallestRow, m_largestRow);
        setRowHeight(m_edge, height);
        emit rowResized(m_edge, height);
    }
}

// Dragging out and dropping in

void FlexGrid::startDrag() {
    // Cleared before the handlers run, so that further mouse moves can't begin a second drag.
    m_pressed = Pressed::Nothing;
    auto data = std::make_unique<QMimeData>();
    Qt::DropActions actions = Qt::CopyAction;
    emit dragStarting(data.get(), actions);
    // A handler that supplies no data calls the drag off, and dragEnded isn't emitted then.
    if (!data->formats().isEmpty()) emit dragEnded(Dragging::start(this, std::move(data), actions));
}

void FlexGrid::listenToDragging() {
    connect(m_dragging, &Dragging::scrolled, this, &FlexGrid::extendTo);
    connect(m_dragging, &Dragging::over, this, [this](Dragging::Drop& at) {
        Drop drop{at.data, -1, -1, at.own};
        // Outside the cells both become -1, and the handler of dragOver is asked all the same.
        cellAt(at.position, drop.row, drop.column);
        emit dragOver(drop);
        at.action = drop.action;
        showDropMark(drop.action == Qt::IgnoreAction ? std::nullopt : std::optional(drop));
    });
    connect(m_dragging, &Dragging::left, this, [this] { showDropMark({}); });
    connect(m_dragging, &Dragging::dropped, this, [this] {
        // Copied before showDropMark empties m_drop. The place is the one last shown, not worked
        // out anew, so a drop must follow an over whose action wasn't IgnoreAction.
        const Drop drop = *m_drop;
        showDropMark({});
        emit dropped(drop);
    });
}

void FlexGrid::showDropMark(const std::optional<Drop>& drop) {
    m_drop = drop;
    touch();
}
