/*
 * Paints the style's paper, scaled to nine tenths of the widget and centred, then fills its grid
 * with cells that hold a grey block for the photo and three lines for the caption.
 */
#include "SheetSample.h"

#include <QPainter>

void SheetSample::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    const QSizeF paper = m_style.paper.size();
    const QSizeF shown = paper.scaled(QSizeF(size()) * 0.9, Qt::KeepAspectRatio);
    QRectF sheet({}, shown);
    sheet.moveCenter(QRectF(rect()).center());
    painter.fillRect(sheet, Qt::white);
    painter.setPen(palette().color(QPalette::Mid));
    painter.drawRect(sheet);

    // Pixels per millimetre. A4 upright in a 200 x 230 widget is fitted into 180 x 207, so the
    // height decides: 207 / 297 is about 0.70.
    const double scale = shown.width() / paper.width();
    const QPointF corner = sheet.topLeft() + QPointF(m_style.marginLeft, m_style.marginTop) * scale;
    const QSizeF cell = m_style.cellSize() * scale;
    for (int column = 0; column < m_style.columns; ++column)
        for (int row = 0; row < m_style.rows; ++row) {
            const QRectF place(corner + QPointF(column * cell.width(), row * cell.height()), cell);
            // Takes fractions of a cell, so the same figures serve for cells of whatever size.
            const auto at = [&](double x, double y) {
                return place.topLeft() + QPointF(x * cell.width(), y * cell.height());
            };
            painter.fillRect(QRectF(at(0.1, 0.1), at(0.9, 0.5)), QColor(224, 224, 224));
            painter.setPen(QPen(QColor(192, 192, 192), m_style.rows < 4 ? 2 : 1));
            for (int line = 0; line < 3; ++line)
                painter.drawLine(at(0.1, 0.6 + 0.1 * line), at(0.9 - 0.1 * line, 0.6 + 0.1 * line));
            painter.setPen(Qt::black);
            painter.drawRect(place);
        }
}
