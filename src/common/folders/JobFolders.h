// The folders of a job: what stands where, and folders that are named, added, put in order. How photos get
// into them stands in PhotoFolders. All throw.
#pragma once

#include "PhotoItems.h"

class Database;
class ProjectDatabase;

namespace JobFolders {

inline constexpr int classLevels = 5; // below them the folders only make a note
inline constexpr int deepestLevel = 10;

// What the name of a folder is called at its level, and whose character rules it obeys.
PhotoItem ItemOf(int level);

// Folders go by their id; 0 is the job's top, -1 the dustbin. A missing folder has the level 0 and no names.
// A folder may stand more than one level below its parent: its photos have no name for those between them.
int GetFolderLevel(const Database& job, int folder);
// The name of the folder, or of the one above it, at that level.
QString GetFolderName(const Database& job, int folder, int level);
// The names of the levels below the classification, a line each: the note of the photos in the folder.
QString GetFolderNoteNames(const Database& job, int folder);
// The folder itself or the nearest one above it that belongs to the classification (levels 1 to 5); 0 if
// none.
int GetClassFolderID(const Database& job, int folder);

// The folder and all below it, in the order of the tree; -2: top, dustbin and all folders.
QList<int> GetFolderTreeIDs(const Database& job, int folder);
// The photos of one folder, in their order.
QList<int> GetFolderPhotoIDs(const Database& job, int folder);
// Those of the folders below it, too; -2: all of the job.
QList<int> GetFolderTreePhotoIDs(const Database& job, int folder);
int CountPhotos(const Database& job, int folder, bool representativeOnly = false); // -2: all of the job

// The folder directly below another one (0: the top) that has exactly this name; 0 when there is none.
int FindChild(const Database& job, int parent, const QString& name);
// Adds a folder behind its siblings and returns its id. Without a level it gets the one below its parent's.
int Add(const Database& job, int parent, const QString& name, int level = 0);
// The folder directly below another one (0: the top) that has exactly this name, else one whose name differs
// in letter case only, else a new one. With a level it is one of that level. Without a name it is the parent.
int findOrAdd(const Database& job, int parent, const QString& name, int level = 0);
// Photos keep the names of their folders: those in this one and below it follow.
void Rename(ProjectDatabase& job, int folder, const QString& name);
// Exchanges a folder with the sibling before or after it. False when there is none.
enum class Direction { Up, Down };
bool Move(const Database& job, int folder, Direction direction);

} // namespace JobFolders
