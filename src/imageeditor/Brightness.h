// The brightness of a whole picture.
#pragma once

#include <QImage>

namespace Brightness {

inline constexpr int most = 100; // as much as this lighter, or darker below 0

// Black and white stay what they are, so nothing is lost in either; the tones between them move.
QImage changed(const QImage& picture, int brightness);

} // namespace Brightness
