// The order of photos by their items.
#pragma once

#include "PhotoItems.h"

#include <QList>

class ProjectDatabase;

namespace PhotoSort {

struct Key {
    PhotoItem item;
    bool descending = false;
};

// By the first key, then by the next. Photos with nothing in an item come last, whichever the direction;
// equal ones keep their order. Throws.
QList<int> sorted(const ProjectDatabase& job, const QList<int>& photos, const QList<Key>& keys);

} // namespace PhotoSort
