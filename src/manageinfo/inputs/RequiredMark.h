// The colour of the items that a standard requires for delivery.
#pragma once

#include <QLabel>

inline constexpr QColor RequiredColor(128, 0, 0);

inline void markRequired(QLabel* label, bool required = true) {
    QPalette palette;
    if (required) palette.setColor(QPalette::WindowText, RequiredColor);
    label->setPalette(palette);
}
