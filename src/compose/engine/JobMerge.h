// The photos of two jobs in one. Folders with the same path become one folder. The job that gives is only
// read; the one that receives is as before when the work fails or the user gives up.
#pragma once

#include <QSet>
#include <QStringList>

#include <array>
#include <optional>

class Progress;

namespace JobMerge {

// Why a job can't be merged, for the user; empty when it can. Throws when it can't be read.
QString faultOf(const QString& jobFile);

// A job that gives its photos: those of these folders, and always those of its import folder and dustbin.
struct Source {
    QString file;
    std::optional<QSet<int>> folders = {}; // nothing: all of them
};

// How many photos of the other job this one has already: they would stand there twice.
int sharedPhotos(const Source& job, const Source& other);
// What a job keeps for itself when it gives its photos, a line each.
QStringList leftBehind(const QString& jobFile);
// What albums lose with the folders that aren't chosen, when the job comes whole.
QStringList lostInAlbums(const Source& job);

// Each returns the files that couldn't be copied, a line each: their photos are there without them.

// Into a job, which keeps all that it has.
QStringList addTo(const QString& jobFile, const Source& source, Progress& progress);

struct NewJob {
    QString folder;
    int record = 0; // which of the jobs comes whole, with its record, albums and photo numbers
};
// Into a new job: "made" is its database then, else nothing stays of it.
QStringList makeJob(const NewJob& job, const std::array<Source, 2>& sources, Progress& progress,
                    QString& made);

} // namespace JobMerge
