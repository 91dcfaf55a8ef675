// What a damaged database still holds, copied into a new one.
#include "DatabaseRescue.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "Failure.h"

#include <QFile>
#include <QHash>
#include <QScopeGuard>
#include <QSet>
#include <QtEndian>

#include <algorithm>
#include <cerrno>
#include <limits>
#include <optional>

namespace {

// False when pages are damaged; any other failure (a full disk) goes on to the caller.
template <typename Step>
bool reads(Step&& step) {
    try {
        step();
        return true;
    } catch (const Failure& failure) {
        if (failure.number() != Failure::DatabaseDamaged) throw;
        return false;
    }
}

// Of the page in which the file was cut off only so many bytes are there. Rows that don't lie whole in them
// would read as empty or garbled ones. False when there were such.
bool dropCutRows(QByteArray& page, qsizetype left) {
    constexpr char leavesOfTable = 0x0d, leavesOfIndex = 0x0a;
    constexpr qsizetype countAt = 3, head = 8;
    if (left < head || (page[0] != leavesOfTable && page[0] != leavesOfIndex)) return true;
    const auto number = [&](qsizetype at) { return qFromBigEndian<quint16>(page.constData() + at); };
    const auto setNumber = [&](qsizetype at, qsizetype value) {
        qToBigEndian(quint16(value), page.data() + at);
    };

    // Rows fill the page from its end: behind the last one that begins there, nothing is whole.
    const qsizetype count = std::min<qsizetype>(number(countAt), (left - head) / 2);
    qsizetype last = 0;
    for (qsizetype row = 0; row < count; ++row)
        if (const qsizetype start = number(head + 2 * row); start < left) last = std::max(last, start);
    qsizetype kept = 0;
    for (qsizetype row = 0; row < count; ++row)
        if (const qsizetype start = number(head + 2 * row); start < last) setNumber(head + 2 * kept++, start);
    const bool isWhole = kept == number(countAt);
    setNumber(countAt, kept);
    return isWhole;
}

// SQLite refuses a file that is shorter than its header says. Empty pages in place of the missing ones are
// damaged ones to it, and the others can be read. False when rows were cut off.
bool completeLength(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadWrite)) throw Failure(Failure::AccessDenied, file.errorString());
    const QByteArray header = file.read(32);
    if (header.size() < 32) return true;
    const int stored = qFromBigEndian<quint16>(header.constData() + 16);
    const qint64 pageSize = stored == 1 ? 65536 : stored;
    const qint64 size = pageSize * qFromBigEndian<quint32>(header.constData() + 28);
    const qint64 found = file.size();
    if (found >= size) return true;
    if (!file.resize(size)) throw Failure::fromErrno(ENOSPC, {});

    const qint64 left = found % pageSize;
    file.seek(found - left);
    QByteArray page = file.read(pageSize);
    const bool isWhole = dropCutRows(page, left);
    file.seek(found - left);
    if (file.write(page) != page.size()) throw Failure::fromErrno(ENOSPC, {});
    return isWhole;
}

class TableRescue {
public:
    TableRescue(const Database& from, const Database& to, const QString& table)
        : m_from(from), m_to(to), m_table(Database::quoted(table)) {}

    // False when rows are missing.
    bool run() {
        bool isWhole = true;
        while (!reads([&] { copyRows(); })) {
            isWhole = false;
            if (!skip()) break;
        }
        return isWhole;
    }

private:
    // Up to the end, or to the first row that can't be read.
    void copyRows() {
        Query rows(m_from, "SELECT rowid, * FROM " + m_table + " WHERE rowid >= ? ORDER BY rowid", {m_next});
        QStringList names{"rowid"}, marks{"?"};
        for (int column = 1; column < rows.columnCount(); ++column) {
            names << Database::quoted(rows.columnName(column));
            marks << "?";
        }
        const QString insert = QString("INSERT OR IGNORE INTO %1 (%2) VALUES (%3)")
                                   .arg(m_table, names.join(','), marks.join(','));
        while (rows.next()) {
            QVariantList values;
            for (int column = 0; column < rows.columnCount(); ++column)
                values << rows.value(column);
            m_to.execute(insert, values);
            m_next = qMax(m_next, rows.value(0).toLongLong() + 1); // damaged pages may lead back
        }
    }

    // The number of the first row from this one on; nothing when its page can't be read, or leads back.
    std::optional<QVariant> rowFrom(qint64 number) const {
        std::optional<QVariant> row;
        reads([&] {
            row = m_from.value("SELECT rowid FROM " + m_table + " WHERE rowid >= ? ORDER BY rowid LIMIT 1",
                               {number});
        });
        if (row && row->isValid() && row->toLongLong() < number) return {};
        return row;
    }

    // Goes on behind the row or the page that can't be read; false when nothing is left.
    bool skip() {
        if (const auto row = rowFrom(m_next)) {
            m_next = qMax(m_next + 1, row->toLongLong()); // the next one may be whole
            return row->isValid();
        }
        qint64 unreadable = m_next, readable = m_next;
        for (qint64 step = 1; !rowFrom(readable); step *= 2) {
            if (step > std::numeric_limits<qint64>::max() / 4) return false;
            unreadable = readable;
            readable = m_next + step;
        }
        while (readable - unreadable > 1) {
            const qint64 middle = unreadable + (readable - unreadable) / 2;
            (rowFrom(middle) ? readable : unreadable) = middle;
        }
        m_next = readable;
        return true;
    }

    const Database& m_from;
    const Database& m_to;
    QString m_table;
    qint64 m_next = -1000; // folders of our own have numbers a little below 0
};

// Lost rows may still stand in the indexes of their table, with the columns of these: a photo with its file
// and its folder. A damaged index can name rows that never were, so two of them must agree.
void addFromIndexes(const Database& from, const Database& to, const QString& table,
                    const QStringList& indexes) {
    struct Lost {
        int found = 0;
        QVariantMap values;
    };
    QHash<qint64, Lost> rows;
    QSet<qint64> present;
    for (Query row(to, "SELECT rowid FROM " + Database::quoted(table)); row.next();)
        present << row.value(0).toLongLong();
    for (const QString& index : indexes)
        reads([&] {
            QStringList columns{"rowid"};
            for (Query column(from, "SELECT name FROM pragma_index_info(?)", {index}); column.next();)
                columns << Database::quoted(column.text(0));
            Query row(from, QString("SELECT %1 FROM %2 INDEXED BY %3")
                                .arg(columns.join(", "), Database::quoted(table), Database::quoted(index)));
            while (row.next()) {
                const qint64 number = row.value(0).toLongLong();
                if (present.contains(number)) continue;
                Lost& lost = rows[number];
                ++lost.found;
                for (int column = 1; column < row.columnCount(); ++column)
                    lost.values[columns[column]] = row.value(column);
            }
        });
    for (auto row = rows.begin(); row != rows.end(); ++row) {
        if (row->found < 2) continue;
        to.execute(QString("INSERT OR IGNORE INTO %1 (rowid, %2) VALUES (%3%4)")
                       .arg(Database::quoted(table), row->values.keys().join(", "),
                            QString::number(row.key()), QString(", ?").repeated(row->values.size())),
                   row->values.values());
    }
}

struct Description {
    QString type, name, table, sql;
};

// What is told of tables and indexes lies on pages of its own, which may be damaged too: each is asked for by
// itself. False when some can't be read.
bool readDescriptions(const Database& database, QList<Description>& found) {
    constexpr int most = 2000; // far more than any job has
    bool isWhole = true;
    for (int row = 1; row <= most; ++row) {
        isWhole &= reads([&] {
            Query query(database, "SELECT type, name, tbl_name, sql FROM sqlite_master WHERE rowid = ?",
                        {row});
            if (query.next())
                found << Description{query.text(0), query.text(1), query.text(2), query.text(3)};
        });
    }
    return isWhole;
}

} // namespace

bool Database::rescueInto(const QString& newFile) const {
    const Database target = create(newFile);
    Transaction transaction(target);
    QList<Description> descriptions;
    bool isWhole = readDescriptions(*this, descriptions);
    for (const Description& table : std::as_const(descriptions)) {
        if (table.type != "table" || table.name.startsWith("sqlite_")) continue;
        // SQLite knows no table whose description lies behind a damaged page, or is cut off.
        const bool isKnown = attempt([&] {
            Query(*this, "SELECT * FROM " + quoted(table.name) + " LIMIT 0");
            target.execute(table.sql);
        });
        if (isKnown && TableRescue(*this, target, table.name).run()) continue;
        isWhole = false;
        QStringList indexes;
        for (const Description& index : std::as_const(descriptions))
            if (index.type == "index" && index.table == table.name) indexes << index.name;
        if (isKnown) addFromIndexes(*this, target, table.name, indexes);
    }
    for (const Description& index : std::as_const(descriptions))
        if (index.type == "index" && !index.sql.isEmpty()) attempt([&] { target.execute(index.sql); });
    transaction.commit();
    return isWhole;
}

bool IsDatabaseWhole(const Database& database) {
    return database.text("PRAGMA quick_check(1)") == u"ok";
}

bool RescueDatabase(const DatabaseFile& damaged, const QString& newFile) {
    if (damaged.isJet()) throw Failure(Failure::DatabaseDamaged); // its pages mean nothing to SQLite
    const QString copy = newFile + ".damaged";
    const auto remove = qScopeGuard([&] { QFile::remove(copy); });
    damaged.copyTo(copy);
    const bool isWhole = completeLength(copy);
    return Database::open(copy, Database::Mode::Damaged).rescueInto(newFile) && isWhole;
}
