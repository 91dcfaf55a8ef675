// Makes the pictures that ship with the programs from drawings.
// pictures <drawing> <file.jpg or file.gif>
#include "Images.h"

#include <QFile>
#include <QGuiApplication>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>
#include <QTextStream>

// Qt 6.4 and 6.8 read this format but don't write it.
static void saveGif(const QImage& picture, const QString& path) {
    // Deleted with its contents when the function is left, also by an exception.
    const QTemporaryDir folder;
    const QString pixels = folder.filePath("pixels.ppm");
    if (!picture.save(pixels)) throw std::runtime_error("can't write the picture");
    QProcess reduce, convert;
    // The pipe has to be set before either program starts. pnmquant brings the picture down to 256
    // colours, the most that a GIF palette holds, and ppmtogif reads its output and writes the
    // file.
    reduce.setStandardOutputProcess(&convert);
    convert.setStandardOutputFile(path);
    convert.start("ppmtogif", {"-quiet"});
    reduce.start("pnmquant", {"-quiet", "256", pixels});
    // False also comes from a program that couldn't be started or takes longer than the 30 seconds
    // that Qt waits by default, so a missing netpbm ends here too.
    if (!reduce.waitForFinished() || !convert.waitForFinished() || reduce.exitCode() || convert.exitCode())
        throw std::runtime_error("netpbm can't convert the picture");
}

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    try {
        if (argc != 3) throw std::runtime_error("usage: pictures <drawing> <file>");
        const QImage picture(QFile::decodeName(argv[1]));
        if (picture.isNull()) throw std::runtime_error("can't read the drawing");
        const QString path = QFile::decodeName(argv[2]);
        if (path.endsWith(".gif", Qt::CaseInsensitive)) {
            saveGif(picture, path);
        } else {
            Images::saveJpeg(picture, path, 90);
        }
        return 0;
    } catch (const std::exception& failure) {
        QTextStream(stderr) << failure.what() << '\n';
        return 1;
    }
}
