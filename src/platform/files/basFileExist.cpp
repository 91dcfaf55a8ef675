/*
 * Each test builds one QFileInfo from the resolved path and asks it a single question, so nothing
 * is remembered between calls.
 */
#include "basFileExist.h"

#include "Paths.h"

#include <QFileInfo>

namespace {

QFileInfo infoOf(const QString& path) {
    // A blank path skips Paths::resolve and gives an empty QFileInfo, for which every test here
    // answers false.
    return path.trimmed().isEmpty() ? QFileInfo() : QFileInfo(Paths::resolve(path));
}

} // namespace

namespace basFileExist {

bool PathExists(const QString& path) {
    return infoOf(path).exists();
}

bool FileExists(const QString& path) {
    return infoOf(path).isFile();
}

bool FolderExists(const QString& path) {
    return infoOf(path).isDir();
}

bool IsReadOnlyFile(const QString& path) {
    const QFileInfo info = infoOf(path);
    return info.exists() && Paths::isReadOnly(info.filePath());
}

bool IsHiddenFile(const QString& path) {
    const QFileInfo info = infoOf(path);
    return info.exists() && info.isHidden();
}

} // namespace basFileExist
