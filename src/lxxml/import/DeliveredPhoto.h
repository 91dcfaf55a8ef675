// A photo as a medium tells it, as the record that jobs keep of photos. The full names of its files say where
// they lie on the disc.
#pragma once

#include "DocumentReader.h"
#include "PicInfo3.h"

namespace DeliveredPhoto {

// Of a photo management file.
PicInfo3 ofDocument(const DocumentRecord& record);

// Where a column's text stands in the record of a photo; null for others.
QString PicInfo3::*memberOf(std::string_view column);

// The names of all levels, empty where the photo has none.
QStringList foldersOf(const PicInfo3& photo);

} // namespace DeliveredPhoto
