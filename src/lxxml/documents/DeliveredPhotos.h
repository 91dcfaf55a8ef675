// What of a job goes onto a medium: the folders in the order of the tree, and the files of the photos.
#pragma once

#include "Codes.h"
#include "Database.h"
#include "Images.h"

struct DeliveredFolder {
    int id = 0;
    int parent = 0; // 0: none
    QString name{};
};

// Each before the folders below it, down to the tenth level.
QList<DeliveredFolder> deliveredFolders(const Database& job);

// How many drawings of a photo its standard can carry, by the standard's code. Negative: any number.
constexpr int mostDrawings(int photoStandard) {
    return includes(PhotoCodes::buildings, photoStandard) ? 1 : photoStandard == 1 ? 3 : -1;
}

// A picture of the job that may go onto the medium.
struct DeliveredFile {
    QString path{}; // empty: it can't go, and the fault tells why
    qint64 size = 0;
    QString fault{};

    // The kind is what messages call it; the folder lies below the job's.
    static DeliveredFile find(const QString& jobFolder, const QString& kind, const QString& folder,
                              const QString& name);
};

// Metafiles and DXF drawings are nothing that a delivery shows.
bool isPicture(Images::Kind kind);
// What is wrong with a picture that is empty, not what its name says, or not whole, to stand behind its name;
// empty: nothing.
QString pictureFault(const QString& path);
