#include "DatabaseFile.h"

#include "Database.h"
#include "FileAccess.h"

#include <QByteArrayView>
#include <QDir>
#include <QFile>
#include <QFileInfo>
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
// Ours, behind them: whether the file is shared or held, and who writes next.
constexpr off_t holdByte = pendingByte + 512;
constexpr off_t nextByte = pendingByte + 513;

enum Level { None, Shared, Reserved, Pending, Exclusive }; // SQLite's

// A compaction by another program is worth waiting for.
constexpr int patience = 2000;

} // namespace

[[noreturn]] static void throwLocked() {
    throw Failure(Failure::DatabaseLocked, "データベースは他で使われているため、開くことができません。");
}

DatabaseFile::DatabaseFile(const QString& path, bool writes, bool exclusive)
    : m_path(path), m_writes(writes), m_isOnSamba(DatabaseUser::isOnSamba(path)) {
    const QByteArray native = QFile::encodeName(path);
    for (const QDeadlineTimer deadline(exclusive ? 0 : patience);;) {
        m_file = FileHandle::open(native, (writes ? O_RDWR : O_RDONLY) | (m_isOnSamba ? O_DIRECT : 0));
        if (!m_file) throw Failure::fromErrno(errno, path);
        const int code = set(exclusive ? F_WRLCK : F_RDLCK, holdByte, 1);
        if (code == SQLITE_IOERR_LOCK) throw DatabaseUser::onlyReadable();
        // The file may have been replaced before it was locked; from now on it can't be.
        if (code == SQLITE_OK && isAt(native)) break;
        if (deadline.hasExpired()) throwLocked();
        if (code == SQLITE_BUSY) QThread::msleep(20);
    }
    m_user = DatabaseUser::enter(path, writes);
}

DatabaseFile::~DatabaseFile() {
    if (!m_user) return;
    // Only a file that is open to write can be held alone, if but for a moment.
    if (!std::exchange(m_writes, true)) m_file = FileHandle::open(QFile::encodeName(m_path), O_RDWR);
    set(F_UNLCK, holdByte, 1);
    if (set(F_WRLCK, holdByte, 1) == SQLITE_OK) m_user->leave();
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
    struct flock request {};
    request.l_type = type;
    request.l_whence = SEEK_SET;
    request.l_start = start;
    request.l_len = length;
    if (fcntl(m_file.get(), F_OFD_SETLK, &request) == 0) return SQLITE_OK;
    if (errno == EAGAIN || errno == EACCES || errno == EINTR) return SQLITE_BUSY;
    return m_writes ? SQLITE_IOERR_LOCK : SQLITE_OK;
}

// Servers for Windows refuse to turn a lock into another one: it is given back first. Nobody comes between,
// since the byte before it is held meanwhile.
int DatabaseFile::lock(int level) {
    int code = SQLITE_OK;
    if (level <= m_level) return code;
    if (level > Shared && !isOurs()) return SQLITE_IOERR_LOCK;
    if (level == Shared) {
        if ((code = set(F_RDLCK, pendingByte, 1))) return code; // who writes waits for readers to end
        code = set(F_RDLCK, sharedBytes, sharedSize);
        set(F_UNLCK, pendingByte, 1);
    } else if (level == Reserved) {
        m_wantsToWrite = true;
        if (!m_isNext && (code = set(F_WRLCK, nextByte, 1))) return code;
        m_isNext = true;
        if ((code = set(F_WRLCK, reservedByte, 1))) return code;
        leaveQueue();
    } else {
        const bool isWriter = m_level > Shared; // else what a program has left that died is undone
        if (m_level < Pending && (code = set(F_WRLCK, pendingByte, 1))) return code;
        m_level = Pending;
        set(F_UNLCK, sharedBytes, sharedSize);
        code = set(F_WRLCK, sharedBytes, sharedSize);
        if (code != SQLITE_OK) set(F_RDLCK, sharedBytes, sharedSize);
        if (code == SQLITE_OK && isWriter && !isUnchanged()) {
            m_level = level;
            return SQLITE_IOERR_LOCK;
        }
    }
    if (code == SQLITE_OK) m_level = level;
    return code;
}

int DatabaseFile::unlock(int level) {
    if (level >= m_level) return SQLITE_OK;
    int code = SQLITE_OK;
    if (level == None) {
        set(F_UNLCK, pendingByte, holdByte - pendingByte);
    } else {
        if (m_level == Exclusive) {
            set(F_UNLCK, sharedBytes, sharedSize);
            code = set(F_RDLCK, sharedBytes, sharedSize);
        }
        set(F_UNLCK, pendingByte, 2);
    }
    m_level = level;
    return code == SQLITE_OK ? code : SQLITE_IOERR_RDLOCK;
}

// SQLite would try again and again to read the file first, and so hold up the one who is writing.
void DatabaseFile::queue(QDeadlineTimer patience) {
    while (m_wantsToWrite && !patience.hasExpired()) {
        int isWriting = 1;
        if (!m_isNext) m_isNext = set(F_WRLCK, nextByte, 1) == SQLITE_OK;
        if (m_isNext) checkReserved(&isWriting);
        if (!isWriting) return;
        QThread::msleep(5);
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

// Linux can lose locks on Samba's shares when programs come and go. Before a change is written, the server
// tells whether somebody else has come between.
bool DatabaseFile::isUnchanged() {
    if (!m_isOnSamba || m_version.isEmpty()) return true;
    QByteArray now(m_version.size(), '\0');
    if (pread(m_file.get(), now.data(), size_t(now.size()), 24) == now.size() && now == m_version)
        return true;
    m_refusal.emplace(Failure::DatabaseLocked,
                      "ほかの人が同時に変更したため、保存できませんでした。もう一度やり直してください。");
    return false;
}

int DatabaseFile::checkReserved(int* isReserved) const {
    // Some servers can only try: a shared lock, so that two who ask don't take each other for a writer.
    struct flock request {};
    request.l_type = F_RDLCK;
    request.l_whence = SEEK_SET;
    request.l_start = reservedByte;
    request.l_len = 1;
    *isReserved =
        m_level > Shared || (fcntl(m_file.get(), F_OFD_GETLK, &request) == 0 && request.l_type != F_UNLCK);
    return SQLITE_OK;
}

// For up to half a minute computers remember that a server hasn't got a file. A new look at the folder tells
// them of a journal that has come since.
bool DatabaseFile::isWhole(QByteArrayView version) {
    if (m_level != Shared || version == m_version) return true;
    setVersion(version);
    if (!DatabaseUser::isOnServer(m_path)) return true;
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
