// Reads a delivered medium: back into a new job, or into the database in which the viewer shows it.
#pragma once

#include "CFiles.h"
#include "DocumentReader.h"
#include "ErrLogs.h"
#include "MediaPrompts.h"
#include "StandardVersion.h"
#include "mdlLXCommon.h"

#include <functional>

class Database;
class MediaFinder;
class PhotoIntake;
class Progress;
class ProjectDatabase;

class ImportUnit {
public:
    explicit ImportUnit(const StandardVersion& medium) : m_medium(medium) {}

    // Why the medium can't be read; empty when it can.
    static QString faultOf(const StandardVersion& medium);

    // Makes a job in the folder, with copies of the photos. The job gets its name when it is finished: of one
    // that wasn't, nothing stays.
    bool Import(const QString& folder, Progress& progress, MediaPrompts& prompts);
    QString DatabaseFile() const { return m_databaseFile; }

    // Makes the viewer's database, a new file. Everything in it is as delivered, and no photo is copied:
    // PicFileOrg says where its file lies, for a MediaFinder that starts from FilesFolder, and MediaNo on
    // which disc. Drawings lie in DRA, those of building works beside the photo. Only those ask for further
    // discs.
    bool ImportForViewer(const QString& databaseFile, Progress& progress, MediaPrompts& prompts);
    static QString FilesFolder(const StandardVersion& medium);

    // True: the medium was read to its end, and this is what it lacks. False: why it wasn't; empty when the
    // user gave up.
    const ErrLogs& ErrorLogs() const { return m_errors; }
    int photos() const { return m_photos; } // that were read, for a job with their pictures
    // What may lie on other media of the delivery; no fault.
    const QString& hint() const { return m_hint; }

private:
    using Target = DocumentReader::Target;
    // Takes the files of photos whose rows are written.
    using Copy = std::function<void(const CFiles&)>;

    bool run(Progress& progress, const std::function<void()>& work);
    void read(const Database& database, MediaFinder& finder, const Copy& copy);
    void readDocuments(PhotoIntake& photos);
    QString hintAtOtherMedia(const Database& database) const;
    bool readIndex(const QString& path, DocumentKind kind, int code);
    void takeWhatIsKnown();
    bool readDocument(const QString& path, const DocumentElement* root,
                      const std::function<void(const DeliveredElement&)>& take);
    void readBuildings(const Database& database, MediaFinder& finder, PhotoIntake& photos, const Copy& copy);

    void copyFiles(ProjectDatabase& job, MediaFinder& finder, const CFiles& files);
    void nameUnlisted(const MediaFinder& finder, const CFiles& files);
    void copyDisc(ProjectDatabase& job, MediaFinder& finder, int disc, CFiles files, Progress& progress);
    QList<mdlLXCommon::FileCopy> findFiles(const MediaFinder& finder, int disc, CFiles& files,
                                           CFiles& missing, const QString& target, Progress& progress);
    void askAboutFirst(CFiles& missing, const QString& folder);

    // Throws once the user has given up.
    void step(double share, const QString& what = {}, const QString& detail = {});
    void log(const QString& message);
    void add(const ReadingLosses& losses, const QString& photo = {}); // of which file
    void logLink(const QString& name);                                // or whatever else is no plain file

    const StandardVersion m_medium;
    QString m_databaseFile;
    Target m_target = Target::Job;
    DocumentRecord m_record; // of the works or the engagement
    ReadingLosses m_losses;
    Progress* m_progress = nullptr;
    MediaPrompts* m_prompts = nullptr;
    bool m_asksForFiles = true;
    int m_photos = 0;
    QString m_hint;
    ErrLogs m_errors;
};
