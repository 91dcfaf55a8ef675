#include "ThumbnailGrid.h"

#include "Dragging.h"
#include "Failure.h"
#include "PictureLoader.h"
#include "ScrollTip.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QStyle>

#include <algorithm>
#include <utility>

static constexpr int Gap = 3; // around an item, inside its cell; a rubber band may begin there

ThumbnailGrid::ThumbnailGrid(QWidget* parent)
    : QAbstractScrollArea(parent), m_pictures(new PictureLoader(this)), m_dragging(new Dragging(this)) {
    setFocusPolicy(Qt::StrongFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
    viewport()->setMouseTracking(true);
    connect(m_pictures, &PictureLoader::ready, this, [this](qint64 id) { refresh(indexOf(id)); });
    listenToDragging();
    ScrollTip::install(this, [this] {
        return firstVisible() < 0 || !m_labels ? QString() : m_labels(firstVisible()).caption.value(0);
    });
}

ThumbnailGrid::~ThumbnailGrid() = default;

// Items

void ThumbnailGrid::setItems(const QList<qint64>& ids) {
    const QList<qint64> old = std::exchange(m_items, ids);
    m_indexes.clear();
    m_indexes.reserve(ids.size());
    for (int i = 0; i < ids.size(); ++i)
        m_indexes.insert(ids[i], i);
    // What follows an item takes its place when it goes, so that the keyboard goes on from there.
    const auto stays = [this](qint64 id) { return m_indexes.contains(id); };
    const auto place = std::find_if(old.begin() + std::max(0, m_current), old.end(), stays);
    if (m_current >= 0) m_current = place != old.end() ? indexOf(*place) : int(ids.size()) - 1;
    if (std::ranges::none_of(old, stays)) m_current = -1; // another list
    m_anchor = m_current;

    QList<qint64> selection = m_selection;
    for (QList<qint64>* each : {&selection, &m_chosen})
        each->removeIf([&](qint64 id) { return !stays(id); });
    layOut();
    mark(selection, m_current);
}

const QList<qint64>& ThumbnailGrid::items() const {
    return m_items;
}
int ThumbnailGrid::indexOf(qint64 id) const {
    return m_indexes.value(id, -1);
}
PictureLoader* ThumbnailGrid::pictures() const {
    return m_pictures;
}

void ThumbnailGrid::setLabelSource(std::function<Label(int)> source) {
    m_labels = std::move(source);
    refresh();
}

void ThumbnailGrid::refresh(int index) {
    if (index < 0) {
        viewport()->update();
    } else {
        viewport()->update(itemRect(index));
    }
}

// Layout

void ThumbnailGrid::setCaptionLines(int lines) {
    m_captionLines = std::clamp(lines, 0, 3);
    refresh();
}

void ThumbnailGrid::setCellSize(const QSize& size) {
    if (size == m_cell || size.isEmpty()) return;
    const int first = firstVisible();
    const bool showsCurrent = viewport()->rect().intersects(itemRect(m_current));
    m_cell = size;
    layOut();
    if (m_isOneAtATime) return;
    if (first >= 0)
        verticalScrollBar()->setValue(first / m_columns * m_cell.height()); // the same items stay in view
    if (showsCurrent) ensureVisible(m_current);
}

QSize ThumbnailGrid::cellSize() const {
    return m_cell;
}
int ThumbnailGrid::columnCount() const {
    return m_columns;
}
int ThumbnailGrid::rowCount() const {
    return int((m_items.size() + m_columns - 1) / m_columns);
}

// The viewport itself learns of a new size after others who have asked for it.
int ThumbnailGrid::viewHeight() const {
    return maximumViewportSize().height();
}

void ThumbnailGrid::layOut() {
    // The scroll bar's place is always kept free, so that its coming and going doesn't rearrange the items.
    const int bar = style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, this);
    const int columns = std::max(1, (width() - 2 * frameWidth() - bar) / m_cell.width());
    const bool rearranged = std::exchange(m_columns, columns) != columns;
    const int height = viewHeight();
    {
        const QScopedValueRollback keepsCurrent(m_isLayingOut, true);
        verticalScrollBar()->setRange(0, std::max(0, rowCount() * m_cell.height() - height));
        verticalScrollBar()->setPageStep(std::max(1, height));
        verticalScrollBar()->setSingleStep((m_cell.height() + 2) / 3); // the wheel goes three, or a page
        if (m_isOneAtATime) ensureVisible(m_current);
    }
    refresh();
    if (rearranged) emit layoutChanged();
}

void ThumbnailGrid::resizeEvent(QResizeEvent* event) {
    QAbstractScrollArea::resizeEvent(event);
    const bool showsCurrent = QRect(QPoint(), event->oldSize()).intersects(itemRect(m_current));
    layOut();
    if (showsCurrent) ensureVisible(m_current);
}

void ThumbnailGrid::setOneAtATime(bool on) {
    if (on == m_isOneAtATime) return;
    const QList<qint64> selection = wholeSelection();
    m_isOneAtATime = on;
    setSelection(selection);
}

// One at a time: whatever scrolls, the item in the middle is the current one.
void ThumbnailGrid::followScrolling() {
    if (!m_isOneAtATime || m_isLayingOut) return;
    const int index = (verticalScrollBar()->value() + viewHeight() / 2) / m_cell.height() * m_columns;
    if (index != m_current && index < m_items.size()) select({}, m_anchor = index);
}

void ThumbnailGrid::scrollContentsBy(int, int dy) {
    viewport()->scroll(0, dy);
    followScrolling();
    emit scrolled();
}

QRect ThumbnailGrid::itemRect(int index) const {
    if (index < 0) return {};
    const int y = index / m_columns * m_cell.height() - verticalScrollBar()->value();
    return {QPoint(index % m_columns * m_cell.width(), y), m_cell};
}

int ThumbnailGrid::itemAt(const QPoint& position) const {
    const int column = position.x() / m_cell.width();
    const int y = position.y() + verticalScrollBar()->value();
    if (position.x() < 0 || y < 0 || column >= m_columns) return -1;
    const int index = y / m_cell.height() * m_columns + column;
    return index < m_items.size() ? index : -1;
}

int ThumbnailGrid::nearestTo(const QPoint& position) const {
    const int column = std::clamp(position.x() / m_cell.width(), 0, m_columns - 1);
    const int row = std::max(0, position.y() + verticalScrollBar()->value()) / m_cell.height();
    return std::min(row * m_columns + column, int(m_items.size()) - 1);
}

int ThumbnailGrid::firstVisible() const {
    if (m_items.isEmpty()) return -1;
    const int row = verticalScrollBar()->value() / m_cell.height();
    return std::min(row * m_columns, int(m_items.size()) - 1);
}

int ThumbnailGrid::lastVisible() const {
    const int row = (verticalScrollBar()->value() + viewport()->height() - 1) / m_cell.height();
    return std::min((row + 1) * m_columns, int(m_items.size())) - 1;
}

void ThumbnailGrid::ensureVisible(int index) {
    const QRect rect = itemRect(index);
    if (rect.isEmpty()) return;
    QScrollBar* bar = verticalScrollBar();
    if (rect.top() < 0 || rect.height() > viewHeight()) {
        bar->setValue(bar->value() + rect.top());
    } else if (rect.bottom() >= viewHeight()) {
        bar->setValue(bar->value() + rect.bottom() + 1 - viewHeight());
    }
}

void ThumbnailGrid::ensureSelectionVisible() {
    const QRect view(QPoint(), maximumViewportSize());
    const auto isSeen = [&](qint64 id) { // at least half of it
        const QRect item = itemRect(indexOf(id));
        return 2 * (item & view).height() >= std::min(item.height(), view.height());
    };
    if (std::ranges::none_of(m_selection, isSeen)) ensureVisible(indexOf(m_selection.value(0, -1)));
}

// Painting

void ThumbnailGrid::paintEvent(QPaintEvent* event) {
    QPainter painter(viewport());
    painter.fillRect(event->rect(), palette().color(QPalette::Base));
    for (int index = std::max(0, firstVisible()); index <= lastVisible(); ++index) {
        const QRect rect = itemRect(index);
        if (event->region().intersects(rect)) paintItem(painter, index, rect);
    }
    paintDropMark(painter);
    if (m_pressed == Pressed::Band) {
        QColor color = palette().color(QPalette::Highlight);
        painter.setPen(color);
        color.setAlpha(50);
        painter.setBrush(color);
        painter.drawRect(m_band.translated(0, -verticalScrollBar()->value()).adjusted(0, 0, -1, -1));
    }
    wantPictures();
}

// 94 % of the cell, but nothing of the caption.
QRect ThumbnailGrid::pictureRoom(const QRect& cell) const {
    QRect room({}, cell.size() * 0.94);
    room.moveCenter(cell.center());
    room.setBottom(
        std::min(room.bottom(), cell.bottom() - Gap - 3 - m_captionLines * fontMetrics().height()));
    return room;
}

void ThumbnailGrid::paintItem(QPainter& painter, int index, const QRect& rect) {
    const bool selected = isSelected(m_items[index]);
    const QPalette& colors = palette();
    const QRect inner = rect.adjusted(Gap, Gap, -Gap, -Gap);
    const QRect frame = rect.adjusted(1, 1, -1, -1); // seen around the picture, too
    if (selected)
        painter.fillRect(frame, hasFocus() ? colors.color(QPalette::Highlight)
                                           : colors.color(QPalette::Button).darker(107));
    const auto textRole = !selected    ? QPalette::Text
                          : hasFocus() ? QPalette::HighlightedText
                                       : QPalette::ButtonText;
    painter.setPen(colors.color(textRole));

    const QRect room = pictureRoom(rect);
    const QPixmap picture = m_pictures->picture(m_items[index]);
    if (!picture.isNull()) {
        QSize size = picture.deviceIndependentSize().toSize();
        if (size.width() > room.width() || size.height() > room.height()) {
            size.scale(room.size(), Qt::KeepAspectRatio);
            painter.setRenderHint(QPainter::SmoothPixmapTransform);
        }
        painter.drawPixmap(QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size, room), picture);
    }

    const Label label = m_labels ? attemptOr(Label(), [&] { return m_labels(index); }) : Label();
    const int lineHeight = fontMetrics().height();
    const int lines = std::min(m_captionLines, int(label.caption.size()));
    for (int line = 0; line < lines; ++line) {
        const QRect place(room.left(), room.bottom() + 1 + line * lineHeight, room.width(), lineHeight);
        const QString text = fontMetrics().elidedText(label.caption[line], Qt::ElideMiddle, room.width());
        painter.drawText(place, Qt::AlignCenter | Qt::TextSingleLine, text);
    }
    QPoint place = inner.topLeft() + QPoint(1, 1);
    for (const QPixmap& mark : label.marks) {
        painter.drawPixmap(place, mark);
        place.rx() += int(mark.deviceIndependentSize().width()) + 1;
    }
    const int cornerWidth = int(label.corner.deviceIndependentSize().width());
    if (cornerWidth > 0) painter.drawPixmap(inner.right() - cornerWidth, inner.top() + 1, label.corner);
    if (index == m_current && hasFocus()) {
        painter.setBrush(Qt::NoBrush);
        painter.setPen(QPen(colors.color(textRole), 1, Qt::DotLine));
        painter.drawRect(frame.adjusted(0, 0, -1, -1));
    }
}

void ThumbnailGrid::paintDropMark(QPainter& painter) const {
    if (!m_drop || m_drop->mark == DropMark::None || m_drop->index < 0) return;
    const QRect cell = itemRect(m_drop->index);
    const QColor color(255, 186, 64);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(color, 4));
    if (m_drop->mark == DropMark::Frame) {
        painter.drawRect(cell.adjusted(2, 2, -3, -3));
    } else {
        const int x = m_drop->mark == DropMark::Before ? cell.left() + 2 : cell.right() - 2;
        painter.drawLine(x, cell.top() + 2, x, cell.bottom() - 2);
    }
}

// What is in view first, then the page below it and the one above: so scrolling mostly finds them ready.
void ThumbnailGrid::wantPictures() {
    const int first = firstVisible(), last = lastVisible();
    if (first < 0) return;
    const QList<qint64> ids = m_items.mid(first, last - first + 1);
    const int page = int(ids.size());
    const int above = std::max(0, first - page);
    m_pictures->want(ids, pictureRoom(QRect(QPoint(), m_cell)).size(), devicePixelRatioF(),
                     m_items.mid(last + 1, page) + m_items.mid(above, first - above));
}

// Selection

QList<qint64> ThumbnailGrid::selection() const {
    return m_selection;
}
bool ThumbnailGrid::isSelected(qint64 id) const {
    return m_selected.contains(id);
}
int ThumbnailGrid::currentIndex() const {
    return m_current;
}

bool ThumbnailGrid::isChosen() const {
    return m_selection.isEmpty() || m_chosen.contains(m_selection.first());
}

QList<qint64> ThumbnailGrid::wholeSelection() const {
    return m_isOneAtATime && isChosen() ? m_chosen : m_selection;
}

void ThumbnailGrid::select(const QList<qint64>& ids, int current) {
    if (!m_isOneAtATime) m_chosen = ids;
    mark(ids, current);
}

void ThumbnailGrid::mark(const QList<qint64>& ids, int current) {
    QList<qint64> selection = ids;
    if (m_isOneAtATime && !m_items.isEmpty()) {
        if (current < 0) current = m_current < 0 ? std::max(0, firstVisible()) : m_current;
        selection = {m_items[current]};
    }
    const bool moved = std::exchange(m_current, current) != current;
    const bool changed = selection != m_selection;
    if (changed) {
        m_selection = selection;
        m_selected = QSet<qint64>(selection.begin(), selection.end());
    }
    refresh();
    if (moved) emit currentChanged(current);
    if (changed) emit selectionChanged();
}

void ThumbnailGrid::setSelection(const QList<qint64>& ids, bool isChosen) {
    QList<qint64> known;
    QSet<qint64> seen;
    for (qint64 id : ids) {
        if (!m_indexes.contains(id) || seen.contains(id)) continue;
        seen.insert(id);
        known << id;
    }
    m_chosen = isChosen ? known : QList<qint64>();
    m_anchor = known.isEmpty() ? -1 : indexOf(known.first());
    mark(known, m_anchor);
    if (m_isOneAtATime) ensureVisible(m_current);
}

void ThumbnailGrid::selectAll() {
    m_chosen = m_items;
    mark(m_items, m_current < 0 && !m_items.isEmpty() ? 0 : m_current);
}

void ThumbnailGrid::setCurrentIndex(int index) {
    if (index < 0 || index >= m_items.size()) return select({}, m_anchor = -1);
    m_anchor = index;
    select({m_items[index]}, index);
    ensureVisible(index);
}

// With "toggle" (Ctrl) the old selection stays, and what is already in it leaves it.
void ThumbnailGrid::selectRange(int from, int to, bool toggle) {
    if (from < 0) from = to;
    const int first = std::min(from, to);
    const QList<qint64> range = m_items.mid(first, std::max(from, to) - first + 1);
    if (!toggle) return select(range, to);
    const QSet<qint64> before = m_selected;
    const QSet<qint64> touched(range.begin(), range.end());
    QList<qint64> selection = m_chosen;
    selection.removeIf([&](qint64 id) { return touched.contains(id); });
    for (qint64 id : range) {
        if (!before.contains(id)) selection << id;
    }
    select(selection, to);
}

// Keys

void ThumbnailGrid::moveTo(int index, Qt::KeyboardModifiers modifiers) {
    if (m_items.isEmpty()) return;
    index = std::clamp(index, 0, int(m_items.size()) - 1);
    if (modifiers & Qt::ShiftModifier) {
        selectRange(m_anchor, index, false);
        ensureVisible(index);
    } else if (modifiers & Qt::ControlModifier) {
        mark(m_selection, index); // only the frame moves; the space bar selects
        ensureVisible(index);
    } else {
        setCurrentIndex(index);
    }
}

void ThumbnailGrid::keyPressEvent(QKeyEvent* event) {
    event->ignore();
    emit keyPressing(event);
    if (event->isAccepted() || (event->modifiers() & Qt::AltModifier)) return;
    if (event->matches(QKeySequence::SelectAll)) {
        event->accept();
        return selectAll();
    }

    const int page = std::max(1, viewport()->height() / m_cell.height()) * m_columns;
    const int last = int(m_items.size()) - 1;
    const int current = std::max(0, m_current);
    // Where nothing is selected, the item with the frame comes first.
    const bool isFirst =
        m_current < 0 || (m_selection.isEmpty() && !(event->modifiers() & Qt::ControlModifier));
    const auto go = [&](int index) {
        event->accept();
        moveTo(isFirst ? current : index, event->modifiers());
    };
    switch (event->key()) {
    case Qt::Key_Left:
        return go(current - 1);
    case Qt::Key_Right:
        return go(current + 1);
    case Qt::Key_Up:
        return go(current < m_columns ? current : current - m_columns);
    case Qt::Key_Down:
        // From the last full row down into a shorter one: to its end.
        return go(current / m_columns == last / m_columns ? current : current + m_columns);
    case Qt::Key_PageUp:
        return go(current - page);
    case Qt::Key_PageDown:
        return go(current + page);
    case Qt::Key_Home:
    case Qt::Key_End:
        event->accept();
        return moveTo(event->key() == Qt::Key_Home ? 0 : last, event->modifiers());
    case Qt::Key_Space:
        if (m_current < 0) return;
        event->accept();
        m_anchor = m_current;
        ensureVisible(m_current);
        return selectRange(m_current, m_current, event->modifiers() & Qt::ControlModifier);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (m_current < 0) return;
        event->accept();
        if (m_selection.isEmpty()) setCurrentIndex(m_current);
        emit activated(m_current);
        return;
    default:
        return;
    }
}

void ThumbnailGrid::focusInEvent(QFocusEvent*) {
    refresh();
    emit focusChanged(true);
}

void ThumbnailGrid::focusOutEvent(QFocusEvent*) {
    refresh();
    emit focusChanged(false);
}

// Mouse

void ThumbnailGrid::mousePressEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    const int index = itemAt(position);
    const bool onItem = index >= 0 && itemRect(index).adjusted(Gap, Gap, -Gap, -Gap).contains(position);
    const bool control = event->modifiers() & Qt::ControlModifier;
    const bool shift = event->modifiers() & Qt::ShiftModifier;
    m_releaseSelects = false;
    if (event->button() != Qt::LeftButton) {
        if (index < 0) {
            select({}, -1);
        } else if (!isSelected(m_items[index])) {
            setCurrentIndex(index);
        }
        return;
    }
    if (shift && !onItem && !m_items.isEmpty()) return selectRange(m_anchor, nearestTo(position), control);
    if (!onItem) {
        m_pressed = Pressed::Band;
        m_bandStart = position + QPoint(0, verticalScrollBar()->value());
        m_band = {};
        m_beforeBand = control ? m_chosen : QList<qint64>();
        return select(m_beforeBand, control ? m_current : -1);
    }

    m_pressed = Pressed::Item;
    m_dragging->press(position);
    if (shift) return selectRange(m_anchor, index, control);
    m_anchor = index;
    if (isSelected(m_items[index])) {
        m_releaseSelects = true; // it may be the beginning of a drag of all that is selected
        mark(m_selection, index);
    } else {
        select((control ? m_chosen : QList<qint64>()) << m_items[index], index);
    }
}

void ThumbnailGrid::mouseMoveEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    if (!(event->buttons() & Qt::LeftButton)) {
        emit hovered(itemAt(position), position);
    } else if (m_pressed == Pressed::Item) {
        if (m_dragging->hasBegun(position)) startDrag();
    } else if (m_pressed == Pressed::Band) {
        m_dragging->follow(position);
        stretchBand(position);
    }
}

void ThumbnailGrid::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    m_dragging->stop();
    const Pressed pressed = std::exchange(m_pressed, Pressed::Nothing);
    const int index = itemAt(event->position().toPoint());
    if (pressed == Pressed::Item && m_releaseSelects && index >= 0) {
        selectRange(index, index, event->modifiers() & Qt::ControlModifier);
    }
    refresh();
}

void ThumbnailGrid::mouseDoubleClickEvent(QMouseEvent* event) {
    const int index = itemAt(event->position().toPoint());
    // The first click made the item the current one, unless it went to a window that lay here and closed.
    if (event->button() == Qt::LeftButton && index >= 0 && index == m_current) emit activated(index);
}

void ThumbnailGrid::leaveEvent(QEvent*) {
    emit hovered(-1, {});
}

void ThumbnailGrid::stretchBand(const QPoint& position) {
    if (m_pressed != Pressed::Band) return;
    const QPoint end(std::clamp(position.x(), 0, viewport()->width()),
                     std::clamp(position.y(), 0, viewport()->height()) + verticalScrollBar()->value());
    m_band = QRect(m_bandStart, end).normalized();

    QList<qint64> selection = m_beforeBand;
    const QSet<qint64> before(selection.begin(), selection.end());
    const int firstColumn = m_band.left() / m_cell.width();
    const int lastColumn = std::min(m_band.right() / m_cell.width(), m_columns - 1);
    for (int row = m_band.top() / m_cell.height(); row <= m_band.bottom() / m_cell.height(); ++row) {
        for (int column = firstColumn; column <= lastColumn; ++column) {
            const int index = row * m_columns + column;
            const QRect cell(QPoint(column * m_cell.width(), row * m_cell.height()), m_cell);
            if (index >= m_items.size() || !m_band.intersects(cell.adjusted(Gap, Gap, -Gap, -Gap))) continue;
            if (!before.contains(m_items[index])) selection << m_items[index];
        }
    }
    select(selection, m_current);
}

// Dragging out and dropping in

void ThumbnailGrid::startDrag() {
    m_pressed = Pressed::Nothing;
    auto data = std::make_unique<QMimeData>();
    Qt::DropActions actions = Qt::MoveAction;
    emit dragStarting(data.get(), actions);
    if (!data->formats().isEmpty()) emit dragEnded(Dragging::start(this, std::move(data), actions));
}

void ThumbnailGrid::listenToDragging() {
    connect(m_dragging, &Dragging::scrolled, this, &ThumbnailGrid::stretchBand);
    connect(m_dragging, &Dragging::over, this, [this](Dragging::Drop& at) {
        m_drop = Drop{at.data, itemAt(at.position), at.own};
        emit dragOver(*m_drop);
        at.action = m_drop->action;
        refresh();
    });
    connect(m_dragging, &Dragging::left, this, [this] {
        m_drop.reset();
        refresh();
    });
    connect(m_dragging, &Dragging::dropped, this, [this] {
        const Drop drop = *std::exchange(m_drop, {});
        refresh();
        emit dropped(drop);
    });
}
