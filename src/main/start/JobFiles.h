// What can be done with a closed job as a whole: bringing older data up to date, deleting it, renaming its
// folder. The user is asked, and told why something can't be done.
#pragma once

#include <QString>

class QWidget;

namespace JobFiles {

// Asks before data of an older version is converted. False when the job can't be opened, or not yet.
bool BringUpToDate(const QString& jobFile, int dataVersion, QWidget* owner);

// Why a folder of a job can't have the name; empty when it can.
QString RefuseName(const QString& name);

// Deletes what belongs to the job, into the recycle bin where there is one. Files of the user beside it stay.
bool Delete(const QString& jobFile, QWidget* owner);

// The job's file under the new name of its folder; empty when it couldn't be renamed.
QString Rename(const QString& jobFile, const QString& name, QWidget* owner);

} // namespace JobFiles
