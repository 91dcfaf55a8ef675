// Jobs of the editions for Windows, and jobs of format 4, become jobs of ours. Windows only show it: each
// opening of a job in the main program asks for it where it is needed.
#pragma once

#include "Progress.h"

#include <functional>

class Database;

namespace JobConversion {

// Whether nobody can work in the job as it is.
bool isNeeded(const Database& job);
// Throws when it is needed, for those who read a job's file by themselves.
void requireDone(const Database& job);

// How to go on with an older job that can't be written, and so can't be converted either.
QString adviceForReadOnly();

// A damaged old database lacks rows or ends of texts, told table by table: whether to go on with the rest.
using Question = std::function<bool(const QString& damage)>;
QString damageQuestion(const QString& damage); // how windows put it

// All below throw; when the user gives up, or doesn't want the rest, that is a Failure::DialogCancelled.

// Writes all that the job holds into a new file, as a job of the present format.
void copyInto(const QString& newFile, const Database& job, Progress& progress, const Question& goesOn);

struct Converted {
    QString file; // the job's database, whose name may be spelled in another letter case now
    QString kept; // the old one beside it, unchanged; empty when another program had converted the job
};
// Puts the new database in the place of the old one. The job has either of them at any moment.
Converted convert(const QString& jobFile, Progress& progress, const Question& goesOn);

} // namespace JobConversion
