/*
 * Draws the first page of a layout to scale, fitted into the widget. The setters only keep the
 * sheet and ask for a repaint.
 */
#include "LayoutPicture.h"

#include <QPainter>

void LayoutPicture::setSheet(const CDesignSheet& sheet) {
    m_sheet = sheet;
    update();
}

void LayoutPicture::clear() {
    // Without pages paintEvent() draws nothing, so the rest of the sheet may stay.
    m_sheet.DPages.clear();
    update();
}

void LayoutPicture::paintEvent(QPaintEvent*) {
    // The width is a divisor below, so empty paper must stop here.
    if (m_sheet.DPages.isEmpty() || m_sheet.Size.cx <= 0 || m_sheet.Size.cy <= 0) return;
    // In a widget of 170 x 170, paper of 210 x 297 is fitted into 166 x 166: about 117 wide, scale
    // 0.56.
    const QSizeF paper =
        QSizeF(m_sheet.Size.cx, m_sheet.Size.cy).scaled(size() - QSize(4, 4), Qt::KeepAspectRatio);
    const double scale = paper.width() / m_sheet.Size.cx;
    const QRectF place(QPointF((width() - paper.width()) / 2, 1), paper);
    const auto placeOf = [&](const CPhotoPrintStyle& box) {
        return QRectF(place.topLeft() + QPointF(box.Left, box.Top) * scale,
                      QSizeF(box.Width(), box.Height()) * scale);
    };

    QPainter painter(this);
    painter.setPen(palette().color(QPalette::Mid));
    painter.setBrush(Qt::white);
    painter.drawRect(place);
    const CDesignPage& page = m_sheet.DPages.first();
    painter.setBrush(QColor(150, 185, 215));
    for (const CPhotoPrintStyle& box : page.Photos)
        painter.drawRect(placeOf(box));
    painter.setBrush(QColor(225, 235, 210));
    for (const CBeenPrintStyle& box : page.Beens)
        painter.drawRect(placeOf(box));
    painter.setBrush(Qt::NoBrush);
    for (const CCOMPrintStyle& box : page.Coms) {
        const QRectF lines = placeOf(box);
        painter.drawRect(lines);
        // A box 20 pixels high gets lines at 5, 10 and 15.
        for (double y = lines.top() + 5; y < lines.bottom() - 2; y += 5)
            painter.drawLine(QPointF(lines.left() + 3, y), QPointF(lines.right() - 3, y));
    }
}
