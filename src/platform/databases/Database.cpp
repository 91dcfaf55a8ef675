/*
 * Opens SQLite databases, runs statements on them and turns SQLite's errors into Failures.
 * Database holds a Connection with the handle, the file layer below it and a cache of idle
 * statements. A Query takes its statement from that cache, binds values, steps through rows and
 * gives the statement back when it ends. Transactions nest: a depth in the Connection tells
 * whether begin, commit and rollback work on the real transaction or on a savepoint. Errors in
 * opening, preparing and stepping pass through Connection::failure, which also makes the program
 * leave the queue of those who wait to write.
 */
#include "Database.h"

#include "DatabaseFile.h"
#include "DatabaseLocking.h"
#include "DatabaseNames.h"
#include "DatabaseUser.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileHandle.h"
#include "JetFile.h"
#include "Paths.h"
#include "Text.h"
#include "TextSearch.h"

#include <QCache>
#include <QDateTime>
#include <QDeadlineTimer>
#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <QThread>

#include <algorithm>
#include <cerrno>
#include <sqlite3.h>
#include <unistd.h>

namespace {

// Milliseconds, counted from the first refusal of a lock.
constexpr int patience = 3000;           // with others who write
constexpr int patienceOnServers = 10000; // whose changes take longer
// In bytes, for a single text or blob. What is longer ends as SQLITE_TOOBIG.
constexpr int longestValue = 50'000'000; // a stranger's database could ask for any amount of memory
// Each statement costs one in the cache; beyond this number those that were not used for longest
// are finalized.
constexpr int cachedStatements = 200;

// SQLite tells why its last try failed. Where it can't write a journal, 3.40 looks for one to read, and none
// is there: another file beside the database tells the reason. 0: it is gone, with its disk.
int reasonOf(int systemError, const QString& path) {
    // Only "no such file" is doubtful, since it may speak of the journal. If the database exists,
    // creating a file beside it shows the true obstacle: a folder without write permission gives
    // EACCES. O_EXCL keeps a file that has the probe's name already from being touched.
    if (systemError != ENOENT) return systemError;
    if (!QFileInfo::exists(path)) return 0;
    const QByteArray probe = QFile::encodeName(QFileInfo(path).canonicalFilePath() + ".probe");
    const FileHandle file = FileHandle::open(probe, O_WRONLY | O_CREAT | O_EXCL, 0600);
    if (!file) return errno;
    ::unlink(probe);
    return systemError;
}

// The one place where SQLite's codes become the numbers that callers know.
Failure failureOf(int code, const QString& message, int systemError, const QString& path) {
    // The low byte is the primary code, the rest the detail: SQLITE_CONSTRAINT_UNIQUE is 2067, and
    // 2067 & 0xff is 19, SQLITE_CONSTRAINT. Cases that need the detail compare the whole code.
    switch (code & 0xff) {
    case SQLITE_FULL:
        return Failure::fromErrno(ENOSPC, {});
    case SQLITE_NOMEM:
        return Failure::fromErrno(ENOMEM, {});
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return Failure(Failure::DatabaseLocked, "データベースは、ほかで使用されています。\n"
                                                "しばらくしてから、もう一度おこなってください。");
    case SQLITE_READONLY:
        if (code == SQLITE_READONLY_DBMOVED) return DatabaseUser::isGone(path);
        [[fallthrough]];
    case SQLITE_PERM:
        return Failure(Failure::AccessDenied, "データベースは読み取り専用です。変更は保存できません。");
    case SQLITE_CORRUPT:
        if (code == SQLITE_CORRUPT_VTAB) return Failure(Failure::DatabaseDamaged, message + '\n' + path);
        return Failure(Failure::DatabaseDamaged, "データベースが壊れています。\n" + path);
    case SQLITE_NOTADB:
        return Failure(Failure::DatabaseDamaged,
                       "別の形式のデータベースか、壊れたファイルのため開けません。\n" + path);
    case SQLITE_TOOBIG:
        return Failure(Failure::DatabaseError,
                       "大きすぎるデータがあるため、データベースを読み取れません。\n" + path);
    case SQLITE_CONSTRAINT:
        if (code == SQLITE_CONSTRAINT_UNIQUE || code == SQLITE_CONSTRAINT_PRIMARYKEY)
            return Failure(Failure::DuplicateKey, message);
        break;
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN:
        // Reason 0 means that the database itself can't be found any more, which is told as a lost
        // connection and not as a missing file.
        if (const int reason = reasonOf(systemError, path)) return Failure::fromErrno(reason, path);
        return Failure(Failure::DeviceError,
                       "ディスクを読み書きできません。接続を確認してください。\n" + path);
    }
    return Failure(Failure::DatabaseError, message);
}

Failure failureOf(sqlite3* handle, int code, const QString& path) {
    // Until extended codes are switched on, a call returns the primary code only and the detail is
    // fetched from the handle. Later the code carries it already and is used as it is.
    return failureOf(sqlite3_errcode(handle) == (code & 0xff) ? sqlite3_extended_errcode(handle) : code,
                     QString::fromUtf8(sqlite3_errmsg(handle)), sqlite3_system_errno(handle), path);
}

// Letters differ in case only: they are equal. Most texts are told apart by their first plain letters.
int compareTexts(void*, int sizeA, const void* a, int sizeB, const void* b) {
    const auto lower = [](unsigned char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
    const auto* textA = static_cast<const unsigned char*>(a);
    const auto* textB = static_cast<const unsigned char*>(b);
    int i = 0;
    // Runs while both texts have plain ASCII letters. "Ab" against "aC" is decided at the second
    // one: b is less than c, so the result is negative. Stored indexes are sorted by this
    // function: another order would make SQLite miss rows in existing databases.
    for (; i < sizeA && i < sizeB && textA[i] < 0x80 && textB[i] < 0x80; ++i)
        if (const int difference = lower(textA[i]) - lower(textB[i])) return difference;
    // One text is the beginning of the other or equal to it: the shorter comes first, and equal
    // lengths give 0.
    if (i == sizeA || i == sizeB) return sizeA - sizeB;
    // All bytes before i are ASCII in both texts, so i is at the start of a character and the rest
    // decodes properly.
    const auto rest = [i](const unsigned char* text, int size) {
        return QString::fromUtf8(reinterpret_cast<const char*>(text) + i, size - i);
    };
    return rest(textA, sizeA).compare(rest(textB, sizeB), Qt::CaseInsensitive);
}

// Owns a statement while it is idle. A null handle may be finalized without effect, which
// prepare() relies on.
struct Statement {
    sqlite3_stmt* handle;
    ~Statement() { sqlite3_finalize(handle); }
};

// The index counts from 1. SQLITE_TRANSIENT makes SQLite copy texts and blobs at once, since the
// bytes here are gone when the function returns.
void bind(sqlite3_stmt* statement, int index, const QVariant& value) {
    const auto bindText = [&](const QString& text) {
        const QByteArray utf8 = text.toUtf8();
        sqlite3_bind_text(statement, index, utf8.constData(), int(utf8.size()), SQLITE_TRANSIENT);
    };
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr:
        sqlite3_bind_null(statement, index);
        break;
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Long:
    case QMetaType::ULong:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
        sqlite3_bind_int64(statement, index, value.toLongLong());
        break;
    case QMetaType::Float:
    case QMetaType::Double:
        sqlite3_bind_double(statement, index, value.toDouble());
        break;
    case QMetaType::QByteArray: {
        const QByteArray bytes = value.toByteArray();
        sqlite3_bind_blob(statement, index, bytes.constData(), int(bytes.size()), SQLITE_TRANSIENT);
        break;
    }
    case QMetaType::QDateTime:
        // Dates are stored as text with the largest unit first, so that they sort by time:
        // 2024-03-05 07:08:09. An invalid date becomes NULL.
        if (const QDateTime date = value.toDateTime(); date.isValid())
            bindText(date.toString("yyyy-MM-dd HH:mm:ss"));
        else
            sqlite3_bind_null(statement, index);
        break;
    case QMetaType::QDate:
        if (const QDate date = value.toDate(); date.isValid())
            bindText(date.toString("yyyy-MM-dd"));
        else
            sqlite3_bind_null(statement, index);
        break;
    default:
        // Enumerations count as their numbers.
        if (value.metaType().flags() & QMetaType::IsEnumeration)
            sqlite3_bind_int64(statement, index, value.toLongLong());
        else
            bindText(value.toString());
    }
}

} // namespace

// --- the connection ------------------------------------------------------------------------------------

struct Database::Connection {
    QString path;
    // True for a Jet file too, whatever mode was asked for.
    bool readOnly = false;
    std::unique_ptr<DatabaseFile> file; // ends after the handle
    sqlite3* handle = nullptr;
    // Set anew at the start of each wait.
    QDeadlineTimer patienceEnds;
    // 0 without a transaction, 1 inside BEGIN, and one more for each savepoint. It may be above 0
    // although SQLite has dropped the transaction; checkTransaction finds that out.
    int depth = 0;
    // Keyed by the SQL text. A statement in use is not in here, so two queries with the same text
    // never share one.
    QCache<QString, Statement> idle{cachedStatements};

    ~Connection() { close(); }

    // Can be called repeatedly and after a failed opening. Idle statements are finalized while the
    // handle is still there, and the file layer goes last because the handle works through it.
    void close() {
        idle.clear();
        if (!handle) return;
        // Queries that still live end here; they give their statements back later. SQLite would keep an open
        // transaction until then.
        for (sqlite3_stmt* statement = sqlite3_next_stmt(handle, nullptr); statement;
             statement = sqlite3_next_stmt(handle, statement))
            sqlite3_reset(statement);
        // Autocommit is off exactly while a transaction is open; what was not committed is undone.
        if (!sqlite3_get_autocommit(handle)) sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr);
        CloseLocking(handle);
        handle = nullptr;
        depth = 0;
        file.reset();
    }

    // What a call to SQLite has ended with. Nobody waits for others any more.
    Failure failure(int code) const {
        file->leaveQueue();
        // A refusal noted by the file layer takes precedence over the code that SQLite made of it.
        if (const std::optional<Failure> refusal = file->takeRefusal()) return *refusal;
        const Failure failure = failureOf(handle, code, path);
        // Who else uses the file is asked only for a lock; for other failures the name would
        // explain nothing.
        const QString colleague =
            failure.number() == Failure::DatabaseLocked ? DatabaseUser::colleague(path) : QString();
        return colleague.isEmpty()
                   ? failure
                   : Failure(failure.number(), failure.description() + "\n\n使用中: " + colleague);
    }

    // SQLITE_ROW and SQLITE_DONE would throw as well, so results of sqlite3_step don't belong
    // here.
    void check(int code) const {
        if (code != SQLITE_OK) throw failure(code);
    }

    void run(const QString& sql) const {
        check(sqlite3_exec(handle, sql.toUtf8(), nullptr, nullptr, nullptr));
    }

    // Called again and again while others keep SQLite from going on; false gives up.
    bool waits(int count) {
        // SQLite counts from 0 for each lock it waits for, so the deadline starts with the first
        // call and the later ones only test it.
        if (count == 0) patienceEnds.setRemainingTime(file->isOnServer() ? patienceOnServers : patience);
        file->queue(patienceEnds);
        // The pauses grow from 0 to 25 ms: the first 25 calls sleep 300 ms together, after that
        // each sleeps 25. Short locks are noticed quickly and long ones cost little work.
        QThread::msleep(std::min(count, 25));
        return !patienceEnds.hasExpired();
    }

    void openHandle(int flags, bool isDamaged = false) {
        const bool isJet = file->isJet();
        // The flags that were passed are replaced: the handle is a database in memory that
        // JetFile::show fills at the end.
        if (isJet) flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_MEMORY; // its tables are shown there
        const int code = OpenLocking(*file, QFile::encodeName(path), flags | SQLITE_OPEN_NOMUTEX, &handle);
        if (code != SQLITE_OK) {
            // The failure is made before close(), since message and code are read from the handle.
            const Failure reason = failure(code);
            close();
            throw reason;
        }
        sqlite3_extended_result_codes(handle, 1);
        sqlite3_limit(handle, SQLITE_LIMIT_LENGTH, longestValue);
        sqlite3_busy_handler(
            handle, [](void* self, int count) { return int(static_cast<Connection*>(self)->waits(count)); },
            this);
        sqlite3_db_config(handle, SQLITE_DBCONFIG_DQS_DML, 0, nullptr); // a misspelt "name" is no text
        // A database may come from a stranger: nothing in it runs on its own. Temporary triggers still do.
        for (const int option :
             {SQLITE_DBCONFIG_ENABLE_TRIGGER, SQLITE_DBCONFIG_ENABLE_VIEW, SQLITE_DBCONFIG_TRUSTED_SCHEMA})
            sqlite3_db_config(handle, option, 0, nullptr);
        // Must come before the first statement that sorts or compares a column with this
        // collation. Both registrations hold for this connection only.
        check(sqlite3_create_collation(handle, Database::collation, SQLITE_UTF8, nullptr, compareTexts));
        check(TextSearch::addTo(handle));
        // With this setting SQLite counts the schema as loaded even where parts of it can't be
        // read.
        if (isDamaged) check(sqlite3_exec(handle, "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr));
        // Others can read while a long transaction is open: its pages stay in memory. And a change is stored
        // only when the drive knows that the journal is gone: after a power failure that would undo it.
        constexpr char settings[] = "PRAGMA cache_spill = OFF; PRAGMA cache_size = -32000; "
                                    "PRAGMA temp_store = MEMORY; PRAGMA synchronous = EXTRA";
        check(sqlite3_exec(handle, settings, nullptr, nullptr, nullptr));
        // Reads the first page, and rolls back what a program that died has left. Columns that are computed
        // when somebody reads them could fill the memory; ours have none.
        bool isComputed = false;
        const int read = sqlite3_exec(
            handle,
            "SELECT 1 FROM sqlite_master AS item, pragma_table_xinfo(item.name) AS part "
            "WHERE item.type = 'table' AND item.rootpage > 0 AND part.hidden > 1 LIMIT 1",
            [](void* found, int, char**, char**) { return *static_cast<bool*>(found) = true, 0; },
            &isComputed, nullptr);
        if (isComputed)
            throw Failure(Failure::DatabaseError,
                          "計算で求める項目があるため、データベースを開けません。\n" + path);
        // For a damaged database a failed first read is no obstacle: what can still be read is
        // wanted.
        if (!isDamaged) check(read);
        if (isJet) JetFile::show(path, handle);
    }

    // When SQLite itself has given up the transaction, nothing may be written outside of it.
    void checkTransaction() const {
        // Autocommit is on although a level is counted: SQLite has rolled back by itself, as it
        // may on a full disk. A further change would be stored at once and alone.
        if (depth > 0 && sqlite3_get_autocommit(handle))
            throw Failure(Failure::DatabaseError, "データベースの更新は取り消されました。");
    }

    sqlite3_stmt* prepare(const QString& sql) {
        checkTransaction();
        // take() removes the statement from the cache. The exchange leaves a null handle behind,
        // so that the Statement's destructor doesn't finalize what is returned.
        if (std::unique_ptr<Statement> cached{idle.take(sql)}) return std::exchange(cached->handle, nullptr);
        const QByteArray utf8 = sql.toUtf8();
        sqlite3_stmt* statement = nullptr;
        const char* rest = nullptr;
        // The length includes the closing zero byte, which spares SQLite a copy of the text.
        check(sqlite3_prepare_v3(handle, utf8, int(utf8.size()) + 1, SQLITE_PREPARE_PERSISTENT, &statement,
                                 &rest));
        // "SELECT 1;" passes, but "SELECT 1; SELECT 2" leaves a rest and is refused, because the
        // second part would silently never run. SQL that is empty or only a comment gives no
        // statement at all.
        if (!statement || !QByteArray(rest).trimmed().isEmpty()) {
            sqlite3_finalize(statement);
            throw Failure(Failure::InvalidCall, "One statement at a time: " + sql);
        }
        return statement;
    }

    // The reset releases the locks of a query that wasn't read to its end.
    void giveBack(sqlite3_stmt* statement) {
        sqlite3_reset(statement);
        if (!handle) {
            sqlite3_finalize(statement);
            return;
        }
        // Otherwise large texts and blobs would stay in memory while the statement is idle.
        sqlite3_clear_bindings(statement);
        // If a second query with the same text has given its statement back before, the cache
        // deletes that one and keeps this.
        idle.insert(QString::fromUtf8(sqlite3_sql(statement)), new Statement{statement});
    }
};

static void requireFile(const QString& path) {
    if (!QFileInfo::exists(path)) throw Failure::fromErrno(ENOENT, path);
}

// It lies beside the file itself, not beside a link to it.
static QString journalOf(const QString& path) {
    return QFileInfo(path).canonicalFilePath() + DatabaseNames::journal;
}

// The folder counts as well as the file: SQLite creates its journal there before it changes
// anything.
bool Database::isWritable(const QString& path) {
    const QString folder = QFileInfo(journalOf(path)).path();
    return !Paths::isReadOnly(path) && access(QFile::encodeName(folder), W_OK) == 0 &&
           DatabaseUser::canChange(path);
}

Database Database::open(const QString& path, Mode mode) {
    requireFile(path);
    // SQLite would take it for a new one.
    if (QFileInfo(path).size() == 0) throw failureOf(SQLITE_CORRUPT, {}, 0, path);
    const bool writable = isWritable(path);
    // Refused before anything is opened. The other modes go on and open the file for reading only.
    if (mode == Mode::Exclusive && !writable) throw failureOf(SQLITE_READONLY, {}, 0, path);

    Database database;
    database.m_connection = std::make_shared<Connection>();
    Connection& connection = *database.m_connection;
    connection.path = path;
    const auto connect = [&] {
        const bool writes = writable && mode != Mode::ReadOnly;
        connection.file = std::make_unique<DatabaseFile>(path, writes, mode == Mode::Exclusive);
        // DatabaseFile has to exist first, as it tells whether this is a Jet file.
        connection.readOnly = !writes || connection.file->isJet();
        connection.openHandle(connection.readOnly ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE,
                              mode == Mode::Damaged);
    };
    try {
        connect();
    } catch (const Failure& failure) {
        // What a program that died has left must be undone first, and only a writer can do that.
        if (failure.number() != Failure::AccessDenied || mode != Mode::ReadOnly || !writable) throw;
        // The failed connection lets go of the file before another one is opened. That one is
        // closed again at once; opening it has already undone the leavings. If the second
        // connect() fails too, its failure goes to the caller.
        connection.close();
        open(path);
        connect();
    }
    return database;
}

// An empty file would count as damaged.
static void writeFirstPage(const QString& path) {
    DatabaseFile file(path, true, false);
    sqlite3* handle = nullptr;
    // Declared after the file, so it runs first and the handle is closed while the file layer is
    // still there. In case of an error the failure is built before that.
    const auto close = qScopeGuard([&] { CloseLocking(handle); });
    int code = OpenLocking(file, QFile::encodeName(path), SQLITE_OPEN_READWRITE, &handle);
    // The value is the one a new database has anyway, but setting it makes SQLite write the first
    // page.
    if (code == SQLITE_OK) code = sqlite3_exec(handle, "PRAGMA user_version = 0", nullptr, nullptr, nullptr);
    if (code != SQLITE_OK) throw failureOf(handle, code, path);
}

Database Database::create(const QString& path) {
    QFile file(path);
    // NewOnly tests and creates in one step, so a file that somebody else makes at the same moment
    // isn't overwritten.
    if (!file.open(QIODevice::WriteOnly | QIODevice::NewOnly)) {
        if (QFileInfo::exists(path)) throw Failure(Failure::FileExists, path);
        throw Failure::fromErrno(errno, path);
    }
    file.close();
    FileAccess::shareNew(path);
    // Must precede open(), which refuses a file of size 0.
    writeFirstPage(path);
    return open(path);
}

bool Database::isOpen() const {
    return m_connection && m_connection->handle;
}

void Database::close() {
    if (m_connection) m_connection->close();
    m_connection.reset();
}

QString Database::path() const {
    return m_connection ? m_connection->path : QString();
}

bool Database::isReadOnly() const {
    return m_connection && m_connection->readOnly;
}

// True when another file has taken the path since this one was opened. A file that was merely
// deleted gives false.
bool Database::isReplaced() const {
    return isOpen() && !m_connection->file->isInPlace() && QFileInfo::exists(path());
}

sqlite3* Database::handle() const {
    // Methods that need a connection call this first, some of them for this exception alone.
    if (!isOpen()) throw Failure(Failure::DatabaseNotOpen, "データベースが初期化されていません。");
    return m_connection->handle;
}

// --- statements --------------------------------------------------------------------------------------------

QString Database::quoted(const QString& name) {
    const auto isPlain = [](QChar letter) { return letter.isLetterOrNumber() || letter == u'_'; };
    // Plain names need no further work. Others may come in brackets: [Item No] becomes "Item No".
    // Quotes inside are doubled, so a name can't end the quoting early.
    if (std::ranges::all_of(name, isPlain)) return '"' + name + '"';
    QString plain = name.trimmed();
    if (plain.size() > 2 && plain.startsWith('[') && plain.endsWith(']'))
        plain = plain.sliced(1, plain.size() - 2);
    return '"' + plain.trimmed().replace('"', "\"\"") + '"';
}

int Database::execute(const QString& sql, const QVariantList& values) const {
    Query query(*this, sql, values);
    // A statement does its work while it is stepped, so all rows are passed over up to the end.
    while (query.next()) {
    }
    // Only INSERT, UPDATE and DELETE set this count. After another statement, such as CREATE
    // TABLE, it is still that of an earlier change.
    return sqlite3_changes(handle());
}

QVariant Database::value(const QString& sql, const QVariantList& values) const {
    Query query(*this, sql, values);
    // Without a row the result is invalid, the same as for NULL: callers can't tell the two apart.
    return query.next() ? query.value(0) : QVariant();
}

int Database::number(const QString& sql, const QVariantList& values) const {
    Query query(*this, sql, values);
    return query.next() ? query.number(0) : 0;
}

QString Database::text(const QString& sql, const QVariantList& values) const {
    Query query(*this, sql, values);
    return query.next() ? query.text(0) : QString();
}

void Database::insert(const QString& table, const QList<std::pair<QString, QVariant>>& row) const {
    QStringList names, marks;
    QVariantList values;
    // Values are bound and never part of the SQL: Id and Name give ("Id","Name") VALUES (?,?).
    // Rows with the same columns thus share one cached statement.
    for (const auto& [name, value] : row) {
        names << quoted(name);
        marks << "?";
        values << value;
    }
    execute("INSERT INTO " + quoted(table) + " (" + names.join(',') + ") VALUES (" + marks.join(',') + ')',
            values);
}

int Database::nextId(const QString& table, const QString& column) const {
    // In an empty table max() is NULL, which number() reads as 0, so the first id is 1. The id
    // isn't reserved: ask for it in the transaction that inserts the row, or another program may
    // get the same one.
    return number("SELECT max(" + quoted(column) + ") FROM " + quoted(table)) + 1;
}

// --- the schema -----------------------------------------------------------------------------------------

static QStringList firstColumn(const Database& database, const QString& sql,
                               const QVariantList& values = {}) {
    QStringList result;
    for (Query query(database, sql, values); query.next();)
        result << query.text(0);
    return result;
}

QStringList Database::tables() const {
    // SQLite's own tables are left out. The underscore is escaped because LIKE takes it for any
    // character.
    return firstColumn(*this,
                       "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite\\_%' "
                       "ESCAPE '\\' ORDER BY rowid");
}

bool Database::hasTable(const QString& table) const {
    return tables().contains(table, Qt::CaseInsensitive);
}

QStringList Database::columns(const QString& table) const {
    // The table name is a bound value here and must not be quoted. An unknown table gives an empty
    // list and no failure.
    return firstColumn(*this, "SELECT name FROM pragma_table_info(?)", {table});
}

bool Database::hasColumn(const QString& table, const QString& column) const {
    return columns(table).contains(column, Qt::CaseInsensitive);
}

// --- transactions ---------------------------------------------------------------------------------------

void Database::begin() const {
    handle();
    m_connection->checkTransaction();
    int& depth = m_connection->depth;
    // IMMEDIATE takes the right to write at once: waiting for others happens here and not halfway
    // through the changes. Inside a transaction a savepoint is set instead; the first one, at
    // depth 1, is level1.
    m_connection->run(depth == 0 ? QString("BEGIN IMMEDIATE") : QString("SAVEPOINT level%1").arg(depth));
    // Counted only after success, so a failed begin needs no rollback.
    ++depth;
}

void Database::commit() const {
    handle();
    int& depth = m_connection->depth;
    if (depth == 0) throw Failure(Failure::InvalidCall, "No transaction is open");
    // At depth 2 this releases level1, and only at depth 1 is anything stored for good. If COMMIT
    // fails, the depth stays, and the caller can still roll back.
    m_connection->run(depth == 1 ? QString("COMMIT") : QString("RELEASE level%1").arg(depth - 1));
    --depth;
}

void Database::rollback() const {
    handle();
    int& depth = m_connection->depth;
    if (depth == 0) throw Failure(Failure::InvalidCall, "No transaction is open");
    // A full disk may have made SQLite roll back everything already.
    if (!sqlite3_get_autocommit(m_connection->handle))
        m_connection->run(depth == 1 ? QString("ROLLBACK")
                                     : QString("ROLLBACK TO level%1; RELEASE level%1").arg(depth - 1));
    // Lowered even if SQLite has already ended everything, so that the outer levels can finish
    // their own rollbacks in turn.
    --depth;
}

void Database::requireHeld() const {
    handle();
    m_connection->checkTransaction();
    // For callers that must know whether the file is still theirs before they go on. A refusal
    // noted by the file layer is thrown in preference to the general failure.
    if (!m_connection->file->isOurs())
        throw m_connection->file->takeRefusal().value_or(Failure(Failure::DatabaseLocked));
}

int Database::transactionDepth() const {
    return m_connection ? m_connection->depth : 0;
}

// If begin() throws, the object never comes into being and its destructor doesn't run, so no
// foreign level is rolled back.
Transaction::Transaction(const Database& database) : m_database(database) {
    m_database.begin();
}

Transaction::~Transaction() {
    // Reached without commit() when an exception or an early return leaves the block. Only the
    // level begun here is undone.
    if (m_open) attempt([&] { m_database.rollback(); });
}

void Transaction::commit() {
    // When this throws, m_open stays true and the destructor rolls back.
    m_database.commit();
    m_open = false;
}

// --- copies ---------------------------------------------------------------------------------------------

void Database::compactInto(const QString& newFile) const {
    // Tested first, because the cleanup below deletes newFile and must not hit a file that was
    // there before.
    if (QFileInfo::exists(newFile)) throw Failure(Failure::FileExists, newFile);
    if (JetFile::isOpenIn(*this)) throw failureOf(SQLITE_READONLY, {}, 0, path()); // no rows would come along
    try {
        // SQLite refuses VACUUM inside a transaction, so none may be open.
        execute("VACUUM INTO ?", {newFile});
    } catch (...) {
        QFile::remove(newFile);
        throw;
    }
}

void Database::replaceBy(const QString& made) const {
    handle();
    m_connection->file->replaceBy(made);
}

void Database::copyFile(const QString& from, const QString& to) {
    requireFile(from);
    // If a journal is there, the database file alone may hold a half-written change.
    const QString journal = journalOf(from);
    if (!isWritable(from) && QFileInfo::exists(journal)) {
        // A program died while it wrote, and here its leavings can't be undone: that is for the copy to do.
        DatabaseFile(from, false, false).copyTo(to);
        if (!QFile::copy(journal, to + DatabaseNames::journal)) throw Failure::fromErrno(EIO, to);
        // QFile::copy also takes over the permissions. The journal's copy has to be writable for
        // its owner before the copied database can be repaired with it.
        QFile::setPermissions(to + DatabaseNames::journal, QFile::ReadOwner | QFile::WriteOwner);
        // Opening the copy rolls back the unfinished change; the result itself isn't needed.
        open(to);
        return;
    }
    const Database source = open(from, Mode::ReadOnly);
    Query reading(source, "SELECT name FROM sqlite_master"); // writers wait while it stands on a row
    reading.next();
    // The query must still stand on its row here; finishing or dropping it earlier would let
    // others write during the copy.
    source.m_connection->file->copyTo(to);
}

// --- rows -----------------------------------------------------------------------------------------------

int VariantToLong(const QVariant& value) {
    // NULL and missing values count as 0. Texts are read by their leading number and other types
    // as double; both are then rounded, with 0 as the fallback.
    if (!value.isValid() || value.isNull()) return 0;
    if (value.typeId() == QMetaType::Int || value.typeId() == QMetaType::Bool) return value.toInt();
    const bool isNumber = value.typeId() != QMetaType::QString && value.canConvert<double>();
    return attemptOr(0, [&] {
        return Text::roundToLong(isNumber ? value.toDouble() : Text::leadingNumber(value.toString()));
    });
}

Query::Query(const Database& database, const QString& sql, const QVariantList& values)
    : m_database(database) {
    // Throws for a closed database before its connection is used.
    m_database.handle();
    m_statement = m_database.m_connection->prepare(sql);
    try {
        restart(values);
    } catch (...) {
        // A destructor doesn't run when its constructor throws, so the statement has to be given
        // back here.
        m_database.m_connection->giveBack(m_statement);
        throw;
    }
}

// The other query is left without a statement, so that only one of the two gives it back.
Query::Query(Query&& other) noexcept
    : m_database(other.m_database),
      m_statement(std::exchange(other.m_statement, nullptr)),
      m_finished(other.m_finished) {}

Query::~Query() {
    if (m_statement) m_database.m_connection->giveBack(m_statement);
}

// Runs the same statement again with new values, even in the middle of its rows. The reset comes
// first because SQLite refuses to bind while a statement is running. The number of values must
// match the placeholders exactly.
void Query::restart(const QVariantList& values) {
    sqlite3_reset(m_statement);
    if (sqlite3_bind_parameter_count(m_statement) != values.size())
        throw Failure(Failure::InvalidCall,
                      QString("%1 values for: ").arg(values.size()) + sqlite3_sql(m_statement));
    for (int i = 0; i < values.size(); ++i)
        bind(m_statement, i + 1, values[i]);
    m_finished = false;
}

bool Query::next() {
    // Another step after the last row would start the query from the beginning, which m_finished
    // prevents. If the database was closed meanwhile, the rows just end.
    if (m_finished || !m_database.isOpen()) return false;
    const int code = sqlite3_step(m_statement);
    if (code == SQLITE_ROW) return true;
    m_finished = true;
    if (code == SQLITE_DONE) {
        sqlite3_reset(m_statement); // lets writers in
        return false;
    }
    // Read before the reset, which is itself a call that can change the handle's error state.
    const Failure failure = m_database.m_connection->failure(code);
    sqlite3_reset(m_statement);
    throw failure;
}

int Query::columnCount() const {
    return sqlite3_column_count(m_statement);
}

QString Query::columnName(int column) const {
    return QString::fromUtf8(sqlite3_column_name(m_statement, column));
}

int Query::column(const QString& name) const {
    const int count = columnCount();
    for (int i = 1; i <= count; ++i) {
        // The search starts behind the column found last and goes round: with 5 columns and 1
        // found last, it tries 2, 3, 4, 0, 1. Code that reads columns in the order of the SELECT
        // hits at the first try. Of two columns with one name, the next in this order is returned.
        const int column = (m_lastColumn + i) % count;
        // Its size is in bytes, and UTF-8 never needs fewer bytes than UTF-16 has units: a shorter
        // candidate can't be the name.
        const QUtf8StringView candidate(sqlite3_column_name(m_statement, column));
        // Nearly all names are plain letters. Databases of other programs have Japanese ones.
        const bool isSame =
            candidate.size() == name.size()
                ? name.compare(QLatin1String(candidate.data(), candidate.size()), Qt::CaseInsensitive) == 0
                : candidate.size() > name.size() &&
                      QAnyStringView::compare(candidate, name, Qt::CaseInsensitive) == 0;
        if (isSame) return m_lastColumn = column;
    }
    return -1;
}

bool Query::isNull(int column) const {
    return sqlite3_column_type(m_statement, column) == SQLITE_NULL;
}

QString Query::text(int column) const {
    // The text is fetched before its size: SQLite may convert the value, and the size must be that
    // of the converted text.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    return QString::fromUtf8(text, sqlite3_column_bytes(m_statement, column));
}

QString Query::text(int column, const QString& likely) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    const QUtf8StringView stored(text, sqlite3_column_bytes(m_statement, column));
    // If the stored text equals the likely one, letter case included, that string is shared and no
    // new one is allocated.
    return QAnyStringView::equal(stored, likely) ? likely : stored.toString();
}

int Query::number(int column) const {
    if (sqlite3_column_type(m_statement, column) != SQLITE_INTEGER) return VariantToLong(value(column));
    const sqlite3_int64 number = sqlite3_column_int64(m_statement, column);
    // What doesn't fit into an int becomes 0 and isn't cut off: 5000000000 gives 0, not 705032704.
    return number == int(number) ? int(number) : 0;
}

double Query::real(int column) const {
    // SQLite's own conversion is used for numbers only, and NULL gives 0.
    if (sqlite3_column_type(m_statement, column) == SQLITE_TEXT) return Text::leadingNumber(text(column));
    return sqlite3_column_double(m_statement, column);
}

QByteArray Query::bytes(int column) const {
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement, column));
    // The bytes are copied, so the result outlives the next step.
    return {bytes, sqlite3_column_bytes(m_statement, column)};
}

QVariant Query::value(int column) const {
    switch (sqlite3_column_type(m_statement, column)) {
    case SQLITE_INTEGER: {
        const sqlite3_int64 number = sqlite3_column_int64(m_statement, column);
        // Numbers that fit are int, which VariantToLong takes directly; 3000000000 comes as
        // qlonglong. Dates come back as the text that bind() stored.
        return number == int(number) ? QVariant(int(number)) : QVariant(qlonglong(number));
    }
    case SQLITE_FLOAT:
        return sqlite3_column_double(m_statement, column);
    case SQLITE_TEXT:
        return text(column);
    case SQLITE_BLOB:
        return bytes(column);
    default:
        return {};
    }
}

Snapshot::Snapshot(const Database& database) : m_reading(database, "SELECT 1 FROM sqlite_master") {
    // While the query stands on a row, SQLite keeps its read lock: what is read meanwhile belongs
    // to one state of the database, and others can't commit until the snapshot ends.
    m_reading.next();
}
