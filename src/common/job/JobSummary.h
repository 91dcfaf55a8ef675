// What a closed job tells of itself, and where jobs lie: for lists of jobs.
#pragma once

#include <QStringList>

#include <optional>

struct JobSummary {
    QString Name;
    QString Year;
    QString Number;
    QString Place;
    QString Route;     // the river or road
    QString BeginDate; // yyyy/mm/dd
    QString EndDate;
    QString Software;
    int DataVersion = 0;       // 3 to 8
    bool IsEngagement = false; // else construction works
    bool IsDamaged = false;    // nothing else is known; for lists
};

// Nothing when the file is no job. Throws when it can't be read.
std::optional<JobSummary> ReadJobSummary(const QString& file);

// A job made by the delivery-data program, which keeps it.
bool IsHestrelJob(const QString& file);

// The database of the job in the folder; empty when there is none.
QString FindJob(const QString& folder);

// The databases of the jobs whose folders lie in the folder, one for each, in the order of their names.
QStringList FindJobs(const QString& folder);
