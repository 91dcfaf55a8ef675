// Who has a database on an office server. Locks alone don't tell, since some mounts keep them on this
// computer: a file beside the database names its user. All who come the same way share it where locks reach
// the server; else one computer at a time has the database.
#pragma once

#include "Failure.h"
#include "FileHandle.h"

#include <QByteArray>
#include <QString>

#include <memory>

class DatabaseUser {
public:
    // Null on the disks of this computer but for common folders, and for those who only look at a free
    // database. Throws DatabaseLocked when somebody else has it.
    static std::unique_ptr<DatabaseUser> enter(const QString& database, bool writes);
    // For the last one who closes the database.
    void leave() const;

    // Throws when somebody else has got the database, while this computer slept or had no network. "opened"
    // is its file.
    void confirm(const FileHandle& opened);

    // Whether others may come to a database there from other computers.
    static bool isOnServer(const QString& path);
    // Whether a database there can change. Shares that were mounted by a click in GNOME can't write a file
    // that they also read; other drives know no locks.
    static bool canChange(const QString& database);
    static constexpr int OnlyReadable = 70005; // the failure's number
    static Failure onlyReadable();

    // Who has to be asked before this user can open it; empty when it is free. When he is gone for good it
    // can be taken over: he can't save any more then, wherever he is.
    static QString other(const QString& database);
    static void takeOver(const QString& database);

private:
    DatabaseUser(const QString& database, const QByteArray& locks);
    void enter(bool writes);

    QString m_database;
    QString m_file;     // that tells who has it
    QByteArray m_locks; // among whom they hold
    QByteArray m_note;  // as it stands there
    QByteArray m_mark;  // of that file
    qint64 m_confirmed = 0;
};
