// Steps that the windows with a grid share. Positions are pixels.
#pragma once

#include <QPoint>

class FlexGrid;

namespace basFlexGrid {

// Whether a cell of the row holds text: all columns, or those that aren't fixed.
bool IsGridRowFilled(const FlexGrid& grid, int row, bool includeFixed = false);
// Whether a cell of the row holds text in the columns 1 to count - 1.
bool IsGridColumnFilled(const FlexGrid& grid, int row, int count);
// Writes 1, 2, 3 ... into the column, from the first row that isn't fixed.
void RenumberGridColumn(FlexGrid& grid, int column);
// To the next visible cell in reading order; stays at the last one.
void MoveToNextCell(FlexGrid& grid);

enum DeleteResult { Cancelled = 0, RowsDeleted = 1, TextsCleared = 2 };
// Removes the rows and appends as many empty ones. A row outside the grid stands for the selection's.
DeleteResult DeleteGridRows(FlexGrid& grid, int fromRow = -1, int toRow = -1, bool ask = true);

// The cell under a point, fixed ones included.
bool HitTestCell(const FlexGrid& grid, const QPoint& position, int& row, int& column);
// The cell under a point that isn't fixed and is in view; -1, -1 and false when there is none.
bool HitTestVisibleCell(const FlexGrid& grid, const QPoint& position, int& row, int& column,
                        bool screenCoordinates = false);

// Moves the current row by one place and numbers both rows in column 0. True when it was at the edge already.
bool MoveGridRowUp(FlexGrid& grid);
bool MoveGridRowDown(FlexGrid& grid);
// The rows up to the last one that holds text from this column on.
int GetUsedRowCount(const FlexGrid& grid, int fromColumn);

} // namespace basFlexGrid
