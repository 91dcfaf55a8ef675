/*
 * Draws a page through a QPainter scaled so that one unit is a twip, with lines kept at least one
 * device dot thick. The constructor saves the painter's state and the destructor restores it, so
 * the QPainter must outlive this object. Pictures and texts go through note(), which compares them
 * with the place set by keepWithin(). When the object only collects, drawPicture hands its wish to
 * the store and the other drawing methods return early.
 */
#include "PagePainter.h"

#include "Images.h"
#include "PagePictures.h"
#include "Twips.h"

#include <QPaintEngine>
#include <QPainter>

#include <cmath>

namespace {

constexpr double thinnestLine = 0.1; // mm
constexpr double hatchDistance = 2;  // mm
constexpr double mostDots = 400 / Twips::PerInch;

double widthOf(const LineStyle& style) {
    return Twips::fromMm(style.width > 0 ? style.width : thinnestLine);
}

QSize toDots(const QSizeF& size, double dots) {
    return QSize(int(std::ceil(size.width() * dots)), int(std::ceil(size.height() * dots)))
        .expandedTo({1, 1});
}

QRectF centred(const QSizeF& size, const QRectF& rect) {
    QRectF result({}, size);
    result.moveCenter(rect.center());
    return result;
}

// By any angle, the corners white.
QImage turnedBy(const QImage& image, double degrees) {
    const QImage turned = image.convertToFormat(QImage::Format_ARGB32_Premultiplied)
                              .transformed(QTransform().rotate(degrees), Qt::SmoothTransformation);
    QImage result(turned.size(), QImage::Format_RGB32);
    result.fill(Qt::white);
    QPainter(&result).drawImage(0, 0, turned);
    return result;
}

} // namespace

PagePainter::PagePainter(QPainter& painter, double zoom, PagePictures* pictures)
    : m_painter(painter), m_pictures(pictures) {
    painter.save();
    const QPaintDevice* device = painter.device();
    painter.scale(device->logicalDpiX() / Twips::PerInch * zoom,
                  device->logicalDpiY() / Twips::PerInch * zoom);
    painter.setRenderHints(QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
}

// Sets no scale: prepare() has scaled the painter already, so that pictures are asked for in the
// size that drawing needs.
PagePainter::PagePainter(QPainter& painter, PagePictures& collector)
    : m_painter(painter), m_pictures(&collector), m_collects(true) {
    painter.save();
}

PagePainter::~PagePainter() {
    m_painter.restore();
}

double PagePainter::dotsPerTwip() const {
    const QTransform device = m_painter.deviceTransform();
    return std::hypot(device.m11(), device.m12());
}

// --- lines -----------------------------------------------------------------------------------------------

void PagePainter::drawSolid(const QLineF& line, const QColor& color, double width) {
    const bool isStraight = line.dx() == 0 || line.dy() == 0;
    if (isStraight && m_painter.paintEngine()->type() == QPaintEngine::Raster) {
        // Whole dots on a screen, at least one: a line that falls between two would be blurred or vanish.
        const QTransform device = m_painter.deviceTransform();
        const int thickness = std::max(1, qRound(width * dotsPerTwip()));
        const QRectF dots = QRectF(device.map(line.p1()), device.map(line.p2())).normalized();
        // The thickness is centred on the line and then rounded: a vertical line at 10.2 dots, one
        // dot thick, would start at 9.7 and so fills column 10.
        QRect rect(qRound(dots.left()), qRound(dots.top()), qRound(dots.width()), qRound(dots.height()));
        if (dots.width() < dots.height())
            rect = {qRound(dots.left() - thickness / 2.0), rect.top(), thickness, std::max(1, rect.height())};
        else
            rect = {rect.left(), qRound(dots.top() - thickness / 2.0), std::max(1, rect.width()), thickness};
        // fillRect applies the transform once more, so the whole dots go back to twips first.
        m_painter.fillRect(device.inverted().mapRect(QRectF(rect)), color);
        return;
    }
    m_painter.setPen(QPen(color, std::max(width, 1 / dotsPerTwip()), Qt::SolidLine, Qt::FlatCap));
    m_painter.setRenderHint(QPainter::Antialiasing, true);
    m_painter.drawLine(line);
    m_painter.setRenderHint(QPainter::Antialiasing, false);
}

void PagePainter::drawLine(const QLineF& line, const LineStyle& style) {
    if (m_collects) return;
    const double length = line.length();
    const double width = widthOf(style);
    // A single length has no gap and counts as solid. A line without length leaves here too, since
    // at / length would divide by zero below.
    if (style.dashes.size() < 2 || length <= 0) {
        drawSolid(line, style.color, width);
        return;
    }
    const double least = 1 / dotsPerTwip(); // a dash and a gap show on any device
    double at = 0;
    // Even entries are dashes, odd ones gaps. With 2 mm and 1 mm, a line of 7 mm gets dashes at 0
    // to 2, 3 to 5 and 6 to 7, the last one cut short. Each step is at least one dot, so a length
    // of 0 can't keep the loop from ending.
    for (int i = 0; at < length; i = (i + 1) % int(style.dashes.size())) {
        const double end = std::min(length, at + std::max(least, Twips::fromMm(style.dashes[i])));
        if (i % 2 == 0)
            drawSolid({line.pointAt(at / length), line.pointAt(end / length)}, style.color, width);
        at = end;
    }
}

void PagePainter::drawFrame(const QRectF& rect, const LineStyle& style) {
    const double half = widthOf(style) / 2; // so that the corners are filled
    const QRectF wide = rect.adjusted(-half, 0, half, 0);
    drawLine({wide.topLeft(), wide.topRight()}, style);
    drawLine({wide.bottomLeft(), wide.bottomRight()}, style);
    drawLine({rect.topLeft(), rect.bottomLeft()}, style);
    drawLine({rect.topRight(), rect.bottomRight()}, style);
}

void PagePainter::drawOutline(const QPainterPath& shape, const LineStyle& style) {
    if (m_collects) return;
    const double width = std::max(widthOf(style), 1 / dotsPerTwip());
    QPen pen(style.color, width, Qt::SolidLine, Qt::FlatCap, Qt::BevelJoin);
    QList<qreal> pattern; // in widths of the line
    // QPen counts dashes in pen widths: 2 mm on a line of 0.5 mm are 4. Nothing goes below 1, so
    // no dash is shorter than the line is wide.
    for (const double mm : style.dashes)
        pattern.append(std::max(1.0, Twips::fromMm(mm) / width));
    if (pattern.size() >= 2) pen.setDashPattern(pattern);
    m_painter.setRenderHint(QPainter::Antialiasing, true);
    m_painter.strokePath(shape, pen);
    m_painter.setRenderHint(QPainter::Antialiasing, false);
}

// --- areas -----------------------------------------------------------------------------------------------

void PagePainter::fill(const QRectF& rect, const QColor& color) {
    if (!m_collects) m_painter.fillRect(rect, color);
}

void PagePainter::fill(const QPainterPath& shape, const QColor& color, Filling filling) {
    if (m_collects || filling == Filling::None) return;
    if (filling == Filling::Solid) {
        m_painter.setRenderHint(QPainter::Antialiasing, true);
        m_painter.fillPath(shape, color);
        m_painter.setRenderHint(QPainter::Antialiasing, false);
        return;
    }
    m_painter.save();
    // The clip narrows one that is set already, and the restore below takes it away again, with
    // the pen that drawSolid may set.
    m_painter.setClipPath(shape, Qt::IntersectClip);
    const QRectF bounds = shape.boundingRect();
    const auto has = [&](auto... fillings) { return ((filling == fillings) || ...); };
    if (has(Filling::Horizontal, Filling::Cross)) drawHatch(bounds, color, 1, 0);
    if (has(Filling::Vertical, Filling::Cross)) drawHatch(bounds, color, 0, 1);
    if (has(Filling::Falling, Filling::DiagonalCross)) drawHatch(bounds, color, 1, 1);
    if (has(Filling::Rising, Filling::DiagonalCross)) drawHatch(bounds, color, 1, -1);
    m_painter.restore();
}

// Lines in one direction, counted from the page's corner: those of neighbouring shapes meet.
void PagePainter::drawHatch(const QRectF& bounds, const QColor& color, double dx, double dy) {
    const double step = Twips::fromMm(hatchDistance);
    const double width = Twips::fromMm(thinnestLine);
    if (dx == 0) {
        for (double x = std::ceil(bounds.left() / step) * step; x < bounds.right(); x += step)
            drawSolid({x, bounds.top(), x, bounds.bottom()}, color, width);
        return;
    }
    // Where the line y = slope * x + start enters and leaves the bounds.
    const double slope = dy / dx;
    const double reach = bounds.width() * std::abs(slope);
    // "start" moves along y, while the distance is measured square to the lines: at a slope of 1,
    // 2 mm apart means about 2.83 mm along y.
    const double across = step * std::hypot(1, slope);
    // The least and greatest start with which a line touches the bounds. For a falling line the
    // least belongs to the top right corner, for a rising one to the top left. Ends that stick out
    // above and below are cut by the clip in fill().
    const double first = bounds.top() - slope * bounds.left() - (slope > 0 ? reach : 0);
    const double last = first + bounds.height() + reach;
    for (double start = std::ceil(first / across) * across; start < last; start += across)
        drawSolid(
            {bounds.left(), slope * bounds.left() + start, bounds.right(), slope * bounds.right() + start},
            color, width);
}

// --- pictures --------------------------------------------------------------------------------------------

bool PagePainter::drawPicture(const QRectF& rect, const QString& file, int turn, PictureFit fit) {
    if (rect.isEmpty()) return true;
    // Brings the turn into 0 to 35999: -9000 becomes 27000, which is three quarter turns. Quarter
    // turns are left to the loading; other angles are made by turnedBy() after it.
    turn = (turn % 36000 + 36000) % 36000;
    const int quarterTurns = turn % 9000 == 0 ? turn / 9000 : 0;
    const double dots = std::min(dotsPerTwip(), mostDots);
    QSize box = toDots(rect.size(), dots);
    if (fit != PictureFit::Whole) {
        // Large enough to cover the rectangle.
        QSizeF size = Images::info(file).size;
        if (size.isEmpty()) return false;
        if (quarterTurns & 1) size.transpose();
        // One side fills the box and the other may exceed it: for 300 by 300 dots a photo of 4000
        // by 3000 is asked for at 400 by 300.
        box = toDots(size.scaled(box, Qt::KeepAspectRatioByExpanding), 1);
    }
    // The store finds a picture by equal file, box and turns, so collecting must arrive at the
    // same box as drawing; otherwise the picture is decoded twice.
    const PagePictures::Wanted wanted{file, box, quarterTurns};
    if (m_collects) {
        m_pictures->expect(wanted);
        return true;
    }
    note(rect);
    QImage image = m_pictures ? m_pictures->get(wanted) : Images::load(file, box, quarterTurns);
    // A store that mustn't wait also gives null for a picture still being decoded, so false here
    // needn't mean an unreadable file.
    if (image.isNull()) return false;
    if (turn % 9000 != 0) image = turnedBy(image, turn / 100.0);

    const QSizeF size = image.size();
    // Cut takes the largest part of the image that has the rectangle's shape, from its middle: of
    // 400 by 300 dots a square gets 300 by 300, starting at 50.
    if (fit == PictureFit::Whole)
        m_painter.drawImage(centred(size.scaled(rect.size(), Qt::KeepAspectRatio), rect), image);
    else if (fit == PictureFit::Stretched)
        m_painter.drawImage(rect, image);
    else
        m_painter.drawImage(rect, image,
                            centred(rect.size().scaled(size, Qt::KeepAspectRatio), QRectF({}, size)));
    return true;
}

void PagePainter::drawImage(const QRectF& rect, const QImage& image) {
    if (m_collects) return;
    note(rect);
    m_painter.drawImage(rect, image);
}

// --- texts -----------------------------------------------------------------------------------------------

bool PagePainter::drawCaption(const QRectF& box, const QString& rtf) {
    if (m_collects || box.isEmpty()) return true;
    const PageText text = PageText::rich(rtf, {box.width(), box.height()});
    drawText(text, box.topLeft());
    return text.isWhole();
}

bool PagePainter::drawText(const QRectF& box, const QString& text, const CFont& font, Qt::Alignment alignment,
                           bool wraps) {
    if (m_collects) return true;
    PageText lines = PageText::plain(text, font, alignment, {box.width()});
    double width = box.width();
    if (!wraps) {
        // Measured first without the box's width. The ceiling and the extra twip keep rounding
        // from sending the last letter to a new line.
        width = std::ceil(PageText::plain(text, font).size().width()) + 1;
        lines = PageText::plain(text, font, alignment, {width});
    }
    const double height = lines.size().height();
    QPointF place = box.topLeft();
    // Matters when the text isn't wrapped: one 1202 wide, aligned right in a box of 1000, starts
    // 202 to the left of it and loses its beginning. A wrapped one moves by 0, as the layout has
    // aligned its lines.
    if (alignment & Qt::AlignRight) place.rx() += box.width() - width;
    if (alignment & Qt::AlignHCenter) place.rx() += (box.width() - width) / 2;
    if (alignment & Qt::AlignBottom) place.ry() += box.height() - height;
    if (alignment & Qt::AlignVCenter) place.ry() += (box.height() - height) / 2;

    const bool isCut = width > box.width() + 1 || height > box.height() + 1;
    if (isCut) {
        m_painter.save();
        // Set before drawing, so that note() counts the visible part alone.
        m_painter.setClipRect(box, Qt::IntersectClip);
    }
    drawText(lines, place);
    if (isCut) m_painter.restore();
    return !isCut;
}

void PagePainter::drawText(const PageText& text, const QPointF& topLeft) {
    if (m_collects) return;
    note(text.bounds().translated(topLeft));
    text.draw(m_painter, topLeft);
}

// --- the page --------------------------------------------------------------------------------------------

void PagePainter::report(const QString& problem) {
    if (!m_problems.contains(problem)) m_problems.append(problem);
}

void PagePainter::keepWithin(const QRectF& place) {
    // Kept in coordinates that translate() doesn't move; placeToStay() maps it back into the
    // current ones.
    m_place = m_painter.transform().mapRect(place);
    m_hasStayedWithin = true;
}

QRectF PagePainter::placeToStay() const {
    return m_painter.transform().inverted().mapRect(m_place);
}

void PagePainter::note(const QRectF& drawn) {
    if (m_place.isEmpty()) return;
    // What a clip hides can't leave the place. Once something has left it, the flag stays false
    // until keepWithin() is called again.
    const QRectF seen = m_painter.hasClipping() ? drawn & m_painter.clipBoundingRect() : drawn;
    constexpr double tolerance = 10; // sizes of papers are rounded
    const QRectF place = placeToStay().adjusted(-tolerance, -tolerance, tolerance, tolerance);
    if (!seen.isEmpty() && !place.contains(seen)) m_hasStayedWithin = false;
}

void PagePainter::translate(const QPointF& distance) {
    m_painter.translate(distance);
}
