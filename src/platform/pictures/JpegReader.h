// Decodes JPEG data at the size that is needed: whole, or reduced to a half, a quarter or an eighth on the
// way, which leaves out most of the work.
#pragma once

#include <QImage>

namespace JpegReader {

// The picture, reduced only so far that it still reaches the box in one direction. Null when data are
// damaged or missing.
QImage read(const QByteArray& data, QSize box = {});

} // namespace JpegReader
