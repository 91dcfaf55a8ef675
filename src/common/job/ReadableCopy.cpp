/*
 * Copies each table of a file into a new database in a temporary folder, within one transaction;
 * the columns get names but no types or constraints. Queries then run on that copy, after complete
 * has added what they need.
 */
#include "ReadableCopy.h"

#include "RowCopy.h"

ReadableCopy::ReadableCopy(const QString& file, QStringList* damage)
    : m_database(Database::create(m_place.filePath("copy"))) {
    const Database source = Database::open(file, Database::Mode::ReadOnly);
    Transaction transaction(m_database);
    for (const QString& table : source.tables()) {
        QStringList columns;
        for (const QString& column : source.columns(table))
            columns << Database::quoted(column);
        m_database.execute(QString("CREATE TABLE %1 (%2)").arg(Database::quoted(table), columns.join(", ")));
        CopyTableRows(source, m_database, table, {.damage = damage});
    }
    transaction.commit();
}

bool ReadableCopy::complete(const Database& copy, const QString& table, const QStringList& columns) {
    // This list also tells whether the table exists: the first missing column creates it, and the
    // following ones find the list filled and alter it.
    QStringList present = copy.columns(table);
    const bool isThere = !present.isEmpty();
    for (const QString& column : columns) {
        if (present.contains(column, Qt::CaseInsensitive)) continue;
        copy.execute(QString(present.isEmpty() ? "CREATE TABLE %1 (%2)" : "ALTER TABLE %1 ADD COLUMN %2")
                         .arg(Database::quoted(table), Database::quoted(column)));
        present << column;
    }
    return isThere;
}
