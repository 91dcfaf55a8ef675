/*
 * Hands the owner, group and mode of an old file on to a new one, and moves the finished file into
 * the old one's place.
 */
#include "FileAccess.h"

#include "Failure.h"
#include "FileHandle.h"

#include <QFile>

#include <cerrno>
#include <cstdio>
#include <sys/stat.h>
#include <unistd.h>

// Without an old file nothing changes. The mode comes last, since a change of owner can clear the
// set-ID bits.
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

void FileAccess::putInPlace(const QString& made, const QString& target) {
    copy(target, made);
    const QByteArray name = QFile::encodeName(made);
    const FileHandle file = FileHandle::open(name, O_RDWR);
    // Flushed before the renaming: else a power cut could leave the target's name on unfinished
    // content.
    if (!file || ::fsync(file.get()) != 0) throw Failure::fromErrno(errno, made);
    if (std::rename(name, QFile::encodeName(target)) != 0) throw Failure::fromErrno(errno, target);
}
