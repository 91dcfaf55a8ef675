#include "basIMEMode.h"

#include "Text.h"

#include <QCoreApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>

bool basIMEMode::TypesEntered(QWidget* field, const QInputMethodEvent& event) {
    if (event.commitString().isEmpty()) return false;
    QInputMethodEvent end; // of what the field shows as being composed
    QCoreApplication::sendEvent(field, &end);
    for (const QChar letter : Text::toKeys(event.commitString())) {
        QWidget* next = field->window()->focusWidget();
        QKeyEvent key(QEvent::KeyPress, letter.toUpper().unicode(), Qt::NoModifier, letter);
        QCoreApplication::sendEvent(next ? next : field, &key);
    }
    return true;
}
