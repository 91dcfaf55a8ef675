// Draws the page of an album, on a screen and on paper alike.
#pragma once

#include "CDesignSheets.h"
#include "CLayouts2.h"
#include "PageText.h"

#include <QRectF>

class PagePainter;
class PageLayouts;

// How the user wants the pages of albums.
struct PageStyle {
    int photoAlign = 0;       // of a photo in its box: 0 upper left, 1 upper centre ... 8 lower right
    bool captionsLeft = true; // where built-in layouts have them
    bool mirrorsEven = false; // even pages are the other way round
    bool mirrorsAlign = true; // with them the place of photos in their boxes
    bool printsBlank = true;  // blank slots show a picture

    static PageStyle load();
    int alignOn(int pageNumber) const;
    bool operator==(const PageStyle&) const = default;
};

namespace AlbumPage {

// The boxes of the page with this number, from 1.
CDesignSheet sheetOf(const CLayout2& page, int number, const PageLayouts& layouts, const PageStyle& style);

// Where the parts of the page's slots lie, in twips; empty where a slot has none. A caption leaves its small
// figure free.
struct SlotBoxes {
    QRectF photo, caption, figure;
};
QList<SlotBoxes> boxesOf(const CLayout2& page, const CDesignSheet& sheet);
// The part of a caption's place in which its letters stand, and the letters as they stand there.
QRectF roomForLetters(const QRectF& caption, const SlotStyles& styles);
PageText captionText(const QSizeF& room, const CLayoutPic& slot, const CFont& plainFont = {});

// From the painter's own corner. What can't be drawn as it should is reported there, and the page goes on.
void draw(PagePainter& painter, const CLayout2& page, int number, const CDesignSheet& sheet,
          const PageStyle& style);

struct Picture {
    QString file;
    int quarterTurns = 0;
    int dispMode = 0; // as in SlotStyles
    int align = 0;    // as in PageStyle
};
// Returns the place that the picture takes; the whole box when it can't be read.
QRectF drawPicture(PagePainter& painter, const QRectF& box, const Picture& picture);

// A frame in thousandths of a millimetre, with a colour of the settings; none for style 0.
void drawFrame(PagePainter& painter, const QRectF& rect, int style, int width, int color);

} // namespace AlbumPage
