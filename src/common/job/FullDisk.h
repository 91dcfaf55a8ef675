// Changes of many photos on a disk that may be full.
#pragma once

#include <QList>

#include <functional>

class ProjectDatabase;

namespace FullDisk {

// The photos lose their thumbnails, which can be made again.
void makeRoom(const ProjectDatabase& job, const QList<int>& photos);

// Runs a change, one transaction, for so many photos at a time. When the disk has no room for it, the photos
// make some, and the steps get smaller; at last all others of the job make room, too. Throws; what was
// changed before stays so.
void inSteps(ProjectDatabase& job, const QList<int>& photos, qsizetype size,
             const std::function<void(const QList<int>& some)>& change);

} // namespace FullDisk
