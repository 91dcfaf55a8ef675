// Links in the folder of a job that lead out of it, and pipes. Whoever made the job may have meant files of
// this user by them: the programs would read and replace those.
#pragma once

#include "JobPapers.h"

namespace JobLinks {

// The names that the programs use in a job's folder, in any letter case; folders with all that lies in them.
// Whatever else is a link there is the user's own.
inline const QStringList names =
    JobPapers::sheets +
    QStringList{
        "Photo.*", "PicInfo.*", "Index.*", "design.*", "PhotoRen.log", "PHOTO",        JobPapers::labelFolder,
        "bak",     ".~new",     ".source", "~lx*",     "~tmPhoto*",    "BackupLog.log"};

QStringList in(const QString& jobFolder);

// For a folder that receives copies of a job. Throws, naming the link, when there is one, or when the folder
// is one itself: what it leads to may be anything.
void requireNone(const QString& copyOfJob);

} // namespace JobLinks
