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

// Copies the files of several photos at once, within a transaction of a job that nobody else has open. False
// when it ended early, also because the user gave up: nothing stays of the files that haven't arrived.
bool copyFiles(ProjectDatabase& job, const QList<Files>& photos, Progress& progress, const Arrived& arrived);

// --- into a job in which others work ---------------------------------------------------------------------

// So many are stored at once.
inline constexpr qsizetype batchSize = 24;

struct Batch {
    qsizetype count;              // photos that it has dealt with, at least one
    std::function<void()> stored; // called once they are in the job
};

// What comes in. Each photo is copied while others work, under a name of its own; a short transaction then
// adds the rows of several.
class Intake {
public:
    virtual ~Intake() = default;
    virtual QString what(qsizetype photo) const = 0; // the user reads it meanwhile
    // Copies the photo's file to that path, and what belongs to it beside it. On another thread. Returns the
    // copies.
    virtual QStringList copy(qsizetype photo, const QString& path) = 0;
    // The photo couldn't be copied. When this is false the work ends before it.
    virtual bool goesOnWithout(qsizetype photo, const Failure& failure) = 0;
    // Within a transaction: gives the files their names, and writes the rows. What fails at the first photo
    // is thrown. It is called again for the same photos when the transaction couldn't be stored. "next" is to
    // be called after each: on a slow server windows paint there.
    virtual Batch store(qsizetype first, qsizetype count, const std::function<void()>& next) = 0;
};

struct Taken {
    qsizetype count = 0; // fewer than all when the user gave up
    std::optional<Failure> failure;
};
Taken takeIn(ProjectDatabase& job, qsizetype count, Progress& progress, Intake& intake);

// For "copy": throws when the disk has no room for the files beside the rows.
void requireRoom(const QList<mdlLXCommon::FileCopy>& copies);
// For "store": the first copy gets the name that the rows tell, the others of its family that name with their
// own extensions.
void giveName(ProjectDatabase& job, const QStringList& copies, const QString& path);

} // namespace NewPhotos
