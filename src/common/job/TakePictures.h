// Rows that were copied from another job still name its pictures: these follow them here.
#pragma once

#include <QStringList>

class Progress;
class ProjectDatabase;

// Copies what the photos from this id on name, with their figures and drawings, out of the other job's
// folder, and gives the rows the names that files have in this job. Call it within a transaction of the job.
// Returns what couldn't be copied, a line each. Throws on a full disk, and when the user gives up.
QStringList TakePictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress,
                         int firstPhoto = 0);
// The same for all photos of a new job, which keep the names of their files.
QStringList KeepPictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress);
