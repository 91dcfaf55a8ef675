/*
 * Finds a photo's day from the first valid one of three Exif dates, falling back to the file's
 * last write time.
 */
#include "ShootingDay.h"

#include "Exif.h"
#include "basFileTime.h"

#include <QFileInfo>

// Cameras without a set clock tell dates of zeros or blanks.
QDate ShootingDay::of(const Exif::Data& data) {
    for (const QString& text : {data.DateTimeOriginal, data.DateTime, data.DateTimeDigitized})
        if (const QDate date = Exif::dayOf(text); date.isValid()) return date;
    return {};
}

QDate ShootingDay::ofFile(const QString& path, bool asksCamera) {
    if (!QFileInfo(path).isFile()) return {};
    // Without asksCamera the Exif data isn't read at all, so the write date decides.
    const auto data = asksCamera ? Exif::read(path) : std::nullopt;
    const QDate shot = data ? of(*data) : QDate();
    return shot.isValid() ? shot : basFileTime::LastWrite(path).date();
}
