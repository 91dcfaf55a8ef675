// Shooting data of photos (JPEG files): read with their raw fractions, dates written without touching the
// picture. Usable from any thread.
#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QSize>
#include <QString>

#include <optional>

namespace Exif {

// As stored, not reduced; 0/0 when the photo has none.
struct Rational {
    qint64 numerator = 0;
    qint64 denominator = 0;
    bool operator==(const Rational&) const = default;
};

// Texts are empty and numbers 0 where the photo has none.
struct Data {
    QString DateTime; // "2008:05:17 10:20:30", like the other two
    QString DateTimeDigitized;
    QString DateTimeOriginal;
    int PixelXDimension = 0;
    int PixelYDimension = 0;
    QString Software;
    QString Make;
    QString Model;
    QString ImageDescription;
    QString ExifVersion;
    Rational ExposureTime;
    int LightSource = 0;
    int Flash = 0;
    Rational FocalLength;
    Rational ShutterSpeedValue;
    int ISOSpeedRatings = 0;
    int ResolutionUnit = 0;
    Rational XResolution;
    Rational YResolution;
    QString Artist;
    QString Copyright;
    Rational CompressedBitsPerPixel;
    Rational FNumber;
    Rational ApertureValue;
    Rational MaxApertureValue;
    Rational BrightnessValue;
    Rational ExposureBiasValue;

    int Orientation = 1; // 1 to 8
};

// The day of such a time; programs write it with colons, slashes or hyphens. Invalid when there is none.
QDate dayOf(const QString& time);

// Nothing when the file has no shooting data or can't be read.
std::optional<Data> read(const QString& path);

// The small picture that cameras put beside the shooting data, as a JPEG file, and the size of the photo that
// it shows. Empty when there is none.
struct Preview {
    QByteArray jpeg;
    QSize photo;
};
Preview preview(const QString& path);

struct Dates {
    QDateTime DateTime;
    QDateTime DateTimeDigitized;
    QDateTime DateTimeOriginal;
};

// An invalid date leaves its item alone; one at midnight changes the day and keeps the stored time of day.
// The file's own times stay. False when the file isn't a JPEG photo or can't be written.
bool writeDates(const QString& path, const Dates& dates);

// Gives a new JPEG file the shooting data of the photo that it was made of: those of an upright picture of
// its own size, without the old small picture; and the colour profile. Throws when they can't be written.
void inherit(const QString& photo, const QString& made);

} // namespace Exif
