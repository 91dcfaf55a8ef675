// Keys of the folder-tree nodes: every tree that shows a job's folders uses them.
#pragma once

#include <QString>

namespace mdlLXConst {

// Folders with a meaning of their own.
enum FolderId { TopFolder = 0, Dustbin = -1, WholeJob = -2 };

QString GetFolderKey(int folderId);
// 0 for a key that is none.
int GetFolderIDFromKey(const QString& key);

} // namespace mdlLXConst
