// What can be done with a closed job as a whole: bringing older data up to date, repairing, deleting it,
// renaming its folder. The user is asked, and told why something can't be done.
#pragma once

#include <QString>

class JobSession;
class QWidget;

namespace JobFiles {

// Asks before data of an older version is converted. The job to open then; empty when there is none.
QString BringUpToDate(const QString& jobFile, QWidget* owner);

// Whether the job can be reached now. If not, its drive or server is away, and the user has been told.
bool IsHere(const QString& jobFile, QWidget* owner);

// Whether nobody else has the closed job open, for what needs it alone. If not, the user has been told.
bool IsFree(const QString& jobFile, QWidget* owner);

// Opens the job. A damaged one is repaired when the user wants it; links that lead out of its folder go
// first, or it isn't opened.
bool Open(JobSession& session, const QString& jobFile, QWidget* owner);
// Offers to repair the job when it is damaged; true when that was done.
bool OfferRepair(const QString& jobFile, QWidget* owner);

// Makes the job's database as small and fast as a new one, and mends it when it is damaged.
bool Repair(const QString& jobFile, QWidget* owner);

// Why a folder of a job can't have the name; empty when it can.
QString RefuseName(const QString& name);

// Deletes what belongs to the job, into the recycle bin where there is one. Files of the user beside it stay.
bool Delete(const QString& jobFile, QWidget* owner);

// The job's file under the new name of its folder; empty when it couldn't be renamed.
QString Rename(const QString& jobFile, const QString& name, QWidget* owner);

} // namespace JobFiles
