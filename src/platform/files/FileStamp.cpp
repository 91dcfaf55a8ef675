/*
 * Links are followed; anything but a regular file gets the default stamp, size -1.
 */
#include "FileStamp.h"

#include <QFile>

#include <sys/stat.h>

FileStamp FileStamp::of(const QString& path) {
    struct stat status;
    if (::stat(QFile::encodeName(path).constData(), &status) != 0 || !S_ISREG(status.st_mode)) return {};
    return {status.st_size, status.st_mtim.tv_sec};
}
