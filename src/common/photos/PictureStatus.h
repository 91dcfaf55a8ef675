// What the status bars of the information windows say of a picture's file.
#pragma once

#include <QString>

namespace PictureStatus {

// Kind, pixels and size; empty without a file.
QString describe(const QString& path);
// The day on which the photo was taken, by its shooting data.
QString shootingDate(const QString& path);

} // namespace PictureStatus
