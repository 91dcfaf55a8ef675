#include "ViewerFiles.h"

#include "Disks.h"
#include "InstallFolder.h"

#include <QDir>
#include <QFileInfo>

// Beside the files that every user gets: it is large, and nobody needs it at home.
static QFileInfoList shipped() {
    return QDir(QFileInfo(InstallFolder::shippedFolder()).path() + "/viewer").entryInfoList(QDir::Files);
}

CFiles ViewerFiles::of(const QString& folder) {
    constexpr int common = 2;
    CFiles files;
    for (const QFileInfo& file : shipped())
        files << CFile{.FileName = (file.suffix() == u"sh" ? QString() : folder + '/') + file.fileName(),
                       .SrcFileName = file.filePath(),
                       .FileLen = file.size(),
                       .Category = common};
    return files;
}

qint64 ViewerFiles::size() {
    qint64 size = 0;
    for (const QFileInfo& file : shipped())
        size += FileSpace().of(file.size());
    return size;
}
