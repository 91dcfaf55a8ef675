/*
 * Reads and sets the times of a file, which is found whatever the letter case of its path;
 * fractions of a second are dropped both ways.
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

// UTIME_OMIT tells the system to leave that time alone.
timespec systemTime(const QDateTime& time) {
    return time.isValid() ? timespec{time_t(time.toSecsSinceEpoch()), 0} : timespec{0, UTIME_OMIT};
}

} // namespace

namespace basFileTime {

std::optional<FileTimes> GetFileTimes(const QString& path) {
    const QFileInfo info(Paths::resolve(path));
    if (path.isEmpty() || !info.isReadable()) return {};
    const QDateTime written = wholeSeconds(info.lastModified());
    const QDateTime born = wholeSeconds(info.birthTime());
    // Not all file systems know when a file was made; the last change stands in then.
    return FileTimes{born.isValid() ? born : written, wholeSeconds(info.lastRead()), written};
}

bool SetFileTimes(const QString& path, const FileTimes& times) {
    // utimensat expects the access time first, then the change.
    const timespec both[] = {systemTime(times.LastAccess), systemTime(times.LastWrite)};
    return utimensat(AT_FDCWD, QFile::encodeName(Paths::resolve(path)).constData(), both, 0) == 0;
}

} // namespace basFileTime
