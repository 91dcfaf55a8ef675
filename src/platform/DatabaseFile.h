// The file of a database, open for one connection, with its locks. They are locks of the open file, not of
// the process: nothing else that closes the file ends them, and they hold on office servers, too.
#pragma once

#include "DatabaseUser.h"
#include "DatabaseWriter.h"
#include "Failure.h"
#include "FileHandle.h"

#include <QByteArray>
#include <QDeadlineTimer>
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

    bool isOnServer() const { return m_drive != DatabaseUser::Drive::Own; }
    // Whether it is one of the editions for Windows, by its first bytes.
    bool isJet() const;
    // SQLite raises it with every change.
    quint32 changeCounter() const;

    // For a database that another file is to replace: the unfinished changes of a program that died would be
    // undone in the new one. Throws when it is in use, or can't be written.
    static void settle(const QString& path);

    // Asked of the server: else a colleague's growth looks like damage for a while. -1 when it can't tell.
    static qint64 sizeOf(const FileHandle& file);

    // Copies the bytes as they stand. The caller keeps others from writing meanwhile.
    void copyTo(const QString& target) const;

    // --- for SQLite, in its levels and codes (DatabaseLocking) ---------------------------------------------
    int lock(int level);
    int unlock(int level);
    // Whether somebody is writing.
    int checkReserved(int* isReserved) const;
    qint64 size() const { return sizeOf(m_file); }
    // Whether a new version, read under a shared lock, is more than the first half of a change whose program
    // has died. Then SQLite has to look for the journal again.
    bool isWhole(QByteArrayView version);
    void setVersion(QByteArrayView version) { m_version = version.toByteArray(); }

    // Waits until a colleague who is writing has finished, in the order in which people came. Whoever then
    // goes on without his change leaves the queue.
    void queue(QDeadlineTimer patience);
    void leaveQueue();

    // Whether the database still belongs to this user, whose computer may have slept. Else the reason is
    // kept, as for other refusals of which SQLite knows but a code.
    bool isOurs();
    std::optional<Failure> takeRefusal() { return std::exchange(m_refusal, {}); }

private:
    struct Bytes {
        off_t start;
        off_t length;
        short type; // of the lock
    };
    static Bytes all(off_t first);
    Bytes own(off_t first) const;
    int set(short type, off_t start, off_t length) const;
    int set(const Bytes& bytes) const { return set(bytes.type, bytes.start, bytes.length); }
    int free(const Bytes& bytes) const { return set(F_UNLCK, bytes.start, bytes.length); }
    void open(const QByteArray& path);
    const FileHandle& locks() const { return m_locks ? m_locks : m_file; }
    bool isAt(const QByteArray& path) const;
    int lockToRead();
    int lockToChange();
    int lockOutReaders();
    int startWriting();
    void stopWriting();
    int enterAsWriter();
    void reopen();
    bool isReserved() const;
    bool isCurrent();

    const QString m_path;
    bool m_writes;
    const DatabaseUser::Drive m_drive;
    FileHandle m_file;
    FileHandle m_locks; // on Samba's shares
    std::unique_ptr<DatabaseUser> m_user;
    std::optional<Failure> m_refusal;
    QByteArray m_version;                     // as it was last read or written here
    std::unique_ptr<DatabaseWriter> m_writer; // on Samba's shares
    QDeadlineTimer m_trust;                   // in what this computer remembers of the file
    int m_level = 0;
    Bytes m_hold{};  // locked as long as it is open
    Bytes m_place{}; // locked to read
    bool m_wantsToWrite = false;
    bool m_isNext = false;
    bool m_isWriting = false;
};
