/*
 * Changes all three colours of each pixel through one table of 256 tones, worked out once per call
 * from a power curve that leaves 0 and 255 in place.
 */
#include "Brightness.h"

#include <array>
#include <cmath>

QImage Brightness::changed(const QImage& picture, int brightness) {
    if (brightness == 0 || picture.isNull()) return picture;
    std::array<uchar, 256> tones;
    // At 100 the exponent is 1/3 and tone 64 becomes 161; at -100 it is 3 and tone 128 becomes 32.
    const double exponent = std::pow(3.0, -double(brightness) / most);
    for (size_t i = 0; i < tones.size(); ++i)
        tones[i] = uchar(std::lround(255 * std::pow(double(i) / 255, exponent)));

    QImage result = picture.convertToFormat(QImage::Format_RGB32);
    for (int y = 0; y < result.height(); ++y) {
        auto* pixel = reinterpret_cast<QRgb*>(result.scanLine(y));
        for (const QRgb* end = pixel + result.width(); pixel != end; ++pixel)
            *pixel = qRgb(tones[size_t(qRed(*pixel))], tones[size_t(qGreen(*pixel))],
                          tones[size_t(qBlue(*pixel))]);
    }
    return result;
}
