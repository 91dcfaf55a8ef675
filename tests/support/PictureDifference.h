// How much two pictures differ where it isn't just the edge of a letter: the largest difference of their
// blurred forms, 0 to 255.
#pragma once

#include <QImage>

#include <algorithm>
#include <cstdlib>

inline int pictureDifference(const QImage& a, const QImage& b) {
    const auto blurred = [](const QImage& image, QSize size) {
        return image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
            .convertToFormat(QImage::Format_Grayscale8);
    };
    const QSize size = a.size() / 12;
    const QImage first = blurred(a, size), second = blurred(b, size);
    int most = 0;
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            most = std::max(most, std::abs(first.constScanLine(y)[x] - second.constScanLine(y)[x]));
    return most;
}
