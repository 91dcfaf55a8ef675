// Makes both thumbnails of generated 3 MB photos, and times vipsthumbnail on the same files, which makes one.
// Usage: bench_thumbnails [number of photos]
#include "CameraPhoto.h"
#include "Images.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <cstdio>

namespace {

// Takes totals in seconds and prints milliseconds for each photo. Processor time adds up over
// threads, so it can exceed the elapsed time.
void report(const char* name, int photos, double seconds, double processor) {
    std::printf("%-28s %7.1f ms a photo, %7.1f ms of processor time\n", name, seconds * 1000 / photos,
                processor * 1000 / photos);
}

} // namespace

int main(int argc, char** argv) {
    const QGuiApplication application(argc, argv);
    // atoi gives 0 for a text that is no number, and qMax raises that and negative numbers to 1,
    // so the divisions by count are valid.
    const int count = argc > 1 ? qMax(1, atoi(argv[1])) : 50;
    const QTemporaryDir folder;
    QStringList photos;
    qint64 bytes = 0;
    for (int i = 0; i < count; ++i) {
        photos += folder.filePath(QStringLiteral("P%1.JPG").arg(i + 1, 7, 10, QLatin1Char('0')));
        // Only the first ten pictures are generated. The others copy them in turn: i = 10 copies
        // photos[0], i = 23 copies photos[3].
        if (i < 10)
            cameraPhoto(quint32(i)).save(photos.last(), "jpeg", 88);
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
        // The child process inherits this variable, which limits libvips to one thread.
        qputenv("VIPS_CONCURRENCY", "1");
        // RUSAGE_CHILDREN counts only children that have ended and been waited for.
        // QProcess::execute waits, so the difference is the time of this one call.
        before = processorSeconds(RUSAGE_CHILDREN);
        timer.restart();
        // All paths go to a single process, so its start is spread over all photos.
        QProcess::execute(vips, QStringList{"--size", "350x375", "-o", "%s.vips.jpg"} + photos);
        report("vipsthumbnail, medium only", count, double(timer.elapsed()) / 1000,
               processorSeconds(RUSAGE_CHILDREN) - before);
    }
}
