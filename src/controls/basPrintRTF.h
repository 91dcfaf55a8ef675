// Draws a whole text with its fonts into a rectangle, or only measures it there.
#pragma once

#include <QColor>
#include <QRectF>

class QPainter;
class QTextDocument;

namespace basPrintRTF {

// The height that the text takes at the rectangle's width. Without a painter nothing is drawn. Letters
// without a colour of their own get the given one.
double PrintRichText(QPainter* painter, const QRectF& place, QTextDocument& text, const QColor& color = {});

} // namespace basPrintRTF
