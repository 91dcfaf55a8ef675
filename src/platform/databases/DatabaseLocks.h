// The locks of a database's file, for one connection. They are locks of the open file, not of the process:
// nothing else that closes the file ends them, and they hold on office servers, too. Levels and outcomes are
// SQLite's.
#pragma once

#include "FileHandle.h"
#include "Trust.h"
#include "WriterQueue.h"

#include <QByteArray>
#include <QByteArrayView>
#include <QString>

#include <memory>

// Who locks which bytes of the file. No data lies there; every program with SQLite knows the first two
// ranges.
struct LockRange {
    off_t first;
    off_t size = 510; // each takes a byte of his own, and who locks them all out takes the whole range
};
namespace LockRanges {
constexpr off_t start = 0x40000000;
//                                              locked by           while he              against
constexpr LockRange writer{start + 1, 1};  //   who writes          changes the file      others who want to
constexpr LockRange readers{start + 2};    //   who reads           reads                 a writer who stores
constexpr LockRange next{start + 512, 1};  //   who writes next     waits for the writer  others who wait
constexpr LockRange holders{start + 1024}; //   who has it open     has it                who needs it alone
constexpr LockRange gate{start + 2048};    //   who begins to read  looks in, a moment    a writer who stores
} // namespace LockRanges

class DatabaseLocks {
public:
    enum Level { None, Shared, Reserved, Pending, Exclusive };

    // Opens the file, with the locks that its drive needs. Throws when it can't be opened.
    static std::unique_ptr<DatabaseLocks> open(const QString& path, bool writes, bool isOnServer);
    virtual ~DatabaseLocks() = default;
    DatabaseLocks(const DatabaseLocks&) = delete;
    DatabaseLocks& operator=(const DatabaseLocks&) = delete;

    const FileHandle& file() const { return m_file; }

    // Changes go through the open file that has the locks: an NFS server takes none once they are lost. They
    // may wait until they are delivered. On failure errno tells why.
    virtual const FileHandle& locked() const { return m_file; }
    virtual bool write(QByteArrayView block, off_t start) { return m_file.write(block, start); }
    virtual bool deliver() { return true; }

    // For as long as the database is open: shared with all who have it open, or against everybody, this
    // process included.
    int hold(bool alone);
    // Gives that back. Whether nobody else has the database open.
    bool letGo();

    // To read, to change, to lock out readers; and back again. Throws when the reason is more than a code.
    int lock(int level);
    int unlock(int level);
    int level() const { return m_level; }
    // Whether somebody is writing, this connection included.
    virtual bool isWriting() const { return m_level > Shared || isReserved(); }
    // Whether nobody else could change the database meanwhile: servers let the locks of a computer go that
    // sleeps or has no network. Lost ones come back once the database is unlocked.
    bool areHeld();

    // Of those who want to change the database.
    WriterQueue& queue() { return m_queue; }

    // The bytes by which SQLite sees whether others have changed the database, as last read or written here.
    static constexpr off_t versionPlace = 24;
    const QByteArray& version() const { return m_version; }
    void setVersion(QByteArrayView version) { m_version = version.toByteArray(); }
    // Whether the file still has them, as far as this computer can be wrong about that. When it matters most,
    // it is asked anew.
    virtual bool isCurrent(bool /*matters*/) { return true; }

protected:
    friend WriterQueue;
    struct Bytes {
        off_t start;
        off_t length;
        short type; // of the lock
    };

    DatabaseLocks(const QString& path, bool writes, bool isOnServer);
    int set(const Bytes& bytes) const;
    int free(const Bytes& bytes) const { return set({bytes.start, bytes.length, F_UNLCK}); }
    static Bytes all(const LockRange& range) { return {range.first, range.size, F_WRLCK}; }

    // --- what drives differ in ---------------------------------------------------------------------------

    // Whether it can be locked against others.
    virtual bool canExclude() const { return m_writes; }
    virtual bool isReserved() const;
    // Who is about to write, and has the locks for it, tells others in one more way. An outcome, as above.
    virtual int enterAsWriter() { return 0; }
    virtual void leaveAsWriter() {}
    // Whether the server still knows the locks.
    virtual bool areKnown() const;
    // Those that it doesn't know, or that weren't given back, end here. An outcome, as above.
    virtual int recover();

    const QString m_path;
    bool m_writes;
    FileHandle m_file;
    int m_level = None;
    bool m_isLost = false;
    Bytes m_hold{}; // locked as long as it is open

private:
    bool isAlone() const { return m_hold.length > 1; }
    Bytes own(const LockRange& range) const;
    int lockToRead();
    int lockToChange();
    int lockOutReaders();
    int startWriting();
    void stopWriting();

    const bool m_isOnServer;
    QByteArray m_version;
    Bytes m_place{}; // locked to read
    WriterQueue m_queue{*this};
    bool m_isWriting = false;
    Trust m_trust{std::chrono::seconds(1)}; // in the locks
};
