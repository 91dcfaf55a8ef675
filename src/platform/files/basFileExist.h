// What a path names. Letter case makes no difference.
#pragma once

#include <QString>

namespace basFileExist {

bool PathExists(const QString& path); // a file or a folder
bool FileExists(const QString& path);
bool FolderExists(const QString& path);

bool IsReadOnlyFile(const QString& path);
bool IsHiddenFile(const QString& path);

} // namespace basFileExist
