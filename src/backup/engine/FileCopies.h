// Many files copied in one go, several at a time.
#pragma once

#include <QList>
#include <QString>

class Progress;

namespace FileCopies {

struct File {
    QString from;
    QString to;
    QString replaced = {}; // a file whose place it will get later
};

struct Fault {
    qsizetype file; // its place in the list
    QString reason;
};

// Makes their folders, too. What can't be copied is returned, and the others follow; when the disk is full it
// throws. Whoever gives up ends it early. With everything on the drive in the end.
QList<Fault> copy(const QList<File>& files, Progress& progress, int atOnce = 4);

} // namespace FileCopies
