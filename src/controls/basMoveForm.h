// Places windows within the work area of their screen: the desktop without its panels.
#pragma once

#include <QString>

class QWidget;

namespace basMoveForm {

// Fills in the size of the work area in twips.
bool GetWorkAreaSize(double& width, double& height);

// Puts the window at a part of the free space: half of it on the left, a little less above.
// Maximised and minimised windows stay as they are.
void CenterForm(QWidget* form, double xDivisor = 2, double yDivisor = 2.8);

// To the user's eyes and hands, also when it is hidden, minimised or behind others.
void BringForward(QWidget* form);

// Moves and sizes the window (in twips, as settings hold them) so that it lies wholly in the work area.
// A width or height that isn't positive stays as it is; with neither, so does a top that isn't positive.
void MoveFormInWorkArea(QWidget* form, double left, double top = 0, double width = 0, double height = 0);

// Gives the window the place that a section of the settings keeps for it, or the usual one to a user who has
// none yet. From then on the section keeps each place that the user chooses.
struct FormPlace {
    double left, top, width, height; // twips
};
void RestoreForm(QWidget* form, const QString& section, const FormPlace& usual);
// Whether it is maximised, for windows that keep that, too.
void RestoreMaximised(QWidget* form, const QString& section, bool usual = true);
void SaveMaximised(const QWidget* form, const QString& section);

} // namespace basMoveForm
