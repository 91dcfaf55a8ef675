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

namespace {

double fromMicrons(int length) {
    return Twips::fromMm(length / 1000.0);
}

QRectF rectOf(const CPhotoPrintStyle& box) {
    return QRectF(box.Left, box.Top, box.Width(), box.Height());
}

// The lines under the lines of a caption: the first one stands a pitch below the top.
void drawRuledLines(PagePainter& painter, const QRectF& box, const SlotStyles& styles) {
    const LineStyle line{Fonts::color(unsigned(styles.RuledColor)), styles.RuledWidth / 1000.0,
                         styles.RuledStyle == -1   ? QList<double>()
                         : styles.RuledStyle == -2 ? QList<double>{0.3, 0.6}
                         : styles.RuledStyle == -4 ? QList<double>{1, 1.5}
                                                   : QList<double>{0.5, 0.75}};
    const double pitch = fromMicrons(styles.RowInterval);
    for (double y = box.top() + pitch; y < box.bottom() + 1; y += pitch)
        painter.drawLine({box.left(), y, box.right(), y}, line);
}

void drawCaption(PagePainter& painter, const QRectF& box, const CLayoutPic& slot) {
    if (slot.RowInterval >= 1 && slot.RuledStyle != 0) drawRuledLines(painter, box, slot);
    AlbumPage::drawFrame(painter, box, slot.CommentBorderStyle, slot.CommentBorderWidth,
                         slot.CommentBorderColor);
    if (!painter.drawCaption(AlbumPage::roomForLetters(box, slot), slot.CommentRTF,
                             fromMicrons(slot.RowInterval)))
        painter.report(
            QStringLiteral("%1：説明文が枠に収まりません。").arg(QFileInfo(slot.PhotoFile).fileName()));
}

} // namespace

PageStyle PageStyle::load() {
    return {Options::value(Option::StylePhotoAlign), Options::value(Option::StyleCommentPos) == 0,
            Options::isOn(Option::StyleMirror), Options::isOn(Option::StyleMirrorAlign),
            basRegCtrlEx::GetAppSettingLong("Print", "PrintBlankPic", 1) != 0};
}

int PageStyle::alignOn(int pageNumber) const {
    if (!mirrorsEven || !mirrorsAlign || pageNumber % 2 != 0) return photoAlign;
    return photoAlign / 3 * 3 + 2 - photoAlign % 3;
}

namespace AlbumPage {

CDesignSheet sheetOf(const CLayout2& page, int number, const PageLayouts& layouts, const PageStyle& style) {
    return layouts.GetPageSheet(page.LayoutID, page.LayoutName, number, style.captionsLeft,
                                style.mirrorsEven);
}

QList<SlotBoxes> boxesOf(const CLayout2& page, const CDesignSheet& sheet) {
    const CDesignPage& boxes = sheet.DPages.first();
    QList<SlotBoxes> result(page.LayoutPics.size());
    for (qsizetype i = 0; i < std::min(result.size(), boxes.Photos.size()); ++i)
        result[i].photo = rectOf(boxes.Photos[i]);
    for (const CCOMPrintStyle& box : boxes.Coms)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= result.size())
            result[box.PhotoIndex - 1].caption = rectOf(box);
    for (const CBeenPrintStyle& box : boxes.Beens)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= result.size() &&
            !page.LayoutPics[box.PhotoIndex - 1].FigureFile.isEmpty())
            result[box.PhotoIndex - 1].figure = rectOf(box);
    return result;
}

QRectF roomForLetters(const QRectF& captionBox, const SlotStyles& styles) {
    const bool isBare = styles.RowInterval == 0 && styles.RuledStyle == 0 && styles.CommentBorderStyle == 0;
    return isBare ? captionBox : captionBox.adjusted(Twips::fromMm(0.6), 0, -Twips::fromMm(0.3), 0);
}

QRectF drawPicture(PagePainter& painter, const QRectF& box, const Picture& picture) {
    const QString file = Paths::resolve(mdlAlbumMain::GetFigurePrintFile(picture.file));
    QSizeF size = mdlLXCommon::IsInJob(file) ? Images::info(file).size : QSize();
    if (picture.quarterTurns & 1) size.transpose();
    QRectF place = box;
    if (picture.dispMode == 0 && !size.isEmpty()) {
        place.setSize(size.scaled(box.size(), Qt::KeepAspectRatio));
        place.translate((box.width() - place.width()) * (picture.align % 3) / 2,
                        (box.height() - place.height()) * (picture.align / 3) / 2);
    }
    const PictureFit fit = picture.dispMode == 0   ? PictureFit::Whole
                           : picture.dispMode == 1 ? PictureFit::Cut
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
    const qsizetype count = std::min(boxes.Photos.size(), page.LayoutPics.size());
    const int align = style.alignOn(number);

    for (qsizetype i = 0; i < count; ++i) {
        const CLayoutPic& slot = page.LayoutPics[i];
        Picture picture{slot.PhotoFile, slot.Rotate, slot.DispMode, align};
        if (slot.isBlank()) picture = {mdlLX6App::GetAppPath() + "/Space.jpg", 0, slot.DispMode, align};
        QRectF place = rectOf(boxes.Photos[i]);
        if (!slot.isBlank() || style.printsBlank) place = drawPicture(painter, place, picture);
        drawFrame(painter, place, slot.BorderStyle, slot.BorderWidth, slot.BorderColor);
    }
    for (const CCOMPrintStyle& box : boxes.Coms)
        if (box.PhotoIndex >= 1 && box.PhotoIndex <= count)
            drawCaption(painter, rectOf(box), page.LayoutPics[box.PhotoIndex - 1]);
    for (const CBeenPrintStyle& box : boxes.Beens) {
        if (box.PhotoIndex < 1 || box.PhotoIndex > count) continue;
        const CLayoutPic& slot = page.LayoutPics[box.PhotoIndex - 1];
        if (slot.FigureFile.isEmpty()) continue;
        drawPicture(painter, rectOf(box), {slot.FigureFile});
        drawFrame(painter, rectOf(box), slot.FigureBorderStyle, slot.FigureBorderWidth,
                  slot.FigureBorderColor);
    }
}

} // namespace AlbumPage
