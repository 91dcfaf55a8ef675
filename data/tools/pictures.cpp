// Makes the photos that ship with the programs from drawings.
// pictures <drawing> <photo>
#include "Images.h"

#include <QFile>
#include <QGuiApplication>
#include <QImage>
#include <QTextStream>

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    try {
        if (argc != 3) throw std::runtime_error("usage: pictures <drawing> <photo>");
        const QImage picture(QFile::decodeName(argv[1]));
        if (picture.isNull()) throw std::runtime_error("can't read the drawing");
        Images::saveJpeg(picture, QFile::decodeName(argv[2]), 90);
        return 0;
    } catch (const std::exception& failure) {
        QTextStream(stderr) << failure.what() << '\n';
        return 1;
    }
}
