// A job comes back from a backup set. All that the set's logs list is gathered beside the jobs first; only
// then it takes the place of a job of the same name, which goes to the recycle bin. A backup that lacks files
// never replaces a job; where none stands, what there is comes back.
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
        QString job; // the job's folder in it, as the disc spells its name
        BackupLog log;
    };
    static std::optional<Medium> mediumIn(const QString& folder);
    bool isNext(const Medium& medium, int number) const;
    std::optional<Medium> find(int number, DiscPrompts& prompts);
    void gather(const Medium& medium, const QString& work, Progress& progress);
    QString putInPlace(const QString& work); // the job's folder
    void removeOld(const QString& folder);

    const QString m_dataFolder;
    std::optional<Medium> m_first;
    QString m_source; // the folder of the medium read last
    QStringList m_missing;
    QStringList m_notes;
};
