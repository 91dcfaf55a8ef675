// Joins photos that overlap into one picture.
#pragma once

#include "LXPANO8.h"

#include <QImage>

struct Stitching {
    QImage picture;
    QString obstacle; // why there is none, in words for the user

    // Takes seconds and much memory: call it on a thread of its own. Never throws.
    static Stitching of(const QList<LXPANO8::Photo>& photos);
};
