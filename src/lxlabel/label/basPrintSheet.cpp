/*
 * Draws the objects of a label through a PagePainter, on the canvas as in print. DrawLabelPage
 * hands each object of the sheet's first page to the overload of draw for its type, which asks
 * isShown before it paints. Texts, fixed or fetched by basGetData, go on to drawTextBox, which
 * picks one of four layouts, clips at the box and answers whether the room sufficed, so that the
 * caller can report a cut. Look carries the job's data, the page number and the choice of the
 * canvas through all of these.
 */
#include "basPrintSheet.h"

#include "Letters.h"
#include "PagePainter.h"
#include "Text.h"
#include "Twips.h"
#include "VerticalText.h"
#include "basGetData.h"

#include <QPainter>

#include <cmath>
#include <limits>
#include <numbers>

namespace {

constexpr double unit = 0.125;     // mm, of the widths of lines
constexpr double textMargin = 10;  // twips between a box and its text
constexpr double doubleLine = 0.5; // mm between its lines
const QColor textBack(255, 255, 192);

enum LineKind { Solid, Dashed, Dotted, DashDot, DashDotDot };

QList<double> dashesOf(int kind) {
    switch (kind) {
    case Dashed:
        return {6.25, 2};
    case Dotted:
        return {1, 1};
    case DashDot:
        return {3.75, 2, 1, 2};
    case DashDotDot:
        return {3.75, 1.5, 1.5, 1.5, 1.5, 1.5};
    default:
        return {};
    }
}

// White objects stay visible on the white canvas.
QColor colorOf(unsigned rgb, const basPrintSheet::Look& look) {
    const QColor color = Fonts::color(rgb);
    return look.onCanvas && color == QColor(Qt::white) ? QColor(234, 234, 234) : color;
}

QRectF rectOf(const LabelBox& box) {
    return {QPointF(box.Left, box.Top), QPointF(box.Right, box.Bottom)};
}

LineStyle lineOf(unsigned rgb, int kind, int width, const basPrintSheet::Look& look) {
    // Widths are counted in eighths of a millimetre: a width of 4 gives 0.5 mm.
    return {colorOf(rgb, look), width * unit, dashesOf(kind)};
}

// So that one finds a box without a border, and what lies below it.
void drawCanvasBox(PagePainter& painter, const QRectF& box) {
    // Multiplying lets what was drawn before show through the tint. The mode must go back to
    // SourceOver, or what is drawn later would be blended too.
    painter.painter().setCompositionMode(QPainter::CompositionMode_Multiply);
    painter.fill(box, textBack);
    painter.painter().setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter.drawFrame(box, {Qt::blue});
}

void drawBorder(PagePainter& painter, const LabelTextBox& box, const basPrintSheet::Look& look) {
    enum { None, Frame, Underline, DottedUnderline, DoubleUnderline };
    const QRectF rect = rectOf(box);
    const LineStyle line =
        lineOf(box.BorderColor, box.BorderStyle == DottedUnderline ? Dotted : Solid, 1, look);
    const QLineF below(rect.bottomLeft(), rect.bottomRight());
    if (box.BorderStyle == Frame) painter.drawFrame(rect, line);
    if (box.BorderStyle >= Underline && box.BorderStyle <= DoubleUnderline) painter.drawLine(below, line);
    if (box.BorderStyle == DoubleUnderline)
        painter.drawLine(below.translated(0, -Twips::fromMm(doubleLine)), line);
}

// These draw a text, and answer how much room it needs.

// The middles of the letters lie at equal distances.
QSizeF drawEvenly(PagePainter& painter, const QRectF& box, const QString& text, const CFont& font) {
    const std::vector<PageText> letters = lettersOf(text, font);
    if (letters.empty()) return {};
    QSizeF needed(0, letters.front().size().height());
    const auto half = [](const PageText& letter) { return letter.size().width() / 2; };
    const double first = half(letters.front()), last = half(letters.back());
    // The outer letters touch the sides, and the middles between them are spread evenly. In a box
    // 1000 wide, three letters of 200 give a step of (1000 - 100 - 100) / 2 = 400, so middles at
    // 100, 500 and 900. A single letter goes to the centre, which also avoids a division by zero.
    const double step = letters.size() > 1 ? (box.width() - first - last) / double(letters.size() - 1) : 0;
    double middle = letters.size() > 1 ? box.left() + first : box.center().x();
    for (const PageText& letter : letters) {
        painter.drawText(letter, {middle - half(letter), box.top()});
        middle += step;
        // This sums the widths and not the steps: when it exceeds the box the letters overlap, and
        // drawTextBox can tell.
        needed.rwidth() += letter.size().width();
    }
    return needed;
}

// Lines break at any letter. What is too high for the box begins at its top.
QSizeF drawWrapped(PagePainter& painter, const QRectF& box, const QString& text, const CFont& font,
                   int align) {
    constexpr Qt::Alignment sides[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    const double pitch = font.Size * Twips::PerPoint;
    const PageText lines =
        PageText::plain(text, fontOfHeight(font), sides[align % 3], {box.width(), 1e6, pitch});
    const double height = lines.lineCount() * pitch;
    const double rest = std::max(0.0, box.height() - height);
    // align / 3 is the row: 0 top, 1 middle, 2 bottom. In a box 1000 high, three lines of 200
    // leave a rest of 400, which moves the text down by 0, 200 or 400.
    painter.drawText(lines, {box.left(), box.top() + rest * (align / 3) / 2});
    // Lines are broken to the width of the box, so only the height is reported as needed.
    return {0, height};
}

QSizeF drawLine(PagePainter& painter, const QRectF& box, const QString& text, const CFont& font, int align) {
    constexpr Qt::Alignment sides[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
    constexpr Qt::Alignment rows[] = {Qt::AlignTop, Qt::AlignVCenter, Qt::AlignBottom};
    const CFont drawn = fontOfHeight(font);
    // align counts nine places row by row: for 5, 5 % 3 = 2 is right and 5 / 3 = 1 is the middle
    // row.
    painter.drawText(box, text, drawn, sides[align % 3] | rows[align / 3]);
    // Its letters may reach over the margin, on both sides when it stands in the middle.
    const double margins = align % 3 == 1 ? 2 * textMargin : textMargin;
    return PageText::plain(text, drawn).size() - QSizeF(margins, 0);
}

// False when the text is cut off at the edges of its box.
bool drawTextBox(PagePainter& painter, const LabelTextBox& box, const QString& text,
                 const basPrintSheet::Look& look) {
    const QRectF rect = rectOf(box);
    if (look.onCanvas && box.BorderStyle != 1) drawCanvasBox(painter, rect);
    drawBorder(painter, box, look);

    const QRectF room = rect.adjusted(textMargin, textMargin, -textMargin, -textMargin);
    // An empty text counts as whole. A text in a box that the margins use up counts as cut off,
    // without being drawn.
    if (text.isEmpty() || room.isEmpty()) return text.isEmpty();
    CFont font = box.Font;
    font.Color = Fonts::rgb(colorOf(font.Color, look));
    // The tables of directions have three entries each, so a value above 8 would reach past the
    // end of the rows; it falls back to the upper left.
    const int align = box.Align < 9 ? box.Align : 0;
    painter.painter().save();
    // The clip is the box and not the room within the margins, so ink may run into the margin.
    // IntersectClip respects a clip set by the caller, and restore brings that one back.
    painter.painter().setClipRect(rect, Qt::IntersectClip);
    const QSizeF needed = box.Direct == 1
                              ? VerticalText{text, font, align, box.WordWrap, box.Equal}.draw(painter, room)
                          : box.Equal    ? drawEvenly(painter, room, text, font)
                          : box.WordWrap ? drawWrapped(painter, room, text, font, align)
                                         : drawLine(painter, room, text, font, align);
    painter.painter().restore();
    const double blank = font.Size * Twips::PerPoint / 8; // around the ink of a letter
    // At 10 points the tolerance is 200 / 8 = 25 twips in each direction; only a text that exceeds
    // the room by more counts as cut.
    return needed.width() <= room.width() + blank && needed.height() <= room.height() + blank;
}

void tellOfCut(PagePainter& painter, const QString& text) {
    painter.report(QStringLiteral("「%1」：ラベルの枠に収まりません。").arg(text));
}

bool isShown(const LabelItem& item, const basPrintSheet::Look& look) {
    // prt is 0 for what gets printed; other objects appear only on the canvas.
    return item.prt == 0 || look.onCanvas;
}

} // namespace

void basPrintSheet::draw(PagePainter& painter, const CPicPrintStyle& picture, const Look& look) {
    enum { Natural, Stretched, Whole };
    if (!isShown(picture, look)) return;
    const QRectF box = rectOf(picture);
    if (look.onCanvas && picture.BorderStyle == 0) drawCanvasBox(painter, box);
    const QSizeF size = picture.Pic.size();
    if (!size.isEmpty()) {
        QRectF place(box.topLeft(), size);
        if (picture.PicZoom == Stretched) place = box;
        if (picture.PicZoom == Whole) {
            // The picture is enlarged or reduced until it just fits, keeping its proportions: 400
            // by 200 in a box of 200 by 200 becomes 200 by 100, centred.
            place.setSize(size.scaled(box.size(), Qt::KeepAspectRatio));
            place.moveCenter(box.center());
        }
        painter.painter().save();
        painter.painter().setClipRect(box, Qt::IntersectClip);
        painter.drawImage(place, picture.Pic.image());
        painter.painter().restore();
    }
    // The frame comes after the restore, so that the picture's clip doesn't cut it.
    if (picture.BorderStyle == 1) painter.drawFrame(box, lineOf(picture.BorderColor, Solid, 1, look));
}

void basPrintSheet::draw(PagePainter& painter, const CLabelPrintStyle& label, const Look& look) {
    if (isShown(label, look) && !drawTextBox(painter, label, label.Text, look)) tellOfCut(painter, label.Text);
}

void basPrintSheet::draw(PagePainter& painter, const CDataPrintStyle& data, const Look& look) {
    if (!isShown(data, look)) return;
    const QString text = basGetData::GetDataText(look.data, data.shNo, data.dtNo, data.StartRow, look.page);
    const bool isWhole = drawTextBox(painter, data, text, look);
    // On a spine the beginning of a name will do.
    const bool isOnSpine = data.Direct == 1 && text == look.data.KojiName.Value;
    if (!isWhole && !isOnSpine) tellOfCut(painter, text);
}

void basPrintSheet::draw(PagePainter& painter, const CLinePrintStyle& line, const Look& look) {
    if (!isShown(line, look)) return;
    painter.drawLine(QLineF(line.X1, line.Y1, line.X2, line.Y2),
                     lineOf(line.BorderColor, line.BorderStyle, line.BorderWidth, look));
}

void basPrintSheet::draw(PagePainter& painter, const CSquarePrintStyle& square, const Look& look) {
    if (!isShown(square, look)) return;
    const QRectF box = rectOf(square);
    QPainterPath shape;
    if (square.Shape == 1) {
        shape.addEllipse(box);
    } else {
        shape.addRect(box);
    }
    // The range is tested before the cast; a pattern outside it leaves the shape unfilled. The
    // outline is drawn later and lies over the filling.
    if (square.Pattern >= 0 && square.Pattern <= int(Filling::DiagonalCross))
        painter.fill(shape, Fonts::color(square.BorderColor), Filling(square.Pattern));
    if (square.BorderStyle == CSquarePrintStyle::NoOutline) return;
    const LineStyle line = lineOf(square.BorderColor, square.BorderStyle, square.BorderWidth, look);
    if (square.Shape == 1) {
        painter.drawOutline(shape, line);
    } else {
        painter.drawFrame(box, line);
    }
}

void basPrintSheet::draw(PagePainter& painter, const CCirPrintStyle& arc, const Look& look) {
    if (!isShown(arc, look)) return;
    constexpr double toDegrees = 180 / std::numbers::pi;
    const QRectF circle(arc.Left, arc.Top, 2 * arc.rd, 2 * arc.rd);
    // The arc runs counterclockwise from StAn to EdAn, both in radians. From 270 to 90 degrees
    // makes -180, and so 180; equal angles make 0, and so the full circle.
    double way = std::fmod((arc.EdAn - arc.StAn) * toDegrees, 360);
    if (way <= 0) way += 360;
    QPainterPath path;
    path.arcMoveTo(circle, arc.StAn * toDegrees);
    path.arcTo(circle, arc.StAn * toDegrees, way);
    painter.drawOutline(path, lineOf(arc.BorderColor, arc.BorderStyle, arc.BorderWidth, look));
}

void basPrintSheet::DrawLabelPage(PagePainter& painter, const LabelSheet& sheet, const Look& look) {
    const LabelPage page = sheet.DPages.value(0);
    const auto drawAll = [&](const auto& objects) {
        for (const auto& object : objects)
            draw(painter, object, look);
    };
    drawAll(page.Pics);
    drawAll(page.Labels);
    drawAll(page.Datas);
    drawAll(page.Lines);
    drawAll(page.Squares);
    drawAll(page.Cirs);
}

int basPrintSheet::GetPageCount(const LabelData& data) {
    // Halves go to the even number, so 2.5 gives 2. Below 1 or above 32767 it counts as one label;
    // the range is tested before the cast, since a larger double might not fit an int.
    const double count = std::nearbyint(Text::leadingNumber(data.Page));
    return count >= 1 && count <= std::numeric_limits<qint16>::max() ? int(count) : 1;
}
