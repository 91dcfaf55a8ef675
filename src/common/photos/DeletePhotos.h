// Removes photos from a job for good, files and all.
#pragma once

#include "Failure.h"

#include <QList>
#include <QSet>

#include <optional>

class Database;
class ProjectDatabase;

struct DeletedPhotos {
    QList<int> photos;              // those that are gone; any other is still whole
    std::optional<Failure> failure; // the first reason why one couldn't go
};

// The rows of a photo and its places in albums go together, its files when that is done.
DeletedPhotos DeletePhotos(ProjectDatabase& job, const QList<int>& photos, bool toRecycleBin);

// The rows of a photo alone, where its files never came.
void DeletePhotoRows(const Database& job, int photo);

// Numbers the slots of albums 1 to n again, when some have gone.
void CloseAlbumGaps(const Database& job, const QSet<int>& albums);
