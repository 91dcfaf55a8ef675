// Photo files: recognised by content, measured without decoding, loaded at the size that is needed. Usable
// from any thread.
#pragma once

#include <QByteArray>
#include <QImage>
#include <QSize>
#include <QString>

class QFile;

namespace Images {

enum class Kind { Unknown, Jpeg, Tiff, Bmp, Png, Gif, Emf, Wmf, Dxf };
// Made of lines and texts, and drawn at whatever size is asked for.
constexpr bool isDrawing(Kind kind) {
    return kind >= Kind::Emf;
}

struct Info {
    Kind kind = Kind::Unknown; // Unknown: no picture that can be read
    QSize size;                // pixels as loaded without a turn; of a drawing those for the screen
    int depth = 0;             // bits a pixel
    int compression = 0;       // by the format's own code (TIFF, BMP); of a GIF its version, 87 or 89
    int pages = 1;             // of a scan (TIFF); all but convertToTiffG4 take the first one
};

// Reads only the head of the file.
Info info(const QString& path);
// The same, but the kind alone: a few bytes tell it.
Kind kindOf(const QString& path);
Kind kindOf(QFile& file); // which stays open, for what else is asked of it
// Why a file whose kind is Unknown isn't taken in, and what to do.
QString whyUnknown(const QString& path);
// The same of what phones and cameras make beside JPEG: photos as HEIC, raw data and movies. Empty of all
// else, damaged pictures too.
QString whyForeign(const QString& path);

// The picture, turned clockwise by quarter turns (0 to 3), fitted into the box when one is given; never
// enlarged, save drawings. Scans stand upright by themselves, photos by quarterTurnsOf. Decodes no more than
// the size asks for. Null when it can't be read or is damaged.
QImage load(const QString& path, QSize box = {}, int quarterTurns = 0);
// The same of a picture that lies within another file; it stands upright, also a photo.
QImage loadContent(const QByteArray& content);
// The pixels of a damaged picture may name colours that it lacks: Qt 6.4 and 6.8 would look for them behind
// the others.
QImage withAllColors(QImage image);
QImage turned(const QImage& image, int quarterTurns);
// Made smaller so that it fits; a smaller one stays.
QImage fitted(const QImage& image, QSize box);

// Made larger, so that it reaches the box in one direction; a larger one stays.
QImage enlarged(const QImage& image, QSize box);
// Like load, from the small picture that the camera put into the file: at hand at once, but coarse. Null
// without one.
QImage preview(const QString& path, QSize box = {}, int quarterTurns = 0);

// The two small pictures that are kept of each photo, from one decoding; not turned. Null like load.
inline constexpr QSize MediumThumbnail(350, 375);
inline constexpr QSize SmallThumbnail(112, 120);
struct Thumbnails {
    QImage medium;
    QImage small;
};
Thumbnails thumbnails(const QString& path);

// The quarter turns that set a photo upright, from its Exif orientation; mirrored ones count as unmirrored.
int quarterTurnsOf(const QString& path);
int quarterTurnsOf(int orientation);

// Whether the picture is there to its end. A photo that was cut off in the camera or on the way isn't.
bool isComplete(const QString& path);
bool isComplete(QFile& file); // open at its beginning, or not yet
// The same for JPEG files, as nearly all photos are, with the fewest questions to the drive. False: look
// closer.
bool isWholeJpeg(const QString& path);

// --- writing: beside the target, then renamed; the target may be the source. Throws Failure. ------------

void saveJpeg(const QImage& image, const QString& path, int quality = 100);
// The same for pictures that can be made again at any time: doesn't wait for the disk.
void saveThumbnail(const QImage& image, const QString& path);
// A JPEG file of any readable picture, 24 bits on white. Drawings come out legible on a sheet A4.
void convertToJpeg(const QString& from, const QString& to);
QByteArray asJpeg(const QString& from); // its content
// A bitmap file (BMP) of 24 bits, or the source itself when it is one; and the bytes that it takes, told by
// the source's head. Doesn't wait for the disk.
void convertToBitmap(const QString& from, const QString& to);
qint64 bitmapSize(const QString& from);
// A TIFF file with CCITT group 4 compression and all pages; each must have one bit a pixel.
void convertToTiffG4(const QString& from, const QString& to, const QByteArray& comment, int quarterTurns = 0);

} // namespace Images
