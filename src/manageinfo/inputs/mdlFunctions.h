// The public service where the boundary coordinates of a job are found, and what the user copies there.
#pragma once

#include "Boundary.h"

#include <optional>

class QWidget;

namespace mdlFunctions {

// Asks, then opens the service in the browser.
void OpenBoundaryCoordinateService(QWidget* owner);

// The coordinates of the clipboard, when the user wants them; parts that it lacks are empty.
std::optional<Boundary> PasteBoundaryCoordinates(QWidget* owner);

// "東端: 139°45′39.45″": whole numbers only. A part that the line lacks stays as it was.
void ParseDegreesMinutesSeconds(QString& degrees, QString& minutes, QString& seconds, const QString& line);

} // namespace mdlFunctions
