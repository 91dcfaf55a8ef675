// The user's own folders.
#pragma once

#include <QString>

namespace basGetSpecialFolder {

enum Folder { CSIDL_PERSONAL = 5, CSIDL_DESKTOPDIRECTORY = 16 };

// Documents or desktop, as the desktop has them set; empty when there is none.
QString GetSpecialFolder(Folder folder);

} // namespace basGetSpecialFolder
