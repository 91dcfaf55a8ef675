/*
 * Lets the objects of a label be drawn, clicked, dragged and measured on the designer's canvas.
 * The alternative that the variant holds decides in each method: a line is its two ends, an arc is
 * a square box with its radius beside it, and what isn't special is left to DesignObject.
 * LabelObjects::of() turns a page into objects, pull(), span() and setMeasure() change them, and
 * toPage() gathers them again. Boxes are written through setBounds(), which rounds to whole units
 * and keeps the radius in step.
 */
#include "LabelObject.h"

#include "basPrintSheet.h"

#include <QPainterPath>

#include <algorithm>
#include <cmath>

// Counts to either side of a line, in the units of the sheet, so the band that takes a click is 90
// wide.
static constexpr double Reach = 45; // so near to a line is on it

// --- new ones ----------------------------------------------------------------------------------------------

std::shared_ptr<LabelObject> LabelObject::make(Kind kind, const CFont& font,
                                               const std::shared_ptr<const LabelData>& data) {
    // Starts as the variant's first alternative, an empty picture. Picture relies on that below,
    // and Sheet, which is no object, would come out the same.
    Value value;
    switch (kind) {
    case Label:
        value = CLabelPrintStyle();
        break;
    case Data: {
        CDataPrintStyle box;
        // Rows of the job's data count from 1; the property window refuses less.
        box.StartRow = 1;
        value = box;
        break;
    }
    case Line:
        value = CLinePrintStyle();
        break;
    case Square: {
        CSquarePrintStyle square;
        // Without filling, so that what lies beneath a new frame stays visible.
        square.Pattern = int(Filling::None);
        value = square;
        break;
    }
    case Arc:
        value = CCirPrintStyle();
        break;
    case Sheet:
    case Picture:
        break;
    }
    auto object = std::make_shared<LabelObject>(value, data);
    // Tells numbered() that the label still needs its text.
    object->m_isNew = true;
    // Null for kinds without letters, which then ignore the font.
    if (CFont* letters = object->font()) *letters = font;
    return object;
}

// A new label tells its number, from 0; a copy keeps its text.
void LabelObject::numbered(int number) {
    auto* label = std::get_if<CLabelPrintStyle>(&value);
    if (label && m_isNew) label->Text = QStringLiteral("ラベル%1").arg(number - 1);
    // Cleared for the other kinds too. clone() copies the flag, so a copy of an object that is on
    // the page comes with false and isn't renamed. A new label with number 3 becomes ラベル2.
    m_isNew = false;
}

// Null for a data box as well, since its text comes from the job. The pointer leads into the value
// and is good only until another value is assigned.
QString* LabelObject::editableText() {
    auto* label = std::get_if<CLabelPrintStyle>(&value);
    return label ? &label->Text : nullptr;
}

CFont LabelObject::textFont() const {
    const CFont* font = member(&LabelTextBox::Font);
    return font ? *font : CFont();
}

// --- place -------------------------------------------------------------------------------------------------

int LabelObject::kind() const {
    // Must list the kinds in the order of the variant Value, or objects would pass for another
    // kind without any error from the compiler. Index 0 gives Picture, which is 7, and index 5
    // gives Arc, which is 8.
    constexpr Kind kinds[] = {Picture, Label, Data, Line, Square, Arc};
    return kinds[value.index()];
}

QRectF LabelObject::bounds() const {
    // Lines come first because they have no LabelBox: member() would give null below. Their ends
    // may lie in any order, so the box is normalized: X1 = 300 and X2 = 100 give left 100 and
    // width 200.
    if (const auto* line = this->line())
        return QRectF(QPointF(line->X1, line->Y1), QPointF(line->X2, line->Y2)).normalized();
    const auto edge = [this](int LabelBox::*which) { return double(*member(which)); };
    return {QPointF(edge(&LabelBox::Left), edge(&LabelBox::Top)),
            QPointF(edge(&LabelBox::Right), edge(&LabelBox::Bottom))};
}

void LabelObject::setBounds(const QRectF& bounds) {
    if (auto* line = this->line()) { // only moved this way
        // Rounded once and added to both ends, so that the line keeps its length and slope. The
        // size of the new bounds doesn't count.
        const QPoint way = (bounds.topLeft() - this->bounds().topLeft()).toPoint();
        line->X1 += way.x();
        line->X2 += way.x();
        line->Y1 += way.y();
        line->Y2 += way.y();
        return;
    }
    *member(&LabelBox::Left) = qRound(bounds.left());
    *member(&LabelBox::Top) = qRound(bounds.top());
    *member(&LabelBox::Right) = qRound(bounds.right());
    *member(&LabelBox::Bottom) = qRound(bounds.bottom());
    // The radius is stored beside the box, and contains() measures with it, so it must follow each
    // change.
    if (auto* arc = this->arc()) arc->rd = arc->Width() / 2;
}

bool LabelObject::contains(const QPointF& point) const {
    const QRectF box = bounds();
    if (const auto* line = this->line()) {
        const QLineF way(line->X1, line->Y1, line->X2, line->Y2);
        // A line without length would lead to a division by zero below.
        if (way.length() == 0) return QLineF(way.p1(), point).length() <= Reach;
        const QPointF from = point - way.p1(), along = way.p2() - way.p1();
        // The place along the line that is nearest to the point, from 0 at the first end to 1 at
        // the second. For a line from (0, 0) to (100, 0) and the point (130, 30) it is 1.3, cut to
        // 1; the distance to that end is about 42, so it is a hit.
        const double share =
            std::clamp(QPointF::dotProduct(from, along) / (way.length() * way.length()), 0., 1.);
        return QLineF(way.pointAt(share), point).length() <= Reach;
    }
    // Near the circle is enough. The angles aren't looked at, so the part of the circle that isn't
    // drawn takes clicks too.
    if (const auto* arc = this->arc())
        return std::abs(QLineF(box.topLeft() + QPointF(arc->rd, arc->rd), point).length() - arc->rd) <= Reach;
    const auto* square = std::get_if<CSquarePrintStyle>(&value);
    if (!square) return DesignObject::contains(point);
    // What lies inside a shape can be clicked.
    const QRectF outer = box.adjusted(-Reach, -Reach, Reach, Reach);
    // Not valid when a side is 90 or less: then nothing is left inside, and the whole shape takes
    // the click.
    const QRectF inner = box.adjusted(Reach, Reach, -Reach, -Reach);
    if (square->Shape == 0) return outer.contains(point) && !(inner.isValid() && inner.contains(point));
    // The same band for an ellipse, between a larger and a smaller one.
    QPainterPath outside, inside;
    outside.addEllipse(outer);
    if (inner.isValid()) inside.addEllipse(inner);
    return outside.contains(point) && !inside.contains(point);
}

// --- looks -------------------------------------------------------------------------------------------------

void LabelObject::draw(PagePainter& painter, int) const {
    // For objects without a job, whose data pointer is null.
    static const LabelData nothing;
    const basPrintSheet::Look look{.data = data ? *data : nothing, .onCanvas = true};
    std::visit([&](const auto& object) { basPrintSheet::draw(painter, object, look); }, value);
}

void LabelObject::drawOutline(PagePainter& painter, const LineStyle& line) const {
    // The box around a slanting line would say little about it, so the line itself is traced; an
    // arc shows its full circle.
    if (const auto* own = this->line())
        return painter.drawLine(QLineF(own->X1, own->Y1, own->X2, own->Y2), line);
    if (!arc()) return DesignObject::drawOutline(painter, line);
    QPainterPath circle;
    circle.addEllipse(bounds());
    painter.drawOutline(circle, line);
}

// --- the mouse ---------------------------------------------------------------------------------------------

QList<DesignGrip> LabelObject::grips() const {
    // The place in this list is the grip number that pull() gets: 0 is the first end, 1 the
    // second.
    if (const auto* line = this->line())
        return {{QPointF(line->X1, line->Y1), {}, Qt::CrossCursor},
                {QPointF(line->X2, line->Y2), {}, Qt::CrossCursor}};
    QList<DesignGrip> grips = DesignObject::grips();
    // An arc keeps its corners only. A grip at the middle of a side has a zero in its direction,
    // (1, 0) for example, while a corner such as (1, -1) gives a product other than 0. This shifts
    // the numbers, so pull() must look a grip up in this list, not in that of DesignObject.
    if (arc())
        grips.removeIf([](const DesignGrip& grip) { return grip.outward.x() * grip.outward.y() == 0; });
    return grips;
}

static QPointF onSheet(const QPointF& point, const QSizeF& sheet) {
    // The sheet must be at least twice this wide and high, since std::clamp needs its lower limit
    // not to exceed the upper.
    constexpr double free = DesignObject::EdgeDistance;
    return {std::clamp(point.x(), free, sheet.width() - free),
            std::clamp(point.y(), free, sheet.height() - free)};
}

// Level or upright, whatever is nearer.
static QPointF straightened(const QPointF& from, const QPointF& to) {
    const QPointF way = to - from;
    // A way of (80, 30) becomes level, one of (30, 80) upright; when both are equal it is upright.
    return std::abs(way.x()) > std::abs(way.y()) ? QPointF(to.x(), from.y()) : QPointF(from.x(), to.y());
}

// The offset is added to where the object lies now, not to where a drag began.
void LabelObject::pull(int grip, const QPointF& offset, const QSizeF& sheet,
                       Qt::KeyboardModifiers modifiers) {
    if (auto* line = this->line()) {
        const QPointF ends[] = {QPointF(line->X1, line->Y1), QPointF(line->X2, line->Y2)};
        QPointF end = onSheet(ends[grip] + offset, sheet);
        // Straightened after it was held on the sheet: it then takes one coordinate from the other
        // end and keeps its own for the other.
        if (modifiers & (Qt::ShiftModifier | Qt::ControlModifier)) end = straightened(ends[1 - grip], end);
        (grip == 0 ? line->X1 : line->X2) = qRound(end.x());
        (grip == 0 ? line->Y1 : line->Y2) = qRound(end.y());
        return;
    }
    if (!arc()) return DesignObject::pull(grip, offset, sheet, modifiers);
    // It stays round: the opposite corner stands still, and the longer side counts as far as there is room.
    const QPoint outward = grips()[grip].outward;
    const QRectF box = bounds();
    // From the middle, half the box away from the grip: pulling at (1, 1) leaves the top left
    // corner where it is.
    const QPointF still = box.center() - QPointF(outward.x() * box.width(), outward.y() * box.height()) / 2;
    const auto room = [](double from, int way, double length) {
        return way > 0 ? length - EdgeDistance - from : from - EdgeDistance;
    };
    // The direction turns the offset into growth. A circle 100 wide, pulled at its top left by
    // (-20, -5), wants the larger of 120 and 105.
    const double wanted =
        std::max(box.width() + outward.x() * offset.x(), box.height() + outward.y() * offset.y());
    const double most =
        std::min(room(still.x(), outward.x(), sheet.width()), room(still.y(), outward.y(), sheet.height()));
    // The smallest side is applied last and so wins over the room. The side is made even, 121.7
    // becoming 120, so that the radius is a whole number.
    const double side = std::floor(std::max(std::min(wanted, most), double(SmallestSide)) / 2) * 2;
    // Normalized, because a grip to the left or above gives a negative size.
    setBounds(QRectF(still, still + QPointF(outward) * side).normalized());
}

void LabelObject::span(const QPointF& from, const QPointF& to, const QSizeF& sheet,
                       Qt::KeyboardModifiers modifiers) {
    if (auto* line = this->line()) {
        const QPoint start = from.toPoint();
        // Only Shift straightens while drawing; in pull() Ctrl does so too. The line keeps its
        // colour, style, width and whether it prints.
        const QPoint end = (modifiers & Qt::ShiftModifier ? straightened(from, to) : to).toPoint();
        *line = CLinePrintStyle{{line->prt, line->BorderColor},
                                {line->BorderStyle, line->BorderWidth},
                                start.x(),
                                start.y(),
                                end.x(),
                                end.y()};
        return;
    }
    if (!arc()) return DesignObject::span(from, to, sheet, modifiers);
    // Drawn from its middle.
    const double room =
        std::min({from.x(), from.y(), sheet.width() - from.x(), sheet.height() - from.y()}) - EdgeDistance;
    // The way of the mouse is the radius, not the diameter, and ends where the circle would meet
    // the nearest margin.
    const double radius = std::floor(std::min(QLineF(from, to).length(), room));
    const QPointF half(radius, radius);
    setBounds(QRectF(from - half, from + half));
}

// --- typed lengths -----------------------------------------------------------------------------------------

static constexpr int CLinePrintStyle::*lineEnds[] = {&CLinePrintStyle::X1, &CLinePrintStyle::Y1,
                                                     &CLinePrintStyle::X2, &CLinePrintStyle::Y2};

QString LabelObject::measureName(Measure which) const {
    // A line has no width or height, so the four measures Left, Top, Width and Height stand for
    // X1, Y1, X2 and Y2. This list and lineEnds must both keep the order of Measure.
    static const QStringList ends{QStringLiteral("X1"), QStringLiteral("Y1"), QStringLiteral("X2"),
                                  QStringLiteral("Y2")};
    return line() ? ends[which] : DesignObject::measureName(which);
}

double LabelObject::measure(Measure which) const {
    return line() ? line()->*lineEnds[which] : DesignObject::measure(which);
}

bool LabelObject::setMeasure(Measure which, double value, const QSizeF& sheet, double distance) {
    // Width and height of an arc are its diameter, hence the half.
    if (arc() && (which == Width || which == Height)) return setRadius(value / 2, sheet, distance);
    auto* line = this->line();
    if (!line) return DesignObject::setMeasure(which, value, sheet, distance);
    // For a line Width means X2, so it is checked against the sheet's width like X1. A refused
    // value leaves the line as it was.
    const double length = which == Left || which == Width ? sheet.width() : sheet.height();
    if (value < distance || value > length - distance) return false;
    line->*lineEnds[which] = qRound(value);
    return true;
}

QString LabelObject::refusal(Measure which) const {
    return line() && which == Width ? QStringLiteral("シートをはみ出すコントロールが在るので変更できません")
                                    : QStringLiteral("入力した値が不正です。適切な値を入力してください");
}

bool LabelObject::setRadius(double radius, const QSizeF& sheet, double distance) {
    // The top left corner stays and the circle grows to the right and down, so only those two
    // edges are checked. With left 100, a radius of 50 puts the right edge at 200.
    const QRectF box(bounds().topLeft(), QSizeF(radius, radius) * 2);
    if (radius < 1 || box.right() > sheet.width() - distance || box.bottom() > sheet.height() - distance)
        return false;
    setBounds(box);
    return true;
}

// --- pages -------------------------------------------------------------------------------------------------

QList<std::shared_ptr<DesignObject>> LabelObjects::of(const LabelPage& page,
                                                      const std::shared_ptr<const LabelData>& data) {
    // The lists are added in the order of the variant, the lowest kind first, and layers count on
    // from 1 across all of them. The objects share the same job data.
    QList<std::shared_ptr<DesignObject>> objects;
    const auto add = [&](const auto& list) {
        for (const auto& each : list) {
            objects.append(std::make_shared<LabelObject>(each, data));
            objects.last()->layer = int(objects.size());
        }
    };
    add(page.Pics);
    add(page.Labels);
    add(page.Datas);
    add(page.Lines);
    add(page.Squares);
    add(page.Cirs);
    return objects;
}

// The page comes by value, so what isn't an object list stays as it was. Each list takes its own
// kind from the stack: the order within a kind is kept, that between kinds isn't stored. The stack
// must hold nothing but LabelObject, as the cast isn't checked.
LabelPage LabelObjects::toPage(LabelPage page, const QList<std::shared_ptr<DesignObject>>& stack) {
    const auto fill = [&]<typename Object>(QList<Object>& list) {
        list.clear();
        for (const auto& each : stack)
            if (const auto* object = std::get_if<Object>(&static_cast<const LabelObject&>(*each).value))
                list.append(*object);
    };
    fill(page.Pics);
    fill(page.Labels);
    fill(page.Datas);
    fill(page.Lines);
    fill(page.Squares);
    fill(page.Cirs);
    return page;
}
