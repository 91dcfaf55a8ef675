// Photo files: recognised by content, measured without decoding, loaded at the size that is needed.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>
#include <QString>

namespace Images {

enum class Kind { Unknown, Jpeg, Tiff, Bmp, Png, Other };

struct Info {
    Kind kind = Kind::Unknown;
    QSize size;    // pixels as stored, before any turn
    int depth = 0; // bits a pixel
};

// Reads only the head of the file.
Info info(const QString& path);

// The picture, turned clockwise by quarter turns (0 to 3), fitted into the box when one is given; never
// enlarged. Decodes no more than the size asks for. Null when it can't be read.
QImage load(const QString& path, QSize box = {}, int quarterTurns = 0);
QImage turned(const QImage& image, int quarterTurns);

// The quarter turns that set a photo upright, from its Exif orientation; mirrored ones count as unmirrored.
int quarterTurnsOf(const QString& path);

// Written beside the target and renamed. Throws Failure.
void saveJpeg(const QImage& image, const QString& path, int quality = 100);
// A JPEG file of any readable picture, 24 bits on white.
void convertToJpeg(const QString& from, const QString& to);

} // namespace Images
