// Makes new jobs.
#include "Failure.h"
#include "FileAccess.h"
#include "InstallFolder.h"
#include "ProjectDatabase.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "mdlLX6App.h"

#include <QDir>

QString ProjectDatabase::GetTemplatePath() {
    return mdlLX6App::GetAppPath() + "/Template.dat";
}

static void makeJob(const QString& folder) {
    const QString file = folder + "/Photo.lxg";
    // The template must not take the place of a job.
    if (basFileExist::PathExists(file)) throw Failure::fromErrno(EEXIST, file);
    if (!basFileIO::CreateFolderPath(folder)) throw Failure::fromErrno(EACCES, folder);
    for (const char* place : {"/PHOTO", "/PHOTO/PIC", "/PHOTO/DRA", "/PHOTO/FIG"}) {
        if (basFileExist::PathExists(folder + place)) throw Failure::fromErrno(EEXIST, folder + place);
        if (!QDir().mkdir(folder + place)) throw Failure::fromErrno(EACCES, folder + place);
        FileAccess::shareNew(folder + place);
    }
    // A home that was full at the first start has no copy of the template.
    const QString own = ProjectDatabase::GetTemplatePath();
    const bool isThere = basFileExist::PathExists(own);
    try {
        Database::copyFile(isThere ? own : InstallFolder::shippedFolder() + "/Template.dat", file);
    } catch (...) {
        // The next try needs the name; only empty folders go.
        for (const char* place : {"/PHOTO/FIG", "/PHOTO/DRA", "/PHOTO/PIC", "/PHOTO", ""})
            QDir().rmdir(folder + place);
        throw;
    }
}

void ProjectDatabase::CreateProjectFolder(const QString& folder) {
    makeJob(basFileIO::RemoveBackslash(folder));
}

QString ProjectDatabase::CreateProjectData(const QString& folder) {
    CreateProjectFolder(folder);
    return basFileIO::RemoveBackslash(folder) + "/Photo.lxg";
}
