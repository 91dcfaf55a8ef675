// The user's own folders.
#pragma once

#include <QString>

namespace basGetSpecialFolder {

enum Folder { CSIDL_PERSONAL = 5, CSIDL_DESKTOPDIRECTORY = 16 };

// Documents or desktop, as the desktop has them set; empty when there is none.
QString GetSpecialFolder(Folder folder);

// Makes the folder for documents where the desktop hasn't yet, and notes it there: the desktop would make one
// of another name later, and what lies in this one would seem lost.
void MakeDocumentsFolder();

} // namespace basGetSpecialFolder
