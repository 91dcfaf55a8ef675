/*
 * Paints a scaled cell with its photo, comment lines and blanks, and lays a tint over the parts
 * that belong to the marked length. Both setters ask for a repaint, and paintEvent() works
 * everything out anew from the members.
 */
#include "CellSample.h"

#include <QPainter>

void CellSample::paintEvent(QPaintEvent*) {
    // Before setCell() there is no size, and the scale below would divide by zero.
    if (m_size.isEmpty()) return;
    // A tenth of the widget stays free. A cell of 80 x 115 in a widget of 160 x 230 gets 144 x
    // 207, which is a scale of 1.8.
    const QSizeF shown = m_size.scaled(QSizeF(size()) * 0.9, Qt::KeepAspectRatio);
    QPainter painter(this);
    painter.translate((width() - shown.width()) / 2, (height() - shown.height()) / 2);
    painter.scale(shown.width() / m_size.width(), shown.height() / m_size.height()); // millimetres

    const QRectF cell({}, m_size);
    const QSizeF blank(m_cell.blankWidth, m_cell.blankHeight);
    const QRectF photo(blank.width(), blank.height(), m_cell.photoWidth, m_cell.photoHeight);
    const QRectF comment(photo.left(), photo.bottom() + blank.height(), photo.width(), m_cell.commentHeight);
    painter.fillRect(cell, Qt::white);
    painter.fillRect(photo, QColor(224, 224, 224));
    // A pen of width 0 stays one pixel wide at any scale.
    painter.setPen(QPen(QColor(192, 192, 192), 0));
    for (int line = 1; line <= 3; ++line) {
        const double y = comment.top() + comment.height() * line / 4;
        painter.drawLine(QPointF(comment.left(), y), QPointF(comment.right(), y));
    }
    painter.setPen(QPen(Qt::black, 0));
    painter.drawRect(cell);

    const auto across = [&](double top, double height) { return QRectF(0, top, cell.width(), height); };
    const auto down = [&](double left, double width) { return QRectF(left, 0, width, cell.height()); };
    // One length can stand in several places: blankWidth marks two strips, blankHeight three. With
    // no length marked the list stays empty and nothing is tinted.
    QList<QRectF> marked;
    if (m_marked == &ThumbnailCell::photoWidth)
        marked = {down(photo.left(), photo.width())};
    else if (m_marked == &ThumbnailCell::photoHeight)
        marked = {across(photo.top(), photo.height())};
    else if (m_marked == &ThumbnailCell::commentHeight)
        marked = {across(comment.top(), comment.height())};
    else if (m_marked == &ThumbnailCell::blankWidth)
        marked = {down(0, blank.width()), down(photo.right(), blank.width())};
    else if (m_marked == &ThumbnailCell::blankHeight)
        marked = {across(0, blank.height()), across(photo.bottom(), blank.height()),
                  across(comment.bottom(), blank.height())};
    QColor color = palette().color(QPalette::Highlight);
    painter.setPen(QPen(color, 0));
    color.setAlpha(80);
    painter.setBrush(color);
    painter.drawRects(marked);
}
