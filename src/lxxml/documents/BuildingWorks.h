// Deliveries of building works, which have no XML: told by the names of their folders and a text file.
#pragma once

#include <QString>

class StandardVersion;

namespace BuildingWorks {

// Fills in what the folder tells; false when it is no such delivery, or there are several below it.
bool detect(const QString& folder, StandardVersion& medium);
// What the texts of the works tell people.
void readTexts(const QString& folder, StandardVersion& medium);

// By its name. Phones and cameras write the extension out.
bool isPicture(const QString& name);

// Whether a kind of drawing speaks for architecture or for equipment.
void scoreDrawing(const QString& kind, int& architecture, int& equipment);

} // namespace BuildingWorks
