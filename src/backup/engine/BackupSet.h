// A job on its way into a backup set: which files belong to it, over which media they are spread, and their
// copying. Each medium is a folder of its own, with the job's folder and a log in it.
#pragma once

#include "BackupLog.h"

#include <QList>

class Progress;

namespace BackupSet {

struct File {
    QString name; // below the job's folder
    qint64 size;
};
using Files = QList<File>;

enum class Content { Data, DataWithThumbnails, WholeFolder };
// Folders of the user, into which links lead, don't belong to the job.
Files filesOf(const QString& jobFile, Content content);

// All files of a folder and of those below it.
Files filesBelow(const QString& folder);

// Whether a file in the job's folder is its database.
bool isDatabase(const QString& name);

// Photos and drawings that the job names, but that aren't among its files: in capital letters, as the
// programs spell them.
QStringList missingFrom(const Files& files, const QString& jobFile);

// On a hard disk, in its clusters.
qint64 spaceOf(const Files& files);

// Where a folder that receives sets has media: itself, and DISK1, DISK2 ... in it.
QStringList placesIn(const QString& saveFolder);
// Where so many media of a new set go: there, or into DISK1, DISK2 ... when the set is divided.
QStringList placesFor(const QString& saveFolder, qsizetype media, bool isDivided);

// What of these files such a place holds already, under the job's name: a new backup takes its room. What
// has changed since then needs room of its own, until the new set is whole.
qint64 spaceOfOld(const Files& files, const QString& job, const QString& place);

// In their order, each medium filled as far as it goes: so many bytes, or without end. What lay on a medium
// before stays there if it can.
QList<Files> divided(const Files& files, qint64 capacity, const QList<Files>& before = {});

// The log of the medium in a folder: the one that waits there, when a backup was cut off as it was whole
// already.
QString logIn(const QString& folder);

struct Order {
    QString jobFile;
    Content content = Content::Data;
    QString saveFolder;
    qint64 capacity = 0; // of a medium, when the set is divided
};
struct Outcome {
    QStringList faults;    // a line each
    qsizetype missing = 0; // photos and drawings that the job names, and its folder lacks
};
// Copies the job into the folder; colleagues may work in it meanwhile. The log says what it is about; the
// rest is filled in here. Until the new set is whole, an older one of the job in the folder can be restored,
// and from then on the new one: also when the user gives up, this throws, or the program ends.
Outcome write(const Order& order, BackupLog log, Progress& progress);

} // namespace BackupSet
