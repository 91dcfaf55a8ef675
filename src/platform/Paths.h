// Where stored paths meet the file system. Inside the program paths are native; stored data holds
// backslashes and spells one file in different letter cases.
#pragma once

#include <QString>

#include <optional>

namespace Paths {

// Backslashes of stored data become native separators; the other way for what is written out.
QString toNative(const QString& stored);
QString toStored(const QString& native);

// The existing file or folder that the path names when letter case is disregarded; else the path itself.
QString resolve(const QString& path);

// A name from outside (a medium, a job made by others) joined to a folder. Nothing unless it is a bare
// name, or a path that stays below the folder.
std::optional<QString> childFile(const QString& folder, const QString& name);
std::optional<QString> below(const QString& root, const QString& relative);

// Writes beside the target and renames: the target is the old file or the new one, never half of it.
void writeFile(const QString& path, const QByteArray& content);
// The same for a copy. Times are kept.
void copyFile(const QString& from, const QString& to);

} // namespace Paths
