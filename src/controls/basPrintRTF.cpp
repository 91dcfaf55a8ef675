#include "basPrintRTF.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QTextDocument>

double basPrintRTF::PrintRichText(QPainter* painter, const QRectF& place, QTextDocument& text,
                                  const QColor& color) {
    text.setTextWidth(place.width());
    if (painter) {
        QAbstractTextDocumentLayout::PaintContext context;
        if (color.isValid()) context.palette.setColor(QPalette::Text, color);
        painter->save();
        painter->translate(place.topLeft());
        text.documentLayout()->draw(painter, context);
        painter->restore();
    }
    return text.size().height();
}
