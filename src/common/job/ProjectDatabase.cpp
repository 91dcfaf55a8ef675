/*
 * Opens, holds and closes the database of a job, and keeps its transactions in step with the files
 * beside it. Opening finds the file, connects to it or to a read-only copy, reads the records and
 * moves photos out of folders that the tree doesn't show. State carries what belongs to the open
 * job, and its begin, commit and rollback drive rows and files together. Closing commits what is
 * still open, counts towards the next compaction and disconnects.
 */
#include "DatabaseUser.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileExchange.h"
#include "JobCompaction.h"
#include "JobConversion.h"
#include "JobFolders.h"
#include "JobSchema.h"
#include "JobSummary.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "ProjectDatabaseState.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "mdlLXConst.h"

#include <QDir>
#include <QFileInfo>

ProjectDatabase::ProjectDatabase(Owner owner) : m_state(new State(owner)) {}

ProjectDatabase::~ProjectDatabase() {
    // Unlike CloseProjectDatabase this commits nothing: a transaction that is still open is
    // undone.
    CloseAllDatabases();
}

void ProjectDatabase::InitializeDatabase() {
    CloseAllDatabases();
}

void ProjectDatabase::CloseAllDatabases() {
    m_state->disconnect();
}

// --- opening ---------------------------------------------------------------------------------------------

// The wanted file, or the name that jobs have, or the one that the delivery-data program gives them.
static QString findJobFile(const QString& folder, const QString& wanted) {
    if (folder.isEmpty()) return {};
    // Each name is tried both in its place and lying aside before the next one has its turn. So a
    // wanted file that must be brought back still comes before a Photo.lxg that is there.
    for (const QString& name : QStringList{wanted} + jobFileNames) {
        if (name.isEmpty()) continue;
        const QString path = Paths::resolve(QDir(folder).filePath(name));
        if (QFileInfo(path).isFile() || FileAccess::bringBack(path)) return path;
    }
    return {};
}

bool ProjectDatabase::OpenProjectFile(const QString& path) {
    return OpenProjectDatabase(basFileIO::GetParentPath(path), basFileIO::GetFileName(path));
}

bool ProjectDatabase::OpenProjectDatabase(const QString& folder, const QString& fileName) {
    // The job that was open is gone even when no file is found and the answer is false. Trouble
    // with a file that was found is thrown instead.
    CloseProjectDatabase(false);
    const QString path = findJobFile(Paths::resolve(basFileIO::RemoveBackslash(folder)), fileName);
    if (path.isEmpty()) return false;
    open(path, false);
    return true;
}

void ProjectDatabase::OpenAlone(const QString& path) {
    CloseProjectDatabase(false);
    open(Paths::resolve(path), true);
}

void ProjectDatabase::open(const QString& path, bool alone) {
    try {
        Paths::requireInside(QFileInfo(path).path(), path); // else it is another job's, or no job's
        m_state->connect(path, alone);
        bool hidesPhotos = false;
        {
            // One snapshot for all records, so that nothing written by others falls between two of
            // them. It ends with the block, before showHiddenPhotos begins to write.
            const Snapshot state(m_state->connection);
            m_state->readRecords();
            hidesPhotos = !IsReadOnly() && !m_state->hiddenPhotos().isEmpty();
        }
        if (hidesPhotos) showHiddenPhotos();
    } catch (...) {
        // After a failure no job is open, rather than half of one.
        m_state->disconnect();
        throw;
    }
}

// Those whose folder the tree doesn't show.
QList<int> ProjectDatabase::State::hiddenPhotos() const {
    // The folder numbers are compared first, and photos are listed just for those that the tree
    // lacks. In most cases the one query is all that runs.
    const QList<int> folders = JobFolders::GetFolderTreeIDs(connection, mdlLXConst::WholeJob);
    QList<int> photos;
    for (Query row(connection, "SELECT DISTINCT FolderID2 FROM tPicInfo"); row.next();)
        if (!folders.contains(row.number(0)))
            photos += JobFolders::GetFolderPhotoIDs(connection, row.number(0));
    return photos;
}

// They would be seen nowhere, and be missing from the delivery.
void ProjectDatabase::showHiddenPhotos() try {
    JobTransaction transaction(*this);
    const QList<int> photos = m_state->hiddenPhotos(); // as it stands now that nobody else writes
    PhotoFolders::MovePhotos(*this, photos, mdlLXConst::TopFolder);
    transaction.commit();
    // The look before the transaction held no lock, so others may have moved the photos meanwhile,
    // and then there is nothing to tell. Standing after the commit, the notice can't speak of a
    // move that was undone.
    if (!photos.isEmpty())
        m_state->notices << QString("フォルダが見つからない写真が %1 枚ありました。\n"
                                    "「取り込み」フォルダへ移しました。")
                                .arg(photos.size());
} catch (const Failure& failure) {
    // Another program may be writing: the next opening tries again. Unreadable folders need the repair.
    if (failure.number() == Failure::DatabaseDamaged) throw;
}

QStringList ProjectDatabase::TakeNotices() {
    // Hands each notice out once. disconnect clears the list, so they must be fetched while the
    // job is open.
    return std::exchange(m_state->notices, {});
}

// Callers hold a snapshot around this, at the opening and again after changes of others.
void ProjectDatabase::State::readRecords() {
    dataOptions = ReadDataOptions(connection);
    currentDataFlags = ReadCurrentDataFlags(connection);
    standardSettings = ReadStandardSettings(connection);
    workSettings = ReadWorkSettings(connection);
    for (int kind = 0; kind < printKinds; ++kind)
        pageSettings[kind] = ReadPageSettings(connection, kind);
}

static void upgrade(const Database& database) {
    JobSchema::upgrade(database);
    JobSchema::repairFolderIds(database);
}

// Its photos may have the names that they had before, or already the new ones.
static void requireWholeBackup(const QString& folder) {
    const QFileInfo job(folder);
    if (FileExchange::isComplete(job.path()) &&
        QFileInfo::exists(FileExchange::placeOf(job.path(), job.fileName())))
        throw Failure(Failure::DeviceError,
                      "このバックアップは、更新の途中で中断されたため、このままでは開けません。\n"
                      "「データの復元」で復元すると、すべての写真が元に戻ります。\n" +
                          folder);
}

// Tries to open the job for writing and falls back on a read-only copy. Three failures lead there:
// access denied, which is also thrown below for a job that needs conversion, a full disk, and a
// user who may only read. Others go on to the caller.
void ProjectDatabase::State::connect(const QString& path, bool alone) {
    folder = QFileInfo(path).absolutePath();
    file = path;
    // Before settle and before the database is touched, so that a backup that was cut off is
    // refused as it lies.
    requireWholeBackup(folder);
    FileExchange::settle({folder}); // the copy of a job, whose backup was cut off
    const bool isExclusive = alone && Database::isWritable(path);
    try {
        if (!DatabaseUser::canChange(path)) throw DatabaseUser::onlyReadable();
        connection =
            Database::open(path, isExclusive ? Database::Mode::Exclusive : Database::Mode::ReadWrite);
        // Found out within the snapshot but acted on after it, since the upgrade and the repair
        // write.
        bool isCurrent = false, lackFolderIds = false;
        {
            const Snapshot state(connection);
            // Nobody was asked whether it may be converted, or it can't be: then it is only read.
            if (JobConversion::isNeeded(connection)) throw Failure(Failure::AccessDenied, path);
            isCurrent = JobSchema::isCurrent(connection);
            lackFolderIds = isCurrent && JobSchema::lackFolderIds(connection);
        }
        // An upgrade that fails leads to the catch below. Missing folder ids alone don't: their
        // repair is tried, and the job opens without it too.
        if (!isCurrent)
            upgrade(connection);
        else if (lackFolderIds && !connection.isReadOnly())
            attempt([this] { JobSchema::repairFolderIds(connection); });
    } catch (const Failure& failure) {
        // What can't be written can still be read.
        const int number = failure.number();
        if (number != Failure::AccessDenied && number != Failure::DiskFull &&
            number != DatabaseUser::OnlyReadable)
            throw;
        connectCopy(path);
        if (number == DatabaseUser::OnlyReadable) notices << failure.description();
        // A job that needs conversion arrives here with AccessDenied even when its file can be
        // written. This advice fits only where it can't.
        if (number == Failure::AccessDenied && !Database::isWritable(path))
            notices
                << "以前のバージョンの工事データに書き込むことができないため、変換せずに読み取り専用で開き"
                   "ました。\n\n編集するには、" +
                       JobConversion::adviceForReadOnly();
        if (number == Failure::DiskFull)
            notices << "ディスクの空き容量が足りないため、工事データを読み取り専用で開きました。\n"
                       "空き容量を増やしてから開き直すと、編集できるようになります。";
    }
    // Where the file couldn't be had exclusively, this holds on to the connection until
    // disconnect. A copy of our own needs no such hold.
    if (alone && !isExclusive && !copy) reading.emplace(connection);
    files.setPhotoFolder(photoFolder());
    changes.start(connection);
    // Notes about files can remain from a run that was cut off. An empty transaction is enough,
    // because the outermost begin clears them up; if that fails, the job opens all the same.
    if (!connection.isReadOnly() && FileNotes::anyLeft(photoFolder()))
        attempt([this] {
            begin(); // clears up
            commit();
        });
}

void ProjectDatabase::State::connectCopy(const QString& path) {
    connection.close();
    copy = std::make_unique<QTemporaryDir>();
    const QString copied = copy->filePath(QFileInfo(path).fileName());
    // Empty when the job can't be opened even for reading. Then the file is copied as it is,
    // further down.
    const Database job =
        attemptOr(Database(), [&] { return Database::open(path, Database::Mode::ReadOnly); });
    if (job && JobConversion::isNeeded(job)) {
        NoProgress nobody;
        JobConversion::copyInto(copied, job, nobody, [this](const QString& damage) {
            notices << "データベースが壊れているため、次のデータを読み取れませんでした。\n\n" + damage;
            return true;
        });
    } else {
        Database::copyFile(path, copied);
        // This connection lasts for the one statement, so the copy is closed again before it is
        // opened for reading only.
        upgrade(Database::open(copied));
    }
    connection = Database::open(copied, Database::Mode::ReadOnly);
}

// Also called with nothing open or after a connect that broke off. The connection must be closed
// before the copy goes, as the copy's folder is deleted with it.
void ProjectDatabase::State::disconnect() {
    files.rollbackAll(); // while nobody else can write
    changes.stop();
    reading.reset();
    connection.close(); // undoes an open transaction
    copy.reset();
    folder.clear();
    file.clear();
    notices.clear();
}

// --- closing -----------------------------------------------------------------------------------------------

bool ProjectDatabase::State::countClosing() {
    // Tells whether this closing makes a compaction due. With an AutoCompactValue of 10 and a
    // count of 9, the count becomes 10 and the answer is true. The count isn't set back here, and
    // a failure means not due.
    return attemptOr(false, [&] {
        Transaction transaction(connection);
        DataOptions options = ReadDataOptions(connection); // others may have the job open too
        if (options.AutoCompact == 0) return false;
        ++options.CompactCount;
        WriteDataOptions(connection, options);
        transaction.commit();
        return options.CompactCount >= options.AutoCompactValue;
    });
}

// The main program gets the answer whether compaction is due and finds the job closed. For other
// owners the compaction runs here, and the result is false.
bool ProjectDatabase::CloseProjectDatabase(bool allowCompaction) {
    if (!IsDatabaseOpen()) return false;
    State& state = *m_state;
    while (GetTransactionDepth() > 0)
        if (!CommitTransaction()) break;

    // Kept for the compaction, because disconnect clears it.
    const QString file = state.file;
    const bool isMain = state.owner == Owner::MainProgram;
    // countClosing writes to the job, so it stands last: it is reached only when compaction is
    // allowed, the job can be written and, for other programs, the drive is a fixed one.
    const bool isDue = allowCompaction && !IsReadOnly() &&
                       (isMain || basFileIO::GetDriveKind(file) == basFileIO::Fixed) && state.countClosing();
    state.disconnect();
    if (isMain) return isDue;
    if (isDue) CompactDatabaseFile(file, true);
    return false;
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

static QString below(const QString& folder, const char* place) {
    // Without a job the path stays empty, rather than becoming /PHOTO at the root of the drive.
    return folder.isEmpty() ? folder : Paths::resolve(folder + '/' + place);
}

QString ProjectDatabase::State::photoFolder() const {
    return below(folder, "PHOTO");
}

QString ProjectDatabase::GetPhotoFolder() const {
    return m_state->photoFolder();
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

bool ProjectDatabase::BeginTransaction() {
    if (!IsDatabaseOpen()) return false;
    m_state->begin();
    return true;
}

bool ProjectDatabase::CommitTransaction() {
    if (GetTransactionDepth() == 0) return false;
    m_state->commit();
    return true;
}

bool ProjectDatabase::RollbackTransaction() {
    if (GetTransactionDepth() == 0) return false;
    m_state->rollback();
    return true;
}

int ProjectDatabase::GetTransactionDepth() const {
    return m_state->connection.transactionDepth();
}

void ProjectDatabase::FileAdded(const QString& path) {
    m_state->files.add(path);
}

void ProjectDatabase::TakeFileBack(const QString& path) {
    m_state->files.takeBack(path);
}

void ProjectDatabase::FileNotAdded(const QString& path) {
    m_state->files.forget(path);
}

void ProjectDatabase::ReplaceFile(const QString& path) {
    m_state->files.replace(path);
}

void ProjectDatabase::FileLeaves(const QString& path) {
    m_state->files.leaves(path);
}

void ProjectDatabase::OnCommit(std::function<void()> action) {
    m_state->files.afterCommit(std::move(action));
}

bool ProjectDatabase::IsReplaced() const {
    return m_state->connection.isReplaced();
}

// What tells that a number still means the same photo.
static QHash<int, QString> photoFiles(const Database& job) {
    QHash<int, QString> files;
    for (Query row(job, "SELECT PicInfoID, PicFileName, PicFileOrg FROM tPicInfo"); row.next();)
        files[row.number(0)] = row.text(1) + '/' + row.text(2);
    return files;
}

// Until it is open the old one stays. Where two people took photos in at once, both used the same numbers.
JobChanges::Gone ProjectDatabase::openReplacement() {
    // The new job opens in a State of its own, so the old one can be put back whole if that fails.
    // The callback has to be carried over, as a new State knows none.
    auto old = std::exchange(m_state, std::make_unique<State>(m_state->owner));
    m_state->changes.whenFound = old->changes.whenFound;
    try {
        open(old->file, false);
    } catch (...) {
        m_state = std::move(old);
        throw;
    }
    JobChanges::Gone gone;
    // A drive that was pulled out can't be read.
    attempt([&] {
        gone = old->changes.news().value_or(gone); // what others did to the old one since
        // A photo counts as gone when its number is missing now or stands for another file:
        // P0001.JPG/a.jpg before and P0001.JPG/b.jpg now. A missing number gives an empty text,
        // which can't equal a recorded one, since that has at least its slash.
        const auto before = photoFiles(old->connection), now = photoFiles(m_state->connection);
        for (const auto& [photo, file] : before.asKeyValueRange())
            if (now.value(photo) != file) gone.photos << photo;
    });
    return gone;
}

std::optional<JobChanges::Gone> ProjectDatabase::ChangesOfOthers() {
    if (!IsDatabaseOpen()) return {};
    // Comes before the snapshot, which would otherwise be taken from the file that was replaced.
    if (IsReplaced()) return openReplacement();
    const Snapshot state(m_state->connection); // throws where a record that can't be read would seem empty
    auto gone = m_state->changes.news();
    // Done before the caller hears of the changes, so that it finds the new records.
    if (gone) m_state->readRecords();
    return gone;
}

void ProjectDatabase::ChangesOfOthersSeen() {
    m_state->changes.seen();
}

void ProjectDatabase::WhenOthersWrite(std::function<void()> tell) {
    m_state->changes.whenFound = std::move(tell);
}

void ProjectDatabase::State::begin() {
    const bool isOutermost = connection.transactionDepth() == 0;
    // Thrown before anything has begun, so there is no level to undo. Inner levels don't ask, as
    // the outermost one has.
    if (isOutermost && connection.isReplaced()) {
        if (changes.whenFound) changes.whenFound();
        throw Failure(Failure::DatabaseError,
                      "工事データのドライブが接続し直されたか、ファイルが入れ替わりました。\n"
                      "保存できなかった変更は、もう一度おこなってください。");
    }
    changes.begin();
    if (isOutermost && FileNotes::anyLeft(photoFolder()))
        attempt([this] { FileNotes::clearUp(connection, photoFolder()); });
    files.begin();
}

void ProjectDatabase::State::commit() {
    // The mark is written before the commit and so is saved together with the rows. The files
    // follow after it: if the commit throws, they are untouched and a rollback can still take them
    // back.
    if (const int mark = files.mark()) JobChanges::leaveMark(connection, mark);
    connection.commit();
    try {
        files.commit();
    } catch (...) {
        // Kept as a notice and not thrown, because JobTransaction would then roll back rows that
        // are already saved.
        notices << basErrTrap::CurrentFailure().description(); // what the rows say holds all the same
        if (changes.whenFound) changes.whenFound();
    }
}

void ProjectDatabase::State::rollback() {
    files.rollback(); // while nobody else can write
    changes.rollback();
}

JobTransaction::JobTransaction(ProjectDatabase& job) : m_job(job) {
    m_job.m_state->begin();
}

JobTransaction::~JobTransaction() {
    // Undoes whatever wasn't committed, also when an exception passes through. A failure must not
    // leave a destructor, as that would end the program.
    if (m_open) attempt([&] { m_job.m_state->rollback(); });
}

void JobTransaction::commit() {
    m_job.m_state->commit();
    // Reached only when the commit went through; if it throws, the destructor still rolls back.
    m_open = false;
}
