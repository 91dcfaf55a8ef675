#include "Disks.h"

#include "basFileIO.h"

#include <numeric>

qint64 sizeInSectors(qint64 size, int sectorSize) {
    return basFileIO::RoundUpToUnit(size, sectorSize > 0 ? sectorSize : 4096);
}

qint64 Disk::TotalSize() const {
    return std::accumulate(Files.begin(), Files.end(), qint64(0), [this](qint64 sum, const CFile& file) {
        return file.SrcFileName.isEmpty() ? sum : sum + sizeInSectors(file.FileLen, SectorSize);
    });
}
