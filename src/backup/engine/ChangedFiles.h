// Copying only what has changed: the mirror of a job, masters on their way out and back.
#pragma once

#include <QString>

namespace ChangedFiles {

// By size and time. A database can change within the seconds of a drive at the same size: it counts its
// changes itself.
bool isChanged(const QString& from, const QString& to);

// The target is the old file or the new one, which has the time of its source. A database may be open: it's
// copied as it stands after the last commit. The drive is flushed later (Paths::flushDrive). Throws, also
// when less of the file can be read than of the one that it's to replace, now or later: the target, unless
// another is named. False when it is damaged all the same.
bool copy(const QString& from, const QString& to, const QString& replaced = {});

} // namespace ChangedFiles
