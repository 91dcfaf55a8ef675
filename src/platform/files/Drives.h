// What kind of drive a path lies on: files, databases and their locks behave differently on each.
#pragma once

#include <QByteArray>
#include <QStringList>

class QStorageInfo;

namespace Drives {

enum Kind { Unknown = 0, Removable = 1, Fixed = 2, Network = 3, CdRom = 4 };
Kind kindOf(const QStorageInfo& drive);

// Of a drive that isn't a disk of this computer: its file system, server and options, as Linux lists them.
QByteArray mountOf(const QString& path);
bool isSamba(const QString& path);

// By their names alone: nothing is asked of the drives, which may be gone.
QStringList mountPoints();
// The one that a folder lies below; the folder itself when there is none but the root.
QString mountPointOf(const QString& folder);

} // namespace Drives
