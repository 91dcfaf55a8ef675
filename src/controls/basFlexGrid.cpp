/*
 * Works on the rows of a grid that the caller passes in: looks for text, finds the next cell, and
 * deletes, moves and numbers rows. The questions about text share holdsText, and both moves share
 * moveCurrentRow. Deleting and moving write running numbers into column 0 once the rows are in
 * their new places, so that column can't hold other texts.
 */
#include "basFlexGrid.h"

#include "FlexGrid.h"
#include "Messages.h"

// Both ends are included. When from is beyond to, nothing is looked at and the answer is false.
static bool holdsText(const FlexGrid& grid, int row, int from, int to) {
    for (int column = from; column <= to; ++column) {
        if (!grid.text(row, column).isEmpty()) return true;
    }
    return false;
}

bool basFlexGrid::IsGridRowFilled(const FlexGrid& grid, int row, bool includeFixed) {
    return holdsText(grid, row, includeFixed ? 0 : grid.fixedColumns(), grid.columnCount() - 1);
}

bool basFlexGrid::IsGridColumnFilled(const FlexGrid& grid, int row, int count) {
    return holdsText(grid, row, 1, count - 1);
}

void basFlexGrid::RenumberGridColumn(FlexGrid& grid, int column) {
    for (int row = grid.fixedRows(); row < grid.rowCount(); ++row) {
        // With 2 fixed rows, row 2 gets 2 - 2 + 1 = 1.
        grid.setText(row, column, QString::number(row - grid.fixedRows() + 1));
    }
}

void basFlexGrid::MoveToNextCell(FlexGrid& grid) {
    int row = grid.currentRow(), column = grid.currentColumn();
    if (row < 0) return;
    do {
        // In a do loop, continue goes on to the condition below, so a hidden column is still
        // passed over. With 4 columns, 1 of them fixed, column 3 is followed by column 1 of the
        // next visible row.
        if (++column < grid.columnCount()) continue;
        column = grid.fixedColumns();
        do {
            // Leaves before setCurrentCell, so the current cell stays where it was.
            if (++row >= grid.rowCount()) return;
        } while (grid.isRowHidden(row));
    } while (grid.isColumnHidden(column));
    grid.setCurrentCell(row, column);
}

basFlexGrid::DeleteResult basFlexGrid::DeleteGridRows(FlexGrid& grid, int fromRow, int toRow, bool ask) {
    grid.ensureSelectionVisible();
    if (ask) {
        const auto answer = Messages::show(
            &grid, {.text = QStringLiteral(
                        "選択された行を削除します。よろしいですか?\r\n\r\n[はい] 行削除、 [いいえ] "
                        "選択範囲クリア、 [キャンセル] 取り消し\r\n"),
                    .title = QStringLiteral("確認"),
                    .icon = QMessageBox::Warning,
                    .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
        if (answer == QMessageBox::No) {
            // Clearing goes by the selection; fromRow and toRow count only for deleting.
            grid.clearTexts(grid.selection());
            return TextsCleared;
        }
        if (answer != QMessageBox::Yes) return Cancelled;
    }
    const auto inside = [&](int row, int otherwise) {
        return row >= 0 && row < grid.rowCount() ? row : otherwise;
    };
    // Each end is replaced by itself, so one given row can be paired with an end of the selection.
    // Without a usable row the grid stays as it is.
    const int from = inside(fromRow, grid.currentRow()), to = inside(toRow, grid.selectionEndRow());
    if (from < 0 || to < 0) return Cancelled;
    const int count = std::abs(to - from) + 1;
    // The ends may come in either order: 5 and 3 remove 3 rows from row 3 on.
    grid.removeRows(std::min(from, to), count);
    // rowCount() is asked after the removal: 10 rows less 3 are 7, and 3 new ones at 7 make 10
    // again.
    grid.insertRows(grid.rowCount(), count);
    RenumberGridColumn(grid, 0);
    return RowsDeleted;
}

bool basFlexGrid::HitTestCell(const FlexGrid& grid, const QPoint& position, int& row, int& column) {
    return grid.cellAt(position, row, column);
}

bool basFlexGrid::HitTestVisibleCell(const FlexGrid& grid, const QPoint& position, int& row, int& column,
                                     bool screenCoordinates) {
    const QPoint inside = screenCoordinates ? grid.viewport()->mapFromGlobal(position) : position;
    if (grid.cellAt(inside, row, column) && row >= grid.fixedRows() && column >= grid.fixedColumns())
        return true;
    // cellAt may have filled in a fixed cell, which mustn't reach the caller.
    row = column = -1;
    return false;
}

// Swaps the current row with its neighbour; true when there is none.
static bool moveCurrentRow(FlexGrid& grid, int step) {
    const int row = grid.currentRow(), column = grid.currentColumn(), target = row + step;
    if (row < grid.fixedRows() || target < grid.fixedRows() || target >= grid.rowCount()) return true;
    grid.moveRow(row, target);
    // The numbers belong to the places, not to the rows, so both are written anew.
    for (int moved : {row, target})
        grid.setText(moved, 0, QString::number(moved - grid.fixedRows() + 1));
    // The current cell goes along, so that a repeated call moves the same row further.
    grid.setCurrentCell(target, column);
    return false;
}

bool basFlexGrid::MoveGridRowUp(FlexGrid& grid) {
    return moveCurrentRow(grid, -1);
}
bool basFlexGrid::MoveGridRowDown(FlexGrid& grid) {
    return moveCurrentRow(grid, 1);
}

int basFlexGrid::GetUsedRowCount(const FlexGrid& grid, int fromColumn) {
    // Here row is a count, one more than the index looked at: with the last text in row 6 the
    // result is 7, fixed rows included, and 0 when no row holds text.
    int row = grid.rowCount();
    while (row > 0 && !holdsText(grid, row - 1, fromColumn, grid.columnCount() - 1))
        --row;
    return row;
}
