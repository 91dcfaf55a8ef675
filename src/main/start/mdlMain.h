// The start of the main program, and what its windows ask about the running instance.
#pragma once

#include <QString>

namespace mdlMain {

// Runs the program until its main window is closed.
int Main();

// Marks drag-and-drop data, so that a drop knows what comes from this running instance.
QString GetInstanceTag();
QString GetPictureListTag();
QString GetPictureImageTag();

int GetFolderIconColorBits(); // 4 when plain folder icons are wanted, else 16

} // namespace mdlMain
