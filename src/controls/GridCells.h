// What a FlexGrid holds: rows, columns and cells with their looks, and where they lie. It knows no widget.
#pragma once

#include "FlexGrid.h"

#include <QColor>
#include <QFont>
#include <QTextDocument>

#include <vector>

// What is set stands; the rest comes from the next wider setting.
struct GridLook {
    std::optional<QFont> font;
    QColor text;
    QColor back;
    std::optional<Qt::Alignment> alignment;
};

struct GridCell {
    // All that most cells don't have.
    struct Extra {
        GridLook look;
        QString richText;
        std::unique_ptr<QTextDocument> document; // of the rich text, made when it is painted
        std::optional<qint64> pictureId;
        std::optional<bool> check;
        std::optional<GridChoices> choices;
        std::optional<bool> button;
        CellText textKind = CellText::Plain;
        int span = 1;
    };

    QString text;
    std::unique_ptr<Extra> extra;

    Extra& more() {
        if (!extra) extra = std::make_unique<Extra>();
        return *extra;
    }
};

struct GridRow {
    GridRow() = default;
    GridRow(GridRow&&) = default;
    GridRow& operator=(GridRow&&) = default;

    std::vector<GridCell> cells; // may be shorter than the grid is wide
    GridLook look;
    QVariant data;
    int height = -1;     // the grid's
    bool folded = false; // its group is collapsed
    bool group = false;
    bool collapsed = false;
    bool spans = false;  // one of its cells covers others
    bool filled = false; // by the row source
};

struct GridColumn {
    GridLook look;
    std::function<QString(const QString& text)> format;
    QVariant data;
    GridChoices choices;
    int width = 64;
    bool hidden = false;
    bool button = false;
};

class GridCells {
public:
    std::vector<GridRow> rows;
    std::vector<GridColumn> columns;
    GridLook look;
    int fixedRows = 0;
    int fixedColumns = 0;
    int rowHeight = 20;

    int rowCount() const { return int(rows.size()); }
    int columnCount() const { return int(columns.size()); }
    bool hasRow(int row) const { return row >= 0 && row < rowCount(); }
    bool hasColumn(int column) const { return column >= 0 && column < columnCount(); }
    bool has(int row, int column) const { return hasRow(row) && hasColumn(column); }
    bool isFixed(int row, int column) const { return row < fixedRows || column < fixedColumns; }
    bool isShown(int row) const { return hasRow(row) && !rows[row].folded; }

    // Null when nothing was ever put there.
    const GridCell* find(int row, int column) const;
    const GridCell::Extra* extra(int row, int column) const;
    GridCell& at(int row, int column);

    // The first setting that stands: the cell's, its row's, its column's, the grid's.
    template <typename Value, typename Member>
    Value lookOf(int row, int column, Member GridLook::*member, const Value& fallback) const;

    int heightOf(int row) const;
    int widthOf(int column) const { return columns[column].hidden ? 0 : columns[column].width; }

    // The cell whose span covers this one; mostly the column itself.
    int spanStart(int row, int column) const;
    int spanEnd(int row, int column) const;

    // Rows between a group row and the next one follow its fold.
    void fold();

    // Where rows and columns begin; one entry more than there are of them. "width" is what the last column
    // fills, 0 when it doesn't.
    void measure(int width);
    int top(int row) const { return m_tops[row]; }
    int left(int column) const { return m_lefts[column]; }
    int height() const { return m_tops.back(); }
    int width() const { return m_lefts.back(); }
    int rowAt(int y) const;
    int columnAt(int x) const;

private:
    std::vector<int> m_tops{0};
    std::vector<int> m_lefts{0};
};

namespace GridLookValue {

inline bool stands(const QColor& color) {
    return color.isValid();
}
template <typename T>
bool stands(const std::optional<T>& value) {
    return value.has_value();
}
inline const QColor& get(const QColor& color) {
    return color;
}
template <typename T>
const T& get(const std::optional<T>& value) {
    return *value;
}

} // namespace GridLookValue

template <typename Value, typename Member>
Value GridCells::lookOf(int row, int column, Member GridLook::*member, const Value& fallback) const {
    using namespace GridLookValue;
    if (!has(row, column)) return fallback;
    const GridCell::Extra* own = extra(row, column);
    if (own && stands(own->look.*member)) return get(own->look.*member);
    if (stands(rows[row].look.*member)) return get(rows[row].look.*member);
    if (row >= fixedRows && stands(columns[column].look.*member)) return get(columns[column].look.*member);
    if (!isFixed(row, column) && stands(look.*member)) return get(look.*member);
    return fallback;
}
