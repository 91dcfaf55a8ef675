// What a field asks of the input method. An input method that follows such hints starts with Latin letters
// where the mode says so; the user can always switch.
#pragma once

#include <QWidget>

namespace basIMEMode {

enum Mode {
    Open = 1,
    Closed = 2,
    Disabled = 3,
    Hiragana = 4,
    Katakana = 5,
    HalfKatakana = 6,
    WideAlpha = 7,
    HalfAlpha = 8
};

// Other values change nothing.
inline void SetIMEMode(QWidget* field, int mode) {
    if (!field || mode < Open || mode > HalfAlpha) return;
    const bool latin = mode == Closed || mode == Disabled || mode == HalfAlpha;
    field->setInputMethodHints(field->inputMethodHints().setFlag(Qt::ImhPreferLatin, latin));
}

// For fields that are typed key by key, and get texts all the same, as some input methods heed no hints:
// types what was entered, half-width, wherever the keys lead.
void TypeEntered(QWidget* field, const QString& text);

inline int GetIMEMode(const QWidget* field) {
    return field && field->inputMethodHints().testFlag(Qt::ImhPreferLatin) ? Closed : Open;
}

} // namespace basIMEMode
