// How the files of a folder are really spelled. Folders stay remembered, so that thousands of look-ups in a
// large one cost no more than one reading.
#pragma once

#include <QStringList>

namespace FolderNames {

// The name in the folder that differs in letter case at most, or in how marks join their letters; empty when
// there is none.
QString find(const QString& folder, const QString& name);
// The same for several names, by one look at the folder; those that there are. Exactly this name comes before
// one in other letters.
QStringList findAll(const QString& folder, const QStringList& names);

// Programs for ZIP files leave Japanese names of Windows as they are: Qt passes over such files and folders,
// and none can be opened. What to tell the user; empty when the folder has none.
QString whyHidden(const QString& folder);

} // namespace FolderNames
