/*
 * Shows a scene's sheet in a scrolled viewport and turns mouse and keys into calls on the scene.
 * Scene places are in twips; scale() and scrolled() link them to view pixels, and painting, hit
 * tests and dragging all go through these two. A press picks a Drag kind, dragTo() then changes
 * only the preview in m_frame or m_shape, and the release hands the result to the scene before
 * endDrag() clears the preview. Changes of the scene come back through sceneChanged(), which lays
 * out and repaints. A text is written in a child editor whose keys and focus pass through
 * eventFilter().
 */
#include "DesignCanvas.h"

#include "CFont.h"
#include "Composition.h"
#include "Dragging.h"
#include "PagePainter.h"
#include "Text.h"
#include "Twips.h"
#include "basRegCtrlEx.h"

#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPlainTextEdit>
#include <QScrollBar>

#include <cmath>
#include <utility>

static constexpr int RulerDepth = 24;
// In pixels, so grips keep their size on the screen at any zoom.
static constexpr int GripSize = 6;
static constexpr int Room = 500; // twips beyond the sheet
// Twips in one millimetre: 1440 to the inch, divided by 25.4, gives about 56.7.
static constexpr double TwipsToMillimetre = 56.7;
static constexpr QColor FrameColor(128, 128, 128);
static constexpr QColor GripColor(0, 0, 255);

namespace {

// Ties the name of a setting to the member that holds it, so that load() and save() go through the
// same list and can't drift apart.
struct StepName {
    const char* name;
    double KeySteps::*step;
};
constexpr StepName stepNames[] = {
    {"KeyMvNoShift", &KeySteps::plain}, {"KeyMvShift", &KeySteps::shift}, {"KeyMvCtrl", &KeySteps::control}};

// Centimetres, with shorter ticks for halves and millimetres.
class Ruler : public QWidget {
public:
    Ruler(Qt::Orientation orientation, QWidget* parent) : QWidget(parent), m_orientation(orientation) {
        QFont small = font();
        small.setPixelSize(9);
        setFont(small);
    }

    // Has the name of QWidget::show() and hides it, so a plain show() can't be called through a
    // Ruler. Scale is in pixels to the twip, scrolled in pixels.
    void show(double scale, int scrolled) {
        m_scale = scale;
        m_scrolled = scrolled;
        update();
    }

protected:
    void paintEvent(QPaintEvent*) override {
        const bool across = m_orientation == Qt::Horizontal;
        const int length = across ? width() : height();
        const int depth = across ? height() : width();
        const double millimetre = TwipsToMillimetre * m_scale;
        QPainter painter(this);
        painter.fillRect(rect(), QColor(250, 250, 250));
        painter.setPen(QColor(85, 85, 85));
        // Starts ten millimetres before the visible part, because the number of a centimetre
        // stands after its tick and may still be seen when the tick itself is scrolled out. The
        // loop ends only by the break, so the scale must be above zero.
        for (int mm = std::max(0, int(m_scrolled / millimetre) - 10);; ++mm) {
            // Each place is worked out from zero, so rounding doesn't add up along the ruler. With
            // 3.78 pixels to the millimetre and 20 scrolled, the tick for 10 mm is at 38 - 20 =
            // 18.
            const int at = int(std::lround(mm * millimetre)) - m_scrolled;
            if (at > length) break;
            // At a depth of 24 the ticks are 16, 12 and 7 pixels long for centimetres, halves and
            // millimetres.
            const int tick = int(depth * (mm % 10 == 0 ? 0.7 : mm % 5 == 0 ? 0.5 : 0.3));
            const QPoint edge = across ? QPoint(at, depth) : QPoint(depth, at);
            painter.drawLine(edge, edge - (across ? QPoint(0, tick) : QPoint(tick, 0)));
            if (mm % 10 != 0) continue;
            const QPoint corner = across ? QPoint(at + 2, 0) : QPoint(2, at + 1);
            painter.drawText(QRect(corner, QSize(20, 11)), QString::number(mm / 10));
        }
    }

private:
    Qt::Orientation m_orientation;
    double m_scale = 1;
    int m_scrolled = 0;
};

// Along the longer of the two ways only.
QPointF straight(const QPointF& offset) {
    return std::abs(offset.x()) > std::abs(offset.y()) ? QPointF(offset.x(), 0) : QPointF(0, offset.y());
}

} // namespace

KeySteps KeySteps::load(const QString& section) {
    KeySteps steps;
    for (const auto& [name, step] : stepNames) {
        // Only a number above zero replaces the default, so a step can't become nothing or turn
        // the arrow keys round.
        const double stored = Text::leadingNumber(basRegCtrlEx::GetAppSettingText(section, name));
        if (stored > 0) steps.*step = stored;
    }
    return steps;
}

void KeySteps::save(const QString& section) const {
    for (const auto& [name, step] : stepNames)
        basRegCtrlEx::SaveAppSetting(section, name, QString::number(this->*step));
}

DesignCanvas::DesignCanvas(DesignScene* scene, QWidget* parent)
    : QAbstractScrollArea(parent),
      m_scene(scene),
      m_across(new Ruler(Qt::Horizontal, this)),
      m_down(new Ruler(Qt::Vertical, this)),
      m_dragging(new Dragging(this)) {
    setFocusPolicy(Qt::StrongFocus);
    setViewportMargins(RulerDepth, RulerDepth, 0, 0);
    viewport()->setMouseTracking(true);
    // When the view scrolls under a resting mouse, the drag has to be worked out again, as the
    // same view position then means another place on the sheet.
    connect(m_dragging, &Dragging::scrolled, this, &DesignCanvas::dragTo);
    connect(m_dragging, &Dragging::over, this, [](Dragging::Drop& drop) {
        // Files come with their paths as a text.
        if (drop.data->hasText() && !drop.data->hasUrls()) drop.action = Qt::CopyAction;
    });
    connect(m_dragging, &Dragging::dropped, this, [this](const Dragging::Drop& drop) {
        emit textDropped(drop.data->text(), toSheet(drop.position));
    });
    connect(scene, &DesignScene::changed, this, &DesignCanvas::sceneChanged);
    connect(scene, &DesignScene::selectionChanged, this, &DesignCanvas::sceneChanged);
}

// --- places ------------------------------------------------------------------------------------------------

double DesignCanvas::scale() const {
    return m_zoom / 100.0 * viewport()->logicalDpiX() / Twips::PerInch;
}

QPoint DesignCanvas::scrolled() const {
    return {horizontalScrollBar()->value(), verticalScrollBar()->value()};
}

// The inverse of what toView() does to a corner. At 15 twips to the pixel and 50 pixels scrolled,
// view position 100 is (100 + 50) * 15 = 2250 twips.
QPointF DesignCanvas::toSheet(const QPointF& position) const {
    return (position + scrolled()) / scale();
}

QRectF DesignCanvas::toView(const QRectF& area) const {
    return {area.topLeft() * scale() - scrolled(), area.size() * scale()};
}

QRectF DesignCanvas::gripRect(const DesignGrip& grip) const {
    // Half a grip outwards, so that the square lies against the object's edge from outside instead
    // of covering it.
    const QPointF centre = grip.at * scale() - scrolled() + QPointF(grip.outward) * (GripSize / 2);
    return {centre - QPointF(GripSize, GripSize) / 2, QSizeF(GripSize, GripSize)};
}

int DesignCanvas::gripAt(const QPointF& position, DesignScene::Object& object) const {
    const QList<DesignScene::Object> stack = m_scene->stack();
    // Painting goes through the stack from its start, so the search goes from its end: where grips
    // overlap, the one of the upper object is found. If none is hit, the result is -1 and object
    // stays as it was.
    for (auto at = stack.rbegin(); at != stack.rend(); ++at) {
        if (!(*at)->selected) continue;
        const QList<DesignGrip> grips = (*at)->grips();
        for (int grip = 0; grip < grips.size(); ++grip) {
            if (!gripRect(grips[grip]).contains(position)) continue;
            object = *at;
            return grip;
        }
    }
    return -1;
}

void DesignCanvas::setZoom(int percent) {
    if (percent == m_zoom) return;
    closeText();
    // What is seen of the selection stays in the middle, or else what is seen of the sheet.
    const QSize view = viewport()->size();
    // Has to be worked out before m_zoom changes, since toSheet() and scale() use the zoom that is
    // still on the screen.
    const QRectF visible(toSheet({0, 0}), QSizeF(view) / scale());
    QRectF seen = visible & m_scene->selectionBounds();
    if (seen.isEmpty()) seen = visible & QRectF({0, 0}, m_scene->sheet());
    m_zoom = percent;
    // Sets the ranges of the scroll bars for the new zoom; without this the values below would be
    // cut to the old ranges.
    layOut();
    // Puts the centre of what was seen in the middle of the view. A centre at 4500 twips in a view
    // 600 pixels wide gives 300 - 300 = 0 at 15 twips to the pixel, and 600 - 300 = 300 at twice
    // that zoom.
    const QPointF corner = seen.center() * scale() - QRectF({0, 0}, view).center();
    horizontalScrollBar()->setValue(qRound(corner.x()));
    verticalScrollBar()->setValue(qRound(corner.y()));
    reveal(m_scene->selectionBounds());
    viewport()->update();
    emit zoomChanged(percent);
}

// The function is kept and runs at each paint, below the objects and clipped to the sheet. What it
// refers to must live until it is replaced or the canvas is gone. An empty one draws nothing.
void DesignCanvas::setBackground(std::function<void(PagePainter&)> draw) {
    m_background = std::move(draw);
    viewport()->update();
}

void DesignCanvas::layOut() {
    const QSize whole = ((m_scene->sheet() + QSizeF(Room, Room)) * scale()).toSize();
    const QSize view = viewport()->size();
    for (auto [bar, length, visible] : {std::tuple(horizontalScrollBar(), whole.width(), view.width()),
                                        std::tuple(verticalScrollBar(), whole.height(), view.height())}) {
        // Where the whole sheet with its room fits into the view, the range is 0 to 0 and nothing
        // can scroll.
        bar->setRange(0, std::max(0, length - visible));
        bar->setPageStep(length / 5);
        bar->setSingleStep(std::max(1, length / 20));
    }
    // The rulers lie in the margins that the constructor keeps free above and to the left of the
    // viewport.
    const QRect inner = viewport()->geometry();
    m_across->setGeometry(inner.left(), inner.top() - RulerDepth, inner.width(), RulerDepth);
    m_down->setGeometry(inner.left() - RulerDepth, inner.top(), RulerDepth, inner.height());
    // No distance, so an open text stays open; the call only brings the rulers and the view up to
    // date.
    scrollContentsBy(0, 0);
}

void DesignCanvas::resizeEvent(QResizeEvent*) {
    layOut();
}

void DesignCanvas::scrollContentsBy(int dx, int dy) {
    // The editor is placed in view pixels once, when it opens, and would stay behind when the
    // sheet moves.
    if (dx != 0 || dy != 0) closeText();
    // The members are plain widgets because Ruler is known only here; the constructor puts nothing
    // but rulers in them, which is what the cast relies on.
    static_cast<Ruler*>(m_across)->show(scale(), scrolled().x());
    static_cast<Ruler*>(m_down)->show(scale(), scrolled().y());
    viewport()->update();
}

void DesignCanvas::sceneChanged() {
    layOut(); // the sheet may have another size
}

// --- painting ----------------------------------------------------------------------------------------------

void DesignCanvas::paintEvent(QPaintEvent*) {
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), QColor(192, 192, 192));
    painter.save();
    // From here to the restore, drawing is shifted with the sheet and clipped to it, which also
    // cuts off a preview that goes beyond. The grips and the frame come after the restore, because
    // they are worked out in view pixels and may lie outside the sheet.
    painter.translate(-scrolled());
    {
        PagePainter page(painter, m_zoom / 100.0);
        const QRectF sheet({0, 0}, m_scene->sheet());
        page.fill(sheet, Qt::white);
        painter.setClipRect(sheet);
        if (m_background) m_background(page);
        for (const DesignScene::Object& object : m_scene->stack())
            object->draw(page, m_scene->numberOf(*object));
        if (m_shape) m_shape->drawOutline(page, {FrameColor});
    }
    painter.restore();

    for (const DesignScene::Object& object : m_scene->selection()) {
        for (const DesignGrip& grip : object->grips())
            painter.fillRect(gripRect(grip), GripColor);
    }
    if (m_frame) {
        painter.setPen(QPen(FrameColor, 1, m_drag == Drag::Band ? Qt::DotLine : Qt::SolidLine));
        painter.drawRect(toView(*m_frame));
    }
}

// --- the mouse ---------------------------------------------------------------------------------------------

void DesignCanvas::setTool(const Maker& maker) {
    m_maker = maker;
}

void DesignCanvas::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    m_pressedAt = m_mouseAt = toSheet(event->position());
    // The start of a drag is kept in whole twips, while m_mouseAt keeps its fractions.
    m_pressedAt = m_pressedAt.toPoint();
    m_dragging->press(event->position().toPoint());

    // Grips come first, as they lie outside their object and perhaps over another one. Then come
    // objects, and an empty place begins a band. showPointer() tests in the same order, so the
    // pointer tells what a press would do.
    DesignScene::Object object;
    m_grip = gripAt(event->position(), object);
    if (m_grip >= 0) {
        m_drag = Drag::Grip;
        m_pulled = object;
        m_scene->select(object);
        emit toolEnded();
    } else if ((object = m_scene->objectAt(m_pressedAt))) {
        // Only an object that was current before this press opens its text, so the first click
        // selects and the next one writes. No drag begins then.
        if (!event->modifiers() && object == m_scene->current() && openText(object)) return;
        pressObject(object, event->modifiers());
        emit toolEnded();
    } else {
        if (!(event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier))) m_scene->clearSelection();
        m_drag = Drag::Band;
    }
}

// Shift turns the object on or off within the selection. A plain press on an object that isn't
// selected makes it the only one. A locked canvas still selects, but begins no drag.
void DesignCanvas::pressObject(const DesignScene::Object& object, Qt::KeyboardModifiers modifiers) {
    if (modifiers & Qt::ShiftModifier) {
        m_scene->select(object, !object->selected);
    } else if (object->selected) {
        m_scene->select(object); // all that is selected can be dragged by it
    } else if (!(modifiers & Qt::ControlModifier)) {
        m_scene->clearSelection();
        m_scene->select(object);
    }
    if (!m_locked) m_drag = Drag::Objects;
}

void DesignCanvas::mouseMoveEvent(QMouseEvent* event) {
    if (m_drag == Drag::Nothing) {
        showPointer(event->position().toPoint());
        return;
    }
    // Until there is a preview, Dragging decides whether the mouse has gone far enough. A mere
    // click so leaves both previews empty, and the release changes nothing.
    const bool isDragging = m_frame || m_shape;
    if (!isDragging && !m_dragging->hasBegun(event->position().toPoint())) return;
    m_dragging->follow(event->position().toPoint());
    dragTo(event->position().toPoint());
}

// Where the selection would go: not too near to the edges, and with Shift along one way only.
QPointF DesignCanvas::moveOffset(const QPointF& point) const {
    const int free = m_scene->distances().mouse;
    const QRectF from = m_scene->selectionBounds();
    const QSizeF sheet = m_scene->sheet();
    const QPointF wanted = from.topLeft() + point - m_pressedAt;
    // The far limit is applied last and wins when the selection is too large for both. On a sheet
    // 10000 wide, with 100 to keep free and a selection 3000 wide, the left side may go from 100
    // to 6900; a wanted 8000 becomes 6900.
    const QPointF corner(std::min(std::max(wanted.x(), double(free)), sheet.width() - free - from.width()),
                         std::min(std::max(wanted.y(), double(free)), sheet.height() - free - from.height()));
    const QPointF offset = corner - from.topLeft();
    return QGuiApplication::keyboardModifiers() & Qt::ShiftModifier ? straight(offset) : offset;
}

QPointF DesignCanvas::onSheet(const QPointF& point, double free) const {
    const QSizeF sheet = m_scene->sheet();
    return {std::clamp(point.x(), free, sheet.width() - free),
            std::clamp(point.y(), free, sheet.height() - free)};
}

// Takes a view position, from a mouse move or after scrolling, and renews the preview for the kind
// of drag. The objects of the scene stay as they are until the release.
void DesignCanvas::dragTo(const QPoint& position) {
    m_mouseAt = toSheet(position);
    const Qt::KeyboardModifiers modifiers = QGuiApplication::keyboardModifiers();
    const QSizeF sheet = m_scene->sheet();
    switch (m_drag) {
    case Drag::Nothing:
        return;
    case Drag::Grip:
        // A fresh copy each time, because the way is counted from the press; pulling the last copy
        // again would add up the ways.
        m_shape = m_pulled->clone();
        m_shape->pull(m_grip, m_mouseAt - m_pressedAt, sheet, modifiers);
        break;
    case Drag::Objects:
        m_frame = m_scene->selectionBounds().translated(moveOffset(m_mouseAt));
        break;
    case Drag::Band:
        if (m_maker) {
            // A new object can't be begun outside the sheet. The maker is asked once per drag, at
            // the first move, and its object is spanned anew at each further one.
            if (!QRectF({0, 0}, sheet).contains(m_pressedAt)) return;
            const double free = m_scene->distances().mouse;
            if (!m_shape) m_shape = m_maker();
            m_shape->span(onSheet(m_pressedAt, free), onSheet(m_mouseAt, free), sheet, modifiers);
        } else {
            m_frame = QRectF(m_pressedAt, onSheet(m_mouseAt, 0)).normalized();
        }
        break;
    }
    viewport()->update();
}

void DesignCanvas::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::RightButton) emit menuWanted(event->globalPosition().toPoint());
    if (event->button() != Qt::LeftButton) return;
    m_dragging->stop();
    // The end is where the last dragTo() saw the mouse, so the result fits the preview and not a
    // later position.
    const QPointF way = m_mouseAt - m_pressedAt;
    const bool moved = m_frame || m_shape;
    const Drag drag = m_drag;
    if (moved && drag == Drag::Grip) m_scene->pull(m_pulled, m_grip, way, event->modifiers());
    if (moved && drag == Drag::Objects) {
        // Ctrl copies instead of moving. A move that the edges or Shift reduce to nothing isn't
        // passed on to the scene.
        if (event->modifiers() & Qt::ControlModifier) {
            m_scene->duplicate(event->modifiers() & Qt::ShiftModifier ? straight(way) : way);
        } else if (const QPointF offset = moveOffset(m_mouseAt); !offset.isNull()) {
            m_scene->moveSelection(offset, DesignScene::By::Mouse);
        }
    }
    // Must come before endDrag(), which throws away the shape and the frame that finishBand()
    // takes its result from.
    if (drag == Drag::Band) finishBand();
    endDrag();
    showPointer(event->position().toPoint());
}

// Drops the preview without touching the scene, so it serves both after a release and for Escape
// in the middle of a drag.
void DesignCanvas::endDrag() {
    m_drag = Drag::Nothing;
    m_frame.reset();
    m_shape.reset();
    m_pulled.reset();
    viewport()->update();
}

void DesignCanvas::finishBand() {
    if (m_shape) {
        const double free = m_scene->distances().mouse;
        const QPointF way = onSheet(m_mouseAt, free) - onSheet(m_pressedAt, free);
        const QRectF box = m_shape->bounds();
        // One long side is enough, so a level line with no height still counts. Both the way of
        // the mouse and the resulting bounds must pass; a shape that is too small stays in m_shape
        // and goes with endDrag().
        const auto isLarge = [](double across, double down) {
            return std::max(std::abs(across), std::abs(down)) >= DesignObject::SmallestSide;
        };
        if (isLarge(way.x(), way.y()) && isLarge(box.width(), box.height()))
            m_scene->insert(std::exchange(m_shape, nullptr));
    } else if (m_frame) {
        m_scene->selectInside(*m_frame, QGuiApplication::keyboardModifiers() & Qt::ShiftModifier);
    }
}

void DesignCanvas::showPointer(const QPoint& position) {
    DesignScene::Object object;
    const int grip = gripAt(position, object);
    Qt::CursorShape shape = Qt::ArrowCursor;
    if (grip >= 0) {
        shape = object->grips()[grip].cursor;
    } else if (m_scene->objectAt(toSheet(position))) {
        const bool copies = QGuiApplication::keyboardModifiers() & Qt::ControlModifier;
        shape = m_locked ? Qt::PointingHandCursor : copies ? Qt::DragCopyCursor : Qt::SizeAllCursor;
    } else if (m_maker) {
        shape = Qt::CrossCursor;
    }
    viewport()->setCursor(shape);
}

void DesignCanvas::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) emit doubleClicked();
}

void DesignCanvas::contextMenuEvent(QContextMenuEvent* event) {
    // The mouse opens it when its button comes up.
    if (event->reason() == QContextMenuEvent::Keyboard) emit menuWanted(event->globalPos());
}

// The place is that of the last left press, or the corner of the sheet if there was none yet.
void DesignCanvas::paste() {
    m_scene->paste(m_pressedAt);
    reveal(m_scene->selectionBounds());
}

// --- the keyboard ------------------------------------------------------------------------------------------

void DesignCanvas::keyPressEvent(QKeyEvent* event) {
    switch (event->key()) {
    case Qt::Key_Left:
        return moveByKey({-1, 0}, event->modifiers());
    case Qt::Key_Right:
        return moveByKey({1, 0}, event->modifiers());
    case Qt::Key_Up:
        return moveByKey({0, -1}, event->modifiers());
    case Qt::Key_Down:
        return moveByKey({0, 1}, event->modifiers());
    case Qt::Key_Delete:
        return m_scene->deleteSelection();
    case Qt::Key_Escape:
        // Without a drag, Escape is left to the parent widget, like the other keys that reach the
        // ignore() below.
        if (m_drag == Drag::Nothing) break;
        m_dragging->stop();
        return endDrag();
    case Qt::Key_Control:
        // The copying pointer depends on Ctrl, so it has to change even when the mouse rests.
        showPointer(viewport()->mapFromGlobal(QCursor::pos()));
        break;
    default:
        break;
    }
    event->ignore();
}

void DesignCanvas::keyReleaseEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Control) showPointer(viewport()->mapFromGlobal(QCursor::pos()));
    event->ignore();
}

void DesignCanvas::moveByKey(const QPointF& direction, Qt::KeyboardModifiers modifiers) {
    const Qt::KeyboardModifiers both = modifiers & (Qt::ShiftModifier | Qt::ControlModifier);
    if (both == (Qt::ShiftModifier | Qt::ControlModifier)) return;
    const double step = both & Qt::ShiftModifier     ? m_steps.shift
                        : both & Qt::ControlModifier ? m_steps.control
                                                     : m_steps.plain;
    if (m_scene->moveSelection(direction * step, DesignScene::By::Keys)) reveal(m_scene->selectionBounds());
}

// Scrolls no further than needed, and not at all for what is larger than the view.
void DesignCanvas::reveal(const QRectF& area) {
    const QRectF place = toView(area);
    const QSize view = viewport()->size();
    const auto scroll = [](QScrollBar* bar, double from, double to, int length) {
        if (to - from >= length) return;
        // In a view 600 wide, an area from 550 to 650 scrolls by 50, and one from -20 to 80 by
        // -20. Rounding goes outwards, so that no part of a pixel stays hidden.
        if (to > length) {
            bar->setValue(bar->value() + int(std::ceil(to - length)));
        } else if (from < 0) {
            bar->setValue(bar->value() + int(std::floor(from)));
        }
    };
    scroll(horizontalScrollBar(), place.left(), place.right(), view.width());
    scroll(verticalScrollBar(), place.top(), place.bottom(), view.height());
}

// --- texts -------------------------------------------------------------------------------------------------

void DesignCanvas::setTextEditing(bool on) {
    m_editsTexts = on;
    if (!on) closeText();
}

// Returns false when editing is off or the object has no text to edit; the press then goes on as
// usual. Otherwise an editor is laid over the object, and each change goes straight into the
// object.
bool DesignCanvas::openText(const DesignScene::Object& object) {
    QString* text = m_editsTexts ? object->editableText() : nullptr;
    if (!text) return false;
    closeText();
    m_text = new QPlainTextEdit(viewport());
    m_text->setObjectName(QStringLiteral("txtLabelEdit"));
    QFont font = Fonts::toQFont(object->textFont());
    // The size in points becomes pixels at the current zoom: 12 points are 240 twips, or 16 pixels
    // at 15 twips to the pixel. Qt takes no pixel size below 1.
    font.setPixelSize(std::max(1, qRound(object->textFont().Size * Twips::PerPoint * scale())));
    m_text->setFont(font);
    m_text->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_text->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_text->document()->setDocumentMargin(0);
    m_written = object;
    m_textBefore = *text;
    // Filled before textChanged is connected, so that opening a text doesn't count as a change of
    // the scene.
    m_text->setPlainText(*text);
    m_text->selectAll();
    // The editor grows by its own frame on each side, so that the writing area covers the object's
    // bounds.
    const int frame = m_text->frameWidth() + 1;
    const QSize least(60, QFontMetrics(font).lineSpacing());
    QRect place = toView(object->bounds()).toAlignedRect();
    place.setSize(place.size().expandedTo(least));
    m_text->setGeometry(place.adjusted(-frame, -frame, frame, frame));
    connect(m_text, &QPlainTextEdit::textChanged, this, [this, object] {
        *object->editableText() = Text::toCommonLetters(m_text->toPlainText());
        m_scene->touch();
    });
    // An object that is deleted or undone takes its open text along.
    const auto closeWithObject = [this, object, text = m_text] {
        // A closed editor lives on until the event loop deletes it, and its connections with it.
        // The comparison keeps it from closing a text that was opened since.
        if (text == m_text && !m_scene->objects().contains(object)) closeText();
    };
    connect(m_scene, &DesignScene::changed, m_text, closeWithObject);
    connect(m_scene, &DesignScene::selectionChanged, m_text, closeWithObject);
    m_text->installEventFilter(this);
    m_text->show();
    m_text->setFocus();
    return true;
}

void DesignCanvas::closeText() {
    // Has to run while the editor still has the focus and m_text still points to it.
    if (m_text && m_text->hasFocus()) Composition::endCurrent();
    // m_text is emptied first, because hiding the editor takes its focus away and comes back
    // through eventFilter(), which then no longer knows it. Deletion waits, as this may run inside
    // an event of the editor itself.
    if (QPlainTextEdit* text = std::exchange(m_text, nullptr)) {
        text->hide();
        text->deleteLater();
        m_written.reset();
    }
}

// Enter ends the writing; with Ctrl it begins a new line. Escape takes it back.
bool DesignCanvas::eventFilter(QObject* watched, QEvent* event) {
    if (watched != m_text) return QAbstractScrollArea::eventFilter(watched, event);
    // A popup, such as the editor's own context menu, takes the focus only for a while and leaves
    // the text open.
    if (event->type() == QEvent::FocusOut &&
        static_cast<QFocusEvent*>(event)->reason() != Qt::PopupFocusReason)
        closeText();
    if (event->type() != QEvent::KeyPress) return false;
    const auto* key = static_cast<QKeyEvent*>(event);
    const bool isEnter = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
    if (isEnter && key->modifiers() & Qt::ControlModifier) {
        m_text->insertPlainText(QStringLiteral("\n"));
        return true;
    }
    const bool isEscape = key->key() == Qt::Key_Escape;
    if (!isEnter && !isEscape) return false;
    // The object already holds what was written, so the old text must be put back, and that before
    // closeText() lets go of m_written.
    if (isEscape && *m_written->editableText() != m_textBefore) {
        *m_written->editableText() = m_textBefore;
        m_scene->touch();
    }
    // Gives the arrow keys back to the canvas. The loss of focus already closes the editor through
    // this filter, and the call below then finds nothing left to do.
    setFocus();
    closeText();
    return true;
}
