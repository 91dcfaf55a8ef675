/*
 * Recognises drawings by their first bytes, hands the data to the reader of that format and
 * renders the result at a wanted size. read() gives out a drawing only if its size is finite and
 * above zero, which fitted() relies on when it scales. render() prepares a white image and leaves
 * the drawing itself to the virtual paint().
 */
#include "VectorDrawing.h"

#include <QPainter>
#include <QtEndian>

#include <algorithm>
#include <cmath>

using Images::Kind;

static constexpr char placeableWmf[] = "\xd7\xcd\xc6\x9a";

// "0" and "SECTION", each on a line; before them at most comments, numbered 999.
static bool isDxf(const QByteArray& beginning) {
    if (beginning.startsWith("AutoCAD Binary DXF")) return false;
    const QList<QByteArray> lines = beginning.split('\n');
    qsizetype line = 0;
    while (line + 1 < lines.size() && lines[line].trimmed() == "999")
        line += 2;
    return line + 1 < lines.size() && lines[line].trimmed() == "0" && lines[line + 1].trimmed() == "SECTION";
}

Kind VectorDrawing::kindOf(const QByteArray& beginning) {
    constexpr int emfMark = 40;
    if (beginning.startsWith(QByteArrayView("\1\0\0\0", 4)) && beginning.mid(emfMark, 4) == " EMF")
        return Kind::Emf;
    // On disk or in memory, nine words of head, version 1 or 3.
    const bool isBareWmf = beginning.size() >= 6 && (beginning[0] == 1 || beginning[0] == 2) &&
                           beginning.mid(1, 3) == QByteArrayView("\0\x9\0", 3) && beginning[4] == 0 &&
                           (beginning[5] == 1 || beginning[5] == 3);
    if (isBareWmf || beginning.startsWith(placeableWmf)) return Kind::Wmf;
    return isDxf(beginning) ? Kind::Dxf : Kind::Unknown;
}

std::unique_ptr<VectorDrawing> VectorDrawing::read(const QByteArray& data) {
    constexpr qsizetype head = 4096;
    std::unique_ptr<VectorDrawing> drawing;
    switch (kindOf(data.first(std::min(head, data.size())))) {
    case Kind::Emf:
        drawing = readEmf(data);
        break;
    case Kind::Wmf:
        drawing = readWmf(data);
        break;
    case Kind::Dxf:
        drawing = readDxf(data);
        break;
    default:
        break;
    }
    const QSizeF size = drawing ? drawing->size() : QSizeF();
    const bool isVisible =
        std::isfinite(size.width()) && std::isfinite(size.height()) && size.width() > 0 && size.height() > 0;
    return isVisible ? std::move(drawing) : nullptr;
}

QSize VectorDrawing::fitted(QSize box) const {
    // A very flat drawing could round to no height: 1000 x 1 in a box of 100 x 100 gives 100 x
    // 0.1, which becomes 100 x 1.
    return size().scaled(box, Qt::KeepAspectRatio).toSize().expandedTo({1, 1});
}

QImage VectorDrawing::render(QSize box) const {
    constexpr QSize largest(12000, 12000);
    // Each side of the box is capped first, so 20000 x 5000 counts as 12000 x 5000.
    QImage image(fitted(box.boundedTo(largest)), QImage::Format_RGB32);
    if (image.isNull()) return image;
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing |
                           QPainter::SmoothPixmapTransform);
    paint(painter, image.size());
    return image;
}
