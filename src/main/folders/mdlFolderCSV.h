// The folders of a job as a table for spreadsheets: each name in the column of its level, with the number of
// photos in the folder.
#pragma once

class FolderTree;
class QWidget;

namespace mdlFolderCSV {

// Asks where to, and tells the outcome.
void SaveFolderCSV(QWidget* owner, const FolderTree& folders);

} // namespace mdlFolderCSV
