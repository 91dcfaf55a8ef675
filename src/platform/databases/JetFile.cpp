/*
 * Lets SQLite query a Jet file as if its tables were SQLite's own, by way of a virtual table
 * module on top of libmdb. show() opens the file, hands it to the module, reads the file's table
 * list through that same module and then creates one virtual table for each entry. A query opens a
 * Cursor, whose Reading steps through the rows, and giveValue() turns the stored bytes of the
 * current row into SQLite values. Damage in a table shows when its reading starts or comes to its
 * end, and fails the statement instead of passing as a short result.
 */
#include "JetFile.h"

#include "Database.h"
#include "Failure.h"
#include "Text.h"

#include <QDateTime>
#include <QFile>
#include <QStringList>
#include <QtEndian>

#include <cerrno>
#include <cmath>
#include <cstring>
#include <glib.h>
#include <mdbtools.h>
#include <memory>
#include <sqlite3.h>

namespace {

// The CREATE statements below spell this name out as "USING jet(...)", so it has to change
// together with them.
constexpr char moduleName[] = "jet";

struct Release {
    void operator()(MdbHandle* file) const { mdb_close(file); }
    void operator()(MdbTableDef* table) const { mdb_free_tabledef(table); }
};

// Takes at most as many bytes as T has and fills missing ones with zeros, so a value cut short
// can't make it read past the end: the single byte 05 as quint32 gives 5.
template <typename T>
T numberIn(QByteArrayView bytes) {
    char padded[sizeof(T)]{};
    std::memcpy(padded, bytes.data(), qMin(bytes.size(), qsizetype(sizeof(T))));
    return qFromLittleEndian<T>(padded);
}

// --- values ----------------------------------------------------------------------------------------------

// One byte a letter; a 0 switches to two bytes a letter, and back.
QString unpacked(QByteArrayView bytes) {
    // The bytes 41 00 42 30 00 43 give "AあC": one packed letter, a switch, the pair 0x3042, a
    // switch back, one packed letter. An odd byte at the end counts as the low half of a pair.
    QString text;
    bool isPacked = true;
    for (qsizetype i = 0; i < bytes.size();) {
        if (bytes[i] == 0) {
            isPacked = !isPacked;
            ++i;
        } else if (isPacked) {
            text += QLatin1Char(bytes[i++]);
        } else {
            text += QChar(numberIn<char16_t>(bytes.sliced(i)));
            i += 2;
        }
    }
    return text;
}

QString textIn(QByteArrayView bytes, bool isJet3) {
    if (isJet3) return Text::fromCp932(bytes);
    if (bytes.startsWith("\xff\xfe")) return unpacked(bytes.sliced(2));
    // Two bytes a letter, without the mark in front. The division drops an odd last byte.
    QString text(bytes.size() / 2, Qt::Uninitialized);
    qFromLittleEndian<quint16>(bytes.data(), text.size(), text.data());
    return text;
}

// Days since the end of 1899; the part behind the point is the time, before that day too.
QString dateIn(double days) {
    constexpr int secondsPerDay = 86400;
    // Written as a negation so that NaN, for which each comparison is false, is refused as well.
    // The limit also keeps the conversion to whole days in range. The empty text becomes Null.
    if (!(std::abs(days) < 3e6)) return {};
    const double day = std::trunc(days);
    // The time counts forward on negative days too: -1.25 is day -1 and 21600 seconds, so
    // 1899-12-29 06:00:00. Rounding can reach a full 86400 seconds, which the next line carries
    // over: 1.999999 becomes 1900-01-01 00:00:00, not a time out of range.
    const int seconds = int(std::lround(std::abs(days - day) * secondsPerDay));
    const QDate date = QDate(1899, 12, 30).addDays(qint64(day) + seconds / secondsPerDay);
    const QTime time = QTime::fromMSecsSinceStartOfDay(seconds % secondsPerDay * 1000);
    return date.toString("yyyy-MM-dd ") + time.toString("HH:mm:ss");
}

// --- a table that is being read ---------------------------------------------------------------------------

// It has a handle of its own: libmdb 1.0 holds the current page of only one table in each.
class Reading {
public:
    Reading(MdbHandle* file, quint32 page) : m_file(mdb_clone_handle(file)) {
        // The page is known already, so an entry filled by hand stands in for the one that
        // libmdb's catalog would give.
        m_entry->mdb = m_file.get();
        m_entry->object_type = MDB_TABLE;
        m_entry->table_pg = page;
        m_table.reset(mdb_read_table(m_entry.get()));
        // libmdb 1.0 looks for the rows' pages in a map without asking whether it is there.
        constexpr size_t smallestMap = 5;
        const bool hasMap = m_table && m_table->usage_map && m_table->map_sz >= smallestMap;
        // Without a table columnCount() is 0, and that has to be checked first: the methods that
        // fetch rows or columns use the table without asking.
        if (!hasMap || !mdb_read_columns(m_table.get())) m_table.reset();
    }

    int columnCount() const { return m_table ? int(m_table->columns->len) : 0; }
    const MdbColumn& column(int index) const {
        return *static_cast<const MdbColumn*>(g_ptr_array_index(m_table->columns, index));
    }
    bool isJet3() const { return IS_JET3(m_file); }
    qint64 row() const { return m_row; }

    // SQLite may run through one cursor several times, as in the inner loop of a join. The counts
    // have to start afresh, or damage() would compare the sum of all runs with the table's number
    // of rows.
    void rewind() {
        mdb_rewind_table(m_table.get());
        m_row = 0;
        m_cutRows = 0;
        m_lastCut = 0;
    }

    bool next() {
        if (!mdb_fetch_row(m_table.get())) return false;
        ++m_row;
        return true;
    }

    // What the table lacked, once it has been read to its end; empty when it was whole.
    QString damage() const {
        QString text;
        // The table's head says how many rows there should be. This holds only after next() has
        // returned false; before that, rows would seem to be missing.
        if (m_row != m_table->num_rows)
            text += QString("%1 件あるはずのデータのうち、読み取れたのは %2 件です。")
                        .arg(m_table->num_rows)
                        .arg(m_row);
        // Counts only rows whose long values were asked for: a query that leaves those columns out
        // doesn't notice cut ones.
        if (m_cutRows > 0) text += QString("%1 件のデータで、長い項目が途中で切れています。").arg(m_cutRows);
        return text;
    }

    // The bytes as they are stored; none for Null.
    QByteArrayView stored(const MdbColumn& column) const {
        const int start = column.cur_value_start, length = column.cur_value_len;
        // A damaged row may claim a place outside its page. The view points into the handle's page
        // buffer, so it has to be used before the next row is fetched.
        if (length <= 0 || start < 0 || start + length > m_file->fmt->pg_size) return {};
        return {m_file->pg_buf + start, length};
    }

    // Memos and objects lie in the row, elsewhere in one piece, or in a chain of pieces.
    QByteArray longValue(QByteArrayView head) {
        // The head's first four bytes hold the length, with these two marks in its top bits:
        // 0x40000190 means 400 bytes in one piece elsewhere. Bytes 4 to 7 tell where the first
        // piece lies, and a value kept in the row follows behind byte 12.
        constexpr quint32 isInRow = 0x80000000, isOnePiece = 0x40000000;
        constexpr int headSize = 12;
        if (head.isEmpty()) return {};
        const quint32 word = numberIn<quint32>(head);
        const qsizetype length = word & ~(isInRow | isOnePiece);
        QByteArray value;
        if (word & isInRow) {
            if (head.size() > headSize) value = head.sliced(headSize).toByteArray();
        } else if (head.size() >= headSize) {
            quint32 place = numberIn<quint32>(head.sliced(4));
            while (place != 0 && value.size() < length) {
                const QByteArrayView piece = pieceAt(place);
                if (word & isOnePiece) {
                    value = piece.toByteArray();
                    break;
                }
                // Each piece of a chain begins with the place of the next one, 0 for the last. A
                // piece with nothing behind that ends the loop; as every other piece adds at least
                // a byte, even a chain that runs in a circle stops once the length is reached.
                if (piece.size() <= 4) break;
                place = numberIn<quint32>(piece);
                // Copied before the next pieceAt(), which may load another page into the buffer
                // that the piece points to.
                value += piece.sliced(4);
            }
        }
        // A row counts once, however many of its long values are too short. Rows begin at 1, so
        // the 0 that rewind() sets matches none.
        if (value.size() < length && m_lastCut != m_row) {
            m_lastCut = m_row;
            ++m_cutRows;
        }
        value.truncate(length);
        return value;
    }

private:
    QByteArrayView pieceAt(quint32 place) const {
        constexpr int offsetMask = 0x1fff; // the other bits are marks
        void* page = nullptr;
        int start = 0;
        size_t size = 0;
        if (mdb_find_pg_row(m_file.get(), int(place), &page, &start, &size) != 0) return {};
        // The marks have to go before the range check: 0x8123 stands for the offset 0x123. An
        // empty result makes longValue() stop, and the row counts as cut if bytes are missing.
        start &= offsetMask;
        if (start + qint64(size) > m_file->fmt->pg_size) return {};
        return {static_cast<const char*>(page) + start, qsizetype(size)};
    }

    // The order matters: members are destroyed from the last to the first, so the table goes
    // before the entry and the handle it was read with.
    std::unique_ptr<MdbHandle, Release> m_file;
    std::unique_ptr<MdbCatalogEntry> m_entry = std::make_unique<MdbCatalogEntry>();
    std::unique_ptr<MdbTableDef, Release> m_table;
    qint64 m_row = 0;
    qint64 m_cutRows = 0;
    qint64 m_lastCut = 0;
};

// --- what SQLite asks for --------------------------------------------------------------------------------

struct ShownTable : sqlite3_vtab {
    // Not owned: the module closes it when SQLite lets go of the module.
    MdbHandle* file;
    QByteArray name;
    quint32 page;

    int fail(const QString& what) {
        const QString text = QString("データベースが壊れています。\nテーブル %1: %2").arg(name, what);
        // SQLite frees this text itself, so it must come from sqlite3_mprintf, and an earlier one
        // has to be freed first. The "%s" keeps percent signs in a table's name from being taken
        // as a format.
        sqlite3_free(zErrMsg);
        zErrMsg = sqlite3_mprintf("%s", text.toUtf8().constData());
        return SQLITE_CORRUPT_VTAB;
    }
};

// Each cursor has its own Reading, so a query can go through the same table twice at once without
// the two disturbing each other's row.
struct Cursor : sqlite3_vtab_cursor {
    Reading reading;
    bool isAtEnd = true;
};

Cursor& cursorOf(sqlite3_vtab_cursor* cursor) {
    return *static_cast<Cursor*>(cursor);
}

// As the columns of our own tables are declared.
QString typeOf(const MdbColumn& column, bool isJet3) {
    const QString collation = QString(" COLLATE ") + Database::collation;
    switch (column.col_type) {
    case MDB_BOOL:
        return "BOOLEAN";
    case MDB_BYTE:
    case MDB_INT:
    case MDB_LONGINT:
        return "INTEGER";
    case MDB_MONEY:
    case MDB_FLOAT:
    case MDB_DOUBLE:
        return "REAL";
    case MDB_DATETIME:
        return "DATETIME";
    case MDB_TEXT:
        // The size is in bytes, and only Jet 3 has one byte a letter: 100 gives TEXT(100) there,
        // else TEXT(50).
        return QString("TEXT(%1)").arg(isJet3 ? column.col_size : column.col_size / 2) + collation;
    case MDB_MEMO:
        return "TEXT" + collation;
    default:
        return "BLOB";
    }
}

// SQLite passes the module, the schema and the table's name first; the page from "jet(...)" comes
// fourth. The Reading here serves only to learn the columns.
int connectTable(sqlite3* handle, void* file, int, const char* const* arguments, sqlite3_vtab** shown,
                 char**) {
    const quint32 page = QByteArray(arguments[3]).toUInt();
    const Reading reading(static_cast<MdbHandle*>(file), page);
    QStringList columns;
    for (int i = 0; i < reading.columnCount(); ++i) {
        const MdbColumn& column = reading.column(i);
        columns << Database::quoted(QString::fromUtf8(column.name)) + ' ' + typeOf(column, reading.isJet3());
    }
    // SQLite takes no table without columns. With this one a damaged table still gets its place in
    // the list and doesn't keep the others from being shown; openCursor() then fails for it.
    if (columns.isEmpty()) columns << "damaged"; // reading it tells
    const int code = sqlite3_declare_vtab(handle, ("CREATE TABLE x (" + columns.join(',') + ')').toUtf8());
    if (code == SQLITE_OK) *shown = new ShownTable{{}, static_cast<MdbHandle*>(file), arguments[2], page};
    return code;
}

int disconnectTable(sqlite3_vtab* shown) {
    delete static_cast<ShownTable*>(shown);
    return SQLITE_OK;
}

// It claims no condition of the query, so SQLite checks each row against them itself, and
// firstRow() can ignore its arguments.
int chooseIndex(sqlite3_vtab*, sqlite3_index_info* info) {
    info->estimatedCost = 1e6; // always the whole table
    return SQLITE_OK;
}

int openCursor(sqlite3_vtab* shown, sqlite3_vtab_cursor** cursor) {
    auto& table = *static_cast<ShownTable*>(shown);
    Reading reading(table.file, table.page);
    if (reading.columnCount() == 0) return table.fail("読み取れません。");
    *cursor = new Cursor{{}, std::move(reading)};
    return SQLITE_OK;
}

int closeCursor(sqlite3_vtab_cursor* cursor) {
    delete &cursorOf(cursor);
    return SQLITE_OK;
}

int nextRow(sqlite3_vtab_cursor* base) {
    Cursor& cursor = cursorOf(base);
    cursor.isAtEnd = !cursor.reading.next();
    if (!cursor.isAtEnd) return SQLITE_OK;
    // The rows before have been given out already, but the error still fails the statement. One
    // that stops earlier, as with LIMIT, never gets here.
    const QString damage = cursor.reading.damage();
    return damage.isEmpty() ? SQLITE_OK : static_cast<ShownTable*>(base->pVtab)->fail(damage);
}

int firstRow(sqlite3_vtab_cursor* cursor, int, const char*, int, sqlite3_value**) {
    cursorOf(cursor).reading.rewind();
    return nextRow(cursor);
}

int isAtEnd(sqlite3_vtab_cursor* cursor) {
    return cursorOf(cursor).isAtEnd;
}

// The position in reading order from 1, not a number kept in the file.
int rowNumber(sqlite3_vtab_cursor* cursor, sqlite3_int64* number) {
    *number = cursorOf(cursor).reading.row();
    return SQLITE_OK;
}

// Null and an empty text look alike in the file: both are Null.
void giveText(sqlite3_context* context, const QString& text) {
    const QByteArray utf8 = text.toUtf8();
    // Setting no result leaves Null. SQLite has to copy the bytes, since they are gone when this
    // returns.
    if (!utf8.isEmpty()) sqlite3_result_text(context, utf8, int(utf8.size()), SQLITE_TRANSIENT);
}

void giveBytes(sqlite3_context* context, QByteArrayView bytes) {
    if (!bytes.isEmpty()) sqlite3_result_blob(context, bytes.data(), int(bytes.size()), SQLITE_TRANSIENT);
}

int giveValue(sqlite3_vtab_cursor* cursor, sqlite3_context* context, int index) {
    Reading& reading = cursorOf(cursor).reading;
    const MdbColumn& column = reading.column(index);
    // Has to come before the check for empty bytes, which would turn every Yes into Null.
    if (column.col_type == MDB_BOOL) { // it has no bytes: its length is 1 for No
        sqlite3_result_int(context, column.cur_value_len == 0);
        return SQLITE_OK;
    }
    const QByteArrayView stored = reading.stored(column);
    if (stored.isEmpty()) return SQLITE_OK;
    switch (column.col_type) {
    case MDB_BYTE:
        sqlite3_result_int(context, numberIn<quint8>(stored));
        break;
    case MDB_INT:
        sqlite3_result_int(context, numberIn<qint16>(stored));
        break;
    case MDB_LONGINT:
        sqlite3_result_int(context, numberIn<qint32>(stored));
        break;
    case MDB_MONEY:
        // Stored as a whole number of ten-thousandths: 123400 is 12.34.
        sqlite3_result_double(context, double(numberIn<qint64>(stored)) / 10000);
        break;
    case MDB_FLOAT:
        sqlite3_result_double(context, double(numberIn<float>(stored)));
        break;
    case MDB_DOUBLE:
        sqlite3_result_double(context, numberIn<double>(stored));
        break;
    case MDB_DATETIME:
        giveText(context, dateIn(numberIn<double>(stored)));
        break;
    case MDB_TEXT:
        giveText(context, textIn(stored, reading.isJet3()));
        break;
    case MDB_MEMO:
        giveText(context, textIn(reading.longValue(stored), reading.isJet3()));
        break;
    case MDB_OLE:
        giveBytes(context, reading.longValue(stored));
        break;
    default:
        // Types without a case of their own are declared as BLOB and pass unchanged.
        giveBytes(context, stored);
    }
    return SQLITE_OK;
}

const sqlite3_module& shownTables() {
    // Static, since SQLite keeps the pointer to it as long as the module is registered.
    static const sqlite3_module module = [] {
        sqlite3_module its{};
        // Creating and connecting are the same, as nothing is stored for a table. Without an
        // xUpdate the tables can't be written to.
        its.xCreate = its.xConnect = connectTable;
        its.xDestroy = its.xDisconnect = disconnectTable;
        its.xBestIndex = chooseIndex;
        its.xOpen = openCursor;
        its.xClose = closeCursor;
        its.xFilter = firstRow;
        its.xNext = nextRow;
        its.xEof = isAtEnd;
        its.xColumn = giveValue;
        its.xRowid = rowNumber;
        return its;
    }();
    return module;
}

// The file's own list of its tables, as the statements that show them. To read that, libmdb 1.0 would also
// read properties that nobody needs, and never end when they are damaged.
constexpr char listTables[] =
    "SELECT group_concat(printf('CREATE VIRTUAL TABLE \"%w\" USING jet(%d);', Name, Id & 0xffffff), '') "
    "FROM temp.MSysObjects WHERE Type = 1 AND Flags & 0x80000002 = 0";

} // namespace

void JetFile::show(const QString& path, sqlite3* handle) {
    const Failure damaged(Failure::DatabaseDamaged,
                          "データベースが壊れているため、テーブルの一覧を読み取れません。\n" + path);
    MdbHandle* file = mdb_open(QFile::encodeName(path), MDB_NOFLAGS);
    if (!file) throw damaged;
    const auto close = [](void* opened) { mdb_close(static_cast<MdbHandle*>(opened)); };
    // From here on the file belongs to SQLite, which calls close even when this registration
    // fails, so it must not be closed here too.
    if (sqlite3_create_module_v2(handle, moduleName, &shownTables(), file, close) != SQLITE_OK)
        throw Failure::fromErrno(ENOMEM, {});

    const auto run = [&](const QByteArray& sql) {
        if (sqlite3_exec(handle, sql, nullptr, nullptr, nullptr) != SQLITE_OK) throw damaged;
    };
    QByteArray tables;
    const auto keep = [](void* kept, int, char** values, char**) {
        *static_cast<QByteArray*>(kept) = values[0];
        return 0;
    };
    run("CREATE VIRTUAL TABLE temp.MSysObjects USING jet(2)"); // it always begins on this page
    // A table "a" with the Id 35 comes back as CREATE VIRTUAL TABLE "a" USING jet(35); and all of
    // them as one text.
    if (sqlite3_exec(handle, listTables, keep, &tables, nullptr) != SQLITE_OK) throw damaged;
    // query_only has to come last, since it forbids the statements before it. One transaction for
    // all the tables spares a commit for each.
    run("DROP TABLE temp.MSysObjects; BEGIN;" + tables + "COMMIT; PRAGMA query_only = ON");
}

// show() registers the module on the connection itself, so asking SQLite for it tells without a
// flag kept elsewhere.
bool JetFile::isOpenIn(const Database& database) {
    return database.value("SELECT 1 FROM pragma_module_list WHERE name = ?", {moduleName}).isValid();
}
