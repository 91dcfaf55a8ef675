// The colour of the items that a standard requires for delivery.
#pragma once

#include <QLabel>

inline constexpr QColor RequiredColor(128, 0, 0);

inline void markRequired(QLabel* label, bool required = true) {
    QPalette palette;
    if (required) palette.setColor(QPalette::WindowText, RequiredColor);
    label->setPalette(palette);
}

// Stands before the words that explain the colour.
inline QLabel* requiredSquare() {
    auto* square = new QLabel;
    square->setFixedSize(12, 12);
    square->setStyleSheet(QStringLiteral("background: ") + RequiredColor.name());
    return square;
}
