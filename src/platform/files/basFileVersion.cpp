/*
 * Gives the version compiled into the program, without reading one from the file, which only has
 * to exist directly in the program's folder.
 */
#include "basFileVersion.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QVersionNumber>

namespace basFileVersion {

std::optional<FileVersion> GetFileVersion(const QString& path) {
    const QFileInfo file(path);
    const QFileInfo folder(QCoreApplication::applicationDirPath());
    if (!file.isFile() || QFileInfo(file.path()) != folder) return {};
    const QVersionNumber version = QVersionNumber::fromString(QStringLiteral(LUMIDEX_VERSION));
    // Segments that the version lacks become 0.
    return FileVersion{version.segmentAt(0), version.segmentAt(1), version.segmentAt(2),
                       version.segmentAt(3)};
}

} // namespace basFileVersion
