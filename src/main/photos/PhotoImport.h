// Takes photo files into a folder of a job, many at a time. It has no window: whoever shows one is asked on
// the way. The files are copied on other threads while their rows are written.
#pragma once

#include "mdlStringConv.h"

#include <QList>
#include <QString>
#include <QStringList>

class Progress;
class ProjectDatabase;

namespace PhotoImport {

// It decides the title and the shooting date.
enum class Kind { Photo, Placeholder, Scan };

struct Missing {
    QString file;
    QString reason;
};

struct Outcome {
    QList<int> photos;      // the ids of the new photos, in the order of the files
    QList<Missing> missing; // what couldn't be taken in; no trace of it stays in the job
    QStringList firstPages; // scans of several pages, of which only the first one came
    TextChanges changes;    // that made titles conform
    bool stopped = false;   // the user gave up
};

// Once the user gives up, the finished photos stay, and nothing else.
Outcome run(ProjectDatabase& job, const QStringList& files, int folder, Kind kind, Progress& progress);

} // namespace PhotoImport
