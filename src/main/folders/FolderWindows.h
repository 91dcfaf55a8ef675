// The windows that bring new folders into the open job, and the masters from which these get their names.
#pragma once

#include "CommandContext.h"

class frmAddFolder;
class frmAddTaikei;

class FolderWindows {
public:
    explicit FolderWindows(CommandContext& context);

    // Both stay beside the main window.
    void ShowFolderCreateDialog(bool beside);
    void ShowFolderCreateTaikei();
    void ShowMakeFolders();

    void ShowCandidate();
    void ShowFolderEditor(int level);
    void ShowFolderSwitch();
    void ShowTaikeiFileRead();

    void mastersChanged();

private:
    void namesChanged();
    void classificationChanged();

    CommandContext& m_context;
    frmAddFolder* m_addFolder = nullptr; // made when they are first shown
    frmAddTaikei* m_addTaikei = nullptr;
};
