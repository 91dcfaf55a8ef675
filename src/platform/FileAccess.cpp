#include "FileAccess.h"

#include <QFile>

#include <sys/stat.h>
#include <unistd.h>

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
