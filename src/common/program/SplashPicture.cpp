/*
 * Paints the splash background with plain QPainter calls: a gradient band over the upper part of
 * the area, two tilted prints, three lines of text and a grey frame. paint() goes from back to
 * front, so a later step may cover an earlier one. drawPhoto() counts on the antialiasing and the
 * absent pen that paint() sets first, and leaves the painter as it got it.
 */
#include "SplashPicture.h"

#include "Product.h"

#include <QPainter>

static const QColor deepBlue(18, 58, 92), midBlue(44, 110, 150), paper(248, 249, 250);
static const QColor signal(242, 153, 46);

// A small print: sky, hills, a road with a cone, on white paper, turned by some degrees.
static void drawPhoto(QPainter& painter, QPointF centre, double degrees, double sunHeight) {
    painter.save();
    painter.translate(centre);
    painter.rotate(degrees);
    const QRectF print(-62, -48, 124, 96), picture = print.adjusted(6, 6, -6, -14);
    painter.fillRect(print.translated(2, 3), QColor(0, 0, 0, 50));
    painter.fillRect(print, Qt::white);
    // The hills are larger than the picture: the first runs from -94 to 26 across, and the clip
    // cuts it at -56.
    painter.setClipRect(picture);

    QLinearGradient sky(picture.topLeft(), picture.bottomLeft());
    sky.setColorAt(0, QColor(120, 180, 220));
    sky.setColorAt(1, QColor(232, 240, 242));
    painter.fillRect(picture, sky);
    painter.setBrush(QColor(255, 236, 179));
    painter.drawEllipse(QPointF(30, sunHeight), 7, 7);
    painter.setBrush(QColor(92, 138, 98));
    painter.drawEllipse(QPointF(-34, 32), 60, 34);
    painter.setBrush(QColor(70, 116, 82));
    painter.drawEllipse(QPointF(44, 38), 64, 34);
    painter.setBrush(QColor(104, 108, 114));
    painter.drawPolygon(QPolygonF{{-6, 6}, {4, 6}, {44, 36}, {-40, 36}});
    painter.setBrush(signal);
    painter.drawPolygon(QPolygonF{{-22, 12}, {-15, 32}, {-29, 32}});
    painter.restore();
}

void SplashPicture::paint(QPainter& painter, const QRect& area) {
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.fillRect(area, paper);

    // Multiplied before dividing, as 54 / 100 is 0 in whole numbers; a height of 300 gives 162.
    const QRect head(area.left(), area.top(), area.width(), area.height() * 54 / 100);
    QLinearGradient ground(head.topLeft(), head.bottomRight());
    ground.setColorAt(0, deepBlue);
    ground.setColorAt(1, midBlue);
    painter.fillRect(head, ground);
    painter.fillRect(head.left(), head.bottom() - 2, head.width(), 3, signal);

    const double right = head.right();
    drawPhoto(painter, {right - 150, head.center().y() - 8.0}, -9, -24);
    drawPhoto(painter, {right - 88, head.center().y() + 6.0}, 7, -18);

    const auto write = [&](int baseline, double points, bool bold, const QString& text) {
        QFont font = painter.font();
        font.setPointSizeF(points);
        font.setBold(bold);
        painter.setFont(font);
        painter.drawText(head.left() + 24, head.top() + baseline, text);
    };
    painter.setPen(Qt::white);
    write(52, 12, false, "Zentrova");
    write(88, 23, true, "Lumidex 8.0");
    // A title without a space leaves this empty; the general line then stands in, not bold.
    const QString product = Product::title().section(u' ', 1); // behind the house's name
    write(118, 10, !product.isEmpty(), product.isEmpty() ? "工事写真の整理と電子納品" : product);

    painter.setPen(QColor(180, 188, 196));
    painter.setBrush(Qt::NoBrush);
    // A pen one pixel wide draws the right and bottom edges just outside the rectangle's size,
    // hence the -1.
    painter.drawRect(area.adjusted(0, 0, -1, -1));
}
