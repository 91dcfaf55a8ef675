// A rectangle of grid cells; both ends belong to it.
#pragma once

#include <algorithm>

struct GridRange {
    int top = -1;
    int left = -1;
    int bottom = -1;
    int right = -1;

    static GridRange cell(int row, int column) { return {row, column, row, column}; }
    // The rectangle between two corners, whichever comes first.
    static GridRange between(int row, int column, int otherRow, int otherColumn) {
        return {std::min(row, otherRow), std::min(column, otherColumn), std::max(row, otherRow),
                std::max(column, otherColumn)};
    }

    bool isValid() const { return top >= 0 && left >= 0 && bottom >= top && right >= left; }
    int rowCount() const { return bottom - top + 1; }
    int columnCount() const { return right - left + 1; }
    bool contains(int row, int column) const {
        return row >= top && row <= bottom && column >= left && column <= right;
    }

    bool operator==(const GridRange&) const = default;
};
