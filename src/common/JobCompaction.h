// Compacting a job's database after its closing, and the dated backups made on that occasion.
#pragma once

#include <QString>

// Replaces the file by a compacted copy, in one step. False, with the file as it was, when there is too
// little space, when anyone else has the job open, or when anything fails.
bool CompactDatabaseFile(const QString& file, bool resetCounter, bool reportErrors);

// Begins the count of closings anew.
bool ResetCompactCounter(const QString& file);

// Copies the database into the folder "bak" beside it, under the present date and time. Three backups are
// kept: a fourth makes the oldest one go.
void KeepDatedBackup(const QString& file);
