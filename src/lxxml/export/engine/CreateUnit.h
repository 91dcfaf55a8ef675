// Makes the media of a delivery from a job: writes the management files, plans which medium holds what, and
// fills the media one after the other. The index file comes last, so a medium that has it is whole.
#pragma once

#include "Database.h"
#include "DeliveryDocuments.h"
#include "Disks.h"
#include "Drive.h"
#include "ErrLogs.h"
#include "MediaPlan.h"
#include "MediaViewer.h"

#include <future>
#include <memory>
#include <optional>

class CreatePHOTO03;
class DiscPrompts;
class DocumentWriter;
class Progress;

class CreateUnit {
public:
    QString DatabaseFile;
    QString SaveFolder;      // on a removable drive: the folder that each disc gets
    bool DataCheck = false;  // the files for a check: no photos, and nobody is asked
    bool UserDivide = false; // one folder for each medium: DISK1, DISK2 ...
    int DiskSize = 640;      // of such media, in megabytes of 1,000,000 bytes
    int SectorSize = 4096;
    qint64 ViewerNeedValue = 0; // bytes to leave free on the first of them, for a viewer that the user adds
    std::optional<MediaViewer> ExportViewer; // goes onto the first medium, of building works onto each
    bool ExportPhoto04DTD = false;
    bool ExportStyleSheet = false;
    // Of building works: titles in the names of photos, and folders without photos.
    bool AppendPicTitle = false;
    bool CreateAllFolder = false;
    QString MediaInfo; // a note about the media in the photo file, of older standards

    std::unique_ptr<Drive> TargetDrive = std::make_unique<Drive>();

    // True when every medium was written; then the log still names the photos that lack their files.
    bool Export(Progress& progress, DiscPrompts& prompts);

    const ErrLogs& ErrorLogs() const { return m_errors; }
    const StandardSettings& Standards() const { return m_codes; } // of the job
    // The management files below the medium's folder; empty when the standard has none. Of building works the
    // folder that holds everything.
    QString PathIndex() const { return m_files.isBuildingWorks ? m_top : m_files.index.name; }
    QString PathPhoto() const { return "PHOTO/" + m_files.photo.name; }

private:
    void readJob();
    QString viewerFolder() const;
    void planDocuments(const QString& workFolder);
    void planBuildingWorks();
    MediaCapacity capacity(qint64 commonSize);
    void prepare(DocumentWriter& writer, const DocumentFile& file, const QString& name);
    CFile save(DocumentWriter& writer, const DocumentFile& file, const QString& path);
    void planMedia(CreatePHOTO03& photo, qint64 commonSize);
    CFiles definitions(const DocumentFile& file) const;
    Disk disk(int number) const;
    void addDisk(int number, const CFiles& photos, const CFiles& common);

    void write(Disk& disk);
    void requireSpace(const Disk& first);
    void insertDisc(int number);
    QString faultOfDisc(int number) const;
    bool hasRoomFor(int number) const;
    FileSpace spaceOfDisc() const;
    qint64 roomOf(qint64 size) const;
    void makeFolders(const Disk& disk);
    void copy(const CFile& file, const QString& target);
    void requireJob() const;
    void keepWriting(const QString& folder);
    bool isWriting() const;
    void waitForDrive(const QString& folder);
    void letDriveFinish();

    // Throws once the user has given up.
    void step(double share, const QString& what = {}, const QString& detail = {});
    void log(const QString& message, int photo = 0); // by the number that the check's findings have

    Progress* m_progress = nullptr;
    DiscPrompts* m_prompts = nullptr;
    Database m_job; // while it is open here, nobody can give photos other numbers
    StandardSettings m_codes;
    DeliveryDocuments m_files;
    QString m_top = "PHOTO"; // the folder by which a disc is known to be written
    FileSpace m_space;       // of the media
    CFiles m_viewer;
    Disks m_disks;
    QString m_lastPhoto; // that could be read
    ErrLogs m_errors;
    std::future<void> m_writing; // of the drive
    bool m_isDivided = false;    // into folders
    bool m_isRemovable = false;  // the user changes the discs
};
