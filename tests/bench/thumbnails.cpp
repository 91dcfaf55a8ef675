// Makes both thumbnails of generated 3 MB photos, and times vipsthumbnail on the same files, which makes one.
// Usage: bench_thumbnails [number of photos]
#include "Images.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPainter>
#include <QProcess>
#include <QRandomGenerator>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <cstdio>
#include <sys/resource.h>

namespace {

double processorSeconds(int who) {
    rusage usage;
    getrusage(who, &usage);
    const auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

// Surfaces, edges and the grain of a sensor: 12 megapixels, about 3 MB as a JPEG file.
QImage photo(quint32 seed) {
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

void report(const char* name, int photos, double seconds, double processor) {
    std::printf("%-28s %7.1f ms a photo, %7.1f ms of processor time\n", name, seconds * 1000 / photos,
                processor * 1000 / photos);
}

} // namespace

int main(int argc, char** argv) {
    const QGuiApplication application(argc, argv);
    const int count = argc > 1 ? qMax(1, atoi(argv[1])) : 50;
    const QTemporaryDir folder;
    QStringList photos;
    qint64 bytes = 0;
    for (int i = 0; i < count; ++i) {
        photos += folder.filePath(QStringLiteral("P%1.JPG").arg(i + 1, 7, 10, QLatin1Char('0')));
        if (i < 10)
            photo(quint32(i)).save(photos.last(), "jpeg", 88);
        else
            QFile::copy(photos[i % 10], photos.last());
        bytes += QFileInfo(photos.last()).size();
    }
    std::printf("%d photos, %.1f MB each\n", count, double(bytes) / count / 1e6);

    for (int round = 0; round < 2; ++round) { // the first one warms up
        QElapsedTimer timer;
        timer.start();
        double before = processorSeconds(RUSAGE_SELF);
        for (const QString& path : photos) {
            const Images::Thumbnails thumbnails = Images::thumbnails(path);
            Images::saveThumbnail(thumbnails.medium, path + QStringLiteral(".TNM"));
            Images::saveThumbnail(thumbnails.small, path + QStringLiteral(".TNS"));
        }
        report("both thumbnails", count, double(timer.elapsed()) / 1000,
               processorSeconds(RUSAGE_SELF) - before);

        const QString vips = QStandardPaths::findExecutable(QStringLiteral("vipsthumbnail"));
        if (vips.isEmpty()) continue;
        qputenv("VIPS_CONCURRENCY", "1");
        before = processorSeconds(RUSAGE_CHILDREN);
        timer.restart();
        QProcess::execute(vips, QStringList{"--size", "350x375", "-o", "%s.vips.jpg"} + photos);
        report("vipsthumbnail, medium only", count, double(timer.elapsed()) / 1000,
               processorSeconds(RUSAGE_CHILDREN) - before);
    }
}
