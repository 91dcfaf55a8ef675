// The user's own copy of what ships with the programs: masters, layouts, help. The programs write there, so
// a start adds what is missing and renews only what the user hasn't changed.
#pragma once

#include <QString>

namespace InstallFolder {

// Where the shipped files lie: "install-data" beside the folder of the running program.
QString shippedFolder();

// Brings the install folder up to date; every program does so when it starts. A file that can't be written is
// passed over. Throws at its end when masters were damaged: they are repaired then, and the user should know.
void update();
void update(const QString& shippedFolder, const QString& installFolder);

// Whether a file there holds work of the user's: it is no longer as it shipped, or never did.
bool isOwn(const QString& file);

} // namespace InstallFolder
