// Text written downwards, in columns from right to left.
#pragma once

#include "CFont.h"

#include <QRectF>
#include <QString>

class PagePainter;

struct VerticalText {
    QString text;
    CFont font;
    int align = 0;       // three rows of left, centre and right, from above
    bool wraps = false;  // else it is one column, whatever its length
    bool isEven = false; // one column, its letters spread over the box

    // Letters are as high as the font's size. Answers how much room they need.
    QSizeF draw(PagePainter& painter, const QRectF& box) const;
};
