/*
 * Judges what is on a drive and how much room it offers. emptySpace() relies on isEmpty(), which
 * in turn passes over entries that systems make and looks into the bins for deleted files.
 */
#include "Drive.h"

#include <QDir>
#include <QDirIterator>
#include <QRegularExpression>

bool Drive::isOfSystem(const QString& name) {
    // Matches whole names only: ".Trash-1000" and "LOST+FOUND" do, ".Trash-old" doesn't.
    static const QRegularExpression names(
        R"(^(System Volume Information|\$RECYCLE\.BIN|lost\+found|\.Trash(-\d+)?|(\._)?\.Trashes|\.fseventsd|)"
        R"(\.Spotlight-V100)$)",
        QRegularExpression::CaseInsensitiveOption);
    return name.contains(names);
}

bool Drive::hasDeletedFiles(const QString& root) {
    static const QStringList bins{"$RECYCLE.BIN", ".Trash", ".Trash-*", ".Trashes"};
    // Files that a bin keeps for itself. One that holds only desktop.ini counts as empty, while
    // any other file in it, however deep, counts as deleted.
    static const QRegularExpression notes(
        R"((^|/)(desktop\.ini|directorysizes|\.DS_Store|[^/]+\.trashinfo)$)",
        QRegularExpression::CaseInsensitiveOption);
    constexpr auto files = QDir::Files | QDir::Hidden | QDir::System;
    for (const QFileInfo& bin : QDir(root).entryInfoList(bins, QDir::Dirs | QDir::Hidden | QDir::System))
        for (QDirIterator file(bin.filePath(), files, QDirIterator::Subdirectories); file.hasNext();)
            if (!file.next().contains(notes)) return true;
    return false;
}

// Whether nobody has put a file on it.
static bool isEmpty(const QString& root) {
    // This must come first, since the loop passes over the bins as entries of the system.
    if (Drive::hasDeletedFiles(root)) return false;
    for (const QFileInfo& entry : QDir(root).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot)) {
        if (Drive::isOfSystem(entry.fileName())) continue;
        // A folder counts only if a file lies somewhere below it.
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
    // With 1000 in total, 300 free and 250 available, 50 are kept and the result is 950. Without a
    // figure for what is available, freeSpace() gives the free space, so nothing is taken off.
    const qint64 kept = basFileIO::GetFreeDiskSpace(folder) - available; // for the system
    return basFileIO::GetTotalDiskSpace(folder).value_or(0) - kept;
}
