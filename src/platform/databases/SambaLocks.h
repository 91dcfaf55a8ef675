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

    const FileHandle& locked() const override { return m_locks ? m_locks : m_file; }

protected:
    bool canExclude() const override { return m_writes || m_locks; }
    bool isReserved() const override;
    int enterAsWriter() override;
    void leaveAsWriter() override;
    bool areKnown() const override;
    int recover() override;

private:
    FileHandle m_locks;
    std::optional<DatabaseWriter> m_writer;
    Trust m_memory{std::chrono::seconds(3)}; // Linux is believed that it shows what the file holds
};
