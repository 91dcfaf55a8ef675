/*
 * Shows the photos of the shared list as rows and keeps a selection of photos beside the grid's
 * selection of cells. Cells can form only one block, while photos can be ticked anywhere, so the
 * two are kept apart: a user's choice of cells goes through cellsSelected() to choose(), and code
 * that moves cells for another reason sets m_quiet meanwhile. Rows are found through the current
 * list, so listChanged() must follow each change to it. It puts the cells back on their photos, or
 * remembers in m_gone where the user was.
 */
#include "PhotoTable.h"

#include "Dates.h"
#include "Failure.h"
#include "Paths.h"
#include "PhotoColumns.h"
#include "PhotoMarks.h"
#include "ProjectDatabase.h"
#include "basIMEMode.h"
#include "mdlIkFileExifInfo.h"
#include "mdlKanriGridMain.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QFileInfo>
#include <QKeyEvent>
#include <QPainter>
#include <QStyleOptionButton>

#include <algorithm>

using namespace mdlLX5RegView;

// FirstData is also the number of fixed columns.
enum Column { Picture, Tick, FirstData };
static constexpr int HeadRow = 0;

PhotoTable::PhotoTable(const ProjectDatabase& job, PicFiles& photos, QWidget* parent)
    : FlexGrid(parent), m_job(job), m_photos(photos) {
    setWordWrap(true);
    setScrollTips(true);
    setResizing(ResizeColumns | ResizeRows);
    setColumnLimits(18, 800);
    setRowLimits(20, 200);
    setRowSource([this](int row) { fillRow(row); });
    setOverlay([this](QPainter& painter, int row, int column, const QRect& rect) {
        paintMarks(painter, row, column, rect);
    });
    connect(this, &FlexGrid::selectionChanged, this, &PhotoTable::cellsSelected);
    connect(this, &FlexGrid::keyPressing, this, &PhotoTable::handleKey);
    connect(this, &FlexGrid::cellPressed, this, [this] {
        // m_kept is what cellsSelected() combines with the newly selected cells. It stays empty
        // for a plain press, or when the selection wasn't the user's own choice.
        const bool adds = m_isChosen && QApplication::keyboardModifiers() & Qt::ControlModifier;
        m_kept = adds ? m_selection : QList<int>();
    });
    connect(this, &FlexGrid::columnResized, this, [this](int column, int width) {
        if (column < FirstData) return;
        // The column's data is its position in the view's settings. The two numbers differ by more
        // than the fixed columns as soon as a column is hidden.
        ViewColumn setting = GetColumn(m_view, columnData(column).toInt());
        setting.Size = width;
        SetColumn(m_view, columnData(column).toInt(), setting);
    });
    connect(this, &FlexGrid::currentCellChanged, this, [this](int row, int column) {
        // Once the user is in a row of a photo, the place of the one that left no longer matters.
        // Clearing the current cell gives row -1 and keeps it.
        if (row > HeadRow) m_gone.reset();
        const PhotoItemInfo* info = itemOf(column);
        if (!info) return;
        const bool takesText = isEditable(column) && info->item != PhotoItem::ShootDate;
        // File names, and cells that take no text, switch the input method off.
        const bool isLatin = !takesText || info->item == PhotoItem::PicFileNameJP;
        basIMEMode::SetIMEMode(this, isLatin ? basIMEMode::Closed : basIMEMode::Open);
    });
}

// --- columns and rows ------------------------------------------------------------------------------------

void PhotoTable::setView(View view) {
    m_view = view;
    // Rebuilding drops rows and cells, which must not count as the user choosing other photos.
    m_quiet = true;
    buildColumns();
    m_quiet = false;
    listChanged();
    setPhotos(QList(m_selection), m_isChosen); // the same photos, by the new columns
}

static QString headingOf(View view, int id) {
    const QString caption = GetCaption(view, id) + u' ';
    if (view != ExifView) return caption;
    // The file's size has the id 0 and isn't among the Exif items, so the others are found at id -
    // 1.
    return caption + (id == 0 ? "(KB)" : QString::fromUtf16(mdlIkFileExifInfo::Items()[id - 1].captionUnit));
}

void PhotoTable::buildColumns() {
    const bool isDetails = m_view != ExifView;
    clear();
    setColumnCount(FirstData + CountVisibleColumns(m_view));
    setRowCount(1);
    setFixedRows(1);
    setFixedColumns(FirstData);
    setEditable(isDetails);
    setRowHeight(All, 44);
    setColumnWidth(Picture, 62);
    setColumnWidth(Tick, 18);
    setBackColor(All, All, isDetails ? palette().color(QPalette::Base) : QColor(0xF0, 0xF0, 0xF0));

    int column = FirstData;
    // Goes through hidden columns too, but only visible ones take a place in the table: with
    // position 1 hidden, columns 2 and 3 stand for positions 0 and 2.
    for (int position = 0; position < GetColumnCount(m_view); ++position) {
        const ViewColumn setting = GetColumn(m_view, position);
        if (!setting.Visible) continue;
        static constexpr Qt::Alignment alignments[] = {Qt::AlignLeft, Qt::AlignRight, Qt::AlignHCenter};
        // Keeps the index within the array; other settings align to the left.
        const int alignment = setting.Alignment >= 1 && setting.Alignment <= 2 ? setting.Alignment : 0;
        // Must come before itemOf() below, which finds the item through this data.
        setColumnData(column, position);
        setColumnWidth(column, setting.Size);
        setAlignment(All, column, alignments[alignment] | Qt::AlignVCenter);
        setText(HeadRow, column, headingOf(m_view, setting.ID));
        setAlignment(HeadRow, column, Qt::AlignLeft | Qt::AlignVCenter);
        if (const PhotoItemInfo* info = itemOf(column))
            setButton(All, column, info->item == PhotoItem::ShootDate);
        ++column;
    }
    fitHeading(40);
}

// The selected cells stay with their photos, and never come to stand for others.
void PhotoTable::listChanged() {
    m_quiet = true;
    const auto [left, right] = std::minmax({currentColumn(), selectionEndColumn()});
    // The list has changed already, so this gives the rows where the photos of the selected cells
    // are now. Photos that have left it are skipped.
    const GridRange cells = cellsOf(m_cellPhotos, left, right);
    // Taken before the row count changes, as are the columns and arePhotos, because that can move
    // the current cell.
    const Gone before{currentRow() - fixedRows(), currentColumn() - FirstData};
    const bool arePhotos = coversWholeRows();
    QList<int> selection = m_selection;
    selection.removeIf([this](int photo) { return !m_photos.Find(photo); });
    setRowCount(fixedRows() + m_photos.Count());
    refill();
    // At least one photo of the selected cells is still there. The column checks cover having had
    // no current cell, and a view that now has fewer columns.
    if (cells.isValid() && left > 0 && right < columnCount()) {
        select(cells);
    } else if (arePhotos && !selection.isEmpty()) { // others that were ticked with them
        select(cellsOf(selection, FirstData, columnCount() - 1));
    } else {
        // Without a current cell the row is negative here, and a place remembered earlier is kept.
        if (before.row >= 0) m_gone = before;
        setCurrentCell(-1, -1);
    }
    m_quiet = false;
    if (m_gone) {
        // m_rows still holds the order before this change. Cut to the rows above the place, it
        // tells how many of them remain: if the user was at row 5 and two of the five above left
        // too, the place becomes 3. This runs at each change while m_gone is set, so the place
        // follows later ones.
        m_rows.resize(m_gone->row);
        m_gone->row = int(std::ranges::count_if(m_rows, [this](int photo) { return m_photos.Find(photo); }));
    }
    m_rows.clear();
    for (const PicFile& file : std::as_const(m_photos))
        m_rows << file.picid;
    // Last, when rows and cells fit the list again, as photosSelected() may be emitted here.
    choose(selection);
}

int PhotoTable::photoOf(int row) const {
    // Items of the list count from 1, like PicFile::Index in rowOf(): with one heading row, the
    // third photo is in row 3.
    const PicFile* file = m_photos.Item(row - fixedRows() + 1);
    return file ? file->picid : 0;
}

int PhotoTable::rowOf(int photo) const {
    const PicFile* file = m_photos.Find(photo);
    return file ? file->Index - 1 + fixedRows() : -1;
}

const PhotoItemInfo* PhotoTable::itemOf(int column) const {
    if (column < FirstData || column >= columnCount()) return nullptr;
    return GetPhotoItem(m_view, GetColumn(m_view, columnData(column).toInt()).ID);
}

int PhotoTable::columnOf(int viewId) const {
    // Looks for the id of the view's column, which is neither its position in the settings nor its
    // place in the table.
    for (int column = FirstData; column < columnCount(); ++column)
        if (GetColumn(m_view, columnData(column).toInt()).ID == viewId) return column;
    return -1;
}

bool PhotoTable::isEditable(int column) const {
    return itemOf(column) && GetColumn(m_view, columnData(column).toInt()).Editable;
}

void PhotoTable::fillRow(int row) {
    const int photo = photoOf(row);
    // Rows without a photo, and all rows while the database is closed, are left unfilled.
    if (!photo || !m_job.IsDatabaseOpen()) return;
    setPictureId(row, Picture, photo);

    if (m_view == ExifView) {
        const auto path = Paths::childFile(m_job.GetPicFolder(), m_photos.Find(photo)->FileName);
        // Only a file that lies in the job is read. Without a path or Exif data the row shows just
        // its picture.
        const auto data = path && mdlLXCommon::IsInJob(*path) ? Exif::read(*path) : std::nullopt;
        if (!data) return;
        for (int column = FirstData; column < columnCount(); ++column) {
            const int id = GetColumn(m_view, columnData(column).toInt()).ID;
            setText(row, column,
                    id == 0 ? mdlIkFileExifInfo::FormatFileSizeKB(QFileInfo(*path).size(), false)
                            : mdlIkFileExifInfo::Items()[id - 1].text(*data, true));
        }
        return;
    }

    // One that can't be read shows nothing: whoever works with it is told.
    const PicInfo3 record =
        attemptOr(PicInfo3(), [&] { return mdlLXDBPicInfoData::GetPicInfo(m_job, photo); });
    // The empty record that stands in for a failed read has the id 0.
    if (record.picid == 0) return;
    for (int column = FirstData; column < columnCount(); ++column) {
        const PhotoItem item = itemOf(column)->item;
        QString text = PhotoColumns::textOf(record, item);
        // The check mark comes from the list and not from the record just read, as do the marks
        // that paintMarks() draws.
        if (item == PhotoItem::PicFileName) text += PhotoMarks::checkText(*m_photos.Find(photo));
        // If the conversion fails, the text is shown as it is stored.
        if (item == PhotoItem::KanriText)
            text = attemptOr(text, [&] {
                return mdlKanriGridMain::DeliveredValues(m_job.RequireConnection(), text, record.KanriGridID);
            });
        if (PhotoItems::info(item).isTick()) {
            setCheck(row, column, text == u"1");
        } else {
            setText(row, column, item == PhotoItem::ShootDate ? Dates::hyphenated(text) : text);
        }
    }
}

void PhotoTable::paintMarks(QPainter& painter, int row, int column, const QRect& rect) const {
    if (row < fixedRows() || column > Tick) return;
    if (column == Tick) {
        QStyleOptionButton option;
        option.rect =
            QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, {13, 13}, rect.adjusted(0, 0, -1, -1));
        option.palette = palette();
        // The box is drawn from m_selected and not from a state of the cell, so choose() only has
        // to repaint to bring all ticks up to date.
        option.state = QStyle::State_Enabled |
                       (m_selected.contains(photoOf(row)) ? QStyle::State_On : QStyle::State_Off);
        style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &option, &painter, this);
    } else if (const PicFile* file = m_photos.Item(row - fixedRows() + 1)) {
        QPoint place = rect.topLeft() + QPoint(1, 1);
        for (const QPixmap& mark : PhotoMarks::of(*file)) {
            painter.drawPixmap(place, mark);
            // Pixmaps for dense screens have more pixels than the width they take up. Marks 14
            // wide start at 1, 16, 31 and so on from the left edge.
            place.rx() += int(mark.deviceIndependentSize().width()) + 1;
        }
    }
}

// --- selecting -------------------------------------------------------------------------------------------

void PhotoTable::choose(const QList<int>& photos) {
    // The order counts too: the same photos in another order are a new selection. An unchanged one
    // emits nothing, so callers may repeat themselves.
    if (photos == m_selection) return;
    m_selection = photos;
    // m_selection is assigned only here, which keeps the set equal to it.
    m_selected = QSet<int>(photos.begin(), photos.end());
    viewport()->update();
    emit photosSelected();
}

// Cells can only be one block: those of photos that lie together, else of the first one alone.
GridRange PhotoTable::cellsOf(const QList<int>& photos, int left, int right) const {
    QList<int> rows;
    for (const int photo : photos)
        if (const int row = rowOf(photo); row > 0) rows << row;
    if (rows.isEmpty()) return {};
    const auto [top, bottom] = std::ranges::minmax(rows);
    // Rows 3, 4 and 5 are a block, as 5 - 3 = 3 - 1; rows 3 and 5 are not, as 2 differs from 1.
    // Then the first photo in the given order is taken, not the topmost. A photo given twice would
    // upset this count.
    const bool isBlock = bottom - top == rows.size() - 1;
    return {isBlock ? top : rows.first(), left, isBlock ? bottom : rows.first(), right};
}

void PhotoTable::cellsSelected() {
    // Goes from the current row towards the other end, so that the current photo comes first: from
    // 5 up to 3 it takes 5, 4, 3.
    const int end = selectionEndRow(), way = end < currentRow() ? -1 : 1;
    m_cellPhotos.clear();
    for (int row = currentRow(); row != end + way; row += way)
        m_cellPhotos << photoOf(row);
    // The photos of the cells are noted even when quiet, since listChanged() finds the cells again
    // by them.
    if (m_quiet) return;
    m_isChosen = true;
    QList<int> chosen;
    for (const int row : selectedRows())
        if (const int photo = photoOf(row)) chosen << photo;
    if (m_kept.isEmpty()) return choose(chosen);

    // With Ctrl what was selected leaves, and the others join.
    const QSet<int> before(m_kept.begin(), m_kept.end()), touched(chosen.begin(), chosen.end());
    // Starts from m_kept and not from m_selection, so each step of a drag is worked out afresh and
    // rows it leaves again get back their former state. With 7 and 9 kept, touching 9 and 4 gives
    // 7 and 4.
    QList<int> photos = m_kept;
    photos.removeIf([&](int photo) { return touched.contains(photo); });
    for (const int photo : std::as_const(chosen))
        if (!before.contains(photo)) photos << photo;
    choose(photos);
}

void PhotoTable::setPhotos(const QList<int>& photos, bool isChosen) {
    m_isChosen = isChosen;
    QList<int> known;
    QSet<int> seen;
    for (const int photo : photos) {
        // Leaves out photos that aren't in the list, and repeated ones, which cellsOf() would not
        // recognise as a block.
        if (rowOf(photo) < 0 || seen.contains(photo)) continue;
        seen << photo;
        known << photo;
    }
    // Otherwise cellsSelected() would mark this as the user's choice and reduce it to the photos
    // of the one block.
    m_quiet = true;
    m_kept.clear();
    const GridRange cells = cellsOf(known, FirstData, columnCount() - 1);
    if (known.isEmpty()) {
        setCurrentCell(-1, -1);
        m_gone.reset();
    } else {
        select(cells);
        // Scrolls to the row but keeps the columns where they are.
        ensureVisible(cells.top, std::max<int>(leftColumn(), FirstData));
    }
    m_quiet = false;
    choose(known);
}

void PhotoTable::goTo(int photo) {
    // Without a data column to stay in, or when whole rows are selected, the whole row of the
    // photo is taken.
    if (currentColumn() < FirstData || coversWholeRows() || rowOf(photo) < 0) return setPhotos({photo});
    m_kept.clear();
    // Not quiet: the change of cells itself makes this photo the selection, through
    // cellsSelected(). With m_kept left filled it would be combined with the earlier ones.
    setCurrentCell(rowOf(photo), currentColumn());
}

void PhotoTable::ensurePhotosVisible() {
    // The part below the heading, as rows scrolled under it aren't seen.
    const QRect view = viewport()->rect().adjusted(0, rowHeight(HeadRow), 0, 0);
    const auto isSeen = [&](int photo) { // at least half of its row
        const QRect row = cellRect(rowOf(photo), Picture);
        return 2 * (row & view).height() >= row.height();
    };
    if (!m_selection.isEmpty() && std::ranges::none_of(m_selection, isSeen))
        ensureVisible(rowOf(m_selection.first()), std::max<int>(leftColumn(), FirstData));
}

bool PhotoTable::coversWholeRows() const {
    const GridRange range = selection();
    // In a view with a single data column, any selected cell there counts as a whole row.
    return range.isValid() && range.left == fixedColumns() && range.right == columnCount() - 1;
}

void PhotoTable::selectWholeRows() {
    const GridRange range = selection();
    // Without selected cells there are no rows to widen, so they are found from the photos.
    if (!range.isValid()) return setPhotos(QList(m_selection));
    // The rows stay the same, and photos ticked outside them must stay selected.
    m_quiet = true;
    select({range.top, FirstData, range.bottom, columnCount() - 1});
    m_quiet = false;
}

void PhotoTable::selectRow(int row, bool extend) {
    // The current row is the fixed end when extending; without one, only the given row is
    // selected.
    const int from = extend && currentRow() > 0 ? currentRow() : row;
    m_kept.clear();
    select({std::min(from, row), FirstData, std::max(from, row), columnCount() - 1});
    cellsSelected(); // the same cells may have stood for other photos
}

// Who has written into cells and then ticks photos means only these. The cells that are selected are always
// those of a ticked photo, the last one.
void PhotoTable::toggle(int row, bool adds) {
    const int photo = photoOf(row);
    // Decides whether the earlier photos stay. After writing into cells of photos 3 and 4, a tick
    // at 8 leaves only 8; with their whole rows selected, it gives 3, 4 and 8.
    const bool choosesPhotos = m_isChosen && (adds || coversWholeRows() || !m_kept.isEmpty());
    m_isChosen = true;
    QList<int> photos = m_selection;
    // A photo already selected is taken out; a new one goes to the end and so becomes the last,
    // whose row is selected below.
    if (!photos.removeOne(photo)) photos = (choosesPhotos ? photos : QList<int>()) << photo;
    m_quiet = true;
    if (photos.isEmpty()) {
        setCurrentCell(-1, -1);
    } else {
        const int last = rowOf(photos.last());
        select({last, FirstData, last, columnCount() - 1});
    }
    m_quiet = false;
    choose(photos);
}

// --- mouse -----------------------------------------------------------------------------------------------

// With the right button on any of several selected photos, the menu is for all of them.
bool PhotoTable::isMenuOfSelection(const QMouseEvent& event) const {
    int row, column;
    // Inside the selected cells this is false, and the press goes on to the grid.
    return event.button() == Qt::RightButton && m_selection.size() > 1 &&
           cellAt(event.position().toPoint(), row, column) && m_selected.contains(photoOf(row)) &&
           !isSelected(row, column);
}

// On the two columns at the left; else -1.
int PhotoTable::headRowAt(const QPoint& position, int& column, Qt::MouseButton button) const {
    int row;
    if (!cellAt(position, row, column) || row < fixedRows() || column > Tick) return -1;
    // The edges matter only to the left button, so others hit the row over its full height.
    if (button != Qt::LeftButton) return row;
    constexpr int edge = 4; // there the height of rows is dragged
    const QRect cell = cellRect(row, column);
    // In a cell from 44 to 63 the edges are 44 to 47 and 60 to 63.
    const bool isEdge = position.y() < cell.top() + edge || position.y() > cell.bottom() - edge;
    return isEdge ? -1 : row;
}

void PhotoTable::mousePressEvent(QMouseEvent* event) {
    if (isMenuOfSelection(*event)) {
        if (endEdit()) selectWholeRows();
        return;
    }
    const QPoint position = event->position().toPoint();
    int column = 0;
    // Stays set after this method only for a plain left press on a picture, which may become a
    // drag. Moving and releasing then belong to this class instead of the grid.
    m_pressedRow = headRowAt(position, column, event->button());
    if (m_pressedRow < 0 || event->button() != Qt::LeftButton) {
        m_pressedRow >= 0 ? selectRow(m_pressedRow) : FlexGrid::mousePressEvent(event);
        m_pressedRow = -1;
        return;
    }
    // As long as the edit can't be ended, the press changes nothing.
    if (!endEdit()) return;
    m_pressedAt = position;
    const bool adds = event->modifiers() & Qt::ControlModifier;
    if (column == Tick || adds) {
        toggle(m_pressedRow, adds);
        m_pressedRow = -1;
    } else if (event->modifiers() & Qt::ShiftModifier) {
        selectRow(m_pressedRow, true);
        m_pressedRow = -1;
    } else if (!m_selected.contains(photoOf(m_pressedRow))) {
        selectRow(m_pressedRow);
    }
}

void PhotoTable::mouseMoveEvent(QMouseEvent* event) {
    if (m_pressedRow < 0) return FlexGrid::mouseMoveEvent(event);
    const int way = (event->position().toPoint() - m_pressedAt).manhattanLength();
    if (way < QApplication::startDragDistance()) return;
    // Cleared before the signal, so that a release after the drag doesn't select the row alone.
    m_pressedRow = -1;
    emit photosDragged();
}

void PhotoTable::mouseReleaseEvent(QMouseEvent* event) {
    if (m_pressedRow < 0) return FlexGrid::mouseReleaseEvent(event);
    selectRow(std::exchange(m_pressedRow, -1)); // alone, now that no drag came of it
}

void PhotoTable::mouseDoubleClickEvent(QMouseEvent* event) {
    int column;
    // Qt sends a double click in place of the second press, so it is treated as one: two quick
    // clicks toggle the tick twice.
    if (headRowAt(event->position().toPoint(), column) >= 0 && column == Tick) return mousePressEvent(event);
    FlexGrid::mouseDoubleClickEvent(event);
}

// --- keys ------------------------------------------------------------------------------------------------

// To the next cell, along the rows or down the columns, and from the last one to the first.
void PhotoTable::moveOn(int way, bool downwards) {
    const int rows = rowCount() - fixedRows(), columns = columnCount() - FirstData;
    // Without a current cell the way starts from the first one.
    int row = std::max(0, currentRow() - fixedRows()), column = std::max(0, currentColumn() - FirstData);
    if (m_gone) { // what he writes until he leaves the row is for the photo that was there
        if (!downwards) m_gone->column += way;
        // Still within the row of the photo that left: only the remembered column moves, and no
        // cell becomes current.
        if (!downwards && m_gone->column >= 0 && m_gone->column < columns) return;
        // The next photo has moved up into this row, so each start is set one step before its
        // goal. Down leads to that photo and up to the one above; past the last column comes its
        // first cell, and before the first column the last cell of the row above.
        row = m_gone->row - (downwards && way > 0);
        column = downwards ? m_gone->column : way > 0 ? -1 : 0;
    }
    const int count = rows * columns;
    // Cells are numbered along the way of moving. With 3 rows and 4 columns, going right from the
    // last cell gives 11 + 1 = 12, which wraps to 0, and going down from the bottom of the first
    // column gives 3, the top of the second. Adding count keeps the remainder from being negative
    // when going back from 0.
    const int place = ((downwards ? column * rows + row : row * columns + column) + way + count) % count;
    row = downwards ? place % rows : place / columns;
    column = downwards ? place / rows : place % columns;
    setCurrentCell(row + fixedRows(), column + FirstData);
}

void PhotoTable::handleKey(QKeyEvent* event) {
    // A selection made by keys must not be combined with what an earlier press with Ctrl kept.
    m_kept.clear();
    // Commands of the window, also while they are greyed: done there, all cells are one step to undo.
    if (event->matches(QKeySequence::Cut) || event->matches(QKeySequence::Paste) ||
        event->key() == Qt::Key_Delete)
        return event->accept();
    const bool shift = event->modifiers() & Qt::ShiftModifier;
    const bool plain = !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    // moveOn() divides by the number of cells and needs at least one.
    const bool hasCells = rowCount() > fixedRows() && columnCount() > FirstData;
    switch (event->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (event->modifiers() != Qt::AltModifier) return;
        event->accept();
        emit orderWanted(event->key() == Qt::Key_Up ? -1 : 1);
        return;
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
    case Qt::Key_Backtab: {
        if (!plain || !hasCells) return;
        event->accept();
        const bool isTab = event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab;
        // Enter goes down the columns and Tab along the rows; Shift turns either round, and
        // Backtab goes back by itself.
        return moveOn(shift || event->key() == Qt::Key_Backtab ? -1 : 1, !isTab);
    }
    default:
        return;
    }
}
