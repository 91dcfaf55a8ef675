// The colours that the screen shows.
#pragma once

#include <QGuiApplication>
#include <QScreen>

namespace basDeviceBits {

inline int GetColorBits() {
    static const int bits = QGuiApplication::primaryScreen()->depth();
    return bits;
}

} // namespace basDeviceBits
