// How the grid looks and where its cells lie in the viewport.
#include "Failure.h"
#include "FlexGrid.h"
#include "GridCells.h"
#include "PictureLoader.h"
#include "RichText.h"
#include "basPrintRTF.h"

#include <QPaintEvent>
#include <QPainter>
#include <QScrollBar>
#include <QStyleOption>

// Works out where cells lie and paints those in view. m_cells holds positions as if nothing were
// scrolled; cellRect and cellAt convert between them and the viewport, applying the scroll bars to
// non-fixed rows and columns only. Positions are renewed when needed: relayout marks them stale,
// measure computes them at the next question, and layOut also sets the scroll bars and places the
// editor. A paint fills the visible rows, draws the scrolled cells and the fixed ones, then the
// drop mark, and finally asks for pictures.
static constexpr int Padding = 3;
static constexpr int BoxSize = 13;

// Layout

void FlexGrid::touch() const {
    // An update asked for while painting would bring on the next paint, which could go on without
    // end.
    if (!m_filling) viewport()->update(); // a row is filled just before it is painted
}

void FlexGrid::relayout() {
    // Marked stale at once, so a question asked before the posted layOut runs gets new positions.
    // However many changes come until then, they share one posted call.
    m_measured = false;
    touch();
    if (m_layoutPosted) return;
    m_layoutPosted = true;
    QMetaObject::invokeMethod(this, &FlexGrid::layOut, Qt::QueuedConnection);
}

void FlexGrid::measure() const {
    if (m_measured) return;
    // A grid that was never shown hasn't laid out its viewport yet.
    const int width = isVisible() ? viewport()->width() : maximumViewportSize().width();
    m_cells->measure(m_lastExtends ? width : 0);
    m_measured = true;
}

void FlexGrid::layOut() {
    // Cleared first, so that a relayout from here on can post another call.
    m_layoutPosted = false;
    m_measured = false;
    measure();
    const QSize view = viewport()->size();
    // The bar covers what doesn't fit: 500 of content in a view of 300 gives 0 to 200, and content
    // that fits gives 0.
    verticalScrollBar()->setRange(0, std::max(0, m_cells->height() - view.height()));
    // The fixed rows cover part of the view, so a page is that much shorter; otherwise rows would
    // be skipped.
    verticalScrollBar()->setPageStep(std::max(1, view.height() - fixedHeight()));
    verticalScrollBar()->setSingleStep(m_cells->rowHeight);
    horizontalScrollBar()->setRange(0, std::max(0, m_cells->width() - view.width()));
    horizontalScrollBar()->setPageStep(std::max(1, view.width() - fixedWidth()));
    horizontalScrollBar()->setSingleStep(20);
    placeEditor();
}

void FlexGrid::resizeEvent(QResizeEvent* event) {
    QAbstractScrollArea::resizeEvent(event);
    layOut();
}

void FlexGrid::scrollContentsBy(int dx, int dy) {
    placeEditor();
    const QRect view = viewport()->rect();
    // Scrolling down moves another area than scrolling across, so a move in both directions is
    // painted anew.
    if (dx && dy) {
        viewport()->update();
    } else if (dy) {
        // Leaves the fixed rows in place, while the fixed columns go along with their rows.
        viewport()->scroll(0, dy, view.adjusted(0, fixedHeight(), 0, 0));
    } else {
        viewport()->scroll(dx, 0, view.adjusted(fixedWidth(), 0, 0, 0));
        if (m_cells->fixedColumns > 0) viewport()->update(); // headings may reach over from there
    }
    emit scrolled();
}

int FlexGrid::fixedHeight() const {
    measure();
    // The top of the first non-fixed row equals the height of all the fixed ones.
    return m_cells->top(fixedRows());
}

int FlexGrid::fixedWidth() const {
    measure();
    return m_cells->left(fixedColumns());
}

int FlexGrid::yOf(int row) const {
    measure();
    // A row at 240 with the bar at 100 lies at 140; a fixed row stays where it is.
    return m_cells->top(row) - (row >= fixedRows() ? verticalScrollBar()->value() : 0);
}

QRect FlexGrid::cellRect(int row, int column) const {
    // A hidden or unknown cell has an empty rectangle, which paintCells skips.
    if (!m_cells->has(row, column) || isRowHidden(row)) return {};
    measure();
    const int across = horizontalScrollBar()->value();
    const int end = m_cells->spanEnd(row, column);
    const int left = m_cells->left(column) - (column >= fixedColumns() ? across : 0);
    // The right end is scrolled separately, since a span may begin in a fixed column and end in a
    // moving one. With one fixed column, a span over 0 to 2 that ends at 200 and a bar at 50, it
    // runs from 0 to 150. Scrolled further than its end, its width stops at 0.
    const int right = m_cells->left(end + 1) - (end >= fixedColumns() ? across : 0);
    return {left, yOf(row), std::max(0, right - left), m_cells->heightOf(row)};
}

bool FlexGrid::cellAt(const QPoint& position, int& row, int& column) const {
    measure();
    // The place in the viewport decides whether scrolling counts, as fixed cells cover the
    // scrolled ones. With a header of 20 and the bar at 100, y = 10 looks up 10, but y = 50 looks
    // up 150.
    const bool inHeader = position.y() < fixedHeight();
    const bool inSide = position.x() < fixedWidth();
    row = m_cells->rowAt(position.y() + (inHeader ? 0 : verticalScrollBar()->value()));
    column = m_cells->columnAt(position.x() + (inSide ? 0 : horizontalScrollBar()->value()));
    const bool found = row >= 0 && column >= 0 && viewport()->rect().contains(position);
    if (found) {
        // Inside a span the answer is its first column, so callers see one cell.
        column = m_cells->spanStart(row, column);
    } else {
        // Both are reset together, so a caller that ignores the result never gets half a cell.
        row = column = -1;
    }
    return found;
}

int FlexGrid::topRow() const {
    measure();
    return m_cells->rowAt(verticalScrollBar()->value() + fixedHeight());
}

int FlexGrid::bottomRow() const {
    measure();
    const int row = m_cells->rowAt(verticalScrollBar()->value() + viewport()->height() - 1);
    // When the rows end above the bottom of the view, the last shown one is meant. topRow has no
    // such substitute and can return a negative number.
    return row < 0 ? shownRow(rowCount() - 1, -1) : row;
}

int FlexGrid::leftColumn() const {
    measure();
    return m_cells->columnAt(horizontalScrollBar()->value() + fixedWidth());
}

int FlexGrid::rightColumn() const {
    measure();
    const int column = m_cells->columnAt(horizontalScrollBar()->value() + viewport()->width() - 1);
    return column < 0 ? shownColumn(columnCount() - 1, -1) : column;
}

void FlexGrid::setTopRow(int row) {
    if (!m_cells->hasRow(row)) return;
    // The bar limits a value to its range, so the range must be up to date before the value is
    // set.
    layOut();
    verticalScrollBar()->setValue(m_cells->top(row) - fixedHeight());
}

void FlexGrid::ensureVisible(int row, int column) {
    if (!m_cells->has(row, column)) return;
    layOut();
    const auto bring = [](QScrollBar* bar, int start, int end, int fixed, int view) {
        // Moves as little as it can. With a view of 300, fixed rows of 20 and the bar at 0, a row
        // from 310 to 330 needs 330 - 300 = 30. A row larger than the room shows its start.
        if (start < bar->value() + fixed || end - start > view - fixed) {
            bar->setValue(start - fixed);
        } else if (end > bar->value() + view) {
            bar->setValue(end - view);
        }
    };
    // Fixed rows don't scroll, so there is nothing to bring into view; the same goes for fixed
    // columns below.
    if (row >= fixedRows()) {
        bring(verticalScrollBar(), m_cells->top(row), m_cells->top(row + 1), fixedHeight(),
              viewport()->height());
    }
    if (column >= fixedColumns()) {
        bring(horizontalScrollBar(), m_cells->left(column), m_cells->left(column + 1), fixedWidth(),
              viewport()->width());
    }
}

void FlexGrid::ensureSelectionVisible() {
    const GridRange range = selection();
    if (!range.isValid()) return;
    measure();
    const auto isSeen = [](const QScrollBar* bar, int start, int end, int fixed, int view) {
        constexpr int glimpse = 16; // which nobody notices
        const int seen = std::min(end, bar->value() + view) - std::max(start, bar->value() + fixed);
        // A range counts as seen with 16 pixels in view, or all of it if it is smaller. Of a row
        // 20 high, 10 visible pixels are too few, and the grid scrolls. Outside the view, seen is
        // negative.
        return seen >= std::min(end - start, glimpse);
    };
    if (!isSeen(verticalScrollBar(), m_cells->top(range.top), m_cells->top(range.bottom + 1), fixedHeight(),
                viewport()->height()) ||
        !isSeen(horizontalScrollBar(), m_cells->left(range.left), m_cells->left(range.right + 1),
                fixedWidth(), viewport()->width()))
        ensureVisible(m_row, m_column);
}

// Painting

static QRect insideOf(const QRect& cell) {
    // One pixel more is taken off at the right and the bottom, where paintCell draws the grid
    // lines. A cell of 100 by 20 leaves 93 by 17.
    return cell.adjusted(Padding, 1, -Padding - 1, -2);
}

void FlexGrid::paintEvent(QPaintEvent* event) {
    measure();
    const QRect view = viewport()->rect();
    const int top = topRow(), bottom = bottomRow();
    for (int row = std::max(0, top); row <= bottom; ++row) {
        // Done before anything is drawn, since paintCell reads what the row holds by then.
        if (m_cells->isShown(row)) fill(row);
    }

    QPainter painter(viewport());
    painter.fillRect(event->rect(), palette().color(QPalette::Base));
    const int height = fixedHeight(), width = fixedWidth();
    const int left = leftColumn(), right = rightColumn();
    const QRect exposed = event->rect();
    const auto part = [&](const QRect& area, int firstRow, int lastRow, int firstColumn, int lastColumn) {
        // A negative first row or column means that there is no cell in that part.
        if (firstRow < 0 || firstColumn < 0 || !area.intersects(exposed)) return;
        paintCells(painter, area & exposed, firstRow, lastRow, firstColumn, lastColumn);
    };
    // Four parts, each with its own clip, so scrolled cells can't draw over the fixed ones: the
    // body, the side that scrolls only up and down, the header that scrolls only across, and the
    // corner that stays.
    part(view.adjusted(width, height, 0, 0), top, bottom, left, right);
    part(QRect(0, height, width, view.height() - height), top, bottom, 0, fixedColumns() - 1);
    part(QRect(width, 0, view.width() - width, height), 0, fixedRows() - 1, left, right);
    part(QRect(0, 0, width, height), 0, fixedRows() - 1, 0, fixedColumns() - 1);
    painter.setClipRect(view);
    paintDropMark(painter);
    wantPictures();
}

void FlexGrid::paintCells(QPainter& painter, const QRect& clip, int firstRow, int lastRow, int firstColumn,
                          int lastColumn) {
    for (int row = firstRow; row <= lastRow; ++row) {
        if (!m_cells->isShown(row)) continue;
        // Starts at the beginning of a span that reaches in from the left and jumps past the end
        // of each, so a merged cell is painted once and whole.
        for (int column = m_cells->spanStart(row, firstColumn); column <= lastColumn;
             column = m_cells->spanEnd(row, column) + 1) {
            const QRect rect = cellRect(row, column);
            if (rect.isEmpty() || !rect.intersects(clip)) continue;
            painter.setClipRect(rect & clip);
            paintCell(painter, row, column, rect);
        }
    }
}

void FlexGrid::paintCell(QPainter& painter, int row, int column, const QRect& rect) {
    const bool fixed = m_cells->isFixed(row, column);
    // An open editor counts as focus, or the selection would turn grey while the user writes.
    const bool focused = hasFocus() || m_editor;
    const bool selected = !fixed && isSelected(row, column);
    const QPalette& colors = palette();
    QColor back = backColor(row, column), text = textColor(row, column);
    if (selected) {
        back = focused ? colors.color(QPalette::Highlight) : colors.color(QPalette::Button).darker(107);
        text = colors.color(focused ? QPalette::HighlightedText : QPalette::ButtonText);
    }
    painter.fillRect(rect, back);
    const QColor line = fixed ? colors.color(QPalette::Mid) : QColor(208, 208, 208);
    // Each cell draws just its lower and right line; the neighbours above and to the left supply
    // the others.
    painter.fillRect(rect.left(), rect.bottom(), rect.width(), 1, line);
    painter.fillRect(rect.right(), rect.top(), 1, rect.height(), line);

    const GridCell* cell = m_cells->find(row, column);
    const GridCell::Extra* extra = cell ? cell->extra.get() : nullptr;
    QRect inner = insideOf(rect);
    if (column == m_foldColumn) {
        if (m_cells->rows[row].group) paintFoldMark(painter, row, rect);
    } else {
        if (extra && extra->check) {
            paintCheck(painter, checkRect(row, column), *extra->check);
            // The box and its gap take 13 + 3 = 16 pixels from what follows.
            inner.adjust(BoxSize + Padding, 0, 0, 0);
        }
        if (extra && extra->pictureId) {
            // Without a picture yet, a null pixmap goes on to paintPicture, which still sets the
            // text's place.
            const QPixmap picture = m_pictures ? m_pictures->picture(*extra->pictureId) : QPixmap();
            paintPicture(painter, picture, inner, !cell->text.isEmpty());
        }
        if (const QRect button = buttonRect(row, column); !button.isEmpty()) {
            QStyleOptionButton option;
            option.initFrom(this);
            option.rect = button;
            option.state |= QStyle::State_Raised;
            // The button takes its state from the grid, and would otherwise be drawn as focused
            // along with it.
            option.state &= ~QStyle::State_HasFocus;
            if (hasButton(row, column)) option.text = QStringLiteral("...");
            style()->drawControl(QStyle::CE_PushButton, &option, &painter, this);
            if (!hasButton(row, column)) {
                option.rect = button.adjusted(4, 4, -4, -4);
                style()->drawPrimitive(QStyle::PE_IndicatorArrowDown, &option, &painter, this);
            }
            // The text is cut off before the button instead of running beneath it.
            inner.setRight(button.left() - 1);
        }
        if (cell && !cell->text.isEmpty()) paintText(painter, row, column, inner, text);
    }
    // Comes after the cell's own content, but before the dotted frame, which stays on top.
    if (m_overlay) attempt([&] { m_overlay(painter, row, column, rect); });

    if (row == m_row && column == m_column && focused && !fixed) {
        QPen pen(colors.color(QPalette::Text), 1, Qt::DotLine);
        pen.setColor(text);
        painter.setPen(pen);
        painter.setBrush(Qt::NoBrush);
        // The outline is a pixel larger than its rectangle, so taking off 2 keeps it clear of the
        // grid lines.
        painter.drawRect(rect.adjusted(0, 0, -2, -2));
    }
}

void FlexGrid::paintFoldMark(QPainter& painter, int row, const QRect& rect) const {
    const QRect box(rect.center() - QPoint(4, 4), QSize(9, 9));
    painter.setPen(palette().color(QPalette::Text));
    painter.setBrush(palette().color(QPalette::Base));
    painter.drawRect(box.adjusted(0, 0, -1, -1));
    const QPoint middle = box.center();
    painter.drawLine(middle - QPoint(2, 0), middle + QPoint(2, 0));
    // The second stroke turns the minus into a plus: this group can be unfolded.
    if (m_cells->rows[row].collapsed) painter.drawLine(middle - QPoint(0, 2), middle + QPoint(0, 2));
}

// Before the cell's text, when it has one.
QRect FlexGrid::checkRect(int row, int column) const {
    if (!check(row, column)) return {};
    Qt::Alignment place = alignment(row, column);
    // Beside a text the box goes to the left and keeps only the cell's vertical alignment; alone
    // it follows the alignment fully.
    if (!text(row, column).isEmpty()) place = Qt::AlignLeft | (place & Qt::AlignVertical_Mask);
    return QStyle::alignedRect(Qt::LeftToRight, place, {BoxSize, BoxSize}, insideOf(cellRect(row, column)));
}

void FlexGrid::paintCheck(QPainter& painter, const QRect& box, bool ticked) const {
    QStyleOptionButton option;
    option.rect = box;
    option.palette = palette();
    option.state = QStyle::State_Enabled | (ticked ? QStyle::State_On : QStyle::State_Off);
    style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &option, &painter, this);
}

// Draws the picture and leaves the room below it, when there is a text to come.
void FlexGrid::paintPicture(QPainter& painter, const QPixmap& picture, QRect& rect, bool withText) const {
    QRect room = rect;
    if (withText) {
        // The last line's height is kept for the text, and rect shrinks to it for the caller: of
        // 60 with a font of 15, the picture gets 45. This happens even without a picture, so the
        // text doesn't jump when it arrives.
        room.setBottom(rect.bottom() - fontMetrics().height());
        rect.setTop(room.bottom() + 1);
    }
    if (picture.isNull() || room.isEmpty()) return;
    QSize size = picture.deviceIndependentSize().toSize();
    // Large pictures are made smaller to fit; small ones keep their size.
    if (size.width() > room.width() || size.height() > room.height()) {
        size.scale(room.size(), Qt::KeepAspectRatio);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
    }
    painter.drawPixmap(QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, room), picture);
}

// Stored texts break their lines with CR LF.
static QString lines(const QString& text) {
    if (!text.contains('\r')) return text;
    // The pairs must go first. Replacing each CR first would turn one CR LF into two line breaks.
    return QString(text).replace(QLatin1String("\r\n"), QLatin1String("\n")).replace('\r', '\n');
}

static QTextDocument& documentOf(GridCell::Extra& cell) {
    // Built at the first need and kept with the cell. Code that changes richText has to drop the
    // document, or the old text goes on showing.
    if (!cell.document) {
        cell.document = std::make_unique<QTextDocument>();
        cell.document->setDocumentMargin(0);
        RichText::toDocument(cell.richText, *cell.document);
    }
    return *cell.document;
}

void FlexGrid::paintText(QPainter& painter, int row, int column, const QRect& rect, const QColor& color) {
    if (rect.isEmpty()) return;
    GridCell& cell = m_cells->at(row, column);
    if (cell.extra && !cell.extra->richText.isEmpty()) {
        QTextDocument& document = documentOf(*cell.extra);
        // Without a painter the call only measures. The text is then centred by hand: 16 high in
        // 40 leaves 24, so it starts 12 down, and one that is too high starts at the top.
        const int free = rect.height() - int(basPrintRTF::PrintRichText(nullptr, rect, document));
        basPrintRTF::PrintRichText(&painter, rect.adjusted(0, std::max(0, free / 2), 0, 0), document, color);
        return;
    }

    const QFont font = this->font(row, column);
    painter.setFont(font);
    painter.setPen(color);
    const QString text = lines(shownText(row, column));
    int flags = int(alignment(row, column));
    if (m_wordWrap) {
        flags |= Qt::TextWordWrap;
        // What is too high shows its beginning.
        if (textHeight(row, column, rect.width() + 2 * Padding + 1) > rect.height()) {
            flags = (flags & ~Qt::AlignVertical_Mask) | Qt::AlignTop;
        }
    } else if (!text.contains('\n')) {
        flags |= Qt::TextSingleLine;
        // Only a text that may be too long is worth measuring.
        const QFontMetrics metrics(font);
        // A rough guess that no character is wider than the font is high: 10 characters at 16 make
        // 160, which fits into 200 without measuring.
        if (text.size() * metrics.height() > rect.width()) {
            painter.drawText(rect, flags, metrics.elidedText(text, Qt::ElideRight, rect.width()));
            return;
        }
    }
    painter.drawText(rect, flags, text);
}

int FlexGrid::textHeight(int row, int column, int width) const {
    const GridCell* cell = m_cells->find(row, column);
    if (!cell || cell->text.isEmpty() || width <= 0) return 0;
    // width is that of the whole cell, so the same 2 * 3 + 1 = 7 pixels go off as in insideOf;
    // paintText adds them before it asks. The great height keeps the room from limiting the text.
    const QRect room(0, 0, std::max(1, width - 2 * Padding - 1), 1 << 20);
    if (cell->extra && !cell->extra->richText.isEmpty())
        return int(basPrintRTF::PrintRichText(nullptr, room, documentOf(*cell->extra)));
    const int flags = m_wordWrap ? int(Qt::TextWordWrap) : 0;
    return QFontMetrics(font(row, column)).boundingRect(room, flags, lines(shownText(row, column))).height();
}

void FlexGrid::paintDropMark(QPainter& painter) const {
    if (!m_drop || m_drop->mark == DropMark::None || m_drop->row < 0) return;
    const QRect cell = cellRect(m_drop->row, m_drop->column);
    painter.setPen(QPen(QColor(255, 186, 64), 3));
    painter.setBrush(Qt::NoBrush);
    if (m_drop->mark == DropMark::Cell) {
        painter.drawRect(cell.adjusted(1, 1, -2, -2));
    } else {
        // A mark between rows runs across all columns, as far as the grid or the view reaches.
        const int y = m_drop->mark == DropMark::RowBefore ? cell.top() : cell.bottom();
        painter.drawLine(0, y, std::min(m_cells->width(), viewport()->width()), y);
    }
}

// Pictures

void FlexGrid::wantPictures() {
    if (!m_pictures) return;
    QList<qint64> ids;
    QSize size;
    for (int row = std::max(0, topRow()); row <= bottomRow(); ++row) {
        if (!m_cells->isShown(row)) continue;
        for (size_t column = 0; column < m_cells->rows[row].cells.size(); ++column) {
            const GridCell::Extra* extra = m_cells->extra(row, int(column));
            if (!extra || !extra->pictureId) continue;
            // The first picture cell with any room sets the size for all of them. The amounts
            // taken off match insideOf.
            if (size.isEmpty()) size = cellRect(row, int(column)).size() - QSize(2 * Padding + 1, 3);
            ids << *extra->pictureId;
        }
    }
    m_pictures->want(ids, size, devicePixelRatioF());
}

void FlexGrid::paintPictureOf(qint64 id) {
    // Goes through all visible rows without stopping at a match, as several cells may show the
    // same picture. Only their rectangles are painted again.
    for (int row = std::max(0, topRow()); row <= bottomRow(); ++row) {
        for (size_t column = 0; column < m_cells->rows[row].cells.size(); ++column) {
            const GridCell::Extra* extra = m_cells->extra(row, int(column));
            if (extra && extra->pictureId == id) viewport()->update(cellRect(row, int(column)));
        }
    }
}
