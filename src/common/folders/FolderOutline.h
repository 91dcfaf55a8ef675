// A tree of folder names: no ids, no widgets. It is read from jobs, registered structures and files, and goes
// into them.
#pragma once

#include "mdlStringConv.h"

#include <QList>
#include <QString>
#include <QStringList>

class Database;
class ProjectDatabase;

struct FolderOutline {
    QString name; // of a folder; of the whole, where the tree has a name
    QList<FolderOutline> folders = {};
    int skipped = 0; // levels between it and the folder above it: a job's photos may lack them

    bool operator==(const FolderOutline& other) const;
    int count() const; // of the folders below
    // The folder to which the names lead, made where it is missing.
    FolderOutline& at(const QStringList& path);

    // Folders of these names, without any below them.
    static QList<FolderOutline> named(const QStringList& names);
};

namespace FolderOutlines {

FolderOutline ofJob(const Database& job);

// The names as a job's standard allows them, when they stand below a folder of that level (0: the top). The
// changes are for the user.
FolderOutline conformed(const ProjectDatabase& job, FolderOutline outline, int level = 0,
                        TextChanges* changes = nullptr);

struct Added {
    int count = 0;       // new folders
    int last = 0;        // the last folder of the outline, new or not
    TextChanges changes; // in names that didn't conform
};

// Adds the folders to a job, all or none, at its top or below a folder. Those that exist already are gone on
// with. Throws.
Added addTo(ProjectDatabase& job, const FolderOutline& outline, int parent = 0);

} // namespace FolderOutlines
