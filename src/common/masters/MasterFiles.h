// Files of masters that come from elsewhere: a backup, an older installation.
#pragma once

#include <QString>

namespace MasterFiles {

// Puts a file in the place of a master, or where there was none. Databases of the editions for Windows become
// ours on the way: what they have takes the place of what the master had, and counts as taken over. Settings
// of thumbnail sheets from older versions are completed. The target is the old file or the new one, never
// half of it; nobody needs to close it. Throws, also when the target can be read better than the source.
// False when the source is damaged, but still better than what was there.
bool put(const QString& source, const QString& target);

// The same for names of folders that an older version kept in two files: the upper two levels stood among the
// words for photos. Where these lie beside the source, "put" finds them itself.
void putFolders(const QString& source, const QString& photoWords, const QString& target);

// A master of the editions for Windows becomes one of ours where it lies: only those can be changed.
void makeOurs(const QString& path);

} // namespace MasterFiles
