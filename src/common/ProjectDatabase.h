// The open job: its connection, folders, settings records, transactions and the master databases.
// The main program's instance is mdlLXDBMain, that of a library mdlLXDB; shared code takes the job as a
// parameter.
#pragma once

#include "Database.h"
#include "JobRecords.h"

#include <QList>

#include <array>
#include <functional>

enum class Master { KojiInfo, DsgnInfo, PicInfo, Folder, Corins, Tecris };

class ProjectDatabase {
public:
    enum class Owner { MainProgram, Library };
    explicit ProjectDatabase(Owner owner);
    ~ProjectDatabase();
    ProjectDatabase(const ProjectDatabase&) = delete;
    ProjectDatabase& operator=(const ProjectDatabase&) = delete;

    void InitializeDatabase();
    void CloseAllDatabases();

    // --- the job -------------------------------------------------------------------------------------
    bool OpenProjectFile(const QString& path);
    bool OpenProjectDatabase(const QString& folder, const QString& fileName = {});
    void CloseProjectDatabase(bool allowCompaction);
    bool IsDatabaseOpen() const;
    bool IsReadOnly() const;
    // The connection; not open when no job is. Database() throws DatabaseNotOpen instead.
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
    // outermost commit.
    bool BeginTransaction();
    bool CommitTransaction();
    bool RollbackTransaction();
    int GetTransactionDepth() const;
    void FileAdded(const QString& path);
    void DeleteFileOnCommit(const QString& path, bool toRecycleBin = false);
    // Anything else to do after the outermost commit (never on rollback).
    void OnCommit(std::function<void()> action);

    // --- settings records ------------------------------------------------------------------------------
    CurrentDataFlags GetCurrentDataFlags() const;
    void SetCurrentDataFlags(const CurrentDataFlags& record);
    DataOptions GetDataOptions() const;
    void SetDataOptions(const DataOptions& record);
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

    // --- folder tree (0 the job's top, -1 the dustbin, -2 the whole job) --------------------------------
    int GetFolderLevel(int folderId) const;
    int CountPhotos(int folderId, bool representativeOnly = false) const;
    QList<int> GetFolderPhotoIDs(int folderId) const;
    QList<int> GetFolderTreeIDs(int folderId) const;
    QList<int> GetFolderTreePhotoIDs(int folderId) const;
    QString GetFolderName(int folderId, int level) const; // the ancestor's (or own) name at that level
    QString GetFolderNoteNames(int folderId) const;
    int GetClassFolderID(int folderId) const;
    QString GetProjectTitle(const QString& fallback) const;

    // --- masters ------------------------------------------------------------------------------------------
    void OpenMaster(Master master, bool readOnly);
    const Database& GetMaster(Master master); // opened read-only when it isn't open; may stay closed
    void CloseMaster(Master master);
    bool IsMasterReadOnly(Master master) const;
    QString GetMasterPath(Master master) const;
    void SetMasterOverride(Master master, const QString& path);
    void RefreshFolderMasterPath();

private:
    struct State;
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
