// What an export asks of the drive that it writes to. A test can put one of its own in its place.
#pragma once

#include "basFileIO.h"

class Drive {
public:
    virtual ~Drive() = default;

    virtual int kind(const QString& folder) const { return basFileIO::GetDriveKind(folder); }
    virtual qint64 size(const QString& folder) const {
        return basFileIO::GetTotalDiskSpace(folder).value_or(0);
    }
    virtual qint64 freeSpace(const QString& folder) const {
        return basFileIO::GetAvailableDiskSpace(folder).value_or(0);
    }

    bool isRemovable(const QString& folder) const { return kind(folder) == basFileIO::Removable; }
    // Whether media can stand side by side there, each in a folder of its own.
    bool holdsFolders(const QString& folder) const {
        return kind(folder) == basFileIO::Fixed || kind(folder) == basFileIO::Network;
    }
};
