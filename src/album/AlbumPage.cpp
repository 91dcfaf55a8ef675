/*
 * Turns a page's slots and the boxes of its layout into calls of a PagePainter. draw() goes
 * through the photos with their frames, then the captions, then the small figures, so later parts
 * lie over earlier ones. Photos meet their boxes by order, captions and figures by a PhotoIndex
 * from 1. boxesOf, roomForLetters and captionText give the same geometry without painting. Boxes
 * are in twips, while the slots' widths and distances come in thousandths of a millimetre and are
 * converted here.
 */
#include "AlbumPage.h"

#include "Images.h"
#include "Options.h"
#include "PageLayouts.h"
#include "PagePainter.h"
#include "Paths.h"
#include "Twips.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"
#include "mdlLX6App.h"
#include "mdlLXCommon.h"

#include <QFileInfo>

#include <algorithm>
#include <cmath>

namespace {

// 9000 are 9 mm, about 510 twips.
double fromMicrons(int length) {
    return Twips::fromMm(length / 1000.0);
}

QRectF rectOf(const CPhotoPrintStyle& box) {
    return {QPointF(box.Left, box.Top), QPointF(box.Right, box.Bottom)};
}

// A small figure may lie in the box of its photo's caption, which then has the largest part that is left.
QRectF partBesideFigure(const QRectF& caption, const QRectF& figure) {
    if (!caption.intersects(figure)) return caption;
    const auto larger = [](const QRectF& a, const QRectF& b) {
        return a.width() * a.height() < b.width() * b.height() ? b : a;
    };
    // Four strips of the caption, one on each side of the figure; the largest wins. With a caption
    // of 100 x 40 and a figure over its right 30 and upper 30, left has 70 x 40 = 2800, below 100
    // x 10 = 1000, the others nothing.
    QRectF above = caption, below = caption, left = caption, right = caption;
    // The limits to the caption's own edges keep a strip from growing, or turning inside out,
    // where the figure juts out of the caption.
    above.setBottom(std::max(figure.top(), caption.top()));
    below.setTop(std::min(figure.bottom(), caption.bottom()));
    left.setRight(std::max(figure.left(), caption.left()));
    right.setLeft(std::min(figure.right(), caption.right()));
    return larger(larger(above, below), larger(left, right));
}

// The lines under the lines of a caption, and on below them. Only those on the page: a damaged layout may
// have a box that reaches for kilometres.
void drawRuledLines(PagePainter& painter, const QRectF& box, const QRectF& sheet, const PageText& text,
                    const SlotStyles& styles) {
    const LineStyle line{Fonts::color(unsigned(styles.RuledColor)), styles.RuledWidth / 1000.0,
                         styles.RuledStyle == -1   ? QList<double>()
                         : styles.RuledStyle == -2 ? QList<double>{0.3, 0.6}
                         : styles.RuledStyle == -4 ? QList<double>{1, 1.5}
                                                   : QList<double>{0.5, 0.75}};
    const double left = std::max(box.left(), sheet.left()), right = std::min(box.right(), sheet.right());
    // The extra twip lets a line that falls on the bottom edge of the box still pass y < end.
    const double end = std::min(box.bottom() + 1, sheet.bottom());
    const auto draw = [&](double y) {
        if (left < right && y >= sheet.top() && y < end) painter.drawLine({left, y, right, y}, line);
    };
    // After the loop y is the bottom of the last text line, or the top of the box without text;
    // the empty lines go on from there.
    double y = box.top();
    for (const double bottom : text.lineBottoms())
        draw(y = box.top() + bottom);
    const double pitch = text.linePitch();
    // This also keeps a pitch of 0 from the division and from the endless loop below.
    if (pitch < Twips::fromMm(0.5)) return; // the letters fill the box
    // Skips whole pitches above the sheet: from y = -10100 with a pitch of 500 it adds 20 of them,
    // to -100, and the first line comes at 400. A y already on the sheet stays.
    y += pitch * std::max(0.0, std::floor((sheet.top() - y) / pitch));
    while ((y += pitch) < end)
        draw(y);
}

void drawCaption(PagePainter& painter, const QRectF& box, const QRectF& figure, const QRectF& sheet,
                 const CLayoutPic& slot, int pageNumber) {
    if (painter.onlyCollects()) return;
    const QRectF part = partBesideFigure(box, figure);
    const QRectF room = AlbumPage::roomForLetters(part, slot);
    const PageText text = AlbumPage::captionText(room.size(), slot);
    // Lines come before the letters, which so lie over them, and keep to the part beside the
    // figure; the frame goes round the whole box.
    if (slot.RowInterval >= 1 && slot.RuledStyle != 0) drawRuledLines(painter, part, sheet, text, slot);
    AlbumPage::drawFrame(painter, box, slot.CommentBorderStyle, slot.CommentBorderWidth,
                         slot.CommentBorderColor);
    painter.drawText(text, room.topLeft());
    if (!text.isWhole())
        painter.report(QStringLiteral("%1 ページ目の %2：コメントが枠に収まりません。")
                           .arg(pageNumber)
                           .arg(QFileInfo(slot.PhotoFile).fileName()));
}

} // namespace

PageStyle PageStyle::load() {
    // The values fill PageStyle by position, so their order must follow its fields.
    return {Options::value(Option::StylePhotoAlign), Options::value(Option::StyleCommentPos) == 0,
            Options::isOn(Option::StyleMirror), Options::isOn(Option::StyleMirrorAlign),
            basRegCtrlEx::GetAppSettingLong("Print", "PrintBlankPic", 1) != 0};
}

int PageStyle::alignOn(int pageNumber) const {
    if (!mirrorsEven || !mirrorsAlign || pageNumber % 2 != 0) return photoAlign;
    // Keeps the row and mirrors the column: 0 becomes 2, 3 becomes 5, 4 stays 4.
    return photoAlign / 3 * 3 + 2 - photoAlign % 3;
}

namespace AlbumPage {

CDesignSheet sheetOf(const CLayout2& page, int number, const PageLayouts& layouts, const PageStyle& style) {
    return layouts.GetPageSheet(page.LayoutID, page.LayoutName, number, style.captionsLeft,
                                style.mirrorsEven);
}

QList<SlotBoxes> boxesOf(const CLayout2& page, const CDesignSheet& sheet) {
    // The sheet must have a page, here and in draw(). Slots beyond its boxes keep empty
    // rectangles.
    const CDesignPage& boxes = sheet.DPages.first();
    QList<SlotBoxes> result(page.LayoutPics.size());
    for (qsizetype i = 0; i < std::min(result.size(), boxes.Photos.size()); ++i)
        result[i].photo = rectOf(boxes.Photos[i]);
    // Figures have to be placed before the captions, whose part depends on them. Without a figure
    // file the place stays empty, and the caption keeps its whole box.
    for (const CBeenPrintStyle& box : boxes.Beens)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= result.size() &&
            !page.LayoutPics[box.PhotoIndex - 1].FigureFile.isEmpty())
            result[box.PhotoIndex - 1].figure = rectOf(box);
    for (const CCOMPrintStyle& box : boxes.Coms)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= result.size())
            result[box.PhotoIndex - 1].caption =
                partBesideFigure(rectOf(box), result[box.PhotoIndex - 1].figure);
    return result;
}

QRectF roomForLetters(const QRectF& caption, const SlotStyles& styles) {
    // Letters need a margin only beside lines or a frame: 0.6 mm on the left and 0.3 mm on the
    // right, so 60 mm leave 59.1 mm.
    const bool isBare = styles.RowInterval == 0 && styles.RuledStyle == 0 && styles.CommentBorderStyle == 0;
    return isBare ? caption : caption.adjusted(Twips::fromMm(0.6), 0, -Twips::fromMm(0.3), 0);
}

PageText captionText(const QSizeF& room, const CLayoutPic& slot, const CFont& plainFont) {
    return PageText::rich(slot.CommentRTF, {room.width(), room.height(), fromMicrons(slot.RowInterval)},
                          plainFont);
}

QRectF drawPicture(PagePainter& painter, const QRectF& box, const Picture& picture) {
    const QString file = Paths::resolve(mdlAlbumMain::GetFigurePrintFile(picture.file));
    // Only a file that passes IsInJob is asked for its size. With an empty size nothing is drawn
    // below: the file is reported and the whole box returned.
    const Images::Info info = mdlLXCommon::IsInJob(file) ? Images::info(file) : Images::Info();
    QSizeF size = info.size;
    // An odd number of turns swaps the sides, so that the picture is fitted as it will stand.
    if (picture.quarterTurns & 1) size.transpose();
    // A drawing loses its meaning with its sides or its proportions.
    const int dispMode = Images::isDrawing(info.kind) ? 0 : picture.dispMode;
    QRectF place = box;
    if (dispMode == 0 && !size.isEmpty()) {
        // The column and row of align share out the free space in halves: a square picture in a
        // box of 300 x 200 becomes 200 x 200 and moves right by 0, 50 or 100.
        place.setSize(size.scaled(box.size(), Qt::KeepAspectRatio));
        place.translate((box.width() - place.width()) * (picture.align % 3) / 2,
                        (box.height() - place.height()) * (picture.align / 3) / 2);
    }
    const PictureFit fit = dispMode == 0   ? PictureFit::Whole
                           : dispMode == 1 ? PictureFit::Cut
                                           : PictureFit::Stretched;
    if (size.isEmpty() || !painter.drawPicture(place, file, picture.quarterTurns * 9000, fit))
        painter.report(
            QStringLiteral("%1：写真が見つからないか、読み込めません。").arg(QFileInfo(file).fileName()));
    return place;
}

void drawFrame(PagePainter& painter, const QRectF& rect, int style, int width, int color) {
    if (style > 0) painter.drawFrame(rect, {Fonts::color(unsigned(color)), width / 1000.0});
}

void draw(PagePainter& painter, const CLayout2& page, int number, const CDesignSheet& sheet,
          const PageStyle& style) {
    const CDesignPage& boxes = sheet.DPages.first();
    // The loops below index slots and places up to this count, so neither surplus slots nor
    // surplus boxes are drawn.
    const qsizetype count = std::min(boxes.Photos.size(), page.LayoutPics.size());
    const int align = style.alignOn(number);
    const QList<SlotBoxes> places = boxesOf(page, sheet);
    const QRectF paper(0, 0, sheet.Size.cx, sheet.Size.cy);

    for (qsizetype i = 0; i < count; ++i) {
        const CLayoutPic& slot = page.LayoutPics[i];
        Picture picture{slot.PhotoFile, slot.Rotate, slot.DispMode, align};
        if (slot.isBlank()) picture = {mdlLX6App::GetAppPath() + "/Space.jpg", 0, slot.DispMode, align};
        QRectF place = rectOf(boxes.Photos[i]);
        // A blank slot that isn't printed still gets its frame, round the whole box; otherwise the
        // frame fits the picture as placed.
        if (!slot.isBlank() || style.printsBlank) place = drawPicture(painter, place, picture);
        drawFrame(painter, place, slot.BorderStyle, slot.BorderWidth, slot.BorderColor);
    }
    // The whole box is passed, not the caption's place from boxesOf, because the frame needs it.
    for (const CCOMPrintStyle& box : boxes.Coms)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= count)
            drawCaption(painter, rectOf(box), places[box.PhotoIndex - 1].figure, paper,
                        page.LayoutPics[box.PhotoIndex - 1], number);
    for (const CBeenPrintStyle& box : boxes.Beens) {
        if (box.PhotoIndex < 1 || box.PhotoIndex > count) continue;
        const CLayoutPic& slot = page.LayoutPics[box.PhotoIndex - 1];
        if (slot.FigureFile.isEmpty()) continue;
        // Figures have the defaults of Picture: whole, unturned, at the upper left. Their frame
        // follows the box, not the picture.
        drawPicture(painter, rectOf(box), {slot.FigureFile});
        drawFrame(painter, rectOf(box), slot.FigureBorderStyle, slot.FigureBorderWidth,
                  slot.FigureBorderColor);
    }
}

} // namespace AlbumPage
