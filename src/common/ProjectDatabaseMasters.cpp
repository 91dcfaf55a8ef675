// New jobs, and the data that all jobs share: where its files lie, and their open connections.
#include "Failure.h"
#include "ProjectDatabaseState.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

// --- new jobs ----------------------------------------------------------------------------------------------

QString ProjectDatabase::GetTemplatePath() {
    return mdlLX6App::GetAppPath() + "/Template.dat";
}

// Photo.lxg is copied last, so it appears only once the folders it relies on exist. Failures are
// thrown, and CreateProjectFolder turns them into a message and false.
static void makeJob(const QString& folder) {
    const QString file = folder + "/Photo.lxg";
    // The template must not take the place of a job.
    if (basFileExist::PathExists(file)) throw Failure::fromErrno(EEXIST, file);
    if (!basFileIO::CreateFolderPath(folder)) throw Failure::fromErrno(EACCES, folder);
    // Parents stand before their children, since mkdir makes a single level. A folder that is
    // already there is refused, so a new job doesn't take over the pictures of another.
    for (const char* place : {"/PHOTO", "/PHOTO/PIC", "/PHOTO/DRA", "/PHOTO/FIG"}) {
        if (basFileExist::PathExists(folder + place)) throw Failure::fromErrno(EEXIST, folder + place);
        if (!QDir().mkdir(folder + place)) throw Failure::fromErrno(EACCES, folder + place);
    }
    Database::copyFile(ProjectDatabase::GetTemplatePath(), file);
}

bool ProjectDatabase::CreateProjectFolder(const QString& folder) {
    try {
        makeJob(basFileIO::RemoveBackslash(folder));
        return true;
    } catch (...) {
        basErrTrap::ShowErrorMessage();
        return false;
    }
}

QString ProjectDatabase::CreateProjectData(const QString& folder) {
    // The separator is taken off here as in CreateProjectFolder, so the returned path is that of
    // the file just made. It is empty after a failure.
    return CreateProjectFolder(folder) ? basFileIO::RemoveBackslash(folder) + "/Photo.lxg" : QString();
}

// --- where the masters lie ------------------------------------------------------------------------------

QString ProjectDatabase::GetDefaultMasterPath(Master master) {
    // Some masters lie beside the program, the others in the master folder, which is asked for on
    // each call.
    const auto program = [](const char* name) { return mdlLX6App::GetAppPath() + '/' + name; };
    const auto data = [](const char* name) { return mdlLX6App::GetMasterFolder() + '/' + name; };
    switch (master) {
    case Master::KojiInfo:
        return data("KojiInfo.dat");
    case Master::DsgnInfo:
        return data("DsgnInfo.dat");
    case Master::PicInfo:
        return data("PicInfo.dat");
    case Master::Folder:
        return data("Folder.dat");
    case Master::Corins:
        return program("Corins.dat");
    case Master::Tecris:
        return program("Tecris.dat");
    case Master::NNCode:
        return program("NNCode.dat");
    case Master::Address:
        return program("Address.dat");
    case Master::Order:
        return program("Order.dat");
    case Master::Order2:
        return program("Order2.dat");
    case Master::Order3:
        return program("Order3.dat");
    case Master::NNOrder3:
        return program("NNOrder3.dat");
    case Master::RegisteredFolder:
        return data("Registf.dat");
    case Master::Taikei:
        return data("Taikei.dat");
    }
    return {};
}

QString ProjectDatabase::GetMasterPath(Master master) const {
    // An override counts only while its file exists. This is checked at each call, so a file that
    // disappears brings back the default path and one that returns is used again.
    const auto found = m_state->masterOverrides.find(master);
    if (found != m_state->masterOverrides.end() && basFileExist::FileExists(found->second))
        return found->second;
    return GetDefaultMasterPath(master);
}

// Changes the path only: a connection that is already open stays on the old file until OpenMaster
// or CloseMaster is called.
void ProjectDatabase::SetMasterOverride(Master master, const QString& path) {
    m_state->masterOverrides[master] = path;
}

// The path from the settings is used only if it passes CheckFolderMaster; otherwise the default is
// returned without a check.
QString ProjectDatabase::GetSelectedFolderMasterPath() {
    const QString standard = GetDefaultMasterPath(Master::Folder);
    const QString chosen = basRegCtrlEx::GetAppSettingText("Common", "FolderDataPath", standard);
    return CheckFolderMaster(chosen) ? chosen : standard;
}

void ProjectDatabase::RefreshFolderMasterPath() {
    SetMasterOverride(Master::Folder, GetSelectedFolderMasterPath());
}

bool ProjectDatabase::CheckFolderMaster(const QString& path, QString* description) {
    return basFileExist::FileExists(path) && attempt([&] {
               const Database master = Database::open(path, Database::Mode::ReadOnly);
               // Naming the columns is the test: a missing table or column makes the query fail,
               // and with it the whole check.
               for (const char* sql :
                    {"SELECT code1, Folder1, Folder1Kana FROM tFolder1 LIMIT 1",
                     "SELECT code1, code2, Folder2, Folder2Kana FROM tFolder2 LIMIT 1",
                     "SELECT code1, code2, code3, Folder3, Folder3Kana FROM tFolder3 LIMIT 1"})
                   master.value(sql);
               // Written only after the queries have passed. A description that can't be read
               // becomes empty and doesn't make the master unfit.
               if (description)
                   *description = attemptOr(
                       QString(), [&] { return master.text("SELECT other FROM tSYSINFO ORDER BY rowid"); });
           });
}

QString ProjectDatabase::GetTaikeiTitle() const {
    // Only the first line is looked at, in any case of letters. sizeof counts the closing null
    // too, so 8 - 1 = 7 characters are cut, and ";title: ABC" gives "ABC". A missing file, mark or
    // title leads to the standard title.
    static constexpr char mark[] = ";TITLE:";
    QFile file(GetMasterPath(Master::Taikei));
    QString title;
    if (file.open(QIODevice::ReadOnly)) {
        const QString line = Text::fromCp932(file.readLine());
        if (line.startsWith(mark, Qt::CaseInsensitive)) title = line.sliced(sizeof mark - 1).trimmed();
    }
    return title.isEmpty() ? "新土木工事積算大系" : title;
}

// --- their connections ----------------------------------------------------------------------------------

void ProjectDatabase::OpenMaster(Master master, bool readOnly) {
    const QString path = GetMasterPath(master);
    // Returns before CloseMaster, so a missing file leaves a connection that is already open as it
    // was.
    if (!basFileExist::FileExists(path)) return;
    CloseMaster(master);
    const auto open = [&](Database::Mode mode) {
        return attempt([&] { m_state->masters[master] = Database::open(path, mode); });
    };
    // Writing is tried first if asked for, and reading is the fallback. If that fails too, the
    // master stays closed without a message, so callers have to check the connection or
    // IsMasterReadOnly.
    if (readOnly || !open(Database::Mode::ReadWrite)) open(Database::Mode::ReadOnly);
}

const Database& ProjectDatabase::GetMaster(Master master) {
    // Looking up with [] adds a closed connection for a master not used before, so there is always
    // something to return. The reference stays valid while other masters are opened, as a std::map
    // doesn't move its entries, but CloseAllDatabases ends it.
    if (!m_state->masters[master]) OpenMaster(master, true);
    return m_state->masters[master];
}

void ProjectDatabase::CloseMaster(Master master) {
    m_state->masters[master].close();
}

bool ProjectDatabase::IsMasterReadOnly(Master master) const {
    // find, because [] would add an entry and can't be used in a const method. A master that was
    // never opened gives false.
    const auto found = m_state->masters.find(master);
    return found != m_state->masters.end() && found->second.isReadOnly();
}
