// The day on which a photo was taken.
#pragma once

#include <QDate>

namespace Exif {
struct Data;
}

namespace ShootingDay {

// As the camera tells; invalid when it doesn't.
QDate of(const Exif::Data& data);
// Else, or when the camera isn't asked, the day on which the file was written; invalid without a file.
QDate ofFile(const QString& path, bool asksCamera);

// Which day new photos get, as the user has chosen.
enum OfNewPhotos { FileTime, Shooting, Today };

} // namespace ShootingDay
