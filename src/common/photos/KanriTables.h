// Where jobs keep the tables of management values. A photo has at most one, which it names by its id.
#pragma once

#include "PicInfo3.h"

#include <QHash>

class Database;

namespace KanriTables {

struct Column {
    const char* caption;     // as the items of captions have one
    const char* prefix;      // of the columns in tPicInfoTable that tell its font
    CFont KanriTable::*font; // in which albums print it
    int fontNumber;          // of its usual font in the settings, among those of PhotoItems
};
inline constexpr Column columns[] = {
    {"施工管理値表(項目名)", "km", &KanriTable::FontKomoku, 28},
    {"施工管理値表(設計値)", "sk", &KanriTable::FontSekkei, 29},
    {"施工管理値表(実測値)", "js", &KanriTable::FontJissoku, 30},
};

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
