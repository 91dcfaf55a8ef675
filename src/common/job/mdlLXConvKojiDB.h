// Older data formats of a job database: which one a file has, and the conversions that bring it up to date.
#pragma once

#include <QString>

class Database;

namespace mdlLXConvKojiDB {

// The data format, 4 to 8, told by the tables present. A missing or unreadable file counts as 4.
int GetDataVersion(const QString& path);
int GetDataVersion(const Database& database);

// Brings a job file of format 5 or later to the current one, with nobody else in it. The text tells why it
// couldn't be done; empty on success. Failures on the way are thrown.
QString ConvertToVersion7(const QString& path);

// Fills the empty album tables from the album storage of format 5.
void ConvertAlbumTables(const Database& database);

// Up to format 6 the management values of a photo were a text of limited length.
bool HasLongManagedVal(const Database& database);
void ConvertManagedValToMemo(const Database& database);

} // namespace mdlLXConvKojiDB
