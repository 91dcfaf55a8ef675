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
