// Registered folder structures: trees of folders that the user keeps under a name, in a master or in a file.
#pragma once

#include "FolderOutline.h"

#include <optional>

class Database;

namespace RegisteredFolders {

struct Entry {
    int id;
    QString name;
};
QList<Entry> list(const Database& master);

// The outline bears the name of the structure; nothing when there is no such structure.
std::optional<FolderOutline> read(const Database& master, int id);
// Takes the place of the structure with that id; 0 makes a new one. Returns its id. Throws; a name that
// another structure has is a Failure::DuplicateKey.
int save(const Database& master, const FolderOutline& structure, int id = 0);
void remove(const Database& master, int id);

// The same as a text file, with which structures go to other users. What Shift_JIS lacks is left out and,
// when asked for, listed.
QByteArray toFile(const FolderOutline& structure, QStringList* unencodable = nullptr);
// Nothing when it is no such file.
std::optional<FolderOutline> fromFile(const QByteArray& content);

} // namespace RegisteredFolders
