// A copy of a job in another folder that follows it: each run copies what has changed. It can be opened like
// any job.
#pragma once

#include <QStringList>

class Progress;

namespace JobMirror {

// Files of the mirror that the job has no more. One that the job still names always stays: it may be the last
// copy.
enum class Leftovers { Keep, Remove };

// Brings the mirror in the backup folder up to date. The job may be open, and change meanwhile. Until all is
// copied the mirror shows what it did before, and so it does when the job is damaged. Returns what the user
// should know; throws when the mirror couldn't be brought up to date.
QStringList update(const QString& jobFolder, const QString& backupFolder, Leftovers leftovers,
                   Progress& progress, int filesAtOnce = 4);

} // namespace JobMirror
