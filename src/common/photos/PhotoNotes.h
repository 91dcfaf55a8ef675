// The note texts of photos and drawings: tables with one row a line.
#pragma once

#include <QString>

class Database;

namespace PhotoNotes {

// The lines from the first one that isn't empty; CR LF separates them. A drawing is given by its number.
QString read(const Database& database, const QString& table, int photo, int drawing = 0);
// Takes the place of the lines that are there.
void write(const Database& database, const QString& table, int photo, const QString& text, int drawing = 0);
// Appends a line to a text that was read.
void addLine(QString& text, const QString& line);

} // namespace PhotoNotes
