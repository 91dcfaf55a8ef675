// What is different with locks on Samba's shares. Linux 6.1 and Samba 4.17 lose some there in three ways:
// - Whoever opens a file to read it gets one that is open already at this computer, if it was opened the same
//   way, and the locks with it: each program would give back those of the others. So locks have a file of
//   their own, opened to write only.
// - Samba doesn't give back what two programs of one user have locked together until both have closed the
//   file. So nobody shares a lock: each has bytes of his own.
// - When a colleague comes while another program starts, Linux can go on keeping locks on this computer. So
//   whoever writes also makes a file beside the database, and compares its version with the server's.
// Besides, what Linux couldn't write it writes when the server is back, even days later, over what colleagues
// have stored since. It doesn't do so with what the server itself copies. So changes of the database wait,
// and go through the writer's file.
#pragma once

#include "DatabaseLocks.h"
#include "DatabaseWriter.h"

#include <QList>

#include <optional>

class SambaLocks : public DatabaseLocks {
public:
    SambaLocks(const QString& path, bool writes);

    bool isWriting() const override;
    bool isCurrent(bool matters) override;

    const FileHandle& locked() const override { return m_locks ? m_locks : m_file; }
    bool write(QByteArrayView block, off_t start) override;
    bool deliver() override;

protected:
    bool canExclude() const override { return m_writes || m_locks; }
    bool isReserved() const override;
    int enterAsWriter() override;
    void leaveAsWriter() override;
    bool areKnown() const override;
    int recover() override;

private:
    struct Place {
        off_t start;
        qsizetype length;
    };

    FileHandle m_locks;
    std::optional<DatabaseWriter> m_writer;
    QByteArray m_changes;                    // that wait, one after another
    QList<Place> m_changed;                  // where they belong
    Trust m_memory{std::chrono::seconds(3)}; // Linux is believed that it shows what the file holds
};
