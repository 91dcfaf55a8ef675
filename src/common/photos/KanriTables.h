// Where jobs keep the tables of management values. A photo has at most one, which it names by its id.
#pragma once

#include "PicInfo3.h"

#include <QHash>

class Database;

namespace KanriTables {

// No rows, and the fonts in which albums print the columns.
KanriTable empty();
// Those that exist, by id.
QHash<int, KanriTable> read(const Database& database, const QList<int>& ids);
QList<PicInfo3KanriRow> readRows(const Database& database, int id);

// Returns the id of the new table.
int add(const Database& database, const KanriTable& table);
void writeFonts(const Database& database, int id, const KanriTable& table);
void writeRows(const Database& database, int id, const QList<PicInfo3KanriRow>& rows);

} // namespace KanriTables
