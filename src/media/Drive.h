// What writing and reading media ask of a drive. A test can put one of its own in its place.
#pragma once

#include "basFileIO.h"

class Drive {
public:
    virtual ~Drive() = default;

    virtual int kind(const QString& folder) const { return basFileIO::GetDriveKind(folder); }
    // What the user can fill of such a drive when it is empty.
    virtual qint64 emptySpace(const QString& folder) const;
    virtual qint64 freeSpace(const QString& folder) const {
        return basFileIO::GetAvailableDiskSpace(folder).value_or(basFileIO::GetFreeDiskSpace(folder));
    }
    // What a file takes up is a multiple of it.
    virtual int unit(const QString& folder) const { return int(basFileIO::GetSectorSize(folder)); }

    // Whether systems make an entry of this name at the top of every drive, their bin for example.
    static bool isOfSystem(const QString& name);
    // Whether a bin at the top of a drive still holds what was deleted: whoever gets the drive gets that,
    // too.
    static bool hasDeletedFiles(const QString& root);

    bool isRemovable(const QString& folder) const { return kind(folder) == basFileIO::Removable; }
    // Whether media can stand side by side there, each in a folder of its own.
    bool holdsFolders(const QString& folder) const {
        return kind(folder) == basFileIO::Fixed || kind(folder) == basFileIO::Network;
    }
};
