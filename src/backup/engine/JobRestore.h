// A job comes back from a backup set. All that the set's logs list is gathered beside the jobs first; only
// then it takes the place of a job of the same name, which goes to the recycle bin. A backup that lacks
// files, or can't be read in parts, never replaces a sound job; where none stands, what there is comes back.
#pragma once

#include "BackupLog.h"

class DiscPrompts;
class Progress;

class JobRestore {
public:
    JobRestore(const QString& firstLog, const QString& dataFolder);

    // What stands in the place that the job will take; empty when nothing does.
    QString oldJob() const;

    struct Result {
        bool isRestored = false; // else everything is as it was
        QStringList notes;       // for the user
        QStringList missing;     // files that the backup lacks, a line each
        QString folder = {};     // of the restored job
    };
    // Throws what ends it; nothing has changed then.
    Result run(DiscPrompts& prompts, Progress& progress);

private:
    struct Medium {
        QString folder;
        QStringList jobs; // where the job's files lie in it: those of the first place count
        BackupLog log;
    };
    std::optional<Medium> mediumIn(const QString& folder) const;
    bool isNext(const Medium& medium, int number) const;
    std::optional<Medium> find(int number, DiscPrompts& prompts);
    void gather(const Medium& medium, const QString& work, Progress& progress);
    void lacks(const Medium& medium, const QString& file, const QString& reason = {});
    QString jobName() const;                 // as the disc spells it
    QString putInPlace(const QString& work); // the job's folder
    void removeOld(const QString& folder);

    const QString m_dataFolder;
    bool m_isRenewed; // the set's new files are whole, but still wait for their places
    std::optional<Medium> m_first;
    QString m_source; // the folder of the medium read last
    QStringList m_missing;
    QStringList m_notes;
};
