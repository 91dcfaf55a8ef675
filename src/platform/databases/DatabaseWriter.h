// Who changes a database on a Samba share: a file beside it, which the server lets only one make. Locks of
// the database alone don't do there, since Linux 6.1 can go on keeping them on this computer when a colleague
// comes.
#pragma once

#include "DatabaseNames.h"
#include "FileHandle.h"
#include "FileMark.h"

#include <QByteArray>

class DatabaseWriter {
public:
    explicit DatabaseWriter(const QByteArray& database) : m_path(database + DatabaseNames::writer) {}

    // False when it is somebody else. Throws when the place can't be written to.
    bool enter();
    // What he writes may go through it.
    const FileHandle& file() const { return m_file; }
    // Whether nobody has taken the place, whose user seemed to be gone: his computer slept, or had no
    // network.
    bool isOurs() const;
    void leave(bool isOurs = true);
    // Whether there is another one, whose program lives.
    bool isActive() const;

private:
    const QByteArray m_path;
    FileHandle m_file; // locked as long as its program lives
    FileMark m_mark;
};
