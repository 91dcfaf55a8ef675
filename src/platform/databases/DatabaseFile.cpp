/*
 * Gives SQLite the locking, writing and syncing of one database file, and checks before each
 * change that the file is still held. The constructor opens and locks the file at the path, and
 * the destructor releases it. Failures can't be thrown through SQLite, so the calls it makes
 * return a result code and keep the reason in m_refusal, where takeRefusal finds it. The functions
 * at the end deal with whole files: measuring, undoing a left-over journal, replacing and copying.
 */
#include "DatabaseFile.h"

#include "Database.h"
#include "DatabaseNames.h"
#include "FileAccess.h"
#include "UnfinishedFile.h"

#include <QByteArrayView>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QThread>

#include <sqlite3.h>
#include <sys/stat.h>

// A compaction by another program is worth waiting for.
constexpr int patience = 2000;

// Only jobs are needed alone. On a disk of this computer it may be another program, or another user.
static QString whyLocked(bool exclusive, bool isOnServer) {
    if (!exclusive) return "データベースは、ほかで使用されているため、開くことができません。";
    return isOnServer ? "この工事は、ほかのパソコンで開かれています。\n"
                        "そのパソコンで閉じてから、もう一度おこなってください。"
                      : "この工事は、ほかで開かれています。\nそこで閉じてから、もう一度おこなってください。";
}

DatabaseFile::DatabaseFile(const QString& path, bool writes, bool exclusive)
    : m_path(path), m_isOnServer(DatabaseUser::isOnServer(path)) {
    // An exclusive opening gets one try, the others repeat for up to 2000 ms. Each turn opens the
    // path anew, because a handle to a replaced file would never be in place again.
    for (const QDeadlineTimer deadline(exclusive ? 0 : patience);;) {
        m_locks = DatabaseLocks::open(path, writes, m_isOnServer);
        const int code = m_locks->hold(exclusive);
        if (code == SQLITE_IOERR_LOCK) throw DatabaseUser::onlyReadable();
        // The file may have been replaced before it was locked; from now on it can't be.
        if (code == SQLITE_OK && isInPlace()) break;
        if (deadline.hasExpired()) throw Failure(Failure::DatabaseLocked, whyLocked(exclusive, m_isOnServer));
        // Only a busy file is worth a pause; a replaced one is opened again at once.
        if (code == SQLITE_BUSY) QThread::msleep(20);
    }
    m_user = DatabaseUser::enter(path, writes);
}

DatabaseFile::~DatabaseFile() {
    m_locks->unlock(DatabaseLocks::None); // SQLite 3.40 gives nothing back when it could not undo a change
    if (m_user && m_locks->letGo()) m_user->leave();
}

bool DatabaseFile::isInPlace() const {
    // Device and inode together identify a file. A path that no longer exists counts as not in
    // place.
    struct stat named {};
    struct stat opened {};
    return ::stat(QFile::encodeName(m_path), &named) == 0 && fstat(handle().get(), &opened) == 0 &&
           named.st_dev == opened.st_dev && named.st_ino == opened.st_ino;
}

bool DatabaseFile::isJet() const {
    constexpr QByteArrayView mark("Standard Jet DB");
    char stored[mark.size()];
    // The mark is 15 bytes long and starts at byte 4. A shorter file yields fewer bytes and so is
    // no match.
    return pread(handle().get(), stored, sizeof stored, 4) == mark.size() &&
           mark == QByteArrayView(stored, sizeof stored);
}

quint32 DatabaseFile::changeCounter() const {
    quint32 counter = 0;
    // The bytes are taken as stored, whatever the byte order of the computer: good for telling
    // whether two values differ, not for counting.
    if (pread(handle().get(), &counter, sizeof counter, DatabaseLocks::versionPlace) != sizeof counter)
        throw Failure(Failure::DatabaseDamaged);
    return counter;
}

// --- for SQLite -------------------------------------------------------------------------------------------

int DatabaseFile::lock(int level) {
    if (level <= m_locks->level()) return SQLITE_OK;
    // A new shared lock starts new work, so the reason of an earlier failure must not be reported
    // for it.
    if (level == DatabaseLocks::Shared) m_refusal.reset();
    try {
        if (m_user && level > DatabaseLocks::Shared) m_user->confirm(handle());
        const int code = m_locks->lock(level);
        return code == SQLITE_IOERR_LOCK ? failed(code) : code;
    } catch (const Failure& failure) {
        refuse(failure);
        return SQLITE_IOERR_LOCK;
    }
}

void DatabaseFile::refuse(const Failure& reason) {
    // The first reason stays; later ones are mostly its consequences.
    if (!m_refusal) m_refusal = reason;
}

bool DatabaseFile::isOurs() {
    try {
        if (m_user) m_user->confirm(handle());
        if (m_locks->areHeld()) return true;
        refuse(Failure(Failure::DatabaseLocked,
                       "サーバーとの接続が途切れていたため、変更を保存できませんでした。\n"
                       "もう一度やり直してください。"));
    } catch (const Failure& failure) {
        refuse(failure);
    }
    return false;
}

int DatabaseFile::failed(int code) {
    // Saved first, since the calls in isOurs may change errno.
    const int error = errno;
    // When isOurs says no, it has already stored a reason. So m_refusal is set either way and may
    // be read below: a full disk turns SQLITE_IOERR_WRITE into SQLITE_FULL.
    if (isOurs()) refuse(Failure::fromErrno(error, m_path));
    return m_refusal->number() == Failure::DiskFull ? SQLITE_FULL : code;
}

int DatabaseFile::write(QByteArrayView block, off_t start) {
    if (!isOurs()) return SQLITE_IOERR_WRITE;
    return m_locks->write(block, start) ? SQLITE_OK : failed(SQLITE_IOERR_WRITE);
}

int DatabaseFile::truncate(off_t size) {
    if (!isOurs()) return SQLITE_IOERR_TRUNCATE;
    // The size changes only after deliver has succeeded; if either step fails, its errno goes to
    // failed.
    const bool isDone = m_locks->deliver() && ftruncate(m_locks->locked().get(), size) == 0;
    return isDone ? SQLITE_OK : failed(SQLITE_IOERR_TRUNCATE);
}

int DatabaseFile::sync() {
    if (!isOurs()) return SQLITE_IOERR_FSYNC;
    const bool isDone = m_locks->deliver() && fdatasync(m_locks->locked().get()) == 0;
    return isDone ? SQLITE_OK : failed(SQLITE_IOERR_FSYNC);
}

// For up to half a minute computers remember that a server hasn't got a file (Linux 6.1). A new look at the
// folder tells them of a journal that has come since.
bool DatabaseFile::isWhole(QByteArrayView version) {
    if (m_locks->level() != DatabaseLocks::Shared) return true;
    // Compared before setVersion overwrites the old value. With an unchanged version the costly
    // listing of the folder is spared.
    const bool isNew = version != m_locks->version();
    m_locks->setVersion(version);
    if (!m_locks->isCurrent(false)) return false;
    if (!isNew || !m_isOnServer) return true;
    // The journal lies beside the real file, which matters when the path is a link.
    const QFileInfo file(QFileInfo(m_path).canonicalFilePath());
    const QString journal = file.fileName() + DatabaseNames::journal;
    return !file.dir().entryList(QDir::Files).contains(journal) || m_locks->isWriting();
}

// --- the whole file ------------------------------------------------------------------------------------

qint64 DatabaseFile::sizeOf(const FileHandle& file) {
    struct statx info {};
    // The empty path makes statx look at the open file itself, and the sync flag asks the server
    // instead of trusting remembered attributes.
    constexpr int fresh = AT_EMPTY_PATH | AT_STATX_FORCE_SYNC;
    return statx(file.get(), "", fresh, STATX_SIZE, &info) == 0 ? qint64(info.stx_size) : -1;
}

void DatabaseFile::settle(const QString& path) {
    const QString journal = path + DatabaseNames::journal;
    if (!QFileInfo::exists(journal)) return;
    try {
        // SQLite rolls a left-over journal back when it first reads, hence a query whose result
        // nobody needs.
        Database::open(path).value("SELECT count(*) FROM sqlite_master"); // undoes them
    } catch (const Failure& failure) {
        // Of a damaged database, or none, nothing can be undone. Else the journal is still needed.
        if (failure.number() != Failure::DatabaseDamaged && failure.number() != Failure::FileNotFound) throw;
        QFile::remove(journal);
    }
}

void DatabaseFile::replaceBy(const QString& made) {
    // A refusal is certain here, because isOurs stores one whenever it returns false.
    if (!isOurs()) throw takeRefusal().value();
    FileAccess::putInPlace(made, m_path);
}

void DatabaseFile::copyTo(const QString& target) const {
    UnfinishedFile file(target, UnfinishedFile::Kind::Replacement);
    QByteArray block(1 << 20, Qt::Uninitialized);
    // Advances by what was really read, as a read may fall short. A file of 2.5 MiB takes blocks
    // of 1, 1 and 0.5 MiB, then a count of 0 ends the loop.
    for (off_t position = 0;;) {
        const ssize_t count = pread(handle().get(), block.data(), block.size(), position);
        if (count < 0) throw Failure::fromErrno(errno, target);
        if (count == 0) break;
        file.write({block.constData(), count});
        position += count;
    }
    file.finish(Paths::Durability::OnDisk);
}
