// Where the mouse is, in twips.
#pragma once

#include <QPointF>

class QWidget;

namespace basCursorPos {

QPointF GetCursorPosTwips();
// From the corner of the window with its title bar and border; the place on the screen without a window.
QPointF GetCursorPosInWindow(const QWidget* window);
QPointF GetCursorPosInClient(const QWidget* window);
QWidget* GetWindowUnderCursor();
void SetCursorPosition(double xPixels, double yPixels);

} // namespace basCursorPos
