// The file of a database, open for one connection, with its locks (DatabaseLocks).
#pragma once

#include "DatabaseLocks.h"
#include "DatabaseUser.h"
#include "Failure.h"
#include "FileHandle.h"

#include <QString>

#include <memory>
#include <optional>
#include <utility>

class DatabaseFile {
public:
    // Shared with all who have it open, or held against everybody, this process included. Throws
    // DatabaseLocked when someone else's hold rules this one out.
    DatabaseFile(const QString& path, bool writes, bool exclusive);
    ~DatabaseFile();
    DatabaseFile(const DatabaseFile&) = delete;
    DatabaseFile& operator=(const DatabaseFile&) = delete;

    bool isOnServer() const { return m_isOnServer; }
    // Whether it is one of the editions for Windows, by its first bytes.
    bool isJet() const;
    // Whether it still stands at its path: its drive may be gone, or another file there in its stead.
    bool isInPlace() const;
    // SQLite raises it with every change.
    quint32 changeCounter() const;

    // For a database that another file is to replace: the unfinished changes of a program that died would be
    // undone in the new one. Throws when it is in use, or can't be written.
    static void settle(const QString& path);

    // Puts a finished file in its place, for whoever holds it alone. Throws when that isn't so any more,
    // since this computer slept.
    void replaceBy(const QString& made);

    // Asked of the server: else a colleague's growth looks like damage for a while. -1 when it can't tell.
    static qint64 sizeOf(const FileHandle& file);

    // Copies the bytes as they stand. The caller keeps others from writing meanwhile.
    void copyTo(const QString& target) const;

    // --- for SQLite, in its levels and codes (DatabaseLocking) ---------------------------------------------
    int lock(int level);
    int unlock(int level) { return m_locks->unlock(level); }
    bool isWriting() const { return m_locks->isWriting(); }
    qint64 size() const { return m_locks->deliver() ? sizeOf(handle()) : -1; }
    int write(QByteArrayView block, off_t start);
    int truncate(off_t size);
    int sync();
    // Whether a new version, read under a shared lock, is more than the first half of a change whose program
    // has died. Then SQLite has to look for the journal again.
    bool isWhole(QByteArrayView version);
    void setVersion(QByteArrayView version) { m_locks->setVersion(version); }
    void queue(QDeadlineTimer patience) { m_locks->queue().wait(patience); }
    void leaveQueue() { m_locks->queue().leave(); }

    // Whether SQLite saw one when it last looked for changes to undo.
    bool hasEmptyJournal = false;

    // Whether the database still belongs to this user, whose computer may have slept. Without that neither it
    // nor its journal may be changed.
    bool isOurs();
    // Of the reason for a refusal SQLite knows but a code, and its way back can fail for another one: the
    // first is kept. For a change that failed with errno: the code for SQLite.
    int failed(int code);
    std::optional<Failure> takeRefusal() { return std::exchange(m_refusal, {}); }

private:
    const FileHandle& handle() const { return m_locks->file(); }
    void refuse(const Failure& reason);

    const QString m_path;
    const bool m_isOnServer;
    std::unique_ptr<DatabaseLocks> m_locks;
    std::unique_ptr<DatabaseUser> m_user;
    std::optional<Failure> m_refusal;
};
