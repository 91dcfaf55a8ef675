// What kind of drive a path lies on: files, databases and their locks behave differently on each.
#pragma once

#include <QByteArray>
#include <QStringList>

class QStorageInfo;

namespace Drives {

enum Kind { Unknown = 0, Removable = 1, Fixed = 2, Network = 3, CdRom = 4 };
Kind kindOf(const QStorageInfo& drive);

// What drives do otherwise than a disk of this computer. Each stands with its file systems in one table, in
// Drives.cpp: there a new one belongs, and nobody else asks for the names of file systems.
enum Quirk {
    IsServer,         // others reach its files, too
    LocksStayHome,    // nobody at another computer sees them
    LosesLocks,       // Linux and Samba lose some (SambaLocks tells which)
    KeepsOpenFiles,   // under their names: nothing can replace a file that is open, or was a moment ago
    HasNoFileNumbers, // or makes them up
    TakesNoDatabases, // they can only be read there
};
bool has(const QString& path, Quirk quirk);

// By their names alone: nothing is asked of the drives, which may be gone.
QStringList mountPoints();
// The one that a folder lies below; the folder itself when there is none but the root.
QString mountPointOf(const QString& folder);

} // namespace Drives
