// The media of one delivery.
#pragma once

#include "CFiles.h"

struct Disk {
    int Number = 0; // from 1
    QString Path{}; // the folder that receives the medium's content
    CFiles Files{};
    int SectorSize = 4096;

    // What the files take up: whole sectors, at least one for each. Folders take nothing.
    qint64 TotalSize() const;
};

using Disks = QList<Disk>;

// A size in whole sectors; without a sector size those of 4096 bytes.
qint64 sizeInSectors(qint64 size, int sectorSize);
