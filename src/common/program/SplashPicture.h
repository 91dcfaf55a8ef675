// The picture behind the splash window: photos of a road site, and which product it is.
#pragma once

#include <QRect>

class QPainter;

namespace SplashPicture {

void paint(QPainter& painter, const QRect& area);

} // namespace SplashPicture
