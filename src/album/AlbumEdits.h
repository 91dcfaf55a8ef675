// What a user does to the slots of an album. They stand in one list here, in the order of the pages, and are
// told by their numbers, from 1; afterwards the pages are filled anew (mdlAlbumMain::FillPages). A photo
// takes its drawings along wherever it goes.
#pragma once

#include "CLayouts2.h"

#include <QHash>
#include <QSet>

namespace AlbumEdits {

using Slots = QList<CLayoutPic>;

// Takes slots out and returns them. What follows blank ones that began a page begins it now.
Slots take(Slots& all, const QList<int>& numbers);
// Photos that stand in the album already aren't put in again.
enum class Side { Before, After };
void insert(Slots& all, int number, Side side, const Slots& more);
// To the place of another slot: behind it when they come from before it, so that every place can be reached.
// False when they can't go there.
bool move(Slots& all, const QList<int>& numbers, int target);
// An album always keeps a photo or a blank slot; drawings don't count.
bool leavesSome(const Slots& all, const QList<int>& numbers);

// As many blank slots as there are numbers, before the first of them, which they look like. Where that begins
// a page they do, until they are removed.
void insertBlanks(Slots& all, const QList<int>& numbers);
void removeBlanks(Slots& all, const QList<int>& numbers);

// Photos got other numbers, or are gone (0).
void followNumbers(Slots& all, const QHash<int, int>& numbers);

// The slots with those of some photos that stood among them before, each behind what it followed there.
Slots withThoseBefore(const Slots& all, const Slots& before, const QSet<int>& photos);

// The slots in a new order, that of the photos; what is new among these has its place, and what isn't among
// them goes. Slots keep looks, captions and page heads. Blank ones follow the photo that they followed,
// unless they are dropped.
Slots reordered(const Slots& all, const Slots& photos, bool keepsBlanks);

} // namespace AlbumEdits
