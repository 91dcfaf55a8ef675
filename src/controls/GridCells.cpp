/*
 * Stores the grid's cells sparsely and works out where they lie. fold() marks the rows of
 * collapsed groups, then measure() adds up heights and widths into running starts, which rowAt()
 * and columnAt() search. After a change of rows, columns, sizes or folds, measure() has to run
 * again before positions are asked for.
 */
#include "GridCells.h"

const GridCell* GridCells::find(int row, int column) const {
    if (!has(row, column) || column >= int(rows[row].cells.size())) return nullptr;
    return &rows[row].cells[column];
}

const GridCell::Extra* GridCells::extra(int row, int column) const {
    const GridCell* cell = find(row, column);
    return cell ? cell->extra.get() : nullptr;
}

GridCell& GridCells::at(int row, int column) {
    std::vector<GridCell>& cells = rows[row].cells;
    // A short row grows to the full width at once. That can move its cells, so references from
    // earlier at() calls on this row no longer hold.
    if (column >= int(cells.size())) cells.resize(columns.size());
    return cells[column];
}

int GridCells::heightOf(int row) const {
    const GridRow& line = rows[row];
    if (line.folded) return 0;
    return line.height < 0 ? rowHeight : line.height;
}

int GridCells::spanStart(int row, int column) const {
    if (!rows[row].spans) return column;
    for (int start = column - 1; start >= 0; --start) {
        if (spanEnd(row, start) >= column) return start;
    }
    return column;
}

int GridCells::spanEnd(int row, int column) const {
    const GridCell::Extra* own = rows[row].spans ? extra(row, column) : nullptr;
    // A span is cut at the grid's edge: span 3 at column 2 of 4 gives min(5, 4) - 1 = 3.
    return own ? std::min(column + own->span, columnCount()) - 1 : column;
}

void GridCells::fold() {
    bool folded = false;
    for (GridRow& row : rows) {
        if (row.group) folded = row.collapsed;
        row.folded = folded && !row.group;
    }
}

void GridCells::measure(int width) {
    m_tops.resize(rows.size() + 1);
    m_lefts.resize(columns.size() + 1);
    int end = 0;
    for (size_t row = 0; row < rows.size(); ++row) {
        m_tops[row] = end;
        end += heightOf(int(row));
    }
    m_tops.back() = end;

    // The last visible column takes the spare width; hidden ones behind it start at the right
    // edge.
    int last = columnCount() - 1;
    while (last >= 0 && columns[last].hidden)
        --last;
    end = 0;
    for (int column = 0; column < columnCount(); ++column) {
        m_lefts[column] = end;
        end += widthOf(column);
        if (column == last) end = std::max(end, width);
    }
    m_lefts.back() = end;
}

// Hidden rows have no height, so the last one that begins at or above y is the visible one.
static int placeAt(const std::vector<int>& starts, int place) {
    if (place < 0 || place >= starts.back()) return -1;
    // Heights 20, 0, 20 give starts 0, 20, 20, 40. For 20, upper_bound stops at index 3, so the
    // result is row 2 and not the hidden row 1.
    return int(std::upper_bound(starts.begin(), starts.end(), place) - starts.begin()) - 1;
}

int GridCells::rowAt(int y) const {
    return placeAt(m_tops, y);
}
int GridCells::columnAt(int x) const {
    return placeAt(m_lefts, x);
}
