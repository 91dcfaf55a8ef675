// Reads the photos that a list shows, with their captions and marks, in one query.
#pragma once

#include "PicFiles.h"

class ProjectDatabase;

namespace PhotoListQuery {

// All throw.
PicFiles ofFolder(const ProjectDatabase& job, int folder);
// In the order given; those that don't exist any more are left out.
PicFiles ofPhotos(const ProjectDatabase& job, const QList<int>& photos);

// How many lines captions have, by the user's settings.
int captionLines();

} // namespace PhotoListQuery
