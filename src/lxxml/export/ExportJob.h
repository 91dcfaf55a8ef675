// A job as the export wizard shows it, and what it will take up on the media.
#pragma once

#include "JobRecords.h"
#include "JobSummary.h"

class QWidget;

struct ExportJob {
    QString file;
    StandardSettings codes{};
    JobSummary record{};

    // Nothing when the job can't be exported: the user has been told why.
    static std::optional<ExportJob> read(const QString& file, QWidget* owner);

    // Bytes of the photos and drawings and of what is written about them, in clusters of a hard disk.
    qint64 size() const;
};
