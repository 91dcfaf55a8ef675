// The folders of a job themselves: named, added, put in order. What lies in them stands in PhotoFolders. All
// throw.
#pragma once

#include "PhotoItems.h"

class Database;
class ProjectDatabase;

namespace JobFolders {

inline constexpr int deepestLevel = 10;

// What the name of a folder is called at its level, and whose character rules it obeys.
PhotoItem ItemOf(int level);

// The folder directly below another one (0: the top) that has exactly this name; 0 when there is none.
int FindChild(const Database& job, int parent, const QString& name);
// Adds a folder behind its siblings and returns its id.
int Add(const Database& job, int parent, const QString& name);
// The folder to which the names lead from another one (0: the top). On each level it is the one with exactly
// this name, else one whose name differs in letter case only, else a new one. An empty name ends the path.
int findOrAdd(const Database& job, const QStringList& path, int parent = 0);
// Photos keep the names of their folders: those in this one and below it follow.
void Rename(ProjectDatabase& job, int folder, const QString& name);
// Exchanges a folder with the sibling before or after it. False when there is none.
enum class Direction { Up, Down };
bool Move(const Database& job, int folder, Direction direction);

} // namespace JobFolders
