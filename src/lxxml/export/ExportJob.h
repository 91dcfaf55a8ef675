// A job as the export wizard shows it, and what it will take up on the media.
#pragma once

#include "JobSettings.h"
#include "JobSummary.h"

struct ExportJob {
    QString file;
    StandardSettings codes{};
    JobSummary record{};
    QStringList leftOut{}; // leftOutOf the job, for the user

    // Nothing when there is no such job. Throws Failure when it can't be exported.
    static std::optional<ExportJob> read(const QString& file);

    // Bytes of the photos and drawings and of what is written about them, in clusters of a hard disk.
    qint64 size() const;
};

// Drawings behind those that the standard can carry, by the numbers of their photos (Standards::photoNumber).
QList<std::pair<int, QString>> drawingsLeftOutOf(const Database& job);

// How many photos were taken in but lie in no folder of the delivery, and what to do about them; how many
// drawings it can't carry. Empty when everything goes.
struct LeftOut {
    QString text;   // for the user
    int photos = 0; // which ones, as findings tell them (DataCheck)
};
QList<LeftOut> leftOutOf(const Database& job);
