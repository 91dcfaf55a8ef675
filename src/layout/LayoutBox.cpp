/*
 * Turns the stored boxes of a page into canvas objects and back, and paints them as coloured boxes
 * in the editor or with sample pictures. objects() tags each box with its kind, and withObjects()
 * sorts by that tag into the three lists of the page. Photos share the record of captions while
 * they are on the canvas, although their PhotoIndex means nothing. For captions and figures it
 * names their photo, and renumbered() keeps it right when photos change their order.
 */
#include "LayoutBox.h"

#include "PagePainter.h"

#include <QPainter>

#include <algorithm>

static constexpr double MarginDepth = 1701; // 30 mm

static constexpr struct Look {
    LayoutBox::Kind kind;
    const char* caption;
    QColor color;
    const char* sampleCaption;
} looks[] = {
    {LayoutBox::Photo, "写真", QColor(255, 255, 192), "サンプル写真"},
    {LayoutBox::Comment, "コメント", QColor(255, 192, 128), "この印刷はサンプルです"},
    {LayoutBox::Figure, "豆図", QColor(192, 255, 255), "サンプル図"},
};

// kind must have an entry in looks, as the result of the search is dereferenced without a
// comparison with the end. A new Kind needs its entry first.
static const Look& lookOf(int kind) {
    return *std::ranges::find(looks, kind, &Look::kind);
}

static QRectF rectOf(const CPhotoPrintStyle& box) {
    return {QPointF(box.Left, box.Top), QPointF(box.Right, box.Bottom)};
}

static void drawCaption(PagePainter& painter, const QRectF& place, const QString& text, double points = 14) {
    CFont font;
    font.Size = points;
    painter.drawText(place, text, font, Qt::AlignCenter, true);
}

QRectF LayoutBox::bounds() const {
    return rectOf(m_box);
}

void LayoutBox::setBounds(const QRectF& bounds) {
    static_cast<CPhotoPrintStyle&>(m_box) = {qRound(bounds.left()), qRound(bounds.top()),
                                             qRound(bounds.right()), qRound(bounds.bottom())};
}

// Captions and figures stay with their photos.
void LayoutBox::renumbered(int kind, int from, int to) {
    if (kind != Photo) return;
    int& photo = m_box.PhotoIndex;
    // A photo moved from 2 to 5 takes its captions along, and those of 3, 4 and 5 move down to 2,
    // 3 and 4. From 5 to 2, those of 2, 3 and 4 move up.
    if (photo == from) {
        photo = to;
    } else if (from < photo && photo <= to) {
        --photo;
    } else if (to <= photo && photo < from) {
        ++photo;
    }
}

void LayoutBox::draw(PagePainter& painter, int number) const {
    const Look& look = lookOf(m_kind);
    // What lies below a box shines through.
    painter.painter().setCompositionMode(QPainter::CompositionMode_Multiply);
    painter.fill(bounds(), look.color);
    // Otherwise the frame and the caption would be blended with the colours below them too.
    painter.painter().setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter.drawFrame(bounds(), {Qt::blue});
    drawCaption(painter, bounds(), QString::fromUtf8(look.caption) + QString::number(number));
}

QList<std::shared_ptr<DesignObject>> LayoutPage::objects(const CDesignPage& page) {
    QList<std::shared_ptr<DesignObject>> objects;
    for (const CPhotoPrintStyle& box : page.Photos)
        objects.append(std::make_shared<LayoutBox>(LayoutBox::Photo, CCOMPrintStyle{box}));
    for (const CCOMPrintStyle& box : page.Coms)
        objects.append(std::make_shared<LayoutBox>(LayoutBox::Comment, box));
    for (const CBeenPrintStyle& box : page.Beens)
        objects.append(std::make_shared<LayoutBox>(LayoutBox::Figure, box));
    return objects;
}

CDesignPage LayoutPage::withObjects(CDesignPage page, const QList<std::shared_ptr<DesignObject>>& objects) {
    // The order within a kind is kept, but not the order between kinds: objects() puts photos
    // first, then comments, then figures.
    page.Photos.clear();
    page.Coms.clear();
    page.Beens.clear();
    for (const auto& object : objects) {
        const auto& box = static_cast<const LayoutBox&>(*object).box();
        switch (object->kind()) {
        case LayoutBox::Photo:
            // Only the edges are stored for a photo; its PhotoIndex is dropped here.
            page.Photos.append(box);
            break;
        case LayoutBox::Comment:
            page.Coms.append(box);
            break;
        case LayoutBox::Figure:
            page.Beens.append(box);
            break;
        }
    }
    return page;
}

void LayoutPage::drawMargins(PagePainter& painter, const QSizeF& sheet) {
    drawCaption(painter, {0, 0, sheet.width(), MarginDepth}, QStringLiteral("ヘッダー部"), 12);
    drawCaption(painter, {0, sheet.height() - MarginDepth, sheet.width(), MarginDepth},
                QStringLiteral("フッター部"), 12);
}

void LayoutPage::drawSample(PagePainter& painter, const CDesignSheet& sheet, int page,
                            const Samples& samples) {
    drawMargins(painter, QSizeF(sheet.Size.cx, sheet.Size.cy));
    // Pages count from 1. For a page that isn't there value() gives an empty one, and just the
    // margins are drawn.
    for (const auto& object : objects(sheet.DPages.value(page - 1))) {
        const QRectF place = object->bounds();
        LineStyle line;
        if (object->kind() != LayoutBox::Comment) {
            painter.drawPicture(place, object->kind() == LayoutBox::Photo ? samples.photo : samples.figure);
            line.dashes = {0.5, 0.5};
        }
        painter.drawFrame(place, line);
        drawCaption(painter, place, QString::fromUtf8(lookOf(object->kind()).sampleCaption));
    }
}
