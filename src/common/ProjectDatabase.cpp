/*
 * Opens and closes the job held in m_state, keeps its settings records in memory and pairs the
 * database's transactions with bookkeeping for the job's files. Opening finds the file, connects
 * through State::connect, which upgrades it or falls back to a read-only copy, and then reads the
 * settings. Closing commits what is open, writes the settings, disconnects and compacts last, when
 * that is due. State's begin, commit and rollback move connection and files together, so both must
 * stay equally deep. JobTransaction calls them directly and lets exceptions out, while the public
 * transaction methods report a failure and return false.
 */
#include "Failure.h"
#include "JobCompaction.h"
#include "JobSchema.h"
#include "Messages.h"
#include "Paths.h"
#include "ProjectDatabaseState.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "frmAutoCompactDB.h"

#include <QDir>
#include <QFileInfo>

ProjectDatabase::ProjectDatabase(Owner owner) : m_state(new State(owner)) {}

ProjectDatabase::~ProjectDatabase() {
    CloseAllDatabases();
}

void ProjectDatabase::InitializeDatabase() {
    CloseAllDatabases();
}

// Not a substitute for CloseProjectDatabase: settings that were set but not yet written are
// dropped, and an open transaction is undone instead of committed.
void ProjectDatabase::CloseAllDatabases() {
    m_state->masters.clear();
    m_state->disconnect();
}

// --- opening ---------------------------------------------------------------------------------------------

// The wanted file, or the name that jobs have, or the one that the delivery-data program gives them.
static QString findJobFile(const QString& folder, const QString& wanted) {
    if (folder.isEmpty()) return {};
    // The order is the preference. Without a wanted name the empty entry is skipped, and Photo.lxg
    // wins over Photo.dt when both exist.
    for (const QString& name : {wanted, QString("Photo.lxg"), QString("Photo.dt")}) {
        if (name.isEmpty()) continue;
        const QString path = Paths::resolve(QDir(folder).filePath(name));
        if (QFileInfo(path).isFile()) return path;
    }
    return {};
}

bool ProjectDatabase::OpenProjectFile(const QString& path) {
    return OpenProjectDatabase(basFileIO::GetParentPath(path), basFileIO::GetFileName(path));
}

bool ProjectDatabase::OpenProjectDatabase(const QString& folder, const QString& fileName) {
    // Comes before the search, so when no file is found the previous job is closed all the same.
    CloseProjectDatabase(false);
    const QString path = findJobFile(Paths::resolve(basFileIO::RemoveBackslash(folder)), fileName);
    if (path.isEmpty()) return false;
    try {
        m_state->connect(path);
    } catch (...) {
        // connect sets folder and file before it opens anything, and may have made a temporary
        // copy; all of that has to go again.
        m_state->disconnect();
        basErrTrap::ShowErrorMessage();
        return false;
    }
    State& state = *m_state;
    // The braces fill value and leave isSet false: a record just read doesn't count as changed and
    // isn't written back at closing.
    state.dataOptions = {ReadDataOptions(state.connection)};
    state.currentDataFlags = {ReadCurrentDataFlags(state.connection)};
    state.standardSettings = ReadStandardSettings(state.connection);
    state.workSettings = ReadWorkSettings(state.connection);
    for (int kind = 0; kind < printKinds; ++kind)
        state.pageSettings[kind] = ReadPageSettings(state.connection, kind);
    return true;
}

static void upgrade(const Database& database) {
    JobSchema::upgrade(database);
    JobSchema::repairFolderIds(database);
}

void ProjectDatabase::State::connect(const QString& path) {
    // Both keep pointing at the original job even if connectCopy connects to a copy, so the photo
    // folders are still found beside the original.
    folder = QFileInfo(path).absolutePath();
    file = path;
    try {
        connection = Database::open(path);
        JobSchema::requireSupported(connection);
        if (!JobSchema::isCurrent(connection))
            upgrade(connection);
        else if (!connection.isReadOnly())
            attempt([this] { JobSchema::repairFolderIds(connection); });
    } catch (const Failure& failure) {
        // What can't be written can still be read.
        if (failure.number() != Failure::AccessDenied && failure.number() != Failure::DiskFull) throw;
        // Reached for AccessDenied and DiskFull alone. The half-done attempt on the original is
        // given up and the upgrade is done on a copy.
        connectCopy(path);
        if (failure.number() == Failure::DiskFull)
            Messages::warn(nullptr,
                           "ディスクの空き容量が足りないため、工事データを読み取り専用で開きました。\n"
                           "空き容量を増やしてから開き直すと、編集できるようになります。");
    }
}

void ProjectDatabase::State::connectCopy(const QString& path) {
    connection.close();
    copy = std::make_unique<QTemporaryDir>();
    const QString copied = copy->filePath(QFileInfo(path).fileName());
    Database::copyFile(path, copied);
    // This writable connection lasts for the one statement. The lasting one is read-only, which
    // makes IsReadOnly true and keeps CloseProjectDatabase from saving settings into a copy that
    // is thrown away.
    upgrade(Database::open(copied));
    connection = Database::open(copied, Database::Mode::ReadOnly);
}

// The connection goes first: its file may lie in the temporary folder that copy.reset() removes.
void ProjectDatabase::State::disconnect() {
    connection.close(); // undoes an open transaction
    files.rollbackAll();
    copy.reset();
    folder.clear();
    file.clear();
}

// --- closing -----------------------------------------------------------------------------------------------

bool ProjectDatabase::State::saveRecords(bool allowCompaction) {
    // Once the closing may count for compaction, the transaction is needed even if no record was
    // set, because the counter is written.
    if (!allowCompaction && !dataOptions.isSet && !currentDataFlags.isSet) return false;
    return attemptOr(false, [&] {
        Transaction transaction(connection);
        // Read afresh unless set here, so that writing the counter doesn't put back values that
        // someone else has changed since this job was opened.
        DataOptions options = dataOptions.isSet ? dataOptions.value : ReadDataOptions(connection);
        const bool counts = allowCompaction && options.AutoCompact != 0;
        if (counts) ++options.CompactCount;
        WriteDataOptions(connection, options);
        if (currentDataFlags.isSet) WriteCurrentDataFlags(connection, currentDataFlags.value);
        transaction.commit();
        // With AutoCompactValue 10 and a stored count of 9, the count becomes 10 and compaction is
        // due. A failure on the way gives false, so nothing is compacted.
        return counts && options.CompactCount >= options.AutoCompactValue;
    });
}

void ProjectDatabase::CloseProjectDatabase(bool allowCompaction) {
    if (!IsDatabaseOpen()) return;
    State& state = *m_state;
    // Commits from the innermost level outwards. A failed commit leaves the depth as it was, so
    // without the break this would not end; disconnect then undoes what is left.
    while (GetTransactionDepth() > 0)
        if (!CommitTransaction()) break;

    // A copy, since disconnect clears state.file and compaction needs the path afterwards.
    const QString file = state.file;
    const bool isMain = state.owner == Owner::MainProgram;
    // A library's closing counts only on a fixed drive, the main program's on any. Settings that
    // were set are saved in either case, unless the job is read-only.
    const bool isDue =
        !IsReadOnly() &&
        state.saveRecords(allowCompaction && (isMain || basFileIO::GetDriveKind(file) == basFileIO::Fixed));
    state.disconnect();
    if (!isDue) return;
    if (!isMain) {
        CompactDatabaseFile(file, true);
        return;
    }
    frmAutoCompactDB window;
    window.FileName = file;
    window.BKFileCopy = basRegCtrlEx::GetAppSettingLong("Options", "MainteAutoBackupDB", 1) != 0;
    window.exec();
}

// --- what is open ---------------------------------------------------------------------------------------

bool ProjectDatabase::IsDatabaseOpen() const {
    return m_state->connection.isOpen();
}

bool ProjectDatabase::IsReadOnly() const {
    return m_state->connection.isReadOnly();
}

const Database& ProjectDatabase::GetConnection() const {
    return m_state->connection;
}

const Database& ProjectDatabase::RequireConnection() const {
    m_state->connection.handle(); // throws when there is none
    return m_state->connection;
}

QString ProjectDatabase::GetDataFolder() const {
    return m_state->folder;
}

QString ProjectDatabase::GetDatabaseFile() const {
    return m_state->file;
}

// With no job open the result stays empty and doesn't become a path from the root such as /PHOTO.
static QString below(const QString& folder, const char* place) {
    return folder.isEmpty() ? folder : Paths::resolve(folder + '/' + place);
}

QString ProjectDatabase::GetPhotoFolder() const {
    return below(m_state->folder, "PHOTO");
}

QString ProjectDatabase::GetPicFolder() const {
    return below(m_state->folder, "PHOTO/PIC");
}

QString ProjectDatabase::GetDraFolder() const {
    return below(m_state->folder, "PHOTO/DRA");
}

QString ProjectDatabase::GetFigFolder() const {
    return below(m_state->folder, "PHOTO/FIG");
}

// --- transactions ---------------------------------------------------------------------------------------

// The user is told of a failure, and the transaction stays as deep as it was.
using basErrTrap::reported;

bool ProjectDatabase::BeginTransaction() {
    return IsDatabaseOpen() && reported([&] { m_state->begin(); });
}

bool ProjectDatabase::CommitTransaction() {
    return GetTransactionDepth() > 0 && reported([&] { m_state->commit(); });
}

bool ProjectDatabase::RollbackTransaction() {
    return GetTransactionDepth() > 0 && reported([&] { m_state->rollback(); });
}

int ProjectDatabase::GetTransactionDepth() const {
    return m_state->connection.transactionDepth();
}

void ProjectDatabase::FileAdded(const QString& path) {
    m_state->files.add(path);
}

void ProjectDatabase::DeleteFileOnCommit(const QString& path) {
    m_state->files.remove(path);
}

void ProjectDatabase::OnCommit(std::function<void()> action) {
    m_state->files.afterCommit(std::move(action));
}

// In all three methods the connection goes first: if it throws, files keeps its levels and the two
// depths still agree.
void ProjectDatabase::State::begin() {
    connection.begin();
    files.begin();
}

// Files are deleted only after the rows that gave them up are committed.
void ProjectDatabase::State::commit() {
    connection.commit();
    try {
        files.commit();
    } catch (...) {
        basErrTrap::ShowErrorMessage(); // what the rows say holds all the same
    }
}

void ProjectDatabase::State::rollback() {
    connection.rollback();
    files.rollback();
}

// If begin throws, the object never exists and its destructor doesn't run, so no outer transaction
// is rolled back by mistake.
JobTransaction::JobTransaction(ProjectDatabase& job) : m_job(job) {
    m_job.m_state->begin();
}

JobTransaction::~JobTransaction() {
    if (m_open) attempt([&] { m_job.m_state->rollback(); });
}

// m_open is cleared last: if the commit throws, the destructor still rolls back.
void JobTransaction::commit() {
    m_job.m_state->commit();
    m_open = false;
}
