// Who has a database. Locks alone don't tell, since some mounts keep them on this computer, and any disk may
// be the server of others: a file beside the database names its user. All who come the same way share it
// where locks reach the server; else one computer at a time has the database.
#pragma once

#include "Failure.h"
#include "FileHandle.h"
#include "FileMark.h"
#include "Trust.h"

#include <QByteArray>
#include <QString>

#include <memory>

class DatabaseUser {
public:
    // Null for those who only look at a free database, or at one on a disk of this computer. Throws
    // DatabaseLocked when somebody else has it.
    static std::unique_ptr<DatabaseUser> enter(const QString& database, bool writes);
    // For the last one who closes the database.
    void leave() const;

    // Throws when somebody else has got the database, while this computer slept or had no network. "opened"
    // is its file.
    void confirm(const FileHandle& opened);

    // Whether others may come to a database there from other computers.
    static bool isOnServer(const QString& path);
    // Whether a database there can change. Shares that were mounted by a click in GNOME 43 can't write a file
    // that they also read; other drives know no locks.
    static bool canChange(const QString& database);
    static constexpr int OnlyReadable = 70005; // the failure's number
    static Failure onlyReadable();
    static Failure isGone(const QString& database);

    // Who has to be asked before this user can open it; empty when it is free. When he is gone for good it
    // can be taken over: he can't save any more then, wherever he is.
    static QString other(const QString& database);
    // Who else has it, of those who share it the first who came. Empty when it is this user.
    static QString colleague(const QString& database);
    static void takeOver(const QString& path);

private:
    static constexpr std::chrono::seconds reliable{3}; // whoever takes over waits longer

    DatabaseUser(const QString& database, const QByteArray& locks);
    void enter(bool writes);

    QString m_database;
    QString m_file;     // that tells who has it
    QByteArray m_locks; // among whom they hold
    QByteArray m_note;  // as it stands there
    FileMark m_mark;    // of that file
    Trust m_trust{reliable};
};
