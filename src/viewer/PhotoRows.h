// Which items the viewer tells of a photo, by the standard of its medium: in groups, with the mark that the
// standard gives each item (◎ always there, ○ where it applies, △ voluntary, － older standards alone).
#pragma once

#include "PhotoItems.h"

#include <QList>
#include <QStringView>

struct PhotoRow {
    PhotoItem item;
    QStringView group;
    QStringView mark;
};

namespace PhotoRows {

QList<PhotoRow> of(int photoStandard);
QList<PhotoRow> ofDrawings();

} // namespace PhotoRows
