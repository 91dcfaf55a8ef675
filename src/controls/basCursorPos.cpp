/*
 * Turns the mouse position, which Qt gives in screen pixels, into twips from the corner of the
 * screen, a window's frame or a widget's inner area.
 */
#include "basCursorPos.h"

#include "basScreen.h"

#include <QApplication>
#include <QCursor>
#include <QWidget>

static QPointF toTwips(const QPoint& pixels) {
    return {pixels.x() * basScreen::GetTwipsPerPixelX(), pixels.y() * basScreen::GetTwipsPerPixelY()};
}

QPointF basCursorPos::GetCursorPosTwips() {
    return toTwips(QCursor::pos());
}

QPointF basCursorPos::GetCursorPosInWindow(const QWidget* window) {
    if (!window) return GetCursorPosTwips();
    // The frame of a top-level window is in screen coordinates, as the cursor is. That of a child
    // is relative to its parent, so children are measured from their inner area.
    if (window->isWindow()) return toTwips(QCursor::pos() - window->frameGeometry().topLeft());
    return GetCursorPosInClient(window);
}

QPointF basCursorPos::GetCursorPosInClient(const QWidget* window) {
    return window ? toTwips(window->mapFromGlobal(QCursor::pos())) : GetCursorPosTwips();
}

QWidget* basCursorPos::GetWindowUnderCursor() {
    return QApplication::widgetAt(QCursor::pos());
}

void basCursorPos::SetCursorPosition(double xPixels, double yPixels) {
    QCursor::setPos(qRound(xPixels), qRound(yPixels));
}
