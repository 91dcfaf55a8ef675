#include "DatabaseFile.h"

#include "Database.h"
#include "Failure.h"

#include <QByteArrayView>
#include <QDeadlineTimer>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>
#include <QThread>

#include <fcntl.h>
#include <map>
#include <mutex>
#include <sys/stat.h>
#include <unistd.h>

namespace {

using FileId = std::pair<dev_t, ino_t>;

// Just behind the bytes that SQLite locks for itself.
constexpr off_t lockByte = 0x40000000 + 512;
// A compaction by another program is worth waiting for.
constexpr int patience = 2000;

struct stat statOf(const QByteArray& path, const QString& shown) {
    struct stat info {};
    if (::stat(path, &info) != 0) throw Failure::fromErrno(errno, shown);
    return info;
}

// Locks of the open file, not of the process: they don't end when something else closes the file. Where the
// file system has none, files are shared without them, but nobody can be sure to be alone.
bool lock(int descriptor, short type) {
    struct flock request {};
    request.l_type = type;
    request.l_whence = SEEK_SET;
    request.l_start = lockByte;
    request.l_len = 1;
    return fcntl(descriptor, F_OFD_SETLK, &request) == 0 ||
           (type == F_RDLCK && errno != EAGAIN && errno != EACCES);
}

} // namespace

struct DatabaseFile::Entry {
    FileId id;
    int descriptor = -1;
    int users = 0;
    bool exclusive = false;

    // Never destroyed: databases may be closed while the program ends.
    struct List {
        std::mutex mutex;
        std::map<FileId, Entry*> entries;
    };
    static List& all() {
        static auto* list = new List;
        return *list;
    }
};

[[noreturn]] static void throwLocked() {
    throw Failure(Failure::DatabaseLocked, "データベースは他で使われているため、開くことができません。");
}

DatabaseFile::DatabaseFile(const QString& path, bool writable, bool exclusive) {
    const QByteArray native = QFile::encodeName(path);
    auto& files = Entry::all();
    const QDeadlineTimer deadline(exclusive ? 0 : patience);
    for (;;) {
        {
            std::lock_guard guard(files.mutex);
            const struct stat info = statOf(native, path);
            const FileId id{info.st_dev, info.st_ino};
            if (const auto found = files.entries.find(id); found != files.entries.end()) {
                m_entry = found->second;
                if (exclusive || m_entry->exclusive) throwLocked();
                ++m_entry->users;
                return;
            }
            const int descriptor = ::open(native, (writable ? O_RDWR : O_RDONLY) | O_CLOEXEC);
            if (descriptor < 0) throw Failure::fromErrno(errno, path);
            const bool locked = lock(descriptor, exclusive ? F_WRLCK : F_RDLCK);
            // The file may have been replaced between looking and locking; from now on it can't be.
            const struct stat now = locked ? statOf(native, path) : info;
            struct stat opened {};
            fstat(descriptor, &opened);
            const bool same = now.st_dev == opened.st_dev && now.st_ino == opened.st_ino;
            if (locked && same) {
                m_entry = new Entry{{opened.st_dev, opened.st_ino}, descriptor, 1, exclusive};
                files.entries[m_entry->id] = m_entry;
                return;
            }
            ::close(descriptor);
            if (locked) continue;
        }
        if (deadline.hasExpired()) throwLocked();
        QThread::msleep(20);
    }
}

DatabaseFile::~DatabaseFile() {
    auto& files = Entry::all();
    std::lock_guard guard(files.mutex);
    if (--m_entry->users > 0) return;
    files.entries.erase(m_entry->id);
    ::close(m_entry->descriptor);
    delete m_entry;
}

bool DatabaseFile::isJet() const {
    constexpr QByteArrayView mark("Standard Jet DB");
    char stored[mark.size()];
    return pread(m_entry->descriptor, stored, sizeof stored, 4) == mark.size() &&
           mark == QByteArrayView(stored, sizeof stored);
}

quint32 DatabaseFile::changeCounter() const {
    quint32 counter = 0;
    if (pread(m_entry->descriptor, &counter, sizeof counter, 24) != sizeof counter)
        throw Failure(Failure::DatabaseDamaged);
    return counter;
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
    QSaveFile file(target);
    if (!file.open(QIODevice::WriteOnly)) throw Failure(Failure::AccessDenied, file.errorString());
    QByteArray block(1 << 20, Qt::Uninitialized);
    for (off_t position = 0;;) {
        const ssize_t count = pread(m_entry->descriptor, block.data(), block.size(), position);
        if (count < 0) throw Failure::fromErrno(errno, target);
        if (count == 0) break;
        errno = 0;
        if (file.write(block.constData(), count) != count)
            throw Failure::fromErrno(errno ? errno : EIO, target);
        position += count;
    }
    errno = 0;
    if (!file.commit()) throw Failure::fromErrno(errno ? errno : EIO, target);
}
