// What the commands of the main window do: one function for each group, in a file of its name.
#pragma once

#include "CommandContext.h"

class frmAlbumEdit;

void addAlbumCommands(CommandContext& context);
void addBackupCommands(CommandContext& context);
void addDeliveryCommands(CommandContext& context);
void addFileCommands(CommandContext& context);
void addFolderCommands(CommandContext& context);
void addHelpCommands(CommandContext& context);
void addLabelCommands(CommandContext& context);
void addOptionCommands(CommandContext& context);
void addPhotoCommands(CommandContext& context);
void addPhotoInfoCommands(CommandContext& context);
void addPrintCommands(CommandContext& context);
void addImportCommands(CommandContext& context);
void addJobCommands(CommandContext& context);
void addPanoramaCommands(CommandContext& context);
void addRenumberCommands(CommandContext& context);
void addSearchCommands(CommandContext& context);
void addSendCommands(CommandContext& context);
void addSheetCommands(CommandContext& context);

// What other commands run too: the job's record, with the cursor in the item of that number.
void ShowManageInfo(CommandContext& context, int cursorPos);
// The backup of a job: of the one in this file, else of one that the user picks.
void BackupJobData(CommandContext& context, const QString& file);
// The mirror of the open job, at once.
void StartBackupNow(CommandContext& context, QWidget* owner);
// Photo files into a folder, with the progress. Whether any came in; the user knows why others didn't.
bool ImportPhotos(CommandContext& context, const QStringList& files, int folder);
// Photos of one folder there, selected. The window that leads to them makes way. False when the first is
// gone. Throws when the job can't be read.
bool ShowPhotos(CommandContext& context, const QList<int>& photos, QWidget* leader);
// Asks for another number for a photo, and gives it.
void RenameFile(CommandContext& context, int photo, QWidget* owner);
// The photo information window shows the photos of the album editor, too.
void linkPhotoInfo(const CommandContext& context, frmAlbumEdit* editor);
