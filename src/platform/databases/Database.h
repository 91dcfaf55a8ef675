// Databases in one file each: jobs and masters. SQLite behind a small interface that always binds
// parameters and whose transactions nest.
#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <QVariant>

#include <functional>
#include <memory>

struct sqlite3;
struct sqlite3_stmt;

class Database {
public:
    // Damaged: as much of the tables' descriptions as can be read will do.
    enum class Mode { ReadWrite, ReadOnly, Exclusive, Damaged };

    Database() = default; // not open
    // Opens an existing file; throws Failure. A read-only file opens read-only, whatever the mode says (but
    // Exclusive fails). Exclusive holds until closing, against every other connection, those of this process
    // included.
    static Database open(const QString& path, Mode mode = Mode::ReadWrite);
    // Makes a new file; an existing one is a failure.
    static Database create(const QString& path);

    // Copies share the connection; the last one (or close) ends it.
    bool isOpen() const;
    explicit operator bool() const { return isOpen(); }
    void close();
    QString path() const;
    bool isReadOnly() const;
    // Another file stands at its path by now. This one can't change any more.
    bool isReplaced() const;
    // Throws when an open transaction no longer keeps others from writing: SQLite ends it after some
    // failures, and servers let the locks of a computer go that sleeps.
    void requireHeld() const;

    // Text columns compare without regard to letter case, full-width letters included: by this collation.
    static constexpr const char* collation = "LETTERS";
    // A name of a table or column as SQL wants it.
    static QString quoted(const QString& name);

    // Runs a statement; returns the number of rows changed. Dates are kept as texts that SQL can compare
    // (yyyy-MM-dd HH:mm:ss) and that QVariant reads as dates; yes/no as 1 and 0.
    int execute(const QString& sql, const QVariantList& values = {}) const;
    // The first column of the first row; invalid without a row.
    QVariant value(const QString& sql, const QVariantList& values = {}) const;
    int number(const QString& sql, const QVariantList& values = {}) const;
    QString text(const QString& sql, const QVariantList& values = {}) const;

    // Inserts one row from column names and values.
    void insert(const QString& table, const QList<std::pair<QString, QVariant>>& row) const;
    // Highest value of the column plus 1; 1 for an empty table.
    int nextId(const QString& table, const QString& column) const;

    QStringList tables() const;
    bool hasTable(const QString& table) const;
    QStringList columns(const QString& table) const;
    bool hasColumn(const QString& table, const QString& column) const;

    // Nested, counted transactions: an inner rollback undoes the inner work only.
    void begin() const;
    void commit() const;
    void rollback() const;
    int transactionDepth() const;

    // Writes a compacted copy into a new file.
    void compactInto(const QString& newFile) const;
    // As DatabaseFile::replaceBy.
    void replaceBy(const QString& made) const;
    // Writes what can still be read of a damaged database into a new file; false when rows are missing.
    bool rescueInto(const QString& newFile) const;

    // Copies the file of a database as it stands after the last commit. Copied by other means it may hold
    // half a change.
    static void copyFile(const QString& from, const QString& to);
    // Whether the file may be written: its own write bits count, whoever asks.
    static bool isWritable(const QString& path);

    sqlite3* handle() const;

private:
    struct Connection;
    std::shared_ptr<Connection> m_connection;
    friend class Query;
};

// The number that a stored value stands for: rounded half to even, a text by its leading number, 0 for Null
// and for what doesn't fit.
int VariantToLong(const QVariant& value);

// The rows of one statement. Columns count from 0 or go by name, without regard to letter case.
class Query {
public:
    Query(const Database& database, const QString& sql, const QVariantList& values = {});
    ~Query();
    Query(Query&& other) noexcept;
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    bool next();
    // Runs the statement again with other values.
    void restart(const QVariantList& values);

    int columnCount() const;
    QString columnName(int column) const;
    int column(const QString& name) const; // -1 when there is none

    bool isNull(int column) const;
    QString text(int column) const; // empty for Null
    // The same for columns whose text seldom changes from row to row: shares the memory of the likely one.
    QString text(int column, const QString& likely) const;
    int number(int column) const; // 0 for Null; a text by its leading number
    double real(int column) const;
    bool flag(int column) const { return number(column) != 0; }
    QByteArray bytes(int column) const;
    QVariant value(int column) const;

    QString text(const QString& name) const { return text(column(name)); }
    int number(const QString& name) const { return number(column(name)); }
    QVariant value(const QString& name) const { return value(column(name)); }

private:
    Database m_database;
    sqlite3_stmt* m_statement = nullptr;
    bool m_finished = false;
    mutable int m_lastColumn = -1; // columns are mostly asked for in their order
};

// A transaction for the length of a block: rolled back unless committed.
class Transaction {
public:
    explicit Transaction(const Database& database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    void commit();

private:
    Database m_database;
    bool m_open = true;
};

// One state of the database for the length of a block: what others store meanwhile doesn't show. It also
// spares each of many small queries the locking of the file.
class Snapshot {
public:
    explicit Snapshot(const Database& database);

private:
    Query m_reading; // an open one keeps the state
};
