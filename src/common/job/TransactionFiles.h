// The files that belong to the rows of a transaction: new ones vanish when it is rolled back, old ones go
// only when it is committed for good. So every row has its file at any moment; and after a sudden death of
// the program the next transaction finds the notes (FileNotes) and clears up.
#pragma once

#include "FileNotes.h"

#include <QStringList>

#include <functional>
#include <memory>
#include <vector>

class Database;

class TransactionFiles {
public:
    explicit TransactionFiles(const Database& job) : m_job(job) {}
    void setPhotoFolder(const QString& folder) { m_folder = folder; }

    void begin();
    // The outermost one runs the actions: all of them, then it throws the first failure.
    void commit();
    // Before the rows are rolled back, while nobody else can write: removes what was added since begin, and
    // puts back what was replaced. When others could write meanwhile, files of these names may be theirs:
    // then the next transaction does it, by the notes and the rows.
    void rollback();
    void rollbackAll();

    // Each before the file is touched. Without a transaction they act at once.
    void add(const QString& path);
    // The file isn't wanted after all, and goes; or it was never made, and whatever has its name stays.
    void takeBack(const QString& path);
    void forget(const QString& path);
    // The old file, if there is one, stays beside the new one until the end of the transaction, under another
    // name. It may also go without a new one.
    void replace(const QString& path);
    // A file that an action after the commit will delete.
    void leaves(const QString& path);
    void afterCommit(std::function<void()> action);

    // The number that must stand in the job once the transaction is committed, for whoever has to settle the
    // replaced files; 0: there are none.
    int mark() const { return m_levels.size() == 1 ? m_mark : 0; }

private:
    struct Replaced {
        QString path;
        QString kept;
    };
    struct Level {
        std::vector<QString> added;
        std::vector<Replaced> replaced;
        std::vector<std::function<void()>> actions;
    };
    FileNotes& notes();
    bool isAlone();
    void removeNew(const QString& path);
    void leaveNotes();

    const Database& m_job;
    QString m_folder;
    std::vector<Level> m_levels;
    std::unique_ptr<FileNotes> m_notes;
    int m_mark = 0;
    bool m_isAlone = true; // nobody else could write since the outermost one began
    QStringList m_left;    // new files that weren't taken back, since others could
};
