// Places windows within the work area of their screen: the desktop without its panels.
#pragma once

class QWidget;

namespace basMoveForm {

// Fills in the size of the work area in twips.
bool GetWorkAreaSize(double& width, double& height);

// Puts the window at a part of the free space: half of it on the left, a little less above.
// Maximised and minimised windows stay as they are.
void CenterForm(QWidget* form, double xDivisor = 2, double yDivisor = 2.8);

// Moves and sizes the window (in twips, as settings hold them) so that it lies wholly in the work area.
// A width or height that isn't positive stays as it is; with neither, so does a top that isn't positive.
void MoveFormInWorkArea(QWidget* form, double left, double top = 0, double width = 0, double height = 0);

} // namespace basMoveForm
