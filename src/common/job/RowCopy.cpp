/*
 * Copies rows by matching the target's columns to the source's by name, with ids translated on the
 * way. Source reads and translates the rows, and CopyTableRows gives them their keys and inserts
 * them in one transaction. The map it returns serves as references or links for tables copied
 * later, so a table must be copied before those that point to it. AddMissingColumns, called
 * beforehand, keeps columns that the copy would otherwise leave out.
 */
#include "RowCopy.h"

#include "Failure.h"

#include <QSet>

namespace {

// A column of the target that the copy fills.
struct CopiedColumn {
    int source = -1; // position in the source's rows
    bool isKey = false;
    QVariant fixed;
    // Points into the caller's RowCopy, which therefore has to outlive the Source.
    const IdMap* references = nullptr;
    bool isLink = false;
};

QSet<int> idsOf(const Database& database, const QString& table, const QString& key) {
    QSet<int> ids;
    for (Query row(database, QString("SELECT \"%1\" FROM \"%2\"").arg(key, table)); row.next();)
        ids.insert(row.number(0));
    return ids;
}

// The rows of the source as the target wants them, but for their ids.
class Source {
public:
    Source(const Database& source, const Database& target, const QString& table, const RowCopy& how)
        : m_row(source, select(table, how), how.values), m_damage(how.damage) {
        for (Query info(target, "SELECT name, pk, dflt_value FROM pragma_table_info(?)", {table});
             info.next();) {
            const QString name = info.text(0);
            CopiedColumn column{m_row.column(name), info.flag(1), how.set.value(name)};
            // Neither in the source nor set by the caller: left out of the INSERT, so that the
            // target fills in its own default.
            if (column.source < 0 && !column.fixed.isValid()) continue;
            column.isLink = how.links.contains(name);
            const QHash<QString, IdMap>& references = column.isLink ? how.links : how.references;
            if (const auto it = references.find(name); it != references.end())
                column.references = &it.value();
            if (column.isKey) key = name;
            m_columns << column;
            m_names << '"' + name + '"';
            m_places << (info.isNull(2) ? QString("?") : QString("ifnull(?, %1)").arg(info.text(2)));
        }
    }

    QString key; // of the target; empty when the copy doesn't fill it

    QString insertion(const QString& table) const {
        return QString("INSERT INTO \"%1\" (%2) VALUES (%3)")
            .arg(table, m_names.join(", "), m_places.join(", "));
    }
    const QList<CopiedColumn>& columns() const { return m_columns; }

    // The next row whose references were copied.
    bool next(QVariantList& copy) {
        while (step()) {
            copy.resize(m_columns.size());
            if (take(copy)) return true;
        }
        return false;
    }

private:
    static QString select(const QString& table, const RowCopy& how) {
        QString select = "SELECT * FROM " + (how.from.isEmpty() ? Database::quoted(table) : how.from);
        if (!how.where.isEmpty()) select += " WHERE " + how.where;
        if (!how.order.isEmpty()) select += " ORDER BY " + how.order;
        return select;
    }

    // With a damage list, a damaged table ends here as if its rows had run out; those read before
    // are kept. Other failures are thrown on.
    bool step() {
        try {
            return m_row.next();
        } catch (const Failure& failure) {
            if (!m_damage || failure.number() != Failure::DatabaseDamaged) throw;
            *m_damage << failure.description().section(u'\n', 1, 1); // the line that names the table
            return false;
        }
    }

    bool take(QVariantList& copy) const {
        for (qsizetype i = 0; i < m_columns.size(); ++i) {
            const CopiedColumn& column = m_columns[i];
            QVariant value = column.fixed.isValid() ? column.fixed : m_row.value(column.source);
            // Null and 0 name no row and pass unchanged. Values set by the caller are translated
            // too.
            if (const int id = column.references ? value.toInt() : 0; id != 0) {
                // If 7 wasn't copied, a reference to 7 drops the whole row, while a link to 7
                // becomes 0 and the row stays.
                if (!column.isLink && !column.references->contains(id)) return false;
                value = column.references->value(id, 0);
            }
            copy[i] = std::move(value);
        }
        return true;
    }

    Query m_row;
    QStringList* m_damage;
    QList<CopiedColumn> m_columns;
    QStringList m_names, m_places;
};

} // namespace

IdMap CopyTableRows(const Database& source, const Database& target, const QString& table,
                    const RowCopy& how) {
    Source rows(source, target, table, how);
    // No column can be filled, so nothing is inserted; one row is read all the same.
    if (rows.columns().isEmpty()) {
        QVariantList none;
        rows.next(none); // an unreadable table tells so
        return {};
    }

    // Within one database all are read before the first is written: it may be the same table.
    QList<QVariantList> waiting;
    if (source.handle() == target.handle())
        for (QVariantList row; rows.next(row);)
            waiting << row;

    Transaction transaction(target);
    QSet<int> taken = rows.key.isEmpty() ? QSet<int>() : idsOf(target, table, rows.key);
    int next = rows.key.isEmpty() ? 0 : target.nextId(table, rows.key);
    IdMap newIds;
    // Prepared once with empty values; each row then restarts it with its own.
    Query insert(target, rows.insertion(table), QVariantList(rows.columns().size()));
    const auto write = [&](QVariantList& copy) {
        for (qsizetype i = 0; i < copy.size(); ++i) {
            if (!rows.columns()[i].isKey) continue;
            const int oldId = copy[i].toInt();
            // With 1 and 2 taken and next at 3, the ids 2, 3, 5 become 3, 4, 5: the 2 is taken,
            // its new id then takes the 3, and the 5 is free.
            const int id = how.newIds || copy[i].isNull() || taken.contains(oldId) ? next : oldId;
            copy[i] = id;
            taken.insert(id);
            // Stays above each id written, so that a kept high id can't be given out again.
            next = qMax(next, id + 1);
            newIds.insert(oldId, id);
        }
        insert.restart(copy);
        insert.next();
        if (how.copied) how.copied();
    };
    for (QVariantList& row : waiting)
        write(row);
    // Rows from another database are written as they are read, so a large table needn't fit into
    // memory.
    if (source.handle() != target.handle())
        for (QVariantList row; rows.next(row);)
            write(row);
    transaction.commit();
    return newIds;
}

void AddMissingColumns(const Database& source, const Database& target, const QString& table) {
    for (Query column(source, "SELECT name, type, dflt_value FROM pragma_table_info(?)", {table});
         column.next();) {
        if (target.hasColumn(table, column.text(0))) continue;
        QString type = column.text(1);
        if (type.startsWith("TEXT")) type += QString(" COLLATE ") + Database::collation;
        if (!column.isNull(2)) type += " DEFAULT " + column.text(2);
        target.execute(QString("ALTER TABLE %1 ADD COLUMN %2 %3")
                           .arg(Database::quoted(table), Database::quoted(column.text(0)), type));
    }
}
