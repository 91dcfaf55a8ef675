// The files of a closed job, for whoever deletes, moves or replaces it as a whole.
#pragma once

#include <QStringList>

namespace JobParts {

// The job's database, its photos and papers, and the copies of the database that the programs keep. Whatever
// else lies in the folder is the user's own; when there is nothing else, it is the folder as a whole.
QStringList of(const QString& jobFile);

// Throws, in words for the user, while anybody has the job open, on this computer or on another one.
void requireFree(const QString& jobFile);

} // namespace JobParts
