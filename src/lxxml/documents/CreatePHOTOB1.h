// The delivery of building works, which has no XML: the job's folders as real ones, each photo under its name
// with a text and a bitmap of its drawing beside it, and two lists at the top.
#pragma once

#include "CFiles.h"
#include "Database.h"
#include "ErrLogs.h"
#include "MediaPlan.h"

class Progress;

class CreatePHOTOB1 {
public:
    QString DatabaseFile;
    bool DataCheck = false;       // only the lists are wanted, with the names as the user typed them
    bool AppendPicTitle = false;  // to the names of the photos
    bool CreateAllFolder = false; // also those without photos

    // The folder at the top of each medium, named after the works.
    static QString FolderName(const Database& job);

    // Plans what goes onto which medium. Throws Failure; false when a photo fits on none, which the last
    // error tells, or when the user gave up. Photos without their files are logged and left out.
    bool CreateStructureFiles(const MediaCapacity& capacity, Progress& progress);

    QString KojiName() const { return m_top; }
    int NeedMediaCount() const { return m_mediaCount; }
    const CFiles& Files() const { return m_files; } // of the photos, each with its medium
    const CFiles& Lists() const { return m_lists; } // that every medium has
    const ErrLogs& ErrorLogs() const { return m_errors; }

private:
    struct Photo {
        QString file, title, text, drawing;
    };
    struct Folder {
        int id = 0;
        QString path;          // on the medium, below the top
        QString typed;         // for the check
        QSet<QString> taken{}; // names in it
        QList<Photo> photos{};
    };

    QList<Folder> folders(const Database& job);
    static void readPhotos(const Database& job, QList<Folder>& folders);
    bool addPhotos(QList<Folder>& folders, Progress& progress);
    void addPhoto(Folder& folder, const Photo& photo);
    void addLists(const QString& works);
    bool assignMedia(MediaCapacity capacity, qsizetype folders);
    // Names the characters that the delivery has to replace: a notice, since nothing is missing.
    void tellLacking(const QString& what, const QString& text, int photo = 0);
    void log(const QString& message, int photo = 0, int severity = 0); // the number in the name of its file

    QString m_jobFolder;
    QString m_top;
    CFiles m_files;               // until the media are planned each bears the number of photos before it
    QList<QList<qint64>> m_sizes; // of each photo's files
    QString m_list;               // of the photos, a line for each
    CFiles m_lists;
    int m_mediaCount = 1;
    ErrLogs m_errors;
};
