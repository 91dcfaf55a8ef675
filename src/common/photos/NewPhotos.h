// New photos of a job: their rows, written here and nowhere else, and their files, copied many at a time.
// Each half does without the other: the photos of a delivery are read before the disc is in that holds their
// files.
#pragma once

#include "Failure.h"
#include "PicInfo3.h"
#include "Progress.h"
#include "mdlLXCommon.h"

#include <functional>
#include <optional>

class Database;

namespace NewPhotos {

// What stands for a photo that is still to come: a file of the install folder, and its title.
inline constexpr const char* placeholderFile = "Blank.jpg";
inline constexpr const char* placeholderTitle = "(仮写真)";

// Writes the rows of a photo as its record says, all or none: whoever calls decides what is kept of another
// photo, and what is new. The table of management values is the one that it names (see KanriTables::add).
// Only what the record lacks is made: a serial number from its id, a place behind the others of its folder,
// rich text for captions without.
enum class Captions { Rich, Plain }; // plain where nobody prints them
void addRows(const Database& job, PicInfo3 photo, Captions captions = Captions::Rich);

// A drawing behind the others of a photo.
void addDrawing(const Database& job, int photo, int number, const PicInfo3Dra& drawing,
                Captions captions = Captions::Rich);

// The new files of one photo. They come together, one after another.
struct Files {
    QList<mdlLXCommon::FileCopy> copies;
    QString what;                    // the user reads it meanwhile
    std::function<void()> copy = {}; // does it in another way than CopyMember; on another thread
};

// Called for one photo after the other, in their order and on the caller's thread: its files are there, or
// why they aren't. It writes the rows. False ends the work, and takes the files back.
using Arrived = std::function<bool(qsizetype index, const std::optional<Failure>& failure)>;

// Copies the files of several photos at once, within a transaction of the job; the disk is waited for at the
// end, so call it for a batch. False when it ended early, also because the user gave up: nothing stays of the
// files that haven't arrived.
bool copyFiles(ProjectDatabase& job, const QList<Files>& photos, Progress& progress, const Arrived& arrived);

// As many as should come in one batch.
inline constexpr qsizetype batchSize = 100;

// Photos that come in one batch after the other, each a transaction of its own: colleagues save in between,
// and on a slow server the batches are small. There the progress may also ask whether the user gives up, and
// nobody waits for his answer. A batch that fails since a colleague saves much at once, or a server is away,
// is tried again.
struct Batch {
    qsizetype count;              // photos that it has dealt with
    std::function<void()> stored; // called once they are in the job
};
// Brings in the next photos behind those that are done, or fewer.
using Take = std::function<Batch(qsizetype done, qsizetype next)>;
struct Taken {
    qsizetype count = 0; // fewer than all when the user gave up
    std::optional<Failure> failure;
};
Taken inBatches(ProjectDatabase& job, qsizetype count, Progress& progress, const Take& take);

} // namespace NewPhotos
