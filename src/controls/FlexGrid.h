// The table on which the detail views, information forms and result lists stand: fixed rows and columns, a
// value behind each row, column and cell, pictures, check boxes, groups that fold, editing in the cells, and
// text in and out as spreadsheets know it. Rows and columns count from 0, fixed ones included; sizes are
// pixels.
//
// A small grid is filled with setText() and its kin. A big one gets its row count and a row source: rows are
// then filled as they come into view, and forgotten again when they are far from it.
#pragma once

#include "GridRange.h"

#include <QAbstractScrollArea>
#include <QFont>
#include <QMimeData>
#include <QPixmap>
#include <QPointer>
#include <QStringList>
#include <QVariant>

#include <deque>
#include <functional>
#include <memory>
#include <optional>

class CellEditor;
class Dragging;
class GridCells;
class PictureLoader;
struct GridCell;

// The list that drops down in a cell; "free" also takes texts that aren't in it.
struct GridChoices {
    QStringList texts;
    bool free = false;
};

// How the text of a cell is edited: in one line, in several when it has some; always in several; with fonts.
enum class CellText { Plain, Lines, Rich };

class FlexGrid : public QAbstractScrollArea {
    Q_OBJECT

public:
    // In place of a row or column in the look and choice setters: all of them. A cell's own setting comes
    // first, then its row's, its column's (which leaves fixed rows alone) and the grid's.
    static constexpr int All = -1;

    enum class SelectionMode {
        Cells,    // a rectangle of cells
        Rows,     // whole rows, one run of them
        MultiRows // whole rows, any of them (Ctrl and Shift)
    };
    enum Resizing { NoResizing = 0, ResizeColumns = 1, ResizeRows = 2 };

    explicit FlexGrid(QWidget* parent = nullptr);
    ~FlexGrid() override;

    // Shape
    int rowCount() const;
    int columnCount() const;
    int fixedRows() const;
    int fixedColumns() const;
    void setRowCount(int count); // new rows are empty
    void setColumnCount(int count);
    void setFixedRows(int count);
    void setFixedColumns(int count);
    void insertRows(int row, int count = 1);
    void removeRows(int row, int count = 1);
    void moveRow(int from, int to); // "to" is its place afterwards
    // Texts begin in the first column that isn't fixed.
    int appendRow(const QStringList& texts = {}, const QVariant& data = {});
    void clear(); // no rows, no columns, no settings of them

    // What cells hold
    QString text(int row, int column) const;
    void setText(int row, int column, const QString& text);
    void clearTexts(const GridRange& range);
    // A column may show its texts in another form. They are edited, copied and dragged as they are.
    void setFormat(int column, std::function<QString(const QString& text)> format);
    QString shownText(int row, int column) const;
    // RTF (or plain text) drawn with its fonts and colours; text() gives it plain. Setting a text ends it.
    QString richText(int row, int column) const;
    void setRichText(int row, int column, const QString& rtf);
    QVariant rowData(int row) const;
    void setRowData(int row, const QVariant& data);
    int findRowData(const QVariant& data) const; // -1 when no row has it
    QVariant columnData(int column) const;
    void setColumnData(int column, const QVariant& data);
    // A check box, ticked or not; nothing: no box. The user ticks it when the cell can be edited.
    std::optional<bool> check(int row, int column) const;
    void setCheck(int row, int column, std::optional<bool> ticked);
    // A picture above the cell's text, shrunk to fit. It is one of pictures(), which loads it when the cell
    // comes into view.
    void setPictureId(int row, int column, qint64 id);
    PictureLoader* pictures();
    // The cell covers the next columns of its row too.
    void setColumnSpan(int row, int column, int columns);

    // Rows filled on demand: "fill" is called for a row before it is shown or read, and sets its cells. They
    // are forgotten when the row has long been out of view, and what is set for cells of a row that isn't
    // filled is left to the source; the row's own data, look and height stay.
    void setRowSource(std::function<void(int row)> fill);
    void refill(int row = All); // fill again, what is in view at once

    // Look
    using QWidget::font;
    using QWidget::setFont;
    QFont font(int row, int column) const;
    void setFont(int row, int column, const QFont& font);
    QColor textColor(int row, int column) const;
    void setTextColor(int row, int column, const QColor& color);
    QColor backColor(int row, int column) const;
    void setBackColor(int row, int column, const QColor& color);
    Qt::Alignment alignment(int row, int column) const;
    void setAlignment(int row, int column, Qt::Alignment alignment);
    void setWordWrap(bool wrap);   // texts with line breaks always show their lines
    void setScrollTips(bool show); // the row's first text beside the scroll box that is dragged
    // Draws over a finished cell: marks and the like.
    void setOverlay(std::function<void(QPainter& painter, int row, int column, const QRect& rect)> draw);

    // Sizes
    int columnWidth(int column) const; // 0 when hidden
    void setColumnWidth(int column, int width);
    void setColumnHidden(int column, bool hidden);
    bool isColumnHidden(int column) const;
    int rowHeight(int row) const;                    // 0 when folded away
    void setRowHeight(int row, int height);          // All: every row, and those to come
    bool isRowHidden(int row) const;                 // folded away
    void setLastColumnExtends(bool extends);         // to the right edge of the grid
    void fitColumn(int column, int extra = 0);       // to its widest text
    void fitRows(int extra = 0);                     // each row to its highest text
    void fitHeading(int smallest = 0);               // the first row alone
    void setResizing(int resizing);                  // what the user may drag, a set of Resizing
    void setColumnLimits(int smallest, int largest); // for the user's dragging
    void setRowLimits(int smallest, int largest);

    // Groups: a group row before each run of equal texts in the column, which folds them. The heading stands
    // in the next column, over the rest; the column itself keeps its texts and shows the fold marks instead.
    void groupByColumn(int column, const QColor& back = QColor(192, 192, 255));
    bool isGroupRow(int row) const;
    QList<int> groupRows() const;
    bool isCollapsed(int groupRow) const;
    void setCollapsed(int groupRow, bool collapsed); // All: every group

    // Current cell and selection
    int currentRow() const;
    int currentColumn() const;
    void setCurrentCell(int row, int column); // selects it and brings it into view; -1, -1 for none
    GridRange selection() const;              // without fixed cells, in order
    void select(const GridRange& range);      // its top left cell becomes current
    void selectAll();
    int selectionEndRow() const; // where the selection ends that began at the current cell
    int selectionEndColumn() const;
    void setSelectionMode(SelectionMode mode);
    QList<int> selectedRows() const; // in the order in which they were selected
    void setSelectedRows(const QList<int>& rows);
    bool isSelected(int row, int column) const;

    // Place, in coordinates of the viewport
    QRect cellRect(int row, int column) const; // empty for a hidden cell; may lie outside the view
    bool cellAt(const QPoint& position, int& row, int& column) const; // -1, -1 and false outside the cells
    int topRow() const; // the first row in view that isn't fixed
    int bottomRow() const;
    int leftColumn() const;
    int rightColumn() const;
    void setTopRow(int row);
    void ensureVisible(int row, int column);
    void ensureSelectionVisible(); // when nothing of it is in view, the current cell comes there

    // Editing
    void setEditable(bool editable); // false at first
    bool isEditable() const;
    // A list or a "..." button, shown while the cell is current. All for the row: the whole column.
    void setChoices(int row, int column, const GridChoices& choices);
    void setButton(int row, int column, bool shown);
    // The new text of a cell with fonts is RTF, or the plain text that was pasted.
    void setTextKind(int row, int column, CellText kind);
    // Tools for the text that is being edited: they may take the focus for a while.
    void setEditTools(QWidget* tools);
    // Opens the editor with the cell's text, or with a first text in its place.
    bool startEdit(std::optional<QString> firstText = {});
    bool endEdit(bool keep = true); // false when the text was refused; the editor stays open then
    bool isEditing() const;
    QWidget* editor() const; // QLineEdit, QPlainTextEdit or QComboBox; null when there is none

    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

    // The selection: tabs between cells, carriage returns between rows; cells that hold such are quoted. A
    // check box gives 1 or 0.
    QString clipText(const QString& rowEnd = QStringLiteral("\r")) const;
    // Into the selection, or from its first cell on when that is a single one; only where cells can be
    // edited.
    void pasteCells(const QList<QStringList>& rows);
    void copy();
    void cut();
    void paste();
    void clearSelectedTexts();

    // What is shown where something is dropped. The handler of dragOver sets it.
    enum class DropMark { None, Cell, RowBefore, RowAfter };
    struct Drop {
        const QMimeData* data;
        int row; // -1, -1 outside the cells
        int column;
        bool own;                                 // dragged out of this grid
        Qt::DropAction action = Qt::IgnoreAction; // set it to accept
        DropMark mark = DropMark::Cell;
    };

signals:
    // A handler that accepts the event has dealt with the key; else the grid does what it does.
    void keyPressing(QKeyEvent* event);
    void cellPressed(int row, int column, Qt::MouseButton button);
    void cellClicked(int row, int column);
    void cellDoubleClicked(int row, int column); // editing starts by itself when the cell can be edited
    void buttonClicked(int row, int column);
    void currentCellChanged(int row, int column);
    void selectionChanged();
    void scrolled();
    void focusChanged(bool hasFocus);
    void columnResized(int column, int width); // by the user
    void rowResized(int row, int height);
    void collapsedChanged(int groupRow, bool collapsed);

    // Before a cell is edited, pasted into, cleared or ticked: "refuse" keeps it as it is.
    void editStarting(int row, int column, bool& refuse);
    // The editor is open: set its limits, fill its list.
    void editorOpened(int row, int column, QWidget* editor);
    // The new text, which the handler may change ("0" and "1" for a check box); "refuse" turns it down.
    void validating(int row, int column, QString& text, bool& refuse);
    void cellEdited(int row, int column); // the user changed it
    void editEnded(int row, int column, bool kept);

    // The user drags the selection: fill the data to let it go. "actions" is Copy at first.
    void dragStarting(QMimeData* data, Qt::DropActions& actions);
    void dragEnded(Qt::DropAction action);
    void dragOver(FlexGrid::Drop& drop); // setAcceptDrops(true) turns dropping on
    void dropped(const FlexGrid::Drop& drop);

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void hideEvent(QHideEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override; // with Shift or Ctrl across

private:
    enum class Pressed { Nothing, Cells, Selection, Arrow, ColumnEdge, RowEdge };

    // Cells
    GridCell* writable(int row, int column);
    const GridCell* readable(int row, int column) const;
    void fill(int row) const;
    template <typename Change>
    void changeLook(int row, int column, Change change);
    void rowsChanged(int row, int count); // inserted, or removed when negative

    // Layout
    void touch() const; // paints again
    void relayout();    // sizes changed
    void layOut();
    void measure() const;
    int fixedHeight() const;
    int fixedWidth() const;
    int yOf(int row) const; // the upper edge in the viewport

    // Painting
    void paintCells(QPainter& painter, const QRect& clip, int firstRow, int lastRow, int firstColumn,
                    int lastColumn);
    void paintCell(QPainter& painter, int row, int column, const QRect& rect);
    void paintFoldMark(QPainter& painter, int row, const QRect& rect) const;
    void paintDropMark(QPainter& painter) const;
    QRect checkRect(int row, int column) const; // its box; empty without
    void paintCheck(QPainter& painter, const QRect& box, bool ticked) const;
    void paintPicture(QPainter& painter, const QPixmap& picture, QRect& rect, bool withText) const;
    void paintText(QPainter& painter, int row, int column, const QRect& rect, const QColor& color);
    void wantPictures();
    void paintPictureOf(qint64 id);
    int textHeight(int row, int column, int width) const;
    int fittingHeight(int row) const;
    QRect buttonRect(int row, int column) const; // of the current cell's list or button; empty without

    // Selection
    void setSelection(int row, int column, int endRow, int endColumn);
    void moveTo(int row, int column, bool extend);
    void toggleRow(int row);
    int shownRow(int row, int step) const; // this one or the next that is shown, -1 at the end
    int shownColumn(int column, int step) const;
    bool step(int rows, int columns, bool extend);
    bool tab(bool back);
    void page(int direction, bool extend);
    void enter(); // the first cell, when nothing is current yet

    // Mouse
    int edgeAt(const QPoint& position, Pressed& edge) const;
    bool isDragStart(const QPoint& position, int row, int column) const;
    bool pressHeader(int row, int column);
    void dragResize(const QPoint& position);
    void extendTo(const QPoint& position);
    void startDrag();
    void listenToDragging();
    void showDropMark(const std::optional<Drop>& drop);

    // Editing
    bool mayEdit(int row, int column);
    bool openEditor(const std::optional<QString>& text);
    bool passToEditor(QEvent* event); // false when the grid itself is meant
    void placeEditor();               // over its cell
    void closeEditor();
    void editorFinished(bool keep, QKeyEvent* key);
    bool change(int row, int column, QString text); // as the user's doing
    bool toggleCheck(int row, int column);
    const GridChoices* choicesOf(int row, int column) const;
    CellText textKind(int row, int column) const;
    QString content(int row, int column) const; // with its fonts, if it has any
    bool hasButton(int row, int column) const;

    std::unique_ptr<GridCells> m_cells;
    std::function<void(int)> m_source;
    mutable std::deque<int> m_filledRows;
    mutable bool m_filling = false;
    std::function<void(QPainter&, int, int, const QRect&)> m_overlay;
    PictureLoader* m_pictures = nullptr;

    mutable bool m_measured = false;
    bool m_layoutPosted = false;
    bool m_wordWrap = false;
    bool m_lastExtends = false;
    bool m_scrollTips = false;
    bool m_editable = false;
    int m_foldColumn = -1;
    int m_resizing = NoResizing;
    int m_smallestColumn = 10, m_largestColumn = 2000;
    int m_smallestRow = 10, m_largestRow = 2000;

    SelectionMode m_mode = SelectionMode::Cells;
    int m_row = -1, m_column = -1;
    int m_endRow = -1, m_endColumn = -1;
    QList<int> m_selectedRows; // of MultiRows

    Pressed m_pressed = Pressed::Nothing;
    int m_edge = -1;
    Dragging* m_dragging;
    std::optional<Drop> m_drop;

    CellEditor* m_editor = nullptr;
    QPointer<QWidget> m_editTools;
    bool m_passing = false; // what the editor leaves comes back to the grid
    bool m_ending = false;
    bool m_unheard = false; // letters were typed that the cell doesn't take
};
