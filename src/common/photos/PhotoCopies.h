// Copies of whole photos, from this job or another one: everything that is known of them, and their files.
// They come behind the others of a folder, with numbers behind the highest one.
#pragma once

#include "Failure.h"
#include "PicInfo3.h"

#include <QStringList>

#include <optional>

class Progress;
class ProjectDatabase;

// As the photo was when it was copied. The record's full names tell which files belong to it; its folder and
// its ids count for nothing.
struct CopiedPhoto {
    PicInfo3 photo;
    qint64 size = 0; // of all its files: others under their names aren't what was copied
    int folder = 0;  // that gets it

    static CopiedPhoto of(const PicInfo3& photo, int folder = 0);
};

namespace PhotoCopies {

struct Outcome {
    QList<int> added;
    QStringList missing;            // names of photos whose file is gone, or another by now
    std::optional<Failure> failure; // without one the user may have given up
};

// While others work in the job (NewPhotos::takeIn). Each photo is there wholly or not at all, and those
// before a failure stay.
Outcome add(ProjectDatabase& job, const QList<CopiedPhoto>& photos, Progress& progress);

} // namespace PhotoCopies

// A copy of a single photo; returns its id. Throws.
int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder);
