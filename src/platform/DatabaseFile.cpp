#include "DatabaseFile.h"

#include "Database.h"
#include "FileAccess.h"

#include <QByteArrayView>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QSaveFile>
#include <QThread>

#include <sqlite3.h>
#include <sys/stat.h>

namespace {

// The bytes that every program with SQLite locks. No data lies there.
constexpr off_t pendingByte = 0x40000000;
constexpr off_t reservedByte = pendingByte + 1;
constexpr off_t sharedBytes = pendingByte + 2;
constexpr off_t sharedSize = 510;
// Ours, behind them: who writes next, who has the file open, and the gate for readers.
constexpr off_t nextByte = pendingByte + 512;
constexpr off_t holdBytes = pendingByte + 1024;
constexpr off_t gateBytes = pendingByte + 2048;

enum Level { None, Shared, Reserved, Pending, Exclusive }; // SQLite's

// A compaction by another program is worth waiting for.
constexpr int patience = 2000;
// For so long Linux is believed that it shows what a file on Samba holds.
constexpr int reliable = 3000;

} // namespace

[[noreturn]] static void throwLocked() {
    throw Failure(Failure::DatabaseLocked, "データベースは他で使われているため、開くことができません。");
}

DatabaseFile::DatabaseFile(const QString& path, bool writes, bool exclusive)
    : m_path(path), m_writes(writes), m_drive(DatabaseUser::driveOf(path)) {
    const QByteArray native = QFile::encodeName(path);
    for (const QDeadlineTimer deadline(exclusive ? 0 : patience);;) {
        open(native);
        m_hold = exclusive ? all(holdBytes) : own(holdBytes);
        const int code = set(m_hold);
        if (code == SQLITE_IOERR_LOCK) throw DatabaseUser::onlyReadable();
        // The file may have been replaced before it was locked; from now on it can't be.
        if (code == SQLITE_OK && isAt(native)) break;
        if (deadline.hasExpired()) throwLocked();
        if (code == SQLITE_BUSY) QThread::msleep(20);
    }
    m_user = DatabaseUser::enter(path, writes);
    if (writes && m_drive == DatabaseUser::Drive::Samba)
        m_writer = std::make_unique<DatabaseWriter>(QFile::encodeName(QFileInfo(path).canonicalFilePath()));
}

// Whoever opens a file on Samba to read it gets one that is open already, if it was opened the same way, and
// the locks with it: each program would give back those of the others. So locks have a file of their own.
void DatabaseFile::open(const QByteArray& path) {
    const bool isOnSamba = m_drive == DatabaseUser::Drive::Samba;
    const int past = isOnSamba ? O_DIRECT : 0; // what this computer remembers
    m_file = FileHandle::open(path, (m_writes && !isOnSamba ? O_RDWR : O_RDONLY) | past);
    if (m_file && isOnSamba) m_locks = FileHandle::open(path, O_WRONLY);
    if (!m_file || (isOnSamba && m_writes && !m_locks)) throw Failure::fromErrno(errno, m_path);
    m_trust.setRemainingTime(reliable);
}

DatabaseFile::~DatabaseFile() {
    if (!m_user) return;
    // Only a file that is open to write can be held alone, if but for a moment.
    if (!std::exchange(m_writes, true) && !m_locks)
        m_file = FileHandle::open(QFile::encodeName(m_path), O_RDWR);
    free(m_hold);
    if (set(all(holdBytes)) == SQLITE_OK) m_user->leave();
}

bool DatabaseFile::isAt(const QByteArray& path) const {
    struct stat named {};
    struct stat opened {};
    return ::stat(path, &named) == 0 && fstat(m_file.get(), &opened) == 0 && named.st_dev == opened.st_dev &&
           named.st_ino == opened.st_ino;
}

bool DatabaseFile::isJet() const {
    constexpr QByteArrayView mark("Standard Jet DB");
    char stored[mark.size()];
    return pread(m_file.get(), stored, sizeof stored, 4) == mark.size() &&
           mark == QByteArrayView(stored, sizeof stored);
}

quint32 DatabaseFile::changeCounter() const {
    quint32 counter = 0;
    if (pread(m_file.get(), &counter, sizeof counter, 24) != sizeof counter)
        throw Failure(Failure::DatabaseDamaged);
    return counter;
}

// --- locks ------------------------------------------------------------------------------------------------

// Where the drive has no locks, databases can still be read.
int DatabaseFile::set(short type, off_t start, off_t length) const {
    if (locks().lock(type, start, length)) return SQLITE_OK;
    if (errno == EAGAIN || errno == EACCES || errno == EINTR) return SQLITE_BUSY;
    return m_writes ? SQLITE_IOERR_LOCK : SQLITE_OK;
}

int DatabaseFile::lock(int level) {
    if (level <= m_level) return SQLITE_OK;
    if (level > Shared && !isOurs()) return SQLITE_IOERR_LOCK;
    const int code = level == Shared ? lockToRead() : level == Reserved ? lockToChange() : lockOutReaders();
    if (code == SQLITE_OK) m_level = level;
    return code;
}

DatabaseFile::Bytes DatabaseFile::all(off_t first) {
    return {first, sharedSize, F_WRLCK};
}

// Samba doesn't give back what two programs of one user have locked together until both have closed the file.
// So each locks a byte of its own, and on servers against everybody.
DatabaseFile::Bytes DatabaseFile::own(off_t first) const {
    const bool isShared = !isOnServer() || !(m_writes || m_locks);
    const off_t byte = first + QRandomGenerator::global()->bounded(int(sharedSize));
    return {byte, 1, short(isShared ? F_RDLCK : F_WRLCK)};
}

// Who writes waits for readers to end, and closes the gate to new ones.
int DatabaseFile::lockToRead() {
    const Bytes gate = own(gateBytes);
    if (const int code = set(gate)) return code;
    m_place = own(sharedBytes);
    const int code = set(m_place);
    free(gate);
    return code;
}

int DatabaseFile::lockToChange() {
    m_wantsToWrite = true;
    if (!m_isNext)
        if (const int code = set(F_WRLCK, nextByte, 1)) return code;
    m_isNext = true;
    if (const int code = startWriting()) return code;
    if (!isCurrent()) {
        stopWriting();
        return SQLITE_BUSY;
    }
    m_level = Reserved;
    leaveQueue();
    return SQLITE_OK;
}

// Servers for Windows refuse to turn a lock into another one: it is given back first. Nobody else can change
// the file meanwhile.
int DatabaseFile::lockOutReaders() {
    const bool isRescue = m_level == Shared; // undoes what a program has left that died
    if (m_level < Pending)
        if (const int code = set(all(gateBytes))) return code;
    m_level = Pending;
    if (m_place.length > 0) free(std::exchange(m_place, {}));
    const int code = set(all(sharedBytes));
    return code == SQLITE_OK && isRescue ? enterAsWriter() : code;
}

int DatabaseFile::startWriting() {
    if (const int code = set(F_WRLCK, reservedByte, 1)) return code;
    const int code = enterAsWriter();
    m_isWriting = true;
    if (code != SQLITE_OK) stopWriting();
    return code;
}

void DatabaseFile::stopWriting() {
    if (m_writer) m_writer->leave();
    if (std::exchange(m_isWriting, false)) set(F_UNLCK, reservedByte, 1);
}

int DatabaseFile::enterAsWriter() {
    try {
        return !m_writer || m_writer->enter() ? SQLITE_OK : SQLITE_BUSY;
    } catch (const Failure& failure) {
        m_refusal = failure;
        return SQLITE_IOERR_LOCK;
    }
}

int DatabaseFile::unlock(int level) {
    if (level >= m_level) return SQLITE_OK;
    stopWriting();
    int code = m_level == Exclusive ? free(all(sharedBytes)) : SQLITE_OK;
    if (level == None && m_place.length > 0) code = free(std::exchange(m_place, {}));
    if (code != SQLITE_OK && m_locks) reopen();
    if (level == Shared && m_place.length == 0) {
        m_place = own(sharedBytes);
        code = set(m_place);
    }
    if (m_level >= Pending) free(all(gateBytes));
    m_level = level;
    return level == None || code == SQLITE_OK ? SQLITE_OK : SQLITE_IOERR_RDLOCK;
}

// Linux can lose count of the locks of a file on Samba. Closing it ends them all.
void DatabaseFile::reopen() {
    m_locks.close();
    m_locks = FileHandle::open(QFile::encodeName(m_path), O_WRONLY);
    set(m_hold);
}

// SQLite would try again and again to read the file first, and so hold up the one who is writing.
void DatabaseFile::queue(QDeadlineTimer patience) {
    while (m_wantsToWrite && !patience.hasExpired()) {
        if (!m_isNext) m_isNext = set(F_WRLCK, nextByte, 1) == SQLITE_OK;
        if (m_isNext && !isReserved()) return;
        QThread::msleep(10);
    }
}

void DatabaseFile::leaveQueue() {
    m_wantsToWrite = false;
    if (std::exchange(m_isNext, false)) set(F_UNLCK, nextByte, 1);
}

bool DatabaseFile::isOurs() {
    m_refusal.reset();
    try {
        if (m_user) m_user->confirm(m_file);
    } catch (const Failure& failure) {
        m_refusal = failure;
    }
    return !m_refusal;
}

// Whether the file on the server is still as it was read here. When this computer remembers too much, a new
// look at the file tells it so.
bool DatabaseFile::isCurrent() {
    if (m_drive != DatabaseUser::Drive::Samba || m_version.isEmpty()) return true;
    m_trust.setRemainingTime(reliable);
    QByteArray now(m_version.size(), '\0');
    if (pread(m_file.get(), now.data(), size_t(now.size()), 24) == now.size() && now == m_version)
        return true;
    FileHandle::open(QFile::encodeName(m_path), O_RDONLY);
    posix_fadvise(m_file.get(), 0, 0, POSIX_FADV_DONTNEED);
    return false;
}

int DatabaseFile::checkReserved(int* isWriting) const {
    *isWriting = m_level > Shared || isReserved();
    // Samba's servers can only try, and two who ask at once mustn't take each other for a writer.
    for (int pause = 5; *isWriting && m_level == Shared && m_locks && pause <= 20; pause *= 2) {
        QThread::msleep(QRandomGenerator::global()->bounded(pause));
        *isWriting = isReserved();
    }
    if (m_writer) *isWriting = *isWriting || m_writer->isActive();
    return SQLITE_OK;
}

bool DatabaseFile::isReserved() const {
    if (m_locks) {
        const bool isFree = set(F_WRLCK, reservedByte, 1) == SQLITE_OK;
        if (isFree) set(F_UNLCK, reservedByte, 1);
        return !isFree;
    }
    struct flock request {};
    request.l_type = F_RDLCK;
    request.l_whence = SEEK_SET;
    request.l_start = reservedByte;
    request.l_len = 1;
    return fcntl(m_file.get(), F_OFD_GETLK, &request) == 0 && request.l_type != F_UNLCK;
}

// For up to half a minute computers remember that a server hasn't got a file. A new look at the folder tells
// them of a journal that has come since.
bool DatabaseFile::isWhole(QByteArrayView version) {
    if (m_level != Shared) return true;
    const bool isNew = version != m_version;
    setVersion(version);
    if (m_trust.hasExpired() && !isCurrent()) return false;
    if (!isNew || !isOnServer()) return true;
    const QFileInfo file(QFileInfo(m_path).canonicalFilePath());
    if (!file.dir().entryList(QDir::Files).contains(file.fileName() + "-journal")) return true;
    int isWriting = 0;
    checkReserved(&isWriting);
    return isWriting;
}

// --- the whole file ------------------------------------------------------------------------------------

qint64 DatabaseFile::sizeOf(const FileHandle& file) {
    struct statx info {};
    constexpr int fresh = AT_EMPTY_PATH | AT_STATX_FORCE_SYNC;
    return statx(file.get(), "", fresh, STATX_SIZE, &info) == 0 ? qint64(info.stx_size) : -1;
}

void DatabaseFile::settle(const QString& path) {
    const QString journal = path + "-journal";
    if (!QFileInfo::exists(journal)) return;
    try {
        Database::open(path).value("SELECT count(*) FROM sqlite_master"); // undoes them
    } catch (const Failure& failure) {
        // Of a damaged database, or none, nothing can be undone. Else the journal is still needed.
        if (failure.number() != Failure::DatabaseDamaged && failure.number() != Failure::FileNotFound) throw;
        QFile::remove(journal);
    }
}

void DatabaseFile::copyTo(const QString& target) const {
    const bool isNew = !QFileInfo::exists(target);
    QSaveFile file(target);
    if (!file.open(QIODevice::WriteOnly)) throw Failure(Failure::AccessDenied, file.errorString());
    QByteArray block(1 << 20, Qt::Uninitialized);
    for (off_t position = 0;;) {
        const ssize_t count = pread(m_file.get(), block.data(), block.size(), position);
        if (count < 0) throw Failure::fromErrno(errno, target);
        if (count == 0) break;
        errno = 0;
        if (file.write(block.constData(), count) != count)
            throw Failure::fromErrno(errno ? errno : EIO, target);
        position += count;
    }
    errno = 0;
    if (!file.commit()) throw Failure::fromErrno(errno ? errno : EIO, target);
    if (isNew) FileAccess::shareNew(target);
}
