/*
 * Replaces files in two steps that a mark in the first root's waiting folder divides. An object
 * locks that folder, callers put their files below placeOf, and finish flushes them, writes the
 * mark and renames each to its target. Without the mark the waiting files are only leftovers; with
 * it they must still be put in place, which the next constructor or settle does. A renamed file no
 * longer waits, so an interrupted run can simply be repeated.
 */
#include "FileExchange.h"

#include "Failure.h"
#include "FileAccess.h"
#include "Paths.h"
#include "basFileIO.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QThread>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <ranges>
#include <sys/stat.h>
#include <unistd.h>

static const QString lockName = QStringLiteral(".lock");
static const QString markName = QStringLiteral(".complete");

QString FileExchange::placeOf(const QString& root, const QString& file) {
    const QString folder = root + QStringLiteral("/.~new");
    return file.isEmpty() ? folder : folder + u'/' + file;
}

QStringList FileExchange::waitingIn(const QString& root) {
    QStringList files;
    const QDir folder(placeOf(root));
    for (QDirIterator file(folder.path(), QDir::Files | QDir::Hidden | QDir::NoSymLinks,
                           QDirIterator::Subdirectories);
         file.hasNext();)
        files << folder.relativeFilePath(file.next());
    // Only the start of the whole path counts: ".lock" is left out, "a/.b" stays.
    files.removeIf([](const QString& file) { return file.startsWith(u'.'); }); // the exchange's own
    // "x", "a/y", "z" become "a/y", "x", "z".
    std::ranges::stable_partition(files, [](const QString& file) { return file.contains(u'/'); });
    return files;
}

// With "a" and "c" waiting and "a" and "b" wanted, "c" is deleted and the result is true; that "b"
// is missing isn't told.
bool FileExchange::keepOnly(const QString& root, const QSet<QString>& wanted) {
    bool isAny = false;
    for (const QString& file : waitingIn(root))
        if (wanted.contains(file))
            isAny = true;
        else
            QFile::remove(placeOf(root, file));
    return isAny;
}

bool FileExchange::isComplete(const QString& root) {
    return QFileInfo::exists(placeOf(root, markName));
}

// Folders may come from strangers: nothing is touched through a link, for what waits never is one.
static bool isLink(const QString& root) {
    return QFileInfo(FileExchange::placeOf(root)).isSymLink();
}

FileExchange::FileExchange(const QStringList& roots) {
    for (const QString& root : roots)
        add(root);
    lock();
    // An earlier exchange must end before new files wait here, or its mark would count for them
    // while some are still missing.
    if (isComplete(m_roots.first())) putInPlace();
}

void FileExchange::add(const QString& root) {
    // This removes the link itself, not what it points to.
    if (isLink(root) && !QFile::remove(placeOf(root))) throw Failure::fromErrno(EACCES, placeOf(root));
    m_roots << root;
}

// If files still wait in the first root, all stays as it is, the lock's file too. Otherwise that
// file goes while it is still locked, where the drive allows it, and then the empty folder, tried
// ten times at most.
FileExchange::~FileExchange() {
    const QString root = m_roots.first();
    if (!waitingIn(root).isEmpty() || !attempt([this] { drop(); })) return;
    FileAccess::removeHeld(placeOf(root, lockName), m_lock);
    m_lock.close(); // else some drives keep it, sshfs 3.7 even for a moment after that
    for (int attempts = 0; attempts < 10 && !QDir().rmdir(placeOf(root)); ++attempts)
        QThread::msleep(10);
}

// It ends with the program. Where a drive has no locks, nobody is waited for.
void FileExchange::lock() {
    const QString folder = placeOf(m_roots.first());
    const QByteArray name = QFile::encodeName(placeOf(m_roots.first(), lockName));
    const QDeadlineTimer deadline(isComplete(m_roots.first()) ? 5000 : 500); // then it will soon be done
    // Each round makes folder and file anew, since the last holder's destructor may remove both
    // between two steps.
    for (;; QThread::msleep(20)) {
        if (!basFileIO::CreateFolderPath(m_roots.first())) throw Failure::fromErrno(EACCES, m_roots.first());
        if (::mkdir(QFile::encodeName(folder), 0777) == 0)
            FileAccess::shareNew(folder); // colleagues may have to clear up here
        else if (errno != EEXIST)
            throw Failure::fromErrno(errno, folder);
        // The assignment swaps handles, so the one of the round before is closed here, and its
        // lock ends. ENOENT means that the folder has just gone: the checks below then fail on the
        // empty handle, and the next round starts.
        m_lock = FileHandle::open(name, O_RDWR | O_CREAT | O_NOFOLLOW, 0666);
        if (!m_lock && errno != ENOENT) throw Failure::fromErrno(errno, folder);
        FileAccess::shareNew(placeOf(m_roots.first(), lockName));
        const bool isTaken = !m_lock.lock(F_WRLCK, 0, 0) && (errno == EAGAIN || errno == EACCES);
        // Whoever had it may have removed it in the meantime.
        struct stat locked, present;
        // A lock on a file that has lost its name keeps nobody out: the next program would make a
        // new file and lock that. So the locked file and the named one must have the same number.
        const bool isThere = fstat(m_lock.get(), &locked) == 0 && ::stat(name, &present) == 0 &&
                             locked.st_ino == present.st_ino;
        if (!isTaken && isThere) return;
        if (deadline.hasExpired())
            throw Failure(Failure::DatabaseLocked, "ほかのバックアップが、同じ場所でおこなわれています。\n"
                                                   "しばらくしてから、もう一度おこなってください。\n" +
                                                       m_roots.first());
    }
}

// Whether this user can put another file in its place: in some folders only its owner may.
static bool mayReplace(const QString& path) {
    struct stat file, folder;
    const QByteArray above = QFile::encodeName(QFileInfo(path).path());
    if (::stat(above, &folder) != 0) return true; // it is made on the way
    if (access(above, W_OK) != 0) return false;
    // In a folder with the sticky bit, only root and the owner of the file or of the folder may
    // replace it. Where no file has the name yet, there is nothing to forbid.
    return !(folder.st_mode & S_ISVTX) || lstat(QFile::encodeName(path), &file) != 0 || geteuid() == 0 ||
           file.st_uid == geteuid() || folder.st_uid == geteuid();
}

void FileExchange::finish() {
    // Once they count, whoever comes next must be able to put them in place.
    for (const QString& root : m_roots)
        for (const QString& file : waitingIn(root))
            if (const QString target = root + u'/' + file; !mayReplace(target))
                throw Failure::fromErrno(EACCES, target);
    // The files must be on disk before the mark, and the mark before the first old file is
    // replaced. Then a crash leaves either all the old files, or a mark with all that is needed to
    // go on.
    Paths::flushDrive(m_roots.first());
    Paths::writeFile(placeOf(m_roots.first(), markName), {});
    Paths::flushDrive(m_roots.first());
    putInPlace();
}

static void putInPlace(const QString& root, const QString& file) {
    const QString made = FileExchange::placeOf(root, file), target = root + u'/' + file;
    if (!Paths::linkOutOf(root, target).isEmpty()) return;
    basFileIO::CreateFolderPath(QFileInfo(target).path()); // else renaming tells what is wrong
    // Before renaming, for afterwards the old file's owner and rights can't be read any more.
    // Without an old file it changes nothing.
    FileAccess::copy(target, made);
    if (!FileAccess::rename(made, target)) throw Failure::fromErrno(errno, target);
}

void FileExchange::putInPlace() {
    // With roots A and B, the files of B go first, then those in A's subfolders, then A's own.
    for (const QString& root : std::views::reverse(m_roots))
        for (const QString& file : waitingIn(root))
            ::putInPlace(root, file);
    // The new names must be on disk before drop removes the mark; else a crash could leave files
    // waiting that no longer count, and settle would delete them.
    Paths::flushDrive(m_roots.first());
    drop();
}

void FileExchange::drop() {
    for (const QString& root : std::views::reverse(m_roots)) {
        const QString mark = placeOf(root, markName); // before any of the files
        if (QFileInfo::exists(mark) && !QFile::remove(mark)) throw Failure::fromErrno(EACCES, mark);
        const QDir folder(placeOf(root));
        for (const QString& name : folder.entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot))
            Paths::removeFolder(folder.filePath(name));
        for (const QString& name : folder.entryList(QDir::Files | QDir::Hidden))
            if (name != lockName) QFile::remove(folder.filePath(name));
        // The first root's folder still holds the lock's file; the destructor removes both.
        if (root != m_roots.first()) QDir().rmdir(folder.path());
    }
}

void FileExchange::settle(QStringList roots) {
    roots.removeIf([](const QString& root) { return !QFileInfo::exists(placeOf(root)) || isLink(root); });
    if (roots.isEmpty()) return;
    const auto speaker = std::ranges::find_if(roots, isComplete);
    const bool mustFinish = speaker != roots.end();
    // The constructor looks for the mark in the first root only: A, B, C with the mark in C become
    // C, B, A.
    if (mustFinish) std::iter_swap(roots.begin(), speaker);
    try {
        FileExchange(roots).drop();
    } catch (...) {
        // Leftovers that don't count may stay until another time, but with a mark some targets may
        // still be old, so the caller must know.
        if (mustFinish) throw;
    }
}
