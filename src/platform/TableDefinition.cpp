/*
 * Turns column descriptions into SQLite's CREATE TABLE, ALTER TABLE and CREATE INDEX statements
 * and runs them. New tables and later additions share definitionOf, so a column gets the same type
 * and default either way; only the key of a new table is written differently. Table::create makes
 * a table with its indexes, and Table::complete brings an older database up to date by adding what
 * it lacks. Columns that are there already are neither changed nor removed, even if their type
 * differs.
 */
#include "TableDefinition.h"

#include "Failure.h"

Column Column::Long(const QString& name, int defaultValue) {
    return {name, Type::Long, defaultValue, 0};
}

// A null default becomes an empty text: rows that leave the column out hold '' and not NULL.
Column Column::Text(const QString& name, int size, const QString& defaultValue) {
    return {name, Type::Text, defaultValue.isNull() ? QString("") : defaultValue, size};
}

Column Column::Memo(const QString& name) {
    return {name, Type::Memo, QString(""), 0};
}

Column Column::YesNo(const QString& name, bool defaultValue) {
    return {name, Type::YesNo, defaultValue, 0};
}

// No default is given, so defaultOf writes none and a row without a date holds NULL.
Column Column::Date(const QString& name) {
    return {name, Type::Date, {}, 0};
}

Column Column::Blob(const QString& name) {
    return {name, Type::Blob, {}, 0};
}

// SQLite doesn't enforce the size: TEXT(50) also takes longer texts. The collation must be
// registered on a connection before it can use such a column.
static QString typeOf(const Column& column) {
    switch (column.type) {
    case Column::Type::Long:
        return "INTEGER";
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

// Yes/no values are written as numbers, true as DEFAULT 1. Quotes in texts are doubled: it's
// becomes DEFAULT 'it''s'.
static QString defaultOf(const Column& column) {
    if (!column.defaultValue.isValid()) return {};
    if (column.type == Column::Type::Long || column.type == Column::Type::YesNo)
        return " DEFAULT " + QString::number(column.defaultValue.toInt());
    return " DEFAULT '" + column.defaultValue.toString().replace('\'', "''") + '\'';
}

static QString definitionOf(const Column& column) {
    return Database::quoted(column.name) + ' ' + typeOf(column) + defaultOf(column);
}

void Table::create(const Database& database) const {
    QStringList parts;
    for (const Column& column : columns) {
        // Letter case is disregarded, as SQLite does with column names. A Long key is spelt
        // INTEGER PRIMARY KEY, which makes it the row's own number: SQLite fills it in when an
        // insert leaves it out. Its default is dropped.
        const bool isKey = column.name.compare(key, Qt::CaseInsensitive) == 0;
        if (!isKey)
            parts << definitionOf(column);
        else if (column.type == Column::Type::Long)
            parts << Database::quoted(column.name) + " INTEGER PRIMARY KEY NOT NULL";
        else
            parts << definitionOf(column) + " PRIMARY KEY NOT NULL";
    }
    // If an index fails, the table goes too; otherwise complete() would later find the table and
    // not make the index.
    Transaction transaction(database);
    database.execute("CREATE TABLE " + Database::quoted(name) + " (" + parts.join(", ") + ')');
    for (const QString& column : indexes)
        addIndex(database, name, column);
    transaction.commit();
}

// Returns the names of the columns that were added, for a new table all of them; empty when
// nothing was missing. Indexes are made for a new table only.
QStringList Table::complete(const Database& database) const {
    QStringList added;
    if (!database.hasTable(name)) {
        create(database);
        for (const Column& column : columns)
            added << column.name;
        return added;
    }
    const QStringList present = database.columns(name);
    QList<Column> missing;
    for (const Column& column : columns)
        if (!present.contains(column.name, Qt::CaseInsensitive)) missing << column;
    if (missing.isEmpty()) return added;

    // Either all missing columns are added or none.
    Transaction transaction(database);
    for (const Column& column : missing) {
        addColumn(database, name, column);
        added << column.name;
    }
    transaction.commit();
    return added;
}

// False when the column is there already, whatever its type. Existing rows take the default of the
// new column.
bool addColumn(const Database& database, const QString& table, const Column& column) {
    if (database.hasColumn(table, column.name)) return false;
    database.execute("ALTER TABLE " + Database::quoted(table) + " ADD COLUMN " + definitionOf(column));
    return true;
}

// The index is named after table and column. One of that name that exists already is left alone,
// even if it differs in being unique.
void addIndex(const Database& database, const QString& table, const QString& column, bool unique) {
    database.execute(QString("CREATE %1INDEX IF NOT EXISTS %2 ON %3 (%4)")
                         .arg(unique ? "UNIQUE " : "", Database::quoted(table + '_' + column),
                              Database::quoted(table), Database::quoted(column)));
}
