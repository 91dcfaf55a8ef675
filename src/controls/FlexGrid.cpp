// The grid's cells, looks, sizes and groups. Painting, selection with mouse and keys, and editing have files
// of their own.
#include "FlexGrid.h"

#include "Dragging.h"
#include "Failure.h"
#include "GridCells.h"
#include "PictureLoader.h"
#include "RichText.h"
#include "ScrollTip.h"

// Rows that a source has filled and that are kept although they are out of view.
static constexpr size_t FilledRowsKept = 1000;
static constexpr int FoldWidth = 18;

FlexGrid::FlexGrid(QWidget* parent)
    : QAbstractScrollArea(parent), m_cells(std::make_unique<GridCells>()), m_dragging(new Dragging(this)) {
    setFocusPolicy(Qt::StrongFocus);
    setAttribute(Qt::WA_InputMethodEnabled);
    // Qt then doesn't clear the background, so the painting has to cover the whole viewport.
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    viewport()->setMouseTracking(true);
    // The same 6 pixels are added in fittingHeight, so a row with one line of this font keeps its
    // height when it is fitted.
    m_cells->rowHeight = fontMetrics().height() + 6;
    listenToDragging();
    // The switch is read whenever a tip is wanted, so setScrollTips needn't install anything
    // again.
    ScrollTip::install(this, [this] { return m_scrollTips ? text(topRow(), fixedColumns()) : QString(); });
}

FlexGrid::~FlexGrid() = default;

// Shape

int FlexGrid::rowCount() const {
    return m_cells->rowCount();
}
int FlexGrid::columnCount() const {
    return m_cells->columnCount();
}
int FlexGrid::fixedRows() const {
    // The wanted number is stored unclipped: two fixed rows set on an empty grid count as soon as
    // the rows are there.
    return std::min(m_cells->fixedRows, rowCount());
}
int FlexGrid::fixedColumns() const {
    return std::min(m_cells->fixedColumns, columnCount());
}

void FlexGrid::setRowCount(int count) {
    const int before = rowCount();
    // Both ways go through the methods that also keep selection and folding right. A negative
    // count changes nothing, as removeRows refuses a negative row.
    if (count < before) removeRows(count, before - count);
    if (count > before) insertRows(before, count - before);
}

void FlexGrid::setColumnCount(int count) {
    closeEditor();
    m_cells->columns.resize(std::max(0, count));
    for (GridRow& row : m_cells->rows) {
        // Rows are only cut, never filled up, so a row may hold fewer cells than the grid has
        // columns.
        if (int(row.cells.size()) > count) row.cells.resize(count);
    }
    // A current cell in a removed column ends the selection; when only the far end was cut off, it
    // is drawn back to the last column.
    if (m_column >= count) setSelection(-1, -1, -1, -1);
    m_endColumn = std::min(m_endColumn, count - 1);
    relayout();
}

void FlexGrid::setFixedRows(int count) {
    m_cells->fixedRows = std::max(0, count);
    relayout();
}

void FlexGrid::setFixedColumns(int count) {
    m_cells->fixedColumns = std::max(0, count);
    relayout();
}

void FlexGrid::insertRows(int row, int count) {
    // A row equal to the row count is allowed and appends.
    if (row < 0 || row > rowCount() || count < 1) return;
    closeEditor();
    std::vector<GridRow> empty(count);
    m_cells->rows.insert(m_cells->rows.begin() + row, std::make_move_iterator(empty.begin()),
                         std::make_move_iterator(empty.end()));
    rowsChanged(row, count);
}

void FlexGrid::removeRows(int row, int count) {
    if (row < 0 || row >= rowCount() || count < 1) return;
    closeEditor();
    // Clipped before use, because rowsChanged needs the number of rows that really go.
    count = std::min(count, rowCount() - row);
    m_cells->rows.erase(m_cells->rows.begin() + row, m_cells->rows.begin() + row + count);
    rowsChanged(row, -count);
}

void FlexGrid::moveRow(int from, int to) {
    if (!m_cells->hasRow(from) || !m_cells->hasRow(to) || from == to) return;
    closeEditor();
    const auto rows = m_cells->rows.begin();
    // From 1 to 3, the row lands at 3 and the former rows 2 and 3 move up by one. The other
    // direction mirrors this.
    if (from < to) std::rotate(rows + from, rows + from + 1, rows + to + 1);
    if (from > to) std::rotate(rows + to, rows + from, rows + from + 1);
    rowsChanged(to, 0);
}

// Keeps the selection on its rows, as far as they are still there.
void FlexGrid::rowsChanged(int row, int count) {
    if (m_source) refill();
    m_cells->fold();
    relayout();
    // Removing two rows at 3 makes this 5: old row 2 stays, 3 and 4 give -1, and 6 becomes 4.
    // Inserting two rows at 3 leaves it 3, and old row 3 becomes 5.
    const int gone = count < 0 ? row - count : row; // rows from here on keep their contents
    const auto moved = [&](int old) { return old < row ? old : old < gone ? -1 : old + count; };
    QList<int> selected;
    for (int old : std::as_const(m_selectedRows)) {
        if (moved(old) >= 0) selected << moved(old);
    }
    m_selectedRows = selected;
    if (m_row < 0) return;
    const int last = rowCount() - 1;
    // A removed current row hands over to the one that takes its place.
    const int current = std::min(moved(m_row) < 0 ? row : moved(m_row), last);
    // When the last of five rows is removed, a current row 4 becomes 3. In an emptied grid the
    // last row is -1, which lies before the fixed rows' end and clears the selection.
    const int end = std::min(moved(m_endRow) < 0 ? row : moved(m_endRow), last);
    if (current < fixedRows()) {
        setSelection(-1, -1, -1, -1);
    } else {
        setSelection(current, m_column, std::max(end, fixedRows()), m_endColumn);
    }
    // Set once more, as setSelection may have changed the list.
    m_selectedRows = selected;
}

int FlexGrid::appendRow(const QStringList& texts, const QVariant& data) {
    // Taken before the insertion, when the count is the number of the new row. The texts begin
    // after the fixed columns, and those beyond the last column are dropped by setText.
    const int row = rowCount();
    insertRows(row);
    for (int i = 0; i < texts.size(); ++i)
        setText(row, fixedColumns() + i, texts[i]);
    setRowData(row, data);
    return row;
}

void FlexGrid::clear() {
    closeEditor();
    setSelection(-1, -1, -1, -1);
    m_selectedRows.clear();
    m_filledRows.clear();
    // Only the standard row height outlives the change; columns, formats, looks and fixed rows all
    // go with the old cells.
    const int rowHeight = m_cells->rowHeight;
    *m_cells = GridCells();
    m_cells->rowHeight = rowHeight;
    relayout();
}

// What cells hold

// Null when the cell isn't there or when its row is the source's business.
GridCell* FlexGrid::writable(int row, int column) {
    if (!m_cells->has(row, column)) return nullptr;
    // A row that isn't filled would lose what is written now once its source is asked. The source
    // itself gets through, because fill marks the row before calling it. The pointer is good only
    // until rows or cells are added or removed.
    if (m_source && row >= m_cells->fixedRows && !m_cells->rows[row].filled) return nullptr;
    touch();
    return &m_cells->at(row, column);
}

const GridCell* FlexGrid::readable(int row, int column) const {
    // Reading is what asks the source, so a row costs nothing until somebody wants one of its
    // cells.
    fill(row);
    return m_cells->find(row, column);
}

void FlexGrid::fill(int row) const {
    if (!m_source || row < m_cells->fixedRows || !m_cells->hasRow(row) || m_cells->rows[row].filled) return;
    m_cells->rows[row].filled = true; // first: the source writes into the row, and may read it
    // A source that reads another unfilled row leads back in here; the inner call must then leave
    // the flag set for the outer one.
    const bool outer = std::exchange(m_filling, true);
    attempt([&] { m_source(row); });
    m_filling = outer;

    m_filledRows.push_back(row);
    // The list is in the order of filling, so its front is the oldest. Each newly filled row
    // beyond the limit lets at most one old row go.
    if (m_filledRows.size() <= FilledRowsKept) return;
    const int oldest = m_filledRows.front();
    m_filledRows.pop_front();
    // The current row and the rows in view are put at the back instead of being emptied, since
    // they would be wanted again at once. The visible rows are asked for only when the layout is
    // measured.
    if (oldest == m_row || (m_measured && oldest >= topRow() && oldest <= bottomRow())) {
        m_filledRows.push_back(oldest);
    } else if (m_cells->hasRow(oldest)) {
        // Only the cells go. Data, height and look belong to the row and stay, and the next
        // reading fills it again.
        m_cells->rows[oldest].cells.clear();
        m_cells->rows[oldest].filled = false;
    }
}

void FlexGrid::setRowSource(std::function<void(int)> fill) {
    m_source = std::move(fill);
    // What the former source wrote must not remain, so all filled rows are emptied after the new
    // source is in place.
    refill();
}

// Forgets contents but fetches nothing: the source is asked at the next reading. The rows leave
// the list too, as fill will enter them again.
void FlexGrid::refill(int row) {
    for (int filled : m_filledRows) {
        if ((row != All && filled != row) || !m_cells->hasRow(filled)) continue;
        m_cells->rows[filled].cells.clear();
        m_cells->rows[filled].filled = false;
    }
    std::erase_if(m_filledRows, [row](int filled) { return row == All || filled == row; });
    touch();
}

QString FlexGrid::text(int row, int column) const {
    const GridCell* cell = readable(row, column);
    return cell ? cell->text : QString();
}

void FlexGrid::setText(int row, int column, const QString& text) {
    GridCell* cell = writable(row, column);
    if (!cell) return;
    cell->text = text;
    // Rich text and its document would still show the old contents, so they go with the plain
    // text. Tick, picture, span and look stay.
    if (!cell->extra) return;
    cell->extra->richText.clear();
    cell->extra->document.reset();
}

void FlexGrid::setFormat(int column, std::function<QString(const QString& text)> format) {
    if (m_cells->hasColumn(column)) m_cells->columns[column].format = std::move(format);
    touch();
}

QString FlexGrid::shownText(int row, int column) const {
    const QString text = this->text(row, column);
    // A format is never called with an empty text or for a fixed cell. A text that isn't empty
    // also proves that the column exists, which the access below relies on.
    if (text.isEmpty() || m_cells->isFixed(row, column)) return text;
    const auto& format = m_cells->columns[column].format;
    return format ? format(text) : text;
}

void FlexGrid::clearTexts(const GridRange& range) {
    for (int row = std::max(0, range.top); row <= std::min(range.bottom, rowCount() - 1); ++row) {
        for (int column = std::max(0, range.left); column <= range.right; ++column) {
            // Looked up without asking the source, so rows it hasn't filled aren't fetched just to
            // be emptied.
            if (m_cells->find(row, column)) setText(row, column, {});
        }
    }
}

QString FlexGrid::richText(int row, int column) const {
    const GridCell* cell = readable(row, column);
    return cell && cell->extra ? cell->extra->richText : QString();
}

void FlexGrid::setRichText(int row, int column, const QString& rtf) {
    // The order matters: setText drops any rich text, so the new one can be stored only
    // afterwards. A text that isn't RTF leaves just the plain text.
    setText(row, column, RichText::toPlain(rtf));
    if (GridCell* cell = writable(row, column); cell && RichText::isRtf(rtf)) cell->more().richText = rtf;
}

QVariant FlexGrid::rowData(int row) const {
    return m_cells->hasRow(row) ? m_cells->rows[row].data : QVariant();
}

void FlexGrid::setRowData(int row, const QVariant& data) {
    // Row data doesn't pass through writable, so it can be set for rows that their source hasn't
    // filled yet.
    if (m_cells->hasRow(row)) m_cells->rows[row].data = data;
}

int FlexGrid::findRowData(const QVariant& data) const {
    const auto& rows = m_cells->rows;
    // Searches from the top and returns the first match. An invalid QVariant finds the first row
    // without data.
    const auto found =
        std::find_if(rows.begin(), rows.end(), [&](const GridRow& row) { return row.data == data; });
    return found == rows.end() ? -1 : int(found - rows.begin());
}

QVariant FlexGrid::columnData(int column) const {
    return m_cells->hasColumn(column) ? m_cells->columns[column].data : QVariant();
}

void FlexGrid::setColumnData(int column, const QVariant& data) {
    if (m_cells->hasColumn(column)) m_cells->columns[column].data = data;
}

std::optional<bool> FlexGrid::check(int row, int column) const {
    const GridCell* cell = readable(row, column);
    return cell && cell->extra ? cell->extra->check : std::nullopt;
}

void FlexGrid::setCheck(int row, int column, std::optional<bool> ticked) {
    if (GridCell* cell = writable(row, column)) cell->more().check = ticked;
}

void FlexGrid::setPictureId(int row, int column, qint64 id) {
    if (GridCell* cell = writable(row, column)) cell->more().pictureId = id;
}

PictureLoader* FlexGrid::pictures() {
    // Made at the first use, so a grid without pictures has no loader, and the signal is connected
    // just once. The grid is its parent and deletes it.
    if (m_pictures) return m_pictures;
    m_pictures = new PictureLoader(this);
    connect(m_pictures, &PictureLoader::ready, this, &FlexGrid::paintPictureOf);
    return m_pictures;
}

void FlexGrid::setColumnSpan(int row, int column, int columns) {
    GridCell* cell = writable(row, column);
    if (!cell) return;
    cell->more().span = std::max(1, columns);
    m_cells->rows[row].spans = true;
}

// Look

template <typename Change>
void FlexGrid::changeLook(int row, int column, Change change) {
    // The look goes to the grid, a column, a row or a single cell, depending on which numbers are
    // All. A row's look can be set before its source fills it, and outlives the emptying of its
    // cells; a cell's look does neither.
    if (row == All && column == All) {
        change(m_cells->look);
    } else if (row == All) {
        if (m_cells->hasColumn(column)) change(m_cells->columns[column].look);
    } else if (column == All) {
        if (m_cells->hasRow(row)) change(m_cells->rows[row].look);
    } else if (GridCell* cell = writable(row, column)) {
        change(cell->more().look);
    }
    touch();
}

QFont FlexGrid::font(int row, int column) const {
    return m_cells->lookOf(row, column, &GridLook::font, font());
}

void FlexGrid::setFont(int row, int column, const QFont& font) {
    changeLook(row, column, [&](GridLook& look) { look.font = font; });
}

QColor FlexGrid::textColor(int row, int column) const {
    // The palette is read at every call, so cells without a colour of their own follow a change of
    // the palette. Fixed cells take the button colours, like a heading.
    const auto role = m_cells->isFixed(row, column) ? QPalette::ButtonText : QPalette::Text;
    return m_cells->lookOf(row, column, &GridLook::text, palette().color(role));
}

void FlexGrid::setTextColor(int row, int column, const QColor& color) {
    changeLook(row, column, [&](GridLook& look) { look.text = color; });
}

QColor FlexGrid::backColor(int row, int column) const {
    const auto role = m_cells->isFixed(row, column) ? QPalette::Button : QPalette::Base;
    return m_cells->lookOf(row, column, &GridLook::back, palette().color(role));
}

void FlexGrid::setBackColor(int row, int column, const QColor& color) {
    changeLook(row, column, [&](GridLook& look) { look.back = color; });
}

Qt::Alignment FlexGrid::alignment(int row, int column) const {
    return m_cells->lookOf(row, column, &GridLook::alignment,
                           Qt::Alignment(Qt::AlignLeft | Qt::AlignVCenter));
}

void FlexGrid::setAlignment(int row, int column, Qt::Alignment alignment) {
    changeLook(row, column, [&](GridLook& look) { look.alignment = alignment; });
}

void FlexGrid::setWordWrap(bool wrap) {
    m_wordWrap = wrap;
    touch();
}

void FlexGrid::setScrollTips(bool show) {
    m_scrollTips = show;
}

void FlexGrid::setOverlay(std::function<void(QPainter&, int, int, const QRect&)> draw) {
    m_overlay = std::move(draw);
    touch();
}

// Sizes

int FlexGrid::columnWidth(int column) const {
    return m_cells->hasColumn(column) ? m_cells->widthOf(column) : 0;
}

void FlexGrid::setColumnWidth(int column, int width) {
    for (int i = 0; i < columnCount(); ++i) {
        // Negative widths become 0, and a column of width 0 counts as hidden.
        if (column == All || column == i) m_cells->columns[i].width = std::max(0, width);
    }
    relayout();
}

void FlexGrid::setColumnHidden(int column, bool hidden) {
    if (!m_cells->hasColumn(column)) return;
    // Kept apart from the width, so that a column shown again has its old width.
    m_cells->columns[column].hidden = hidden;
    relayout();
}

bool FlexGrid::isColumnHidden(int column) const {
    // A column that doesn't exist has width 0 and is reported as hidden too.
    return columnWidth(column) == 0;
}

int FlexGrid::rowHeight(int row) const {
    return m_cells->hasRow(row) ? m_cells->heightOf(row) : 0;
}

void FlexGrid::setRowHeight(int row, int height) {
    if (row == All) {
        // This sets the standard height and takes back the rows' own heights, for which -1 stands.
        // A height of 0 is a real one.
        m_cells->rowHeight = std::max(0, height);
        for (GridRow& each : m_cells->rows)
            each.height = -1;
    } else if (m_cells->hasRow(row)) {
        m_cells->rows[row].height = std::max(0, height);
    }
    relayout();
}

bool FlexGrid::isRowHidden(int row) const {
    return !m_cells->isShown(row);
}

void FlexGrid::setLastColumnExtends(bool extends) {
    m_lastExtends = extends;
    relayout();
}

void FlexGrid::fitColumn(int column, int extra) {
    if (!m_cells->hasColumn(column)) return;
    int width = 0;
    for (int row = 0; row < rowCount(); ++row) {
        const GridCell* cell = m_cells->find(row, column); // of a source's rows those that are filled
        // A cell that spans several columns has more room than this one, so its text would widen
        // the column needlessly.
        if (!cell || cell->text.isEmpty() || m_cells->spanEnd(row, column) != column) continue;
        const QFontMetrics metrics(font(row, column));
        // The text is measured as it is shown, and the widest of its lines counts. Carriage
        // returns are removed so that they add no width.
        width = std::max(width, metrics.size(0, shownText(row, column).remove('\r')).width());
    }
    // With a widest text of 52 pixels and no extra the column gets 60; without any text it gets 8.
    setColumnWidth(column, width + 8 + extra);
}

int FlexGrid::fittingHeight(int row) const {
    // One line of the grid's font is the least, so an empty row doesn't collapse.
    int height = fontMetrics().height();
    for (int column = 0; column < columnCount(); ++column) {
        if (column != m_foldColumn)
            height = std::max(height, textHeight(row, column, cellRect(row, column).width()));
    }
    return height + 6;
}

void FlexGrid::fitRows(int extra) {
    // fittingHeight takes the cell widths from the layout, which must be measured first. The
    // heights are then written directly, so that one relayout at the end does for all rows.
    measure();
    for (int row = 0; row < rowCount(); ++row)
        m_cells->rows[row].height = fittingHeight(row) + extra;
    relayout();
}

void FlexGrid::fitHeading(int smallest) {
    measure();
    setRowHeight(0, std::max(smallest, fittingHeight(0)));
}

void FlexGrid::setResizing(int resizing) {
    m_resizing = resizing;
}

void FlexGrid::setColumnLimits(int smallest, int largest) {
    // Only stored: setColumnWidth doesn't heed these limits, and existing widths stay as they are.
    m_smallestColumn = smallest;
    m_largestColumn = largest;
}

void FlexGrid::setRowLimits(int smallest, int largest) {
    m_smallestRow = smallest;
    m_largestRow = largest;
}

// Groups

void FlexGrid::groupByColumn(int column, const QColor& back) {
    // Group rows of an earlier call go first, or they would be grouped like ordinary rows. Going
    // upwards, a removal moves only rows already looked at.
    for (int row = rowCount() - 1; row >= 0; --row) {
        if (m_cells->rows[row].group) removeRows(row);
    }
    QFont bold = font();
    bold.setBold(true);
    // Upwards again, so that an inserted heading doesn't shift the rows still to come.
    for (int row = rowCount() - 1; row >= fixedRows(); --row) {
        const QString heading = text(row, column);
        // Only neighbours are compared, so rows must be sorted by this column, or a value gets
        // several groups. Rows a, a, b become heading a, a, a, heading b, b. The first row after
        // the fixed ones always gets a heading.
        if (row > fixedRows() && text(row - 1, column) == heading) continue;
        insertRows(row);
        m_cells->rows[row].group = true;
        // The grouping column is about to become narrow, so the heading stands in the next one and
        // spans the rest: with 5 columns and column 0 it covers 4.
        setText(row, column + 1, heading);
        setColumnSpan(row, column + 1, columnCount() - column - 1);
        setFont(row, All, bold);
        setBackColor(row, All, back);
    }
    // The column keeps its texts although it gets narrow; grouping again reads them. fittingHeight
    // leaves it out, since long texts in so little width would make the rows high.
    m_foldColumn = column;
    setColumnWidth(column, FoldWidth);
}

bool FlexGrid::isGroupRow(int row) const {
    return m_cells->hasRow(row) && m_cells->rows[row].group;
}

QList<int> FlexGrid::groupRows() const {
    QList<int> groups;
    for (int row = 0; row < rowCount(); ++row) {
        if (m_cells->rows[row].group) groups << row;
    }
    return groups;
}

bool FlexGrid::isCollapsed(int groupRow) const {
    // isGroupRow also checks the number, so a row that doesn't exist is simply not collapsed.
    return isGroupRow(groupRow) && m_cells->rows[groupRow].collapsed;
}

void FlexGrid::setCollapsed(int groupRow, bool collapsed) {
    const QList<int> groups = groupRow == All ? groupRows() : QList<int>{groupRow};
    QList<int> changed;
    for (int row : groups) {
        // Ordinary rows and groups already in the wanted state are passed over, so the signal
        // tells only real changes.
        if (!isGroupRow(row) || m_cells->rows[row].collapsed == collapsed) continue;
        m_cells->rows[row].collapsed = collapsed;
        changed << row;
    }
    if (changed.isEmpty()) return;
    endEdit();
    // Must come before the test below, which reads the folded marks that this renews.
    m_cells->fold();
    relayout();
    // The current cell doesn't stay in a row that is folded away.
    if (m_row >= 0 && m_cells->rows[m_row].folded) {
        int row = m_row;
        // The heading stands above its rows: with groups at 1 and 5 and the current row at 7, the
        // search ends at 5.
        while (row > 0 && !m_cells->rows[row].group)
            --row;
        setSelection(row, m_column, row, m_column);
    }
    // Told last, when folding, layout and selection are settled, so a listener finds the grid in
    // its new state.
    for (int row : std::as_const(changed))
        emit collapsedChanged(row, collapsed);
}
