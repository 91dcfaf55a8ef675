// Photos as large as those of a camera, and the processor time that work takes: for measurements.
#pragma once

#include <QImage>
#include <QPainter>
#include <QRandomGenerator>

#include <sys/resource.h>

inline double processorSeconds(int who) {
    rusage usage;
    getrusage(who, &usage);
    const auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

// Surfaces, edges and the grain of a sensor: 12 megapixels, about 3 MB as a JPEG file.
inline QImage cameraPhoto(quint32 seed) {
    QRandomGenerator random(seed);
    QImage image(4000, 3000, QImage::Format_RGB32);
    QPainter painter(&image);
    QLinearGradient sky(0, 0, 0, 3000);
    sky.setColorAt(0, QColor::fromHsv(int(seed * 40 % 360), 90, 240));
    sky.setColorAt(1, QColor(90, 80, 60));
    painter.fillRect(image.rect(), sky);
    for (int i = 0; i < 400; ++i) {
        painter.setBrush(QColor::fromRgb(random.generate()));
        painter.drawEllipse(random.bounded(4000), random.bounded(3000), random.bounded(20, 300),
                            random.bounded(20, 300));
    }
    painter.end();
    for (int y = 0; y < image.height(); ++y) {
        auto* pixel = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x, ++pixel) {
            const int grain = random.bounded(21) - 10;
            *pixel = qRgb(qBound(0, qRed(*pixel) + grain, 255), qBound(0, qGreen(*pixel) + grain, 255),
                          qBound(0, qBlue(*pixel) + grain, 255));
        }
    }
    return image;
}
