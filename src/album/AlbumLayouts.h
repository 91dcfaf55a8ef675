// The user's page layouts as the albums of a job know them. Albums store only a layout's key; on another
// computer it may be missing, or belong to another layout. So a record of the job tells names and boxes.
#pragma once

#include "PageLayouts.h"

#include <QStringList>

class CLayouts2;
class Database;

namespace AlbumLayouts {

// The layouts of this computer, without those that the user doesn't take for the albums' own.
PageLayouts load(const Database& job);
// Takes down those that an album's pages have here.
void note(const Database& job, const CLayouts2& pages, const PageLayouts& layouts);

// Layouts of an album that are others here than when it was saved.
struct Changed {
    QString key, name, nameHere;
    int photos = 0, photosHere = 0;
};
QList<Changed> changed(const Database& job, int album, const PageLayouts& layouts);
// Whether albums of the job have the layout that is here now; it is remembered.
void take(const Database& job, const QString& key, bool isTaken);

// What is wrong with each page's layout; empty where nothing is.
QStringList problems(const Database& job, const CLayouts2& pages, const PageLayouts& layouts);

} // namespace AlbumLayouts
