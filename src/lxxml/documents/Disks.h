// The media of one delivery.
#pragma once

#include "CFiles.h"

#include <QSet>

// How a file system spends its space.
struct FileSpace {
    int sector = 4096;
    int entry = 0; // what is noted about a file, beside its content

    // A file takes whole sectors, at least one.
    qint64 of(qint64 length) const;
};

struct Disk {
    int Number = 0; // from 1
    QString Path{}; // the folder that receives the medium's content
    CFiles Files{};
    FileSpace Space{};

    // What the files take up. Folders take nothing.
    qint64 TotalSize() const;
    QSet<QString> Folders() const; // that its files need, and empty ones
};

using Disks = QList<Disk>;
