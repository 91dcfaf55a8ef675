// Photos that get other numbers. A photo's number is its id, its serial number and the name of its files, so
// everything that names it follows. Linked delivery programs read a log of such changes.
#pragma once

#include "Failure.h"

#include <QHash>
#include <QList>
#include <QSet>

#include <optional>

class Progress;
class ProjectDatabase;

namespace mdlRenameFiles {

inline constexpr int largestNumber = 9999999;

struct Move {
    int from, to;
    bool operator==(const Move&) const = default;
};

// Whether a photo has the number, or any file its name.
bool IsNumberTaken(const ProjectDatabase& job, int number);
// Throws, and changes nothing, when the number isn't free. Files keep their kind.
void RenumberPhoto(ProjectDatabase& job, const Move& move);

// What must be done so that the numbers of these photos rise from 1 in this order. Some numbers stay with
// files that belong to no photo. Photos that stand in another's way first go aside, to numbers that nobody
// has or wants; so do those whose files have another number than they, which is told with them. Throws when
// there are too few numbers.
struct Plan {
    QList<Move> aside;
    QList<Move> home;
};
Plan PlanNumbers(const QList<int>& photos, const QSet<int>& strayFiles, const QHash<int, int>& misnamed = {});

struct Renumbered {
    QHash<int, int> numbers;        // old to new, of photos that have another one now
    qsizetype wanted = 0, done = 0; // photos for another number; fewer are done when the user gave up
    std::optional<Failure> failure; // the first one; the photos concerned are as they were
};
// All photos in the order of the folders and within them; at the end those without a folder and the dustbin.
// It needs the job for itself (OpenAlone). When the user gives up or the program ends, every photo is whole,
// and the next run goes on.
Renumbered RenumberAllPhotos(ProjectDatabase& job, Progress& progress);

// The new number is 0 when the photo is gone. Only jobs that such a program keeps have a log; false for
// others.
bool WriteRenameLog(const ProjectDatabase& job, int newId, int oldId);
bool WriteRenameLog(const ProjectDatabase& job, const QList<Move>& moves);

} // namespace mdlRenameFiles
