// What the inspector has marked: each photo is unchecked, checked or failed (Viewflag of tPicInfo). And the
// choice of photos that he looks at.
#pragma once

#include "PhotoSearch.h"

#include <QHash>

class Database;

namespace PhotoChecks {

enum State { Unchecked, Checked, Failed };
State next(State state);

// The view type: 0 all photos, 1 representative ones, 2 those submitted at a given frequency, 3 either,
// 4 both.
QStringList viewTypes();
PhotoSearch::Condition shownBy(int viewType);

// In their order. Folder 0 has the photos that belong to none.
QList<int> photosIn(const Database& medium, int folder, int viewType);

void set(const Database& medium, const QList<int>& photos, State state);
State of(const Database& medium, int photo);
// Of several: failed when one is, checked when all are.
State of(const Database& medium, const QList<int>& photos);
bool anySet(const Database& medium);

// The photos of each folder that the view type shows.
struct Folder {
    int photos = 0;
    int checked = 0;
    int failed = 0;
};
QHash<int, Folder> byFolder(const Database& medium, int viewType);

} // namespace PhotoChecks
