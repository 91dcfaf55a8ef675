// Removes photos from a job for good, files and all.
#pragma once

#include <QList>

class ProjectDatabase;

// Their rows and their places in albums go in one transaction, their files when that is done. Returns those
// that are gone; a photo that can't be deleted stays whole, and the user is told why.
QList<int> DeletePhotos(ProjectDatabase& job, const QList<int>& photos, bool toRecycleBin);
