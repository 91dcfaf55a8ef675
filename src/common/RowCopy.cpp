/*
 * Copies chosen rows of a table into the same table of another database, or of the same one, with
 * new ids where needed. CopyTableRows pairs columns by name, reads the rows into memory,
 * translates their references and inserts them in one transaction. The map of old to new ids that
 * it returns can serve as references for a later call, so a table must be copied before those that
 * refer to it.
 */
#include "RowCopy.h"

#include <QSet>

// A column of the target that the copy fills.
struct CopiedColumn {
    int source = -1; // position in the source's rows
    bool isKey = false;
    QVariant fixed;
    const IdMap* references = nullptr;
};

static QSet<int> idsOf(const Database& database, const QString& table, const QString& key) {
    QSet<int> ids;
    for (Query row(database, QString("SELECT \"%1\" FROM \"%2\"").arg(key, table)); row.next();)
        ids.insert(row.number(0));
    return ids;
}

IdMap CopyTableRows(const Database& source, const Database& target, const QString& table,
                    const RowCopy& how) {
    QString select = QString("SELECT * FROM \"%1\"").arg(table);
    if (!how.where.isEmpty()) select += " WHERE " + how.where;
    if (!how.order.isEmpty()) select += " ORDER BY " + how.order;
    Query row(source, select, how.values);

    QString key;
    QList<CopiedColumn> columns;
    QStringList names, places;
    for (Query info(target, "SELECT name, pk, dflt_value FROM pragma_table_info(?)", {table}); info.next();) {
        const QString name = info.text(0);
        CopiedColumn column{row.column(name), info.flag(1), how.set.value(name), nullptr};
        // Neither in the source nor given by the caller: left out of the INSERT, so the target's
        // own default applies.
        if (column.source < 0 && !column.fixed.isValid()) continue;
        if (const auto it = how.references.find(name); it != how.references.end())
            column.references = &it.value();
        if (column.isKey) key = name;
        columns << column;
        names << '"' + name + '"';
        // dflt_value is SQL text, so it goes into the statement itself; it replaces a null that an
        // explicit insert would otherwise store.
        places << (info.isNull(2) ? QString("?") : QString("ifnull(?, %1)").arg(info.text(2)));
    }

    // Read whole before the first row is written: source and target may be the same table.
    QList<QVariantList> copies;
    while (row.next()) {
        QVariantList copy;
        bool isWhole = true;
        for (const CopiedColumn& column : columns) {
            QVariant value = column.fixed.isValid() ? column.fixed : row.value(column.source);
            // 0 refers to nothing and is kept. Any other id missing from the map drops the whole
            // row, so no copy points to a row that wasn't copied.
            if (const int id = value.toInt(); column.references && id != 0) {
                isWhole = isWhole && column.references->contains(id);
                value = column.references->value(id);
            }
            copy << value;
        }
        if (isWhole) copies << copy;
    }

    Transaction transaction(target);
    QSet<int> taken = key.isEmpty() ? QSet<int>() : idsOf(target, table, key);
    int next = key.isEmpty() ? 0 : target.nextId(table, key);
    IdMap newIds;
    Query insert(
        target,
        QString("INSERT INTO \"%1\" (%2) VALUES (%3)").arg(table, names.join(", "), places.join(", ")),
        QVariantList(columns.size()));
    for (QVariantList& copy : copies) {
        for (int i = 0; i < columns.size(); ++i) {
            if (!columns[i].isKey) continue;
            const int oldId = copy[i].toInt();
            // The old id is kept if it is free and newIds is off. With 5 taken and next at 6, row
            // 5 becomes 6 and next 7; a row 9 then stays 9 and next becomes 10.
            const int id = how.newIds || copy[i].isNull() || taken.contains(oldId) ? next : oldId;
            copy[i] = id;
            taken.insert(id);
            next = qMax(next, id + 1);
            newIds.insert(oldId, id);
        }
        insert.restart(copy);
        insert.next();
    }
    transaction.commit();
    return newIds;
}
