/*
 * Turns a name from a row into the resolved path of an existing file inside the job, else into
 * nothing.
 */
#include "JobFile.h"

#include "Paths.h"
#include "mdlLXCommon.h"

#include <QFileInfo>

QString JobFile::find(const QString& folder, const QString& name) {
    const auto path = Paths::childFile(folder, name);
    if (!path || !mdlLXCommon::IsInJob(*path)) return {};
    const QString file = Paths::resolve(*path);
    return QFileInfo(file).isFile() ? file : QString();
}
