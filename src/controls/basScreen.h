// Measures of the screen. Stored window places and sizes are in twips, 1440 to the inch.
#pragma once

#include <QSize>

class QPaintDevice;

namespace basScreen {

double GetScreenWidth();
double GetScreenHeight();
int GetScreenWidthPixels();
int GetScreenHeightPixels();
// The desktop without its panels.
double GetWorkAreaWidth();
double GetWorkAreaHeight();

// 15 at 96 dots per inch
double GetTwipsPerPixelX();
double GetTwipsPerPixelY();
double GetTwipsPerPixelXOfDC(const QPaintDevice* device);
double GetTwipsPerPixelYOfDC(const QPaintDevice* device);

QSize toPixels(double widthTwips, double heightTwips);

} // namespace basScreen
