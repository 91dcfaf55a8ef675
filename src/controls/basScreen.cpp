#include "basScreen.h"

#include <QGuiApplication>
#include <QPaintDevice>
#include <QScreen>

constexpr double TwipsPerInch = 1440;

static double perPixel(double dotsPerInch) {
    return dotsPerInch > 0 ? TwipsPerInch / dotsPerInch : 0;
}

static const QScreen& screen() {
    return *QGuiApplication::primaryScreen();
}

double basScreen::GetScreenWidth() {
    return GetScreenWidthPixels() * GetTwipsPerPixelX();
}

double basScreen::GetScreenHeight() {
    return GetScreenHeightPixels() * GetTwipsPerPixelY();
}

int basScreen::GetScreenWidthPixels() {
    return screen().size().width();
}

int basScreen::GetScreenHeightPixels() {
    return screen().size().height();
}

double basScreen::GetWorkAreaWidth() {
    return screen().availableGeometry().width() * GetTwipsPerPixelX();
}

double basScreen::GetWorkAreaHeight() {
    return screen().availableGeometry().height() * GetTwipsPerPixelY();
}

double basScreen::GetTwipsPerPixelX() {
    return perPixel(screen().logicalDotsPerInchX());
}

double basScreen::GetTwipsPerPixelY() {
    return perPixel(screen().logicalDotsPerInchY());
}

double basScreen::GetTwipsPerPixelXOfDC(const QPaintDevice* device) {
    return device ? perPixel(device->logicalDpiX()) : 0;
}

double basScreen::GetTwipsPerPixelYOfDC(const QPaintDevice* device) {
    return device ? perPixel(device->logicalDpiY()) : 0;
}

QSize basScreen::toPixels(double widthTwips, double heightTwips) {
    return {qRound(widthTwips / GetTwipsPerPixelX()), qRound(heightTwips / GetTwipsPerPixelY())};
}
