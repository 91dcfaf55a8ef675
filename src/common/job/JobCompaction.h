// Compacting a job's database after its closing, and the dated backups made on that occasion.
#pragma once

#include <QString>

// Replaces the file by a compacted copy, in one step. False, with the file as it was, when there is too
// little space, when anyone else has the job open, or when anything fails.
bool CompactDatabaseFile(const QString& file, bool resetCounter);

// The same for a damaged job, of which all stays that can still be read. Returns where the damaged file is
// kept when something was lost, else nothing. Throws.
QString RepairDatabaseFile(const QString& file);

// Begins the count of closings anew.
bool ResetCompactCounter(const QString& file);

// Copies the database into the folder "bak" beside it, under the present date and time. Three backups are
// kept: a fourth makes the oldest one go.
void KeepDatedBackup(const QString& file);
