// The repair of a database that SQLite can't read as a whole any more.
#pragma once

#include <QString>

class Database;
class DatabaseFile;

// Whether nothing of the file is damaged; reads all of it.
bool IsDatabaseWhole(const Database& database);

// Writes what can still be read into a new file; false when rows are missing. The damaged file may be cut off
// at any place behind its first page. The caller holds it, so that nobody writes meanwhile.
bool RescueDatabase(const DatabaseFile& damaged, const QString& newFile);
