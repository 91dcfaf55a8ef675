/*
 * Turns tables given as plain values into SQL for SQLite and brings a database to them.
 * Table::create builds a whole table from definitionOf, which joins name, type and default;
 * Table::complete compares an existing table by names alone and adds what it lacks through
 * addColumn and addIndex. No column is dropped or changed, so one whose type or default differs
 * stays as it is. indexName ties both sides together: addIndex names an index by it, and
 * missingIndexes looks for that name.
 */
#include "TableDefinition.h"

Column Column::Long(const QString& name, int defaultValue) {
    return {name, Type::Long, defaultValue, 0};
}

Column Column::Double(const QString& name) {
    return {name, Type::Double, 0, 0};
}

// Without a default the column gets DEFAULT '', so a row that brings no text holds an empty one
// and not Null.
Column Column::Text(const QString& name, int size, const QString& defaultValue) {
    return {name, Type::Text, defaultValue.isNull() ? QString("") : defaultValue, size};
}

Column Column::Memo(const QString& name) {
    return {name, Type::Memo, QString(""), 0};
}

Column Column::YesNo(const QString& name, bool defaultValue) {
    return {name, Type::YesNo, defaultValue, 0};
}

// The invalid QVariant makes defaultOf leave out the clause, so the column starts as Null.
Column Column::Date(const QString& name) {
    return {name, Type::Date, {}, 0};
}

Column Column::Blob(const QString& name) {
    return {name, Type::Blob, {}, 0};
}

static QString typeOf(const Column& column) {
    switch (column.type) {
    case Column::Type::Long:
        return "INTEGER";
    case Column::Type::Double:
        return "REAL";
    case Column::Type::Text:
        return QString("TEXT(%1) COLLATE %2").arg(column.size).arg(Database::collation);
    case Column::Type::Memo:
        return QString("TEXT COLLATE %1").arg(Database::collation);
    case Column::Type::YesNo:
        return "BOOLEAN";
    case Column::Type::Date:
        return "DATETIME";
    case Column::Type::Blob:
        return "BLOB";
    }
    return {};
}

static QString defaultOf(const Column& column) {
    if (!column.defaultValue.isValid()) return {};
    // Doubled quotes keep the text one SQL literal: it's becomes DEFAULT 'it''s'.
    if (column.type == Column::Type::Text || column.type == Column::Type::Memo)
        return " DEFAULT '" + column.defaultValue.toString().replace('\'', "''") + '\'';
    return " DEFAULT " + QString::number(column.defaultValue.toInt());
}

static QString definitionOf(const Column& column) {
    return Database::quoted(column.name) + ' ' + typeOf(column) + defaultOf(column);
}

void Table::create(const Database& database) const {
    QStringList parts;
    for (const Column& column : columns) {
        const bool isKey = column.name.compare(key, Qt::CaseInsensitive) == 0;
        // A Long key must read exactly INTEGER PRIMARY KEY to be SQLite's rowid and number itself,
        // so it bypasses definitionOf. Other keys need NOT NULL written out, as SQLite would
        // otherwise accept Null in them.
        if (!isKey)
            parts << definitionOf(column);
        else if (column.type == Column::Type::Long)
            parts << Database::quoted(column.name) + " INTEGER PRIMARY KEY NOT NULL";
        else
            parts << definitionOf(column) + " PRIMARY KEY NOT NULL";
    }
    Transaction transaction(database);
    database.execute("CREATE TABLE " + Database::quoted(name) + " (" + parts.join(", ") + ')');
    for (const QString& index : indexes)
        addIndex(database, name, index);
    transaction.commit();
}

// Table Orders with the columns "Name City" gives Orders_Name_City; the same columns in another
// order are another index.
static QString indexName(const QString& table, QString columns) {
    return table + '_' + columns.replace(' ', '_');
}

// What of the definition an existing table lacks.
static QList<Column> missingColumns(const Table& table, const Database& database) {
    const QStringList present = database.columns(table.name);
    QList<Column> missing;
    for (const Column& column : table.columns)
        if (!present.contains(column.name, Qt::CaseInsensitive)) missing << column;
    return missing;
}

static QStringList missingIndexes(const Table& table, const Database& database) {
    QStringList missing = table.indexes;
    for (Query row(database, "SELECT name FROM pragma_index_list(?)", {table.name}); row.next();)
        missing.removeIf([&](const QString& index) {
            return row.text(0).compare(indexName(table.name, index), Qt::CaseInsensitive) == 0;
        });
    return missing;
}

bool Table::isComplete(const Database& database) const {
    return database.hasTable(name) && missingColumns(*this, database).isEmpty() &&
           missingIndexes(*this, database).isEmpty();
}

QStringList Table::complete(const Database& database) const {
    QStringList added;
    if (!database.hasTable(name)) {
        create(database);
        for (const Column& column : columns)
            added << column.name;
        return added;
    }
    if (isComplete(database)) return added;

    Transaction transaction(database);
    for (const Column& column : missingColumns(*this, database)) {
        addColumn(database, name, column);
        added << column.name;
    }
    // ALTER TABLE can't add a primary key, so a missing key comes as a plain column, and old rows
    // all share its default. The rowid tells them apart: rows 1, 2 and 5 get the keys 1, 2 and 5.
    if (added.contains(key)) // rows must stay distinct
        database.execute(
            QString("UPDATE %1 SET %2 = rowid").arg(Database::quoted(name), Database::quoted(key)));
    // Indexes come after the columns, since one may name a column just added.
    for (const QString& index : missingIndexes(*this, database))
        addIndex(database, name, index);
    transaction.commit();
    return added;
}

bool addColumn(const Database& database, const QString& table, const Column& column) {
    if (database.hasColumn(table, column.name)) return false;
    database.execute("ALTER TABLE " + Database::quoted(table) + " ADD COLUMN " + definitionOf(column));
    return true;
}

void addIndex(const Database& database, const QString& table, const QString& columns, bool unique) {
    QStringList names;
    for (const QString& column : columns.split(' '))
        names << Database::quoted(column);
    // One call of arg fills all four places, so a %2 inside a name isn't filled in turn.
    database.execute(QString("CREATE %1INDEX IF NOT EXISTS %2 ON %3 (%4)")
                         .arg(unique ? "UNIQUE " : "", Database::quoted(indexName(table, columns)),
                              Database::quoted(table), names.join(", ")));
}
