/*
 * Reads and writes tables of management values, each stored as one head row with fonts in
 * tPicInfoTable and its lines in tPicInfoTableRow, joined by the head's ID. The columns array
 * drives everything about fonts: fontColumns turns it into names and values for writing, and read
 * selects by the same names before readFonts takes them by position. Whoever calls the writing
 * functions has to provide a transaction if head and lines must change together, since none is
 * opened here.
 */
#include "KanriTables.h"

#include "Database.h"
#include "JsonList.h"
#include "mdlFontSetting.h"

namespace {

using Row = QList<std::pair<QString, QVariant>>;

// Gives seven entries for each of the three columns, 21 in all. Their order is a contract with
// readFonts, which counts through them, so a change here needs the same change there.
Row fontColumns(const KanriTable& table) {
    Row row;
    for (const KanriTables::Column& column : KanriTables::columns) {
        const QString prefix = column.prefix;
        const CFont& font = table.*column.font;
        row << Row{{prefix + "FontName", font.Name},       {prefix + "FontSize", font.Size},
                   {prefix + "Bold", font.Bold},           {prefix + "Italic", font.Italic},
                   {prefix + "Underline", font.Underline}, {prefix + "Strikethrough", font.Strikethrough},
                   {prefix + "ForeColor", int(font.Color)}};
    }
    return row;
}

// A table of some other program may have none: it gets the usual ones.
void readFonts(const Query& row, const KanriTable& usual, KanriTable& table) {
    // Position 0 holds the ID. The fonts follow at 1 to 7 (km), 8 to 14 (sk) and 15 to 21 (js).
    int column = 1;
    for (const KanriTables::Column& each : KanriTables::columns) {
        CFont& font = table.*each.font;
        font = {};
        font.Name = row.text(column++, (usual.*each.font).Name);
        font.Size = row.real(column++);
        font.Bold = row.flag(column++);
        font.Italic = row.flag(column++);
        font.Underline = row.flag(column++);
        font.Strikethrough = row.flag(column++);
        font.Color = unsigned(row.number(column++));
        // Without a name or a positive size the whole font is replaced, including its style and
        // colour, rather than only the part that is lacking.
        if (font.Name.isEmpty() || font.Size <= 0) font = usual.*each.font;
    }
}

} // namespace

KanriTable KanriTables::empty() {
    KanriTable table;
    for (const KanriTables::Column& column : KanriTables::columns)
        table.*column.font = mdlFontSetting::GetAlbumItemFont(column.fontNumber, false).value_or(CFont());
    return table;
}

// An id found in neither table has no entry in the result, so callers can't count on one for each
// id they pass.
QHash<int, KanriTable> KanriTables::read(const Database& database, const QList<int>& ids) {
    QHash<int, KanriTable> tables;
    if (ids.isEmpty()) return tables;
    // The ids travel as one JSON text in a single parameter, so the statement stays the same
    // however many there are, and both queries can share it.
    const QVariantList wanted{jsonOf(ids)};

    QStringList columns{"ID"};
    // Only the names matter here; the values come from a default table and are ignored.
    for (const auto& [column, value] : fontColumns({}))
        columns << column;
    Query head(database,
               QString("SELECT %1 FROM tPicInfoTable WHERE ID IN (SELECT value FROM json_each(?))")
                   .arg(columns.join(u',')),
               wanted);
    const KanriTable none = empty();
    while (head.next())
        readFonts(head, none, tables[head.number(0)]);

    Query row(
        database,
        "SELECT KanriID, Komoku, Sekkei, Jissoku FROM tPicInfoTableRow "
        "WHERE KanriID IN (SELECT value FROM json_each(?)) ORDER BY KanriID, ID", // as an index has them
        wanted);
    PicInfo3KanriRow last;
    while (row.next()) {
        auto table = tables.find(row.number(0));
        if (table == tables.end()) table = tables.insert(row.number(0), none); // lost its head
        last = {row.text(1, last.Komoku), row.text(2, last.Sekkei), row.text(3, last.Jissoku)};
        table->KanriRows << last;
    }
    return tables;
}

QList<PicInfo3KanriRow> KanriTables::readRows(const Database& database, int id) {
    QList<PicInfo3KanriRow> rows;
    Query row(database, "SELECT Komoku, Sekkei, Jissoku FROM tPicInfoTableRow WHERE KanriID = ? ORDER BY ID",
              {id});
    while (row.next())
        rows << PicInfo3KanriRow{row.text(0), row.text(1), row.text(2)};
    return rows;
}

// The head goes in first under a new id, which the lines then refer to.
int KanriTables::add(const Database& database, const KanriTable& table) {
    const int id = database.nextId("tPicInfoTable", "ID");
    database.insert("tPicInfoTable", Row{{"ID", id}} + fontColumns(table));
    writeRows(database, id, table.KanriRows);
    return id;
}

void KanriTables::writeFonts(const Database& database, int id, const KanriTable& table) {
    QStringList assignments;
    QVariantList values;
    // Assignments and values grow in the same loop, so each placeholder meets its own value; the
    // id is appended last for the WHERE clause.
    for (const auto& [column, value] : fontColumns(table)) {
        assignments << column + " = ?";
        values << value;
    }
    database.execute(QString("UPDATE tPicInfoTable SET %1 WHERE ID = ?").arg(assignments.join(u',')),
                     values << id);
}

// Replaces all lines of the table; an empty list leaves it with none. The order of the list is
// kept nowhere but in ID, which the insert leaves to the database and by which reading sorts.
void KanriTables::writeRows(const Database& database, int id, const QList<PicInfo3KanriRow>& rows) {
    database.execute("DELETE FROM tPicInfoTableRow WHERE KanriID = ?", {id});
    for (const PicInfo3KanriRow& row : rows)
        database.insert(
            "tPicInfoTableRow",
            {{"KanriID", id}, {"Komoku", row.Komoku}, {"Sekkei", row.Sekkei}, {"Jissoku", row.Jissoku}});
}
