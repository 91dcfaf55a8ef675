// What the commands of the main window do: one function for each group, in a file of its name.
#pragma once

class frmMain;

void addDeliveryCommands(frmMain& window);
void addFileCommands(frmMain& window);
void addFolderCommands(frmMain& window);
void addHelpCommands(frmMain& window);
void addPhotoCommands(frmMain& window);
void addPhotoInfoCommands(frmMain& window);
void addImportCommands(frmMain& window);
void addJobCommands(frmMain& window);

// What other commands run too: the job's record, with the cursor in the item of that number.
void ShowManageInfo(frmMain& window, int cursorPos);
