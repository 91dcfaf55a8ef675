// The install folder and the product's titles, from which every path to the program's own files and every
// message title is built.
#pragma once

#include <QString>

namespace mdlLX6App {

// The folder that holds masters, layouts and styles: one for each user, without a trailing separator.
QString GetAppPath();
// Where it lies unless the setting names another place.
QString GetUserPath();
// The folder "Data" in it.
QString GetMasterFolder();

QString GetAppTitle();
QString GetAppTitleNoVer();
QString GetFormalTitle();
QString GetFormalTitleNoVer();

// Forgets the cached texts; the next getter reads the settings again.
void Reload();

} // namespace mdlLX6App
