// Jobs of version 3 had other tables, and pictures under their own names: they become a new job. The old one
// is only read.
#pragma once

#include "JobConversion.h"

#include <QStringList>

namespace Version3Job {

// What the new job will take on its drive.
qint64 neededSpace(const QString& jobFile);

struct Converted {
    QString file;
    QStringList missing; // what the old job lacks, and pictures that couldn't be copied, a line each
};
// Makes the job in the folder, which is new or empty, and leaves nothing there when it throws.
Converted convertInto(const QString& folder, const QString& jobFile, Progress& progress,
                      const JobConversion::Question& goesOn);

} // namespace Version3Job
