// The files of a closed job, for whoever deletes, moves or replaces it as a whole.
#pragma once

#include <QStringList>

class QWidget;

namespace JobParts {

// The job's database, its photos and labels, and the copies of the database that the programs keep. Whatever
// else lies in the folder is the user's own; when there is nothing else, it is the folder as a whole.
QStringList of(const QString& jobFile);

// Whether nobody has the job open, on this computer or on another one; else the user is told.
bool areFree(const QString& jobFile, QWidget* owner);

} // namespace JobParts
