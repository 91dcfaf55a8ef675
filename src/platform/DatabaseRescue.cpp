// What a damaged database still holds, copied into a new one.
#include "Database.h"
#include "Failure.h"

namespace {

// Copies rows in one direction until the end or the first page that can't be read; false for the latter.
bool copyRows(const Database& from, const Database& to, const QString& table, bool backwards) {
    return attempt([&] {
        Query rows(from, "SELECT rowid, * FROM " + Database::quoted(table) + " ORDER BY rowid" +
                             (backwards ? " DESC" : ""));
        QStringList names{"rowid"}, marks{"?"};
        for (int column = 1; column < rows.columnCount(); ++column) {
            names << Database::quoted(rows.columnName(column));
            marks << "?";
        }
        const QString insert = QString("INSERT OR IGNORE INTO %1 (%2) VALUES (%3)")
                                   .arg(Database::quoted(table), names.join(','), marks.join(','));
        while (rows.next()) {
            QVariantList values;
            for (int column = 0; column < rows.columnCount(); ++column)
                values << rows.value(column);
            // The way back ends where the way there did.
            if (to.execute(insert, values) == 0) return;
        }
    });
}

} // namespace

bool Database::rescueInto(const QString& newFile) const {
    const Database target = create(newFile);
    Transaction transaction(target);
    bool isWhole = true;
    for (const QString& table : tables()) {
        target.execute(text("SELECT sql FROM sqlite_master WHERE type = 'table' AND name = ?", {table}));
        if (copyRows(*this, target, table, false)) continue;
        copyRows(*this, target, table, true);
        isWhole = false;
    }
    for (Query index(*this, "SELECT sql FROM sqlite_master WHERE type <> 'table' AND sql IS NOT NULL");
         index.next();)
        attempt([&] { target.execute(index.text(0)); });
    transaction.commit();
    return isWhole;
}
