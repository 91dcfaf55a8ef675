#include "Disks.h"

#include "basFileIO.h"

#include <numeric>

qint64 FileSpace::of(qint64 length) const {
    return entry + basFileIO::RoundUpToUnit(length, sector > 0 ? sector : 4096);
}

qint64 Disk::TotalSize() const {
    return std::accumulate(Files.begin(), Files.end(), qint64(0), [this](qint64 sum, const CFile& file) {
        return file.SrcFileName.isEmpty() ? sum : sum + Space.of(file.FileLen);
    });
}
