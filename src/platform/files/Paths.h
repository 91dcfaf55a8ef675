// Where stored paths meet the file system. Inside the program paths are native; stored data holds
// backslashes and spells one file in different letter cases.
#pragma once

#include <QString>
#include <QStringList>

#include <optional>

class Failure;

namespace Paths {

// Backslashes of stored data become native separators; the other way for what is written out.
QString toNative(const QString& stored);
QString toStored(const QString& native);

// The existing file or folder that the path names when letter case is disregarded. Of a path that doesn't
// exist, the existing folders get their true spelling and the rest stays.
QString resolve(const QString& path);

// A name from outside (a medium, a job made by others) joined to a folder. Nothing unless it is a bare
// name, or a path whose text stays below the folder.
std::optional<QString> childFile(const QString& folder, const QString& name);
std::optional<QString> below(const QString& root, const QString& relative);

// Jobs and media come from strangers, with links to anywhere. The link by which a path below the root leads
// out of it, or to nothing; empty when it stays inside. The root may be a link itself.
QString linkOutOf(const QString& root, const QString& path);
// Throws a Failure that names the link: before anything there is read, written or deleted.
void requireInside(const QString& root, const QString& path);

// The whole file; throws when any of it can't be read.
QByteArray readFile(const QString& path);
Failure notPlain(const QString& path); // why a folder, a pipe or a device isn't read

// A file that can be made again (a thumbnail) need not wait until the disk has it. Of many files each sets
// out at once, and flushDrive waits for all.
enum class Durability { OnDisk, Cached, OnItsWay };

// Writes beside the target and renames: the target is the old file or the new one, never half of it. A
// read-only target is left alone. Throws Failure.
void writeFile(const QString& path, const QByteArray& content, Durability durability = Durability::OnDisk);
// The same for a copy. Its times are those of the source; it can be written even if the source can't.
void copyFile(const QString& from, const QString& to, Durability durability = Durability::OnDisk);
// A copy that never takes the place of another file.
void copyNew(const QString& from, const QString& to, Durability durability = Durability::OnDisk);
// Returns when the drive that holds the folder has all that was written to it: after many cached files. A
// drive also fails for older ones, such as those on whose way this computer slept: that doesn't matter to
// whoever names his own.
void flushDrive(const QString& folder, const QStringList& own = {});

// With all that is in it; of a link to a folder only the link.
bool removeFolder(const QString& path);

// Neither by its own write bits nor by the medium that it lies on can the file be written.
bool isReadOnly(const QString& path);

} // namespace Paths
