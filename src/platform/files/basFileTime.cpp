/*
 * Reads times through statx and QFileInfo and writes them with utimensat. GetFileTimes and
 * SetFileTimes resolve the path and work in whole seconds; LastWrite takes the path as it is and
 * keeps milliseconds.
 */
#include "basFileTime.h"

#include "Paths.h"

#include <QFileInfo>

#include <fcntl.h>
#include <sys/stat.h>

namespace {

QDateTime wholeSeconds(const QDateTime& time) {
    return time.isValid() ? QDateTime::fromSecsSinceEpoch(time.toSecsSinceEpoch()) : time;
}

timespec systemTime(const QDateTime& time) {
    return time.isValid() ? timespec{time_t(time.toSecsSinceEpoch()), 0} : timespec{0, UTIME_OMIT};
}

} // namespace

namespace basFileTime {

QDateTime LastWrite(const QString& path) {
    struct statx info {};
    // AT_STATX_FORCE_SYNC has the attributes fetched from the server instead of a cache.
    if (statx(AT_FDCWD, QFile::encodeName(path).constData(), AT_STATX_FORCE_SYNC, STATX_MTIME, &info) != 0)
        return {};
    return QDateTime::fromMSecsSinceEpoch(info.stx_mtime.tv_sec * 1000LL + info.stx_mtime.tv_nsec / 1000000);
}

std::optional<FileTimes> GetFileTimes(const QString& path) {
    const QFileInfo info(Paths::resolve(path));
    if (path.isEmpty() || !info.isReadable()) return {};
    const QDateTime written = wholeSeconds(LastWrite(info.filePath()));
    const QDateTime born = wholeSeconds(info.birthTime());
    // Where no birth time is known, the last write stands in for it.
    return FileTimes{born.isValid() ? born : written, wholeSeconds(info.lastRead()), written};
}

bool SetFileTimes(const QString& path, const FileTimes& times) {
    // utimensat expects the access time first, then the write time.
    const timespec both[] = {systemTime(times.LastAccess), systemTime(times.LastWrite)};
    return utimensat(AT_FDCWD, QFile::encodeName(Paths::resolve(path)).constData(), both, 0) == 0;
}

} // namespace basFileTime
