// Copies of whole photos, from this job or another one: everything that is known of them, and their files.
// They come behind the others of a folder, with numbers behind the highest one.
#pragma once

#include "FreeFileNumbers.h"
#include "NewPhotos.h"

class PhotoCopies {
public:
    // For one transaction of the job. "count" is how many photos will come, for the progress.
    PhotoCopies(ProjectDatabase& job, Progress& progress, qsizetype count);

    // The record's full names tell which files are copied; its folder and its ids count for nothing. A photo
    // without its file is left out. The copies are made in batches: all are there after "finish". Both are
    // false once the user gave up, and throw when a photo can't be copied; those before it are there.
    bool add(const PicInfo3& photo, int folder);
    bool finish();

    const QList<int>& added() const { return m_added; }
    const QStringList& missing() const { return m_missing; } // names of those left out

private:
    QString copyBeside(const QString& source, FreeFileNumbers& numbers, const QString& extension,
                       QList<mdlLXCommon::FileCopy>& copies);

    ProjectDatabase& m_job;
    Progress& m_progress;
    qsizetype m_count;
    qsizetype m_done = 0;
    FreeFileNumbers m_numbers, m_figures, m_drawings;
    PhotoPlace m_place;       // that of the last photo
    QList<PicInfo3> m_photos; // those that wait, with their files
    QList<NewPhotos::Files> m_files;
    QList<int> m_added;
    QStringList m_missing;
};

// A copy of a single photo; returns its id. Throws.
int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder);
