#include "Drive.h"

#include <QDir>
#include <QDirIterator>

// Whether nobody has put a file on it. Systems make folders of their own on every disc.
static bool isEmpty(const QString& root) {
    static const QStringList ofSystems{"System Volume Information", "$RECYCLE.BIN", "lost+found"};
    for (const QFileInfo& entry : QDir(root).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot)) {
        if (ofSystems.contains(entry.fileName(), Qt::CaseInsensitive)) continue;
        if (!entry.isDir() ||
            QDirIterator(entry.filePath(), QDir::Files, QDirIterator::Subdirectories).hasNext())
            return false;
    }
    return true;
}

// The whole size counts what the file system needs for itself, so an empty disc tells better what fits.
qint64 Drive::emptySpace(const QString& folder) const {
    const qint64 available = Drive::freeSpace(folder);
    if (isEmpty(basFileIO::GetPathRoot(folder))) return available;
    const qint64 kept = basFileIO::GetFreeDiskSpace(folder) - available; // for the system
    return basFileIO::GetTotalDiskSpace(folder).value_or(0) - kept;
}
