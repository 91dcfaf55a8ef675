// The masters and what the user has made for printing, copied out of the programs' folder and back.
#pragma once

#include <QList>
#include <QStringList>

class Progress;

namespace MasterBackup {

// What can be brought back, each on its own.
struct Item {
    const char* caption;
    const char* files; // their names, with wildcards, apart by blanks
    const char* meaning;
    const char* whereToSee;
};
const QList<Item>& items();
// The same in a few words, for introductions.
QStringList contents();
QStringList filesOf(const Item& item, const QString& folder);

// The folder itself or the one in it that holds masters; empty when neither does.
QString placeIn(const QString& folder);
qint64 spaceOf(const QString& folder); // on a hard disk
qint64 spaceNeeded();                  // by a new backup

// Both copy each file whole, and return what failed, a line each. Out go those that have changed; when the
// user gives up there is no log.
QStringList copyOut(const QString& folder, Progress& progress);
// Every window sees the new masters at once.
QStringList bringBack(const QString& folder, const QList<Item>& items, Progress& progress);

} // namespace MasterBackup
