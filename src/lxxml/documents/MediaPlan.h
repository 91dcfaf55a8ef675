// Which medium receives which photo: in their order, a photo together with its drawings, and room on every
// medium for the files that all of them carry.
#pragma once

#include "Disks.h"

struct MediaCapacity {
    qint64 first = 1'000'000'000'000; // bytes
    qint64 further = 1'000'000'000'000;
    qint64 reserved = 0; // of each medium, for the files that every one carries
    FileSpace space{};
    int firstNumber = 1;
};

struct MediaPlan {
    QList<int> numbers; // the medium of each photo
    int last = 1;       // the highest number
    int tooBig = -1;    // the first photo that fits on no medium; the plan ends before it

    bool isComplete() const { return tooBig < 0; }

    // The lengths of the files of each photo. A medium that was left for the next is never returned to.
    static MediaPlan make(const QList<QList<qint64>>& photos, const MediaCapacity& capacity);
};
