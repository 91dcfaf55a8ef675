// What a closed job tells of itself, and where jobs lie: for lists of jobs.
#pragma once

#include <QFileInfoList>
#include <QStringList>

#include <optional>

// For lists: why nothing else is known of a job.
enum class JobObstacle { None, Damaged, InUse, Away, Unreadable };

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
    JobObstacle Obstacle = JobObstacle::None;
};

// Nothing when the file is no job. Throws when it can't be read.
std::optional<JobSummary> ReadJobSummary(const QString& file);

// A job made by the delivery-data program, which keeps it.
bool IsHestrelJob(const QString& file);

// What the database of a job is called, in any letter case: by us, and by the delivery-data program.
inline const QStringList jobFileNames{"Photo.lxg", "Photo.dt"};
// With those of version 3, in the order in which they count where a folder has several.
inline const QStringList allJobFileNames{"Photo.lxg", "PicInfo.lxg", "Photo.dt"};
// To choose one in a file dialog.
inline const QStringList jobFileFilter{"工事ファイル (Photo.lxg Photo.dt)"};

// The database of the job in the folder; empty when there is none. Nothing changes there: it can still lie
// aside (FileAccess::placeOf).
QString FindJob(const QString& folder);
// For whoever works with the job next.
QString BringBackJob(const QString& folder);

// Other databases that lie beside the job's own. Clients for synced folders put what came from one computer
// there when it was changed on another one, too.
QFileInfoList DatabasesBeside(const QString& jobFile);

// The databases of the jobs whose folders lie in the folder, one for each, in the order of their names.
QStringList FindJobs(const QString& folder);
