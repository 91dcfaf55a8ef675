/*
 * Works out what a medium's files take up and which folders they need.
 */
#include "Disks.h"

#include "basFileIO.h"

#include <QFileInfo>

#include <numeric>

qint64 FileSpace::of(qint64 length) const {
    return entry + basFileIO::RoundUpToUnit(length, sector > 0 ? sector : 4096);
}

QSet<QString> Disk::Folders() const {
    QSet<QString> folders;
    // A file at the top has the path ".", so the set can hold that beside real folders.
    for (const CFile& file : Files)
        folders << (file.isFolder() ? file.FileName : QFileInfo(file.FileName).path());
    return folders;
}

qint64 Disk::TotalSize() const {
    return std::accumulate(Files.begin(), Files.end(), qint64(0), [this](qint64 sum, const CFile& file) {
        return file.isFolder() ? sum : sum + Space.of(file.FileLen);
    });
}
