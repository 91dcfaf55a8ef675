// The open job: its connection, transactions and settings records. What lies in it is asked of services that
// take the job, such as JobFolders.
// The main program's instance is mdlLXDBMain, that of a library mdlLXDB; shared code takes the job as a
// parameter.
#pragma once

#include "Database.h"
#include "JobChanges.h"
#include "JobSettings.h"

#include <functional>
#include <memory>

class ProjectDatabase {
public:
    enum class Owner { MainProgram, Library };
    explicit ProjectDatabase(Owner owner);
    ~ProjectDatabase();
    ProjectDatabase(const ProjectDatabase&) = delete;
    ProjectDatabase& operator=(const ProjectDatabase&) = delete;

    void InitializeDatabase();
    void CloseAllDatabases();

    // Makes the folders and the empty database of a new job, and returns the file: the caller opens it. Both
    // throw.
    static QString CreateProjectData(const QString& folder);
    static void CreateProjectFolder(const QString& folder);
    static QString GetTemplatePath();

    // --- the job -------------------------------------------------------------------------------------
    // False when there is no job; both throw when it can't be opened.
    bool OpenProjectFile(const QString& path);
    bool OpenProjectDatabase(const QString& folder, const QString& fileName = {});
    // Until it is closed nobody else, this program included, can open the job; of a write-protected one,
    // which is only read, nobody can change anything. For work that takes the whole job apart: renumbering,
    // merging. Throws.
    void OpenAlone(const QString& path);
    // What the user should know, though nothing failed as a whole: photos that had lost their folder, files
    // that couldn't be deleted. Told once.
    QStringList TakeNotices();
    // Where closings count, a library compacts the job when it is due; the main program is told so (true),
    // and does it under a window.
    bool CloseProjectDatabase(bool allowCompaction);
    bool IsDatabaseOpen() const;
    // A job that can't be written: its file is read-only, or it is read in a temporary copy.
    bool IsReadOnly() const;
    // The connection; not open when no job is. RequireConnection throws DatabaseNotOpen instead.
    const Database& GetConnection() const;
    const Database& RequireConnection() const;

    QString GetDataFolder() const;
    QString GetDatabaseFile() const;
    QString GetPhotoFolder() const;
    QString GetPicFolder() const;
    QString GetDraFolder() const;
    QString GetFigFolder() const;

    // --- transactions, which keep the job's files too -------------------------------------------------
    // Copies made in a transaction go when it or an outer one rolls back; files to be deleted wait for the
    // outermost commit. False without a job, or without a transaction; they throw what goes wrong.
    bool BeginTransaction();
    bool CommitTransaction();
    bool RollbackTransaction();
    int GetTransactionDepth() const;
    // Each is said before the file is touched, so that what a killed program leaves can be cleared up.
    void FileAdded(const QString& path);
    // It isn't wanted after all, and goes; or it was never made, and whatever has its name stays.
    void TakeFileBack(const QString& path);
    void FileNotAdded(const QString& path);
    // For a new file in an old one's place, under the same name: then write it by Paths::writeFile or
    // copyFile, or delete it. A rollback brings back what was there. Throws.
    void ReplaceFile(const QString& path);
    // A file that an action of OnCommit deletes.
    void FileLeaves(const QString& path);
    // Anything else to do after the outermost commit (never on rollback). When it fails that is a notice: the
    // change itself is stored by then.
    void OnCommit(std::function<void()> action);

    // Another file stands in the job's place: its stick was out for a while, or a client for synced folders
    // has brought a colleague's work. Nothing can be changed until ChangesOfOthers has opened that one.
    bool IsReplaced() const;
    // What other programs have written since this was last asked; nothing when they wrote nothing. Until the
    // windows have loaded again, and said so, photos and folders that are gone can't be changed: their
    // numbers may be those of new ones by now.
    std::optional<JobChanges::Gone> ChangesOfOthers();
    void ChangesOfOthersSeen();
    // Called when a change finds out, in the midst of it.
    void WhenOthersWrite(std::function<void()> tell);

    // --- settings records ------------------------------------------------------------------------------
    CurrentDataFlags GetCurrentDataFlags() const;
    void SetCurrentDataFlags(const CurrentDataFlags& record);
    DataOptions GetDataOptions() const;
    void SetDataOptions(const DataOptions& record); // each throws when it can't be stored
    WorkSettings GetWorkSettings() const;
    void SetWorkSettings(const WorkSettings& record);
    PageSettings GetPageSettings(int printKind) const;
    void SetPageSettings(int printKind, const PageSettings& record);
    StandardSettings GetStandardSettings() const;
    void SetStandardSettings(const StandardSettings& record);
    QString GetStandardName() const;
    QString GetManageInfoCaption() const;
    bool IsAutoConvertEnabled() const;
    bool IsFolderNoteLevel(int level) const;
    // The name of the works or the engagement.
    QString GetProjectTitle(const QString& fallback) const;

private:
    friend class JobTransaction;
    struct State;
    void open(const QString& path, bool alone);
    JobChanges::Gone openReplacement();
    void showHiddenPhotos();
    std::unique_ptr<State> m_state;
};

// A transaction of a job for the length of a block: rolled back, with its files, unless committed.
class JobTransaction {
public:
    explicit JobTransaction(ProjectDatabase& job);
    ~JobTransaction();
    JobTransaction(const JobTransaction&) = delete;
    JobTransaction& operator=(const JobTransaction&) = delete;
    void commit();

private:
    ProjectDatabase& m_job;
    bool m_open = true;
};
