/*
 * Types a text as single key presses, sent at once and in order.
 */
#include "basIMEMode.h"

#include "Text.h"

#include <QCoreApplication>
#include <QKeyEvent>

void basIMEMode::TypeEntered(QWidget* field, const QString& text) {
    for (const QChar letter : Text::toKeys(text)) {
        // Asked anew for each letter, as a key may move the focus to another field.
        QWidget* next = field->window()->focusWidget();
        QKeyEvent key(QEvent::KeyPress, letter.toUpper().unicode(), Qt::NoModifier, letter);
        QCoreApplication::sendEvent(next ? next : field, &key);
    }
}
