/*
 * Places each letter of a text by itself, from the top down and from the right column to the left.
 * All letters get the same cell, as high as the font's size and as wide as the widest letter. What
 * would lie wholly above or below the box is left out, and the room needed is returned.
 */
#include "VerticalText.h"

#include "Letters.h"
#include "PagePainter.h"
#include "Twips.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double tolerance = 1; // twips, of heights that add up

QString upright(QString text) {
    for (const QChar lineEnd : {u'\t', u'\n', u'\r'})
        text.remove(lineEnd);
    return text.replace(u'ー', u'｜'); // it runs along the column
}

} // namespace

QSizeF VerticalText::draw(PagePainter& painter, const QRectF& box) const {
    const std::vector<PageText> letters = lettersOf(upright(text), font);
    const int count = int(letters.size());
    if (count == 0) return {};
    const double height = font.Size * Twips::PerPoint;
    double width = 0;
    for (const PageText& letter : letters)
        width = std::max(width, letter.size().width());

    const int side = align % 3, row = align / 3;
    const double room = box.height() + tolerance;
    // With letters 280 high, a box of 840 takes int(841 / 280) = 3 to a column; the tolerance
    // keeps a rounding error from costing one.
    const int perColumn = wraps && !isEven ? int(room / height) : count;
    // Not even one letter fits: nothing is drawn, and the division below is kept from zero.
    if (perColumn == 0) return {width, height};
    const int columns = (count + perColumn - 1) / perColumn;
    const double left = box.left() + (box.width() - columns * width) * side / 2;

    for (int i = 0; i < count; ++i) {
        const int column = i / perColumn, place = i % perColumn;
        const int inColumn = std::min(perColumn, count - column * perColumn);
        const double rest = box.height() - inColumn * height;
        double top = box.top() + place * height;
        if (isEven) {
            top =
                count == 1 ? box.top() + rest / 2 : box.top() + place * (box.height() - height) / (count - 1);
        } else if (row == 1 && rest < -tolerance) {
            // The middle of what is too long, beginning with a whole letter.
            const int first = int(std::nearbyint((count - std::floor(room / height)) / 2));
            if (i < first) continue;
            top -= first * height;
        } else {
            // In the bottom row a negative rest moves the text up, so that its end stays in the
            // box.
            top += rest * row / 2;
        }
        if (top > box.bottom() - tolerance || top + height < box.top() + tolerance) continue;
        const PageText& letter = letters[size_t(i)];
        const double x = left + (columns - 1 - column) * width + (width - letter.size().width()) / 2;
        painter.drawText(letter, {x, top});
    }
    return {columns * width, std::min(count, perColumn) * height};
}
