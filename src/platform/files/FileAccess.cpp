#include "FileAccess.h"

#include "DatabaseNames.h"
#include "Drives.h"
#include "Failure.h"
#include "FileHandle.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QFileInfo>
#include <QThread>

#include <cerrno>
#include <cstdio>
#include <sys/stat.h>
#include <unistd.h>

bool FileAccess::openPlain(QFile& file) {
    return QFileInfo(file.fileName()).isFile() && file.open(QFile::ReadOnly);
}

void FileAccess::copy(const QString& from, const QString& to) {
    const QByteArray name = QFile::encodeName(to);
    struct stat old;
    if (::stat(QFile::encodeName(from).constData(), &old) != 0) return;
    // Only an administrator can give a file away; the group can be any of the user's own.
    if (::chown(name.constData(), old.st_uid, old.st_gid) != 0 &&
        ::chown(name.constData(), uid_t(-1), old.st_gid) != 0)
        old.st_mode &= ~mode_t(S_ISUID | S_ISGID);
    ::chmod(name.constData(), old.st_mode & 07777);
}

bool FileAccess::isShared(const QString& folder) {
    struct stat status;
    return ::stat(QFile::encodeName(folder).constData(), &status) == 0 && (status.st_mode & S_ISGID) != 0 &&
           (status.st_mode & S_IWGRP) != 0;
}

void FileAccess::shareNew(const QString& path) {
    const QByteArray name = QFile::encodeName(path);
    struct stat made;
    if (!isShared(QFileInfo(path).path()) || ::stat(name.constData(), &made) != 0) return;
    const mode_t ofGroup = (made.st_mode & S_IRWXU) >> 3;
    if ((made.st_mode & ofGroup) != ofGroup) ::chmod(name.constData(), (made.st_mode & 07777) | ofGroup);
}

static QByteArray asideOf(const QString& path) {
    return QFile::encodeName(path) + DatabaseNames::replaced;
}

// Never over another file.
static bool move(const QByteArray& from, const QByteArray& to) {
    return renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_NOREPLACE) == 0;
}

// Such a server refuses to replace a file that is open here; Linux 6.1 then deletes it, and gives up. Under
// another name it is out of the way.
bool FileAccess::rename(const QString& from, const QString& to) {
    const QByteArray source = QFile::encodeName(from), target = QFile::encodeName(to);
    if (!QFile::exists(to) || !Drives::has(to, Drives::KeepsOpenFiles))
        return std::rename(source, target) == 0;
    const QByteArray old = asideOf(to);
    bool isAside = move(target, old);
    if (!isAside && errno == EEXIST) { // left by a program that died
        ::unlink(old);
        isAside = move(target, old);
    }
    // This computer still remembered it.
    if (!isAside && errno == ENOENT) return std::rename(source, target) == 0;
    if (!isAside) return false;
    if (move(source, target)) {
        ::unlink(old);
        return true;
    }
    const int reason = errno;
    move(old, target);
    errno = reason;
    return false;
}

// By a second name for the file, where the drive has such: then the server sees whether somebody has the
// name. When it is renamed on a Samba share, Linux 6.1 only looks first, and replaces what comes in between.
static bool takeFreeName(const QByteArray& from, const QByteArray& to) {
    if (::link(from, to) == 0) return true;
    if (errno != EPERM && errno != EACCES && errno != EOPNOTSUPP && errno != ENOSYS) return false;
    if (move(from, to)) return true;
    if (errno != EINVAL && errno != ENOSYS) return false;
    if (::faccessat(AT_FDCWD, to, F_OK, AT_SYMLINK_NOFOLLOW) != 0) return std::rename(from, to) == 0;
    errno = EEXIST;
    return false;
}

// A file that was deleted on a Samba share can stay for a second, without being there (Linux 6.1).
bool FileAccess::addName(const QString& from, const QString& to) {
    const QByteArray source = QFile::encodeName(from), target = QFile::encodeName(to);
    const QDeadlineTimer deadline(1500);
    while (!takeFreeName(source, target)) {
        if (errno != EEXIST) return false;
        if (deadline.hasExpired() || !Drives::has(to, Drives::KeepsOpenFiles)) {
            errno = EEXIST;
            return false;
        }
        QThread::msleep(50);
    }
    return true;
}

bool FileAccess::renameNew(const QString& from, const QString& to) {
    if (!addName(from, to)) return false;
    ::unlink(QFile::encodeName(from));
    return true;
}

QString FileAccess::placeOf(const QString& path) {
    const QString aside = path + DatabaseNames::replaced;
    return !QFile::exists(path) && QFile::exists(aside) ? aside : path;
}

bool FileAccess::bringBack(const QString& path) {
    return move(asideOf(path), QFile::encodeName(path));
}

void FileAccess::putInPlace(const QString& made, const QString& target) {
    const FileHandle file = FileHandle::open(QFile::encodeName(made), O_RDWR);
    if (!file || ::fsync(file.get()) != 0) throw Failure::fromErrno(errno, made);
    copy(target, made); // only now: the other may be write-protected
    if (!rename(made, target)) throw Failure::fromErrno(errno, target);
}

bool FileAccess::removeHeld(const QString& path, FileHandle& file) {
    if (QFile::remove(path)) return true;
    file.close();
    return QFile::remove(path);
}
