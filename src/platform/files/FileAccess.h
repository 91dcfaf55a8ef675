// Who may use a file, which files are used at all, and how a finished one gets its name.
#pragma once

#include <QString>

class FileHandle;
class QFile;

namespace FileAccess {

// Opens a file to read it. A pipe or a device in its place is refused: reading it might never end.
bool openPlain(QFile& file);

// For a file that is to take another's place: its owner and group as far as the user may, and its rights.
void copy(const QString& from, const QString& to);

// A folder that hands on its group (setgid) and lets it write: a job's colleagues share all that lies there.
bool isShared(const QString& folder);
// For a new file or folder: in a shared one the group may do with it what its owner may.
void shareNew(const QString& path);

// As rename(2), which on Samba's shares loses the other file when it is open at this computer.
bool rename(const QString& from, const QString& to);
// Gives a finished file a name that nobody has. Else it fails with EEXIST, also when somebody else takes the
// name at the same moment. Its first name stays, where the drive knows several names for one file.
bool addName(const QString& from, const QString& to);
// The same, and the first one goes.
bool renameNew(const QString& from, const QString& to);
// When a program died within "rename", the old file lies aside. Where it is now, for those who only look; and
// for whoever opens it: brings it back, or false when there is none.
QString placeOf(const QString& path);
bool bringBack(const QString& path);

// Gives a finished file the name of another: on disk before that, and with the other's rights. Throws, and
// the other is still there then.
void putInPlace(const QString& made, const QString& target);

// Removes a file that is open here. It stays so until it is gone, where the drive allows that: KDE's mounts
// (kio-fuse 5.0) remove no open file.
bool removeHeld(const QString& path, FileHandle& file);

} // namespace FileAccess
