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
#include <QStringList>
#include <QVariant>

#include <functional>
#include <memory>
#include <optional>

class GridCells;
class PictureLoader;

// The list that drops down in a cell; "free" also takes texts that aren't in it.
struct GridChoices {
    QStringList texts;
    bool free = false;
};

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
    int appendRow(const QStringList& texts = {},
                  const QVariant& data = {}); // texts from the first column that isn't fixed
    void clear();                             // no rows, no columns, no settings of them

    // What cells hold
    QString text(int row, int column) const;
    void setText(int row, int column, const QString& text);
    void clearTexts(const GridRange& range);
    // RTF (or plain text) drawn with its fonts and colours; text() gives it plain. Setting a text ends it.
    QString richText(int row, int column) const;
    void setRichText(int row, int column, const QString& rtf);
    QVariant data(int row, int column) const;
    void setData(int row, int column, const QVariant& data);
    QVariant rowData(int row) const;
    void setRowData(int row, const QVariant& data);
    int findRowData(const QVariant& data) const; // -1 when no row has it
    QVariant columnData(int column) const;
    void setColumnData(int column, const QVariant& data);
    // A check box, ticked or not; nothing: no box. The user ticks it when the cell can be edited.
    std::optional<bool> check(int row, int column) const;
    void setCheck(int row, int column, std::optional<bool> ticked);
    // A picture above the cell's text, shrunk to fit.
    void setPicture(int row, int column, const QPixmap& picture);
    // The same from pictures(), which loads it when the cell comes into view.
    void setPictureId(int row, int column, qint64 id);
    PictureLoader* pictures();
    // The cell covers the next columns of its row too.
    void setColumnSpan(int row, int column, int columns);

    // Rows filled on demand: "fill" is called once for a row before it is shown or read, and sets its cells.
    // Only texts, pictures, check boxes and looks of single cells are forgotten with a row; its data and
    // height stay.
    void setRowSource(std::function<void(int row)> fill);
    void refill(int row = All); // fill again, what is in view at once

    // Look
    QFont font(int row, int column) const;
    void setFont(int row, int column, const QFont& font);
    QColor textColor(int row, int column) const;
    void setTextColor(int row, int column, const QColor& color);
    QColor backColor(int row, int column) const;
    void setBackColor(int row, int column, const QColor& color);
    Qt::Alignment alignment(int row, int column) const;
    void setAlignment(int row, int column, Qt::Alignment alignment);
    void setWordWrap(bool wrap); // texts with line breaks always show their lines
    void setGridLines(bool show);
    // Draws over a finished cell: marks and the like.
    void setOverlay(std::function<void(QPainter& painter, int row, int column, const QRect& rect)> draw);

    // Sizes
    int columnWidth(int column) const; // 0 when hidden
    void setColumnWidth(int column, int width);
    void setColumnHidden(int column, bool hidden);
    bool isColumnHidden(int column) const;
    int rowHeight(int row) const;           // 0 when hidden or folded away
    void setRowHeight(int row, int height); // All: every row, and those to come
    void setRowHidden(int row, bool hidden);
    bool isRowHidden(int row) const;                 // also when it is folded away
    void setLastColumnExtends(bool extends);         // to the right edge of the grid
    void fitColumn(int column, int extra = 0);       // to its widest text
    void fitRows(int extra = 0);                     // each row to its highest text
    void setResizing(int resizing);                  // what the user may drag, a set of Resizing
    void setColumnLimits(int smallest, int largest); // for the user's dragging
    void setRowLimits(int smallest, int largest);

    // Groups: a group row folds the rows up to the next one.
    void insertGroupRow(int row, int column, const QString& heading);
    // A group row before each run of equal texts in the column; the heading stands in the next column, over
    // the rest.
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
    SelectionMode selectionMode() const;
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

    // Editing
    void setEditable(bool editable); // false at first
    bool isEditable() const;
    void setChoices(int row, int column,
                    const GridChoices& choices);     // All for the row: a whole column; no texts: none
    void setButton(int row, int column, bool shown); // "..." in the cell while it is current
    // Opens the editor with the cell's text, or with a first text in its place.
    bool startEdit(std::optional<QString> firstText = {});
    bool endEdit(bool keep = true); // false when the text was refused; the editor stays open then
    bool isEditing() const;
    QWidget* editor() const; // QLineEdit, QPlainTextEdit or QComboBox; null when there is none

    // Tabs between cells, carriage returns between rows; quoted cells may hold both.
    QString clipText() const;
    // Into the selection, or from its first cell on when that is a single one; only where cells can be
    // edited.
    void pasteText(const QString& text);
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
};
