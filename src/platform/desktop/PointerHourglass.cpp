/*
 * Swaps the application-wide pointer by replacing Qt's stack of override cursors with one shape or
 * none.
 */
#include "PointerHourglass.h"

#include <QCursor>
#include <QGuiApplication>

ScreenPointer::Shape ScreenPointer::current() {
    const QCursor* cursor = QGuiApplication::overrideCursor();
    return cursor ? Shape(cursor->shape()) : std::nullopt;
}

void ScreenPointer::set(Shape shape) {
    if (shape == current()) return;
    // Restoring once would only uncover the cursor below, and an empty shape needs the stack
    // empty.
    while (QGuiApplication::overrideCursor())
        QGuiApplication::restoreOverrideCursor();
    if (shape) QGuiApplication::setOverrideCursor(*shape);
}
