#include "SambaLocks.h"

#include "Failure.h"

#include <QFile>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QThread>

#include <cerrno>
#include <sqlite3.h>
#include <utility>

SambaLocks::SambaLocks(const QString& path, bool writes) : DatabaseLocks(path, writes, true) {
    const QByteArray native = QFile::encodeName(path);
    m_file = FileHandle::open(native, O_RDONLY | O_DIRECT); // past what this computer remembers
    if (m_file) m_locks = FileHandle::open(native, O_WRONLY);
    if (!m_file || (writes && !m_locks)) throw Failure::fromErrno(errno, path);
    if (writes) m_writer.emplace(QFile::encodeName(QFileInfo(path).canonicalFilePath()));
    m_memory.renew();
}

// Such servers can only try.
bool SambaLocks::isReserved() const {
    if (!m_locks) return DatabaseLocks::isReserved();
    const bool isFree = set(all(LockRanges::writer)) == SQLITE_OK;
    if (isFree) free(all(LockRanges::writer));
    return !isFree;
}

bool SambaLocks::isWriting() const {
    bool isReserved = DatabaseLocks::isWriting();
    // Two who ask at once mustn't take each other for a writer.
    for (int pause = 5; isReserved && level() == Shared && m_locks && pause <= 20; pause *= 2) {
        QThread::msleep(QRandomGenerator::global()->bounded(pause));
        isReserved = this->isReserved();
    }
    return isReserved || (m_writer && m_writer->isActive());
}

bool SambaLocks::write(QByteArrayView block, off_t start) {
    constexpr qsizetype most = 16 << 20;
    if (m_changed.isEmpty() || m_changed.last().start + m_changed.last().length != start)
        m_changed << Place{start, 0};
    m_changed.last().length += block.size();
    m_changes += block;
    return m_changes.size() < most || deliver();
}

bool SambaLocks::deliver() {
    const QByteArray changes = std::exchange(m_changes, {});
    const QList<Place> changed = std::exchange(m_changed, {});
    if (changes.isEmpty()) return true;
    const FileHandle& file = m_writer->file();
    constexpr int now = SYNC_FILE_RANGE_WAIT_BEFORE | SYNC_FILE_RANGE_WRITE | SYNC_FILE_RANGE_WAIT_AFTER;
    if (!file.write(changes, 0) || sync_file_range(file.get(), 0, changes.size(), now) != 0) return false;
    off_t from = 0;
    for (auto [to, left] : changed) {
        while (left > 0) {
            if (!areHeld()) return false;
            const ssize_t count = copy_file_range(file.get(), &from, m_locks.get(), &to, size_t(left), 0);
            // The server was away, and has closed the file.
            m_isLost = count < 0 && (errno == EBADF || errno == EAGAIN);
            if (count <= 0) break;
            left -= count;
        }
        // Some servers can't copy.
        if (left > 0 && (!areHeld() || !m_locks.write(QByteArrayView(changes).sliced(from, left), to)))
            return false;
        from += left;
    }
    return true;
}

int SambaLocks::enterAsWriter() {
    m_changes.clear(); // of one that failed
    m_changed.clear();
    return !m_writer || m_writer->enter() ? SQLITE_OK : SQLITE_BUSY;
}

void SambaLocks::leaveAsWriter() {
    if (m_writer) m_writer->leave(areHeld());
}

// Linux takes lost locks again by itself, and tells nobody.
bool SambaLocks::areKnown() const {
    return !m_writer || m_writer->isOurs();
}

// Linux can lose count of the locks. Closing the file ends them all.
int SambaLocks::recover() {
    if (!m_locks) return SQLITE_OK;
    m_locks.close();
    m_locks = FileHandle::open(QFile::encodeName(m_path), O_WRONLY);
    return set(m_hold);
}

// When this computer remembers too much, a new look at the file tells it so.
bool SambaLocks::isCurrent(bool matters) {
    if (version().isEmpty() || (!matters && !m_memory.isOver())) return true;
    m_memory.renew();
    QByteArray now(version().size(), '\0');
    if (pread(m_file.get(), now.data(), size_t(now.size()), versionPlace) == now.size() && now == version())
        return true;
    FileHandle::open(QFile::encodeName(m_path), O_RDONLY);
    posix_fadvise(m_file.get(), 0, 0, POSIX_FADV_DONTNEED);
    return false;
}
