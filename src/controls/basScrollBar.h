// Sizes of scroll bars in pixels.
#pragma once

#include <QApplication>
#include <QStyle>

namespace basScrollBar {

inline int GetVScrollWidth() {
    return QApplication::style()->pixelMetric(QStyle::PM_ScrollBarExtent);
}

inline int GetHScrollHeight() {
    return GetVScrollWidth();
}

} // namespace basScrollBar
