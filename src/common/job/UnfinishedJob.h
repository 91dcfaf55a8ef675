// A new job that nobody sees before it is finished: its database gets its name last. Of one that isn't
// finished nothing stays.
#pragma once

#include <QString>

class UnfinishedJob {
public:
    explicit UnfinishedJob(const QString& folder);
    ~UnfinishedJob();
    UnfinishedJob(const UnfinishedJob&) = delete;
    UnfinishedJob& operator=(const UnfinishedJob&) = delete;

    // A program that was killed leaves its one behind: a folder that holds nothing else is free again.
    static void clear(const QString& folder);

    void create(); // throws
    QString file() const;
    // When the database is closed. Returns its name; throws.
    QString finish();

private:
    const QString m_folder;
    const bool m_isOwnFolder; // made for the job
    bool m_isUnfinished = false;
};
