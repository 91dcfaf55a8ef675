/*
 * Places the boxes for one to four photos on a sheet, either from tables drawn for A4 or by
 * formulas from the sheet's own size. Both ways go through place(), which builds the first page
 * anew and asks a function for the frames of each photo. CreateNewSheet chooses the way by a
 * setting, while BuiltInSheets uses the tables alone. A sheet must have its size and a first page
 * before a layout is applied.
 */
#include "basInitializeDesign.h"

#include "Text.h"
#include "basGetPaperSize.h"
#include "basRegCtrlEx.h"

#include <algorithm>

using Box = CPhotoPrintStyle;

namespace {

struct Frames {
    Box photo, comment, figure;
};

// On A4, by the number of photos: across for one and four, upright for two and three.
constexpr Frames captionsLeft[4][4] = {
    {{{1843, 1418, 15451, 6238}, {1843, 6520, 7797, 10489}, {8080, 7937, 11482, 10489}}},
    {{{3572, 936, 10603, 7967}, {1077, 936, 3345, 7967}, {1077, 6266, 3345, 7967}},
     {{3572, 8874, 10603, 15905}, {1077, 8874, 3345, 15905}, {1077, 14204, 3345, 15905}}},
    {{{3572, 936, 10603, 5699}, {1077, 936, 3345, 5699}, {1077, 3998, 3345, 5699}},
     {{3572, 6039, 10603, 10802}, {1077, 6039, 3345, 10802}, {1077, 9101, 3345, 10802}},
     {{3572, 11142, 10603, 15905}, {1077, 11142, 3345, 15905}, {1077, 14204, 3345, 15905}}},
    {{{2495, 1361, 8165, 5387}, {737, 1361, 2325, 5387}, {737, 4196, 2325, 5387}},
     {{2495, 6520, 8165, 10546}, {737, 6520, 2325, 10546}, {737, 9355, 2325, 10546}},
     {{10206, 1361, 15876, 5387}, {8448, 1361, 10036, 5387}, {8448, 4196, 10036, 5387}},
     {{10206, 6520, 15876, 10546}, {8448, 6520, 10036, 10546}, {8448, 9355, 10036, 10546}}},
};
// The first index is the number of photos less one, the second the place of the photo. Shorter
// rows are filled up with zeros, which place() doesn't reach. For two photos this is the mirror
// image of the other table; for one, the photo stays and only caption and figure move.
constexpr Frames captionsRight[4][4] = {
    {{{1843, 1418, 15451, 6238}, {9497, 6520, 15451, 10489}, {5812, 7937, 9214, 10489}}},
    {{{1304, 936, 8335, 7967}, {8562, 936, 10830, 7967}, {8562, 6266, 10830, 7967}},
     {{1304, 8874, 8335, 15905}, {8562, 8874, 10830, 15905}, {8562, 14204, 10830, 15905}}},
    {{{1304, 936, 8335, 5699}, {8562, 936, 10830, 5699}, {8562, 3998, 10830, 5699}},
     {{1304, 6039, 8335, 10802}, {8562, 6039, 10830, 10802}, {8562, 9100, 10830, 10801}},
     {{1304, 11142, 8335, 15905}, {8562, 11142, 10830, 15905}, {8562, 14204, 10830, 15905}}},
    {{{964, 1361, 6634, 5387}, {6804, 1361, 8392, 5387}, {6804, 4196, 8392, 5387}},
     {{964, 6520, 6634, 10546}, {6804, 6520, 8392, 10546}, {6804, 9355, 8392, 10546}},
     {{8675, 1361, 14345, 5387}, {14515, 1361, 16103, 5387}, {14515, 4196, 16103, 5387}},
     {{8675, 6520, 14345, 10546}, {14515, 6520, 16103, 10546}, {14515, 9355, 16103, 10546}}},
};

constexpr CSize upright{11907, 16840};
constexpr CSize across{16840, 11907};

Box scaled(const Box& box, double scale) {
    // Each edge is rounded by itself, so edges that coincide in the table still do afterwards.
    const auto edge = [scale](int value) { return Text::roundToLong(value * scale); };
    return {edge(box.Left), edge(box.Top), edge(box.Right), edge(box.Bottom)};
}

CDesignPage pageFor(int photos) {
    CDesignPage page;
    for (int number = 1; number <= photos; ++number) {
        page.Photos.append(Box());
        page.Coms.append(CCOMPrintStyle{{}, number});
        page.Beens.append(CBeenPrintStyle{{}, number});
    }
    return page;
}

// A length of a formula, with the rounding of the file.
struct Length {
    int twips;
    // Not explicit, so that box() rounds each argument before it adds them: left 10.4 and width
    // 10.4 end at 20, not at 21.
    Length(double value) : twips(Text::roundToLong(value)) {}
};

Box box(Length left, Length top, Length width, Length height) {
    return {left.twips, top.twips, left.twips + width.twips, top.twips + height.twips};
}

// The formulas. Their lengths are whole millimetres, of 56.7 twips.
constexpr double mm(int count) {
    return count * 567 / 10.0;
}

Frames single(double width, double height) {
    const double top = Length(height / 2 - mm(28)).twips;
    const double photoHeight = Length(height / 2 - mm(60)).twips;
    const double captionWidth = Length(width / 2 - mm(60)).twips;
    // The caption lies below the photo, so no side is needed here. The figure has half the
    // caption's width and height and starts half-way down it, so that both end at about the same
    // height.
    return {box(mm(30), mm(30), width - mm(60), photoHeight), box(mm(30), top, captionWidth, photoHeight),
            box(width / 2 - mm(28), top + (height / 2 - mm(60)) / 2, captionWidth / 2, photoHeight / 2)};
}

// Two or three, one below the other.
Frames stacked(double width, double height, int photos, int place, bool right) {
    // On a sheet 16840 high a third is about 4668, and three photos start at 1701, 6369 and 11038.
    // Two photos are no taller than three would be; the second starts 10 mm below the middle.
    const double third = (height - mm(50)) / 3;
    const double top = photos == 3 || place == 0 ? mm(30) + place * third : height / 2 + mm(10);
    const double figureTop = photos == 3 ? Length(mm(30) + third * 2 / 3 - mm(10)).twips + place * third
                                         : top + third * 2 / 3 - mm(10);
    // Photo and caption stay 2 mm apart on either side, whatever the width, so these formulas must
    // change together.
    const double photoLeft = right ? mm(30) : width / 2 - mm(38);
    const double captionLeft = right ? mm(30) + (width - mm(50)) * 2 / 3 + mm(22) : mm(30);
    const double captionWidth = width / 2 - mm(70);
    return {box(photoLeft, top, (width - mm(50)) * 2 / 3 + mm(20), third - mm(10)),
            box(captionLeft, top, captionWidth, third * 2 / 3 - mm(15)),
            box(captionLeft, figureTop, captionWidth, third / 3)};
}

// Four, two columns of two.
Frames quartered(double width, double height, int place, bool right) {
    // Places go down the columns: 0 and 1 at the left, 2 and 3 at the right, the even ones on top.
    const bool secondColumn = place >= 2;
    const double top = place % 2 == 0 ? mm(30) : Length(height / 2 + mm(10)).twips;
    const double photoLeft = secondColumn ? width / 2 + mm(right ? 10 : 30) : mm(right ? 30 : 50);
    const double captionLeft = right
                                   ? (secondColumn ? width - mm(38) : mm(30) + (width - mm(60)) / 2 - mm(18))
                                   : (secondColumn ? width / 2 + mm(10) : mm(30));
    const double freeHeight = (height - mm(60)) / 2 - mm(20);
    const double photoHeight = Length(freeHeight).twips;
    // Caption and figure share the height of the photo: two thirds less 2 mm, then a gap of 1 mm,
    // then the figure down to the photo's lower edge.
    const double captionHeight = Length(photoHeight * 2 / 3 - mm(2)).twips;
    return {box(photoLeft, top, (width - mm(60)) / 2 - mm(20), photoHeight),
            box(captionLeft, top, mm(18), captionHeight),
            box(captionLeft, top + freeHeight * 2 / 3 - mm(1), mm(18), captionHeight / 2 + mm(2))};
}

void place(CDesignSheet& sheet, int photos, auto framesAt) {
    CDesignPage& page = sheet.DPages.first();
    page = pageFor(photos);
    // Beyond four the page keeps its boxes without a size. framesAt mustn't be asked then, as the
    // tables end at four.
    if (photos > 4) return;
    for (int i = 0; i < photos; ++i) {
        const Frames frames = framesAt(i);
        page.Photos[i] = frames.photo;
        // Assigning through Box sets the edges alone, so the PhotoIndex from pageFor survives.
        static_cast<Box&>(page.Coms[i]) = frames.comment;
        static_cast<Box&>(page.Beens[i]) = frames.figure;
    }
}

} // namespace

void basInitializeDesign::ApplyStandardLayout(CDesignSheet& sheet, int photos, Captions side) {
    const CSize reference = photos == 1 || photos == 4 ? across : upright;
    // The smaller ratio makes the frames fit both ways. Upright A5, 8392 × 11907, has 0.705 by
    // width and 0.707 by height, so a left edge of 1304 becomes 919.
    const double scale = std::min(double(sheet.Size.cy) / reference.cy, double(sheet.Size.cx) / reference.cx);
    const auto& table = side == Captions::Left ? captionsLeft : captionsRight;
    place(sheet, photos, [&](int i) {
        const Frames& frames = table[photos - 1][i];
        return Frames{scaled(frames.photo, scale), scaled(frames.comment, scale),
                      scaled(frames.figure, scale)};
    });
}

void basInitializeDesign::ApplyComputedLayout(CDesignSheet& sheet, int photos, Captions side) {
    const double width = sheet.Size.cx;
    const double height = sheet.Size.cy;
    const bool right = side == Captions::Right;
    place(sheet, photos, [&](int i) {
        if (photos == 1) return single(width, height);
        if (photos == 4) return quartered(width, height, i, right);
        return stacked(width, height, photos, i, right);
    });
}

CDesignSheet basInitializeDesign::CreateNewSheet(const CDesignSheets& others, const QString& name, int sizeNo,
                                                 int orientation, int photos, Captions side) {
    CDesignSheet sheet{others.CreateName(), name, sizeNo, orientation,
                       basGetPaperSize::GetPaperSize(sizeNo, orientation)};
    const QString style = basRegCtrlEx::GetAppSettingText("Design", "DefaultStyle", "1");
    // 0 chooses the formulas, any other number the tables. Without the setting it is 1.
    if (Text::leadingNumber(style) != 0) {
        ApplyStandardLayout(sheet, photos, side);
    } else {
        ApplyComputedLayout(sheet, photos, side);
    }
    return sheet;
}

CDesignSheets basInitializeDesign::BuiltInSheets() {
    CDesignSheets sheets;
    for (int photos = 1; photos <= 4; ++photos) {
        const int orientation = photos == 1 || photos == 4 ? 1 : 0;
        CDesignSheet sheet{QString::number(photos), QStringLiteral("%1 枚帳票").arg(photos), 9, orientation,
                           basGetPaperSize::GetPaperSize(9, orientation)};
        // At the right, because PageLayouts mirrors built-in sheets for captions at the left.
        ApplyStandardLayout(sheet, photos, Captions::Right);
        sheets.append(sheet);
    }
    return sheets;
}
