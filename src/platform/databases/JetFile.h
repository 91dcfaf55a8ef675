// Databases of the editions for Windows (Jet 3 and 4). SQLite shows their tables to every query as if they
// were ours; nothing can be written.
#pragma once

#include <QString>

class Database;
struct sqlite3;

namespace JetFile {

// Adds the file's tables to an empty database in memory. A query that reads a table to its end throws
// DatabaseDamaged when the table lacks rows, or long values their ends: after all that can be read.
void show(const QString& path, sqlite3* handle);

// Whether an open database is such a file.
bool isOpenIn(const Database& database);

} // namespace JetFile
