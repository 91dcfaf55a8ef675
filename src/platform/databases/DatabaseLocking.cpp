#include "DatabaseLocking.h"

#include "DatabaseFile.h"
#include "DatabaseNames.h"
#include "Drives.h"
#include "FileHandle.h"

#include <QByteArrayView>
#include <QFile>
#include <QFileInfo>
#include <QThread>

#include <cerrno>
#include <sqlite3.h>
#include <sys/stat.h>
#include <utility>

namespace {

// SQLite's functions for files, and those among them for the open file of a database.
sqlite3_vfs* unixFiles = nullptr;
const sqlite3_io_methods* unixMethods = nullptr;

// The database that this thread is opening.
thread_local DatabaseFile* opening = nullptr;

// It lies behind what SQLite's functions keep of an open file.
template <typename Kept>
Kept*& keptWith(sqlite3_file* file) {
    return *reinterpret_cast<Kept**>(reinterpret_cast<char*>(file) + unixFiles->szOsFile);
}

// Null for the result of a VACUUM INTO, which nobody else knows yet.
DatabaseFile*& locksOf(sqlite3_file* database) {
    return keptWith<DatabaseFile>(database);
}

int lock(sqlite3_file* file, int level) {
    return locksOf(file) ? locksOf(file)->lock(level) : SQLITE_OK;
}

int unlock(sqlite3_file* file, int level) {
    return locksOf(file) ? locksOf(file)->unlock(level) : SQLITE_OK;
}

int checkReserved(sqlite3_file* file, int* isReserved) {
    *isReserved = locksOf(file) && locksOf(file)->isWriting();
    return SQLITE_OK;
}

int tellSize(sqlite3_file* file, sqlite3_int64* size) {
    if (!locksOf(file)) return unixMethods->xFileSize(file, size);
    *size = locksOf(file)->size();
    return *size < 0 ? SQLITE_IOERR_FSTAT : SQLITE_OK;
}

// The bytes by which SQLite sees whether others have changed the database; none when they don't lie in this
// block. A change begins with them.
QByteArrayView versionIn(const void* block, int size, sqlite3_int64 start) {
    constexpr int first = DatabaseLocks::versionPlace, count = 16;
    if (start > first || start + size < first + count) return {};
    return {static_cast<const char*>(block) + (first - start), count};
}

// SQLite 3.40 takes what can't be read for damage. Of a drive that was pulled out nothing can.
bool isGone(sqlite3_file* file) {
    const int reason = errno; // is told
    const bool isInPlace = !locksOf(file) || locksOf(file)->isInPlace();
    errno = reason;
    return !isInPlace;
}

int read(sqlite3_file* file, void* block, int size, sqlite3_int64 start) {
    const int code = unixMethods->xRead(file, block, size, start);
    if (code == SQLITE_IOERR_CORRUPTFS && isGone(file)) return SQLITE_IOERR_READ;
    if (code != SQLITE_OK || !locksOf(file)) return code;
    const QByteArrayView version = versionIn(block, size, start);
    return version.isEmpty() || locksOf(file)->isWhole(version) ? SQLITE_OK : SQLITE_BUSY;
}

int write(sqlite3_file* file, const void* block, int size, sqlite3_int64 start) {
    if (!locksOf(file)) return unixMethods->xWrite(file, block, size, start);
    const QByteArrayView version = versionIn(block, size, start);
    if (!version.isEmpty()) locksOf(file)->setVersion(version);
    return locksOf(file)->write({static_cast<const char*>(block), size}, start);
}

int truncate(sqlite3_file* file, sqlite3_int64 size) {
    return locksOf(file) ? locksOf(file)->truncate(size) : unixMethods->xTruncate(file, size);
}

int sync(sqlite3_file* file, int flags) {
    return locksOf(file) ? locksOf(file)->sync() : unixMethods->xSync(file, flags);
}

const sqlite3_io_methods* forDatabase(const sqlite3_io_methods* methods) {
    static const sqlite3_io_methods changed = [&] {
        unixMethods = methods;
        sqlite3_io_methods copy = *methods;
        copy.xRead = read;
        copy.xWrite = write;
        copy.xLock = lock;
        copy.xUnlock = unlock;
        copy.xCheckReservedLock = checkReserved;
        copy.xFileSize = tellSize;
        copy.xTruncate = truncate;
        copy.xSync = sync;
        return copy;
    }();
    return &changed;
}

// --- journals: colleagues undo with them what a computer has left, and make new ones in their place -------

template <typename Step>
int changeJournal(sqlite3_file* journal, int refused, Step step) {
    DatabaseFile* const database = locksOf(keptWith<sqlite3_file>(journal));
    if (database && !database->isOurs()) return refused;
    const int code = step();
    return code == SQLITE_OK || !database ? code : database->failed(code);
}

int writeJournal(sqlite3_file* file, const void* block, int size, sqlite3_int64 start) {
    return changeJournal(file, SQLITE_IOERR_WRITE,
                         [&] { return unixMethods->xWrite(file, block, size, start); });
}

int truncateJournal(sqlite3_file* file, sqlite3_int64 size) {
    return changeJournal(file, SQLITE_IOERR_TRUNCATE, [&] { return unixMethods->xTruncate(file, size); });
}

int syncJournal(sqlite3_file* file, int flags) {
    return changeJournal(file, SQLITE_IOERR_FSYNC, [&] { return unixMethods->xSync(file, flags); });
}

const sqlite3_io_methods* forJournal(const sqlite3_io_methods* methods) {
    static const sqlite3_io_methods changed = [&] {
        sqlite3_io_methods copy = *methods;
        copy.xWrite = writeJournal;
        copy.xTruncate = truncateJournal;
        copy.xSync = syncJournal;
        return copy;
    }();
    return &changed;
}

// By SQLite's own name of a journal.
DatabaseFile* databaseOf(const char* path) {
    return QByteArrayView(path).endsWith(DatabaseNames::journal) ? locksOf(sqlite3_database_file_object(path))
                                                                 : nullptr;
}

// With the end of its journal a change counts as stored. Some drives, such as folders that a virtual machine
// shares, can't be asked to store a folder.
int removeFile(sqlite3_vfs*, const char* path, int syncsFolder) {
    DatabaseFile* const database = databaseOf(path);
    if (database && !database->isOurs()) return SQLITE_IOERR_DELETE;
    int code = unixFiles->xDelete(unixFiles, path, syncsFolder);
    if (code == SQLITE_IOERR_DIR_FSYNC && errno == EINVAL) code = SQLITE_OK;
    // While it slept on that, a colleague may have undone the change.
    return database && !database->isOurs() ? SQLITE_IOERR_DELETE : code;
}

// --- all files ---------------------------------------------------------------------------------------------

// The journal that a program left can name a second one, which SQLite deletes after the rollback. We change
// one file at a time: such a name is a stranger's, and may be that of any file. It counts at the very end
// only.
bool forgetOtherFiles(const char* journal) {
    constexpr QByteArrayView mark("\xd9\xd5\x05\xf9\x20\xa1\x63\xd7", 8);
    char end[mark.size()];
    struct stat info {};
    const FileHandle file = FileHandle::open(journal, O_RDWR | O_NOFOLLOW);
    if (!file || fstat(file.get(), &info) != 0) return false;
    return pread(file.get(), end, sizeof end, info.st_size - mark.size()) != mark.size() ||
           mark != QByteArrayView(end, sizeof end) || pwrite(file.get(), "", 1, info.st_size) == 1;
}

// On Samba (4.17) a deleted journal stays for as long as somebody looks into it, and can't be made anew.
int openAgain(const char* path, sqlite3_file* file, int flags, int* outcome) {
    int code = SQLITE_CANTOPEN;
    for (int attempts = 0; code == SQLITE_CANTOPEN && attempts < 40; ++attempts) {
        QThread::msleep(50);
        code = unixFiles->xOpen(unixFiles, path, file, flags, outcome);
    }
    return code;
}

int open(sqlite3_vfs*, const char* path, sqlite3_file* file, int flags, int* outcome) {
    const bool isJournal = flags & SQLITE_OPEN_MAIN_JOURNAL, isNew = flags & SQLITE_OPEN_CREATE;
    if (isJournal && !isNew && !(flags & SQLITE_OPEN_READONLY) && !forgetOtherFiles(path))
        return errno == ENOENT ? SQLITE_BUSY : SQLITE_CANTOPEN; // gone by now: SQLite looks again
    if (isJournal && isNew) {
        DatabaseFile* const database = databaseOf(path);
        if (database && !database->isOurs()) return SQLITE_CANTOPEN;
        // The computer that has left an empty one may still write there.
        if (database && database->hasEmptyJournal) ::unlink(path);
    }
    int code = unixFiles->xOpen(unixFiles, path, file, flags, outcome);
    if (code == SQLITE_CANTOPEN && isJournal && isNew &&
        Drives::has(QFileInfo(QFile::decodeName(path)).path(), Drives::KeepsOpenFiles))
        code = openAgain(path, file, flags, outcome);
    if (code == SQLITE_OK && (flags & SQLITE_OPEN_MAIN_DB)) {
        locksOf(file) = std::exchange(opening, nullptr);
        file->pMethods = forDatabase(file->pMethods);
    }
    if (code == SQLITE_OK && isJournal) {
        keptWith<sqlite3_file>(file) = sqlite3_database_file_object(path);
        file->pMethods = forJournal(file->pMethods);
    }
    return code;
}

// What a program has left that died decides over the database: the server is asked for the journal, whatever
// this computer remembers of it. It isn't opened: a server keeps a deleted file for those who have.
int access(sqlite3_vfs*, const char* path, int flags, int* answer) {
    if (flags != SQLITE_ACCESS_EXISTS || !QByteArrayView(path).endsWith(DatabaseNames::journal))
        return unixFiles->xAccess(unixFiles, path, flags, answer);
    struct statx info {};
    constexpr int fresh = AT_SYMLINK_NOFOLLOW | AT_STATX_FORCE_SYNC;
    const bool isThere = statx(AT_FDCWD, path, fresh, STATX_SIZE, &info) == 0;
    *answer = isThere ? info.stx_size != 0 : errno != ENOENT;
    if (DatabaseFile* const database = databaseOf(path)) database->hasEmptyJournal = isThere && !*answer;
    return SQLITE_OK;
}

const char* ownName() {
    static const char* name = [] {
        unixFiles = sqlite3_vfs_find("unix");
        static sqlite3_vfs own = *unixFiles;
        own.zName = "lumidex";
        own.szOsFile += sizeof(DatabaseFile*);
        own.xOpen = open;
        own.xDelete = removeFile;
        own.xAccess = access;
        sqlite3_vfs_register(&own, 0);
        return own.zName;
    }();
    return name;
}

} // namespace

int OpenLocking(DatabaseFile& file, const QByteArray& path, int flags, sqlite3** handle) {
    opening = &file;
    const int code = sqlite3_open_v2(path, handle, flags, ownName());
    opening = nullptr;
    return code;
}

void CloseLocking(sqlite3* handle) {
    sqlite3_file* file = nullptr;
    sqlite3_file_control(handle, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    if (file && file->pMethods && file->pMethods->xLock == lock) locksOf(file) = nullptr;
    sqlite3_close_v2(handle);
}
