#include "DatabaseLocks.h"

#include "Drives.h"
#include "Failure.h"
#include "SambaLocks.h"

#include <QFile>
#include <QRandomGenerator>
#include <QScopeGuard>

#include <cerrno>
#include <sqlite3.h>
#include <utility>

using namespace LockRanges;

std::unique_ptr<DatabaseLocks> DatabaseLocks::open(const QString& path, bool writes, bool isOnServer) {
    if (Drives::has(path, Drives::LosesLocks)) return std::make_unique<SambaLocks>(path, writes);
    std::unique_ptr<DatabaseLocks> locks(new DatabaseLocks(path, writes, isOnServer));
    locks->m_file = FileHandle::open(QFile::encodeName(path), writes ? O_RDWR : O_RDONLY);
    if (!locks->m_file) throw Failure::fromErrno(errno, path);
    return locks;
}

DatabaseLocks::DatabaseLocks(const QString& path, bool writes, bool isOnServer)
    : m_path(path), m_writes(writes), m_isOnServer(isOnServer) {}

// Where the drive has no locks, databases can still be read.
int DatabaseLocks::set(const Bytes& bytes) const {
    if (locked().lock(bytes.type, bytes.start, bytes.length)) return SQLITE_OK;
    if (errno == EAGAIN || errno == EACCES || errno == EINTR) return SQLITE_BUSY;
    return m_writes ? SQLITE_IOERR_LOCK : SQLITE_OK;
}

// On servers each locks a byte of its own, against everybody.
DatabaseLocks::Bytes DatabaseLocks::own(const LockRange& range) const {
    const off_t byte = range.first + QRandomGenerator::global()->bounded(int(range.size));
    return {byte, 1, short(m_isOnServer && canExclude() ? F_WRLCK : F_RDLCK)};
}

int DatabaseLocks::hold(bool alone) {
    m_hold = alone ? all(holders) : own(holders);
    const int code = set(m_hold);
    return alone && code == SQLITE_OK ? enterAsWriter() : code;
}

bool DatabaseLocks::letGo() {
    leaveAsWriter();
    // Only a file that is open to write can be held alone, if but for a moment.
    if (!canExclude()) m_file = FileHandle::open(QFile::encodeName(m_path), O_RDWR);
    m_writes = true;
    free(m_hold);
    return set(all(holders)) == SQLITE_OK;
}

int DatabaseLocks::lock(int level) {
    if (level <= m_level) return SQLITE_OK;
    const int code = level == Shared ? lockToRead() : level == Reserved ? lockToChange() : lockOutReaders();
    if (code == SQLITE_OK) m_level = level;
    // While this computer slept, the server has closed the file.
    if (code == SQLITE_IOERR_LOCK && errno == EBADF) m_isLost = true;
    return m_isLost && level == Reserved ? SQLITE_BUSY : code; // SQLite reads the file anew, with new locks
}

// An answer that took longer may come from before a sleep.
bool DatabaseLocks::areHeld() {
    for (int attempts = 0; !m_isLost && m_trust.isOver() && attempts < 5; ++attempts) {
        m_trust.renew();
        m_isLost = !areKnown();
    }
    return !m_isLost;
}

// Through an open file whose locks are lost on NFS Linux 6.1 reads nothing any more, but for what it
// remembers.
bool DatabaseLocks::areKnown() const {
    if (!m_isOnServer) return true;
    char byte = 0;
    const int flags = fcntl(m_file.get(), F_GETFL);
    fcntl(m_file.get(), F_SETFL, flags | O_DIRECT);
    const bool isLost = pread(m_file.get(), &byte, 1, 0) < 0 && errno == EIO;
    fcntl(m_file.get(), F_SETFL, flags);
    return !isLost;
}

// Linux 6.1 forgets the loss with the last lock, and tells only once of what the server refused.
int DatabaseLocks::recover() {
    free({0, 0, F_UNLCK});
    fdatasync(m_file.get());
    return set(m_hold);
}

// Who writes waits for readers to end, and closes the gate to new ones.
int DatabaseLocks::lockToRead() {
    const Bytes entry = own(gate);
    int code = set(entry);
    if (code == SQLITE_IOERR_LOCK && recover() == SQLITE_OK) code = set(entry);
    if (code != SQLITE_OK) return code;
    m_place = own(readers);
    code = set(m_place);
    free(entry);
    return code;
}

int DatabaseLocks::lockToChange() {
    m_queue.join();
    if (!areHeld()) return SQLITE_BUSY;
    if (const int code = m_queue.becomeNext()) return code;
    if (const int code = startWriting()) return code;
    if (!isCurrent(true)) {
        stopWriting();
        return SQLITE_BUSY;
    }
    m_level = Reserved;
    m_queue.leave();
    return SQLITE_OK;
}

// Servers for Windows refuse to turn a lock into another one: it is given back first. Nobody else can change
// the file meanwhile.
int DatabaseLocks::lockOutReaders() {
    const bool isRescue = m_level == Shared; // undoes what a program has left that died
    if (m_level < Pending)
        if (const int code = set(all(gate))) return code;
    m_level = Pending;
    if (m_place.length > 0) free(std::exchange(m_place, {}));
    const int code = set(all(readers));
    return code == SQLITE_OK && isRescue ? enterAsWriter() : code;
}

int DatabaseLocks::startWriting() {
    if (const int code = set(all(writer))) return code;
    m_isWriting = true;
    auto stop = qScopeGuard([this] { stopWriting(); });
    const int code = enterAsWriter();
    if (code == SQLITE_OK) stop.dismiss();
    return code;
}

void DatabaseLocks::stopWriting() {
    if (!isAlone()) leaveAsWriter();
    if (std::exchange(m_isWriting, false)) free(all(writer));
}

int DatabaseLocks::unlock(int level) {
    if (level >= m_level) return SQLITE_OK;
    stopWriting();
    int code = m_level == Exclusive ? free(all(readers)) : SQLITE_OK;
    if (level == None && m_place.length > 0) code = free(std::exchange(m_place, {}));
    if (code != SQLITE_OK || (m_isLost && level == None && !isAlone())) {
        m_queue.forgetPlace();
        m_isLost = recover() != SQLITE_OK;
    }
    if (level == Shared && m_place.length == 0) {
        m_place = own(readers);
        code = set(m_place);
    }
    if (m_level >= Pending) free(all(gate));
    m_level = level;
    return level == None || code == SQLITE_OK ? SQLITE_OK : SQLITE_IOERR_RDLOCK;
}

bool DatabaseLocks::isReserved() const {
    struct flock request {};
    request.l_type = F_RDLCK;
    request.l_whence = SEEK_SET;
    request.l_start = writer.first;
    request.l_len = 1;
    return fcntl(m_file.get(), F_OFD_GETLK, &request) == 0 && request.l_type != F_UNLCK;
}
