// Who changes a database on a Samba share: a file beside it, which the server lets only one make. Locks of
// the database alone don't do there, since Linux can go on keeping them on this computer when a colleague
// comes.
#pragma once

#include "DatabaseNames.h"
#include "FileHandle.h"

#include <QByteArray>

class DatabaseWriter {
public:
    explicit DatabaseWriter(const QByteArray& database) : m_path(database + DatabaseNames::writer) {}
    ~DatabaseWriter() { leave(); }

    // False when it is somebody else. Throws when the place can't be written to.
    bool enter();
    void leave();
    // Whether there is one, whose program lives.
    bool isActive() const;

private:
    const QByteArray m_path;
    FileHandle m_file; // locked as long as its program lives
};
