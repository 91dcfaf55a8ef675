#include "basTempPath.h"

#include "Paths.h"
#include "basFileExist.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTemporaryFile>

#include <sys/stat.h>
#include <unistd.h>

namespace {

// True when the folder is, or has become, the user's own and closed to others.
bool isPrivate(const QString& folder) {
    const QByteArray name = QFile::encodeName(folder);
    ::mkdir(name.constData(), 0700);
    struct stat status;
    return ::lstat(name.constData(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == geteuid() &&
           (status.st_mode & 0077) == 0;
}

} // namespace

namespace basTempPath {

QString GetTempFolder() {
    const QString usual = QDir::tempPath() + QStringLiteral("/lumidex-%1").arg(geteuid());
    if (isPrivate(usual)) return usual + u'/';
    // Somebody else took the name: a folder of another name, for as long as the program runs.
    static const QTemporaryDir own(usual + QStringLiteral("-XXXXXX"));
    return own.isValid() ? own.path() + u'/' : QString();
}

QString MakeTempFileName(const QString& prefix) {
    return MakeTempFileNameIn({}, prefix);
}

QString MakeTempFileNameIn(const QString& folder, const QString& prefix) {
    const QString place = basFileExist::FolderExists(folder) ? Paths::resolve(folder) : GetTempFolder();
    if (place.isEmpty()) return {};
    QTemporaryFile file(QDir(place).filePath(prefix + QStringLiteral("XXXXXX.tmp")));
    file.setAutoRemove(false);
    return file.open() ? file.fileName() : QString();
}

} // namespace basTempPath
