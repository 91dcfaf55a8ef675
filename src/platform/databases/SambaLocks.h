// What is different with locks on Samba's shares. Linux and Samba lose some there in three ways:
// - Whoever opens a file to read it gets one that is open already at this computer, if it was opened the same
//   way, and the locks with it: each program would give back those of the others. So locks have a file of
//   their own, opened to write only.
// - Samba doesn't give back what two programs of one user have locked together until both have closed the
//   file. So nobody shares a lock: each has bytes of his own.
// - When a colleague comes while another program starts, Linux can go on keeping locks on this computer. So
//   whoever writes also makes a file beside the database, and compares its version with the server's.
#pragma once

#include "DatabaseLocks.h"
#include "DatabaseWriter.h"

#include <optional>

class SambaLocks : public DatabaseLocks {
public:
    SambaLocks(const QString& path, bool writes);

    bool isWriting() const override;
    bool isCurrent(bool matters) override;

protected:
    const FileHandle& locked() const override { return m_locks ? m_locks : m_file; }
    bool canExclude() const override { return m_writes || m_locks; }
    bool isReserved() const override;
    int enterAsWriter() override;
    void leaveAsWriter() override;
    void recover() override;

private:
    FileHandle m_locks;
    std::optional<DatabaseWriter> m_writer;
    QDeadlineTimer m_trust; // in what this computer remembers of the file
};
