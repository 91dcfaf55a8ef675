/*
 * Rebuilds a job from a backup set in a work folder beside the jobs and swaps it with the one that
 * stands there only after both have been judged. run() goes through the media in order: find()
 * supplies each one, gather() copies from it and puts gaps in m_missing, putInPlace() does the
 * swap and removeOld() deals with the former job. m_source carries the folder of the medium read
 * last into the search for the next. The work folder belongs to run(), so what was gathered is
 * cleared whichever way run() ends.
 */
#include "JobRestore.h"

#include "BackupSet.h"
#include "Database.h"
#include "DiscPrompts.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileCopies.h"
#include "FileExchange.h"
#include "Images.h"
#include "JobId.h"
#include "JobPapers.h"
#include "JobParts.h"
#include "JobSummary.h"
#include "Paths.h"
#include "Progress.h"
#include "SaveFolder.h"
#include "Soundness.h"
#include "basFileIO.h"
#include "basShell.h"

#include <QDate>
#include <QDir>
#include <QFileInfo>
#include <QLockFile>
#include <QSet>

#include <cstdio>
#include <fcntl.h>
#include <memory>

// A job's own parts; whatever else lay in its folder isn't restored.
static bool isOfJob(const QString& name) {
    // Names are relative to the job's folder, so only a photo folder at its top counts here.
    return name.startsWith(u"photo/", Qt::CaseInsensitive) || BackupSet::isDatabase(name) ||
           JobPapers::isPaper(name);
}

// mediumIn() reads m_isRenewed, so that member has to stay declared before m_first: members are
// set up in the order of their declaration, not of this list.
JobRestore::JobRestore(const QString& firstLog, const QString& dataFolder)
    : m_dataFolder(dataFolder),
      m_isRenewed(FileExchange::isComplete(QFileInfo(firstLog).path())),
      m_first(mediumIn(QFileInfo(firstLog).path())) {}

// The log's name of the job only chooses among the folders of the disc: it can't lead anywhere else.
std::optional<JobRestore::Medium> JobRestore::mediumIn(const QString& folder) const {
    // The place of the renewed files goes to the front, because the order decides twice: the first
    // readable log wins here, and gather() takes a file from the first job folder that has it.
    QStringList places{folder};
    if (m_isRenewed) places.prepend(FileExchange::placeOf(folder));
    std::optional<BackupLog> log;
    for (const QString& place : places)
        if (!log) attempt([&] { log = BackupLog::read(Paths::resolve(place + u'/' + BackupLog::fileName)); });
    if (!log) return {};
    Medium medium{folder, {}, *log};
    // Every match is kept, as a set being renewed may have the job in both places. The comparison
    // ignores case, but the stored path keeps the spelling found on the disc. A medium whose log
    // names a folder that isn't there still comes back, with no jobs.
    for (const QString& place : places)
        for (const QString& name : QDir(place).entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot))
            if (asInLog(name) == log->folder.toLower()) medium.jobs << place + u'/' + name;
    return medium;
}

QString JobRestore::jobName() const {
    return m_first && !m_first->jobs.isEmpty() ? QFileInfo(m_first->jobs.first()).fileName() : QString();
}

QString JobRestore::oldJob() const {
    // Without this check an empty name would give the data folder itself, which exists and would
    // pass for the old job.
    if (jobName().isEmpty()) return {};
    const QString place = Paths::resolve(m_dataFolder + u'/' + jobName());
    return QFileInfo::exists(place) ? place : QString();
}

// --- the media -------------------------------------------------------------------------------------------

// The logs of a set differ only in their numbers, times and files.
bool JobRestore::isNext(const Medium& medium, int number) const {
    // Takes the first log, puts in the four fields that may differ and compares the whole, so
    // whatever else the comparison covers has to agree. The number is the one asked for, not the
    // medium's own: disc 3 fails when 2 is wanted. m_first must be set.
    BackupLog first = m_first->log;
    first.medium = number;
    first.date = medium.log.date;
    first.time = medium.log.time;
    first.files = medium.log.files;
    return medium.log == first;
}

// The next folder of a set on a hard disk, else the next disc. Nothing when the user gives up.
std::optional<JobRestore::Medium> JobRestore::find(int number, DiscPrompts& prompts) {
    if (number == 1) return m_first;
    // With m_source at /x/DISK1 and number 2 this looks at /x/DISK2. It is tried without asking,
    // so a set on a hard disk needs no prompt.
    const QString beside = QFileInfo(m_source).path() + QString("/DISK%1").arg(number);
    if (const auto medium = mediumIn(Paths::resolve(beside)); medium && isNext(*medium, number))
        return medium;
    const QString question = QString("'%1 枚目' のディスクを挿入し [続行] をクリックしてください。\n"
                                     "バックアップデータの読み込み元が異なる場合は場所を指定してください。")
                                 .arg(number);
    QString folder = m_source;
    // Asks until a medium passes isNext() or the user gives up. The folder isn't reset between
    // rounds, so the next prompt starts from where the last one ended.
    while (prompts.insertDisc(question, DiscPrompts::Use::Read, folder)) {
        if (const auto medium = mediumIn(folder); medium && isNext(*medium, number)) return medium;
        prompts.refuseDisc(QString("挿入されているディスクのメディア番号、またはデータが正しくありません。 \n"
                                   "%1枚目のディスクを挿入するか、データのある場所を選択してください。")
                               .arg(number));
    }
    return {};
}

// Works in passes: choose the files, compare them with the log, copy them, then look at the copied
// photos. Gaps don't stop it; they are collected so that run() can decide with all media read and
// the user gets the full list.
void JobRestore::gather(const Medium& medium, const QString& work, Progress& progress) {
    const QString old = oldJob();
    QSet<QString> listed;
    // Log entries begin with the job's folder, which is cut off: "KOJI/Photo/P1.JPG" becomes
    // "photo/p1.jpg", the form in which the names on the disc are compared. A log that lists no
    // files leaves the set empty, and then the filter below lets everything through.
    for (const QString& file : medium.log.files)
        listed << file.section(u'/', 1).toLower();
    QList<FileCopies::File> copies;
    QSet<QString> found;
    bool hasMore = false;
    for (const QString& source : medium.jobs) {
        for (const BackupSet::File& file : BackupSet::filesBelow(source)) {
            const QString name = asInLog(file.name);
            // What an earlier backup left there may be older than the same file on another medium.
            if (found.contains(name) || (!listed.isEmpty() && !listed.contains(name))) continue;
            if (!isOfJob(file.name)) {
                hasMore = true;
                continue;
            }
            found << name;
            copies << FileCopies::File{source + u'/' + file.name, work + u'/' + file.name};
            const bool isEmpty =
                file.size == 0 && !BackupSet::isDatabase(file.name); // that is looked at later
            // An empty file is copied all the same, but counts as lacking unless the standing job
            // has nothing better. size() is 0 for a file that doesn't exist, so one that is empty
            // or absent there is no loss.
            if (isEmpty && (old.isEmpty() || QFileInfo(Paths::resolve(old + u'/' + file.name)).size() > 0))
                lacks(medium, file.name, "ファイルが空です。");
        }
    }
    // The opposite check: what the log promises but no folder of this medium held. Entries that
    // aren't parts of a job are passed over, since they wouldn't have been copied anyway.
    for (const QString& file : medium.log.files) {
        const QString name = file.section(u'/', 1);
        if (isOfJob(name) && !found.contains(name.toLower())) lacks(medium, name);
    }
    // A fault names its file by the index in copies, so the list must not be changed or sorted
    // between building it and this loop.
    for (const FileCopies::Fault& fault : FileCopies::copy(copies, progress))
        lacks(medium, QDir(work).relativeFilePath(copies[fault.file].to), fault.reason);
    // A photo that is cut off counts as lacking only when the standing job has a whole one; if
    // both are cut off, restoring loses nothing. Photos that didn't reach the work folder are
    // skipped here.
    for (const FileCopies::File& file : std::as_const(copies)) {
        const QString name = QDir(work).relativeFilePath(file.to);
        const bool isPhoto = name.endsWith(u".jpg", Qt::CaseInsensitive) && QFileInfo::exists(file.to);
        if (isPhoto && !old.isEmpty() && !Images::isWholeJpeg(file.to) &&
            Images::isWholeJpeg(Paths::resolve(old + u'/' + name)))
            lacks(medium, name, "写真が途中で切れています。");
    }
    if (hasMore)
        m_notes << "バックアップには、写真の管理に使用しないファイルも含まれています。必要な場合は、次の"
                   "フォルダからコピーしてください。\n" +
                       medium.folder + u'/' + jobName();
}

void JobRestore::lacks(const Medium& medium, const QString& file, const QString& reason) {
    // A log with the number 0 is shown as disc 1. The last three texts go in with a single arg()
    // call, so that a "%4" within a file name isn't taken for a placeholder.
    m_missing << QString("%1枚目： %2/%3%4")
                     .arg(std::max(1, medium.log.medium))
                     .arg(medium.log.folder, file, reason.isEmpty() ? reason : " (" + reason + ')');
}

// --- the exchange ----------------------------------------------------------------------------------------

// Where the job is gathered, on the drive where it is to stand. The lock tells a run from what is left of one
// that was killed, which goes.
class WorkFolder {
public:
    explicit WorkFolder(const QString& place) {
        // Tries LXBackUp, LXBackUp1, LXBackUp2 and so on, until a folder is new or is left over
        // from a run that no longer holds its lock.
        for (int number = 0;; ++number) {
            m_path = place + "/LXBackUp" + (number > 0 ? QString::number(number) : QString());
            // mkdir() also fails when the folder exists already; only when nothing is there
            // afterwards is it a real error.
            const bool isNew = QDir().mkdir(m_path);
            if (!isNew && !QFileInfo::exists(m_path))
                throw Failure(Failure::DeviceError, "作業フォルダを作成できませんでした。\n" + m_path);
            if (isNew) FileAccess::shareNew(m_path); // the job hands it on
            const QString lock = m_path + "/restore.lock";
            if (!isNew && !QFileInfo::exists(lock)) continue; // the user's own
            m_lock = std::make_unique<QLockFile>(lock);
            // With 0 a lock never expires by its age, so a restore that takes hours isn't taken
            // for a dead one. QLockFile still sees when the process that held it is gone.
            m_lock->setStaleLockTime(0);
            if (m_lock->tryLock(0)) {
                FileAccess::shareNew(lock); // colleagues may have to clear up here
                if (!isNew) Paths::removeFolder(job());
                return;
            }
            // Going on to the next number would leave one new folder after another on a drive
            // where locking doesn't work.
            if (isNew) throw Failure(Failure::DeviceError, "作業フォルダを使用できません。\n" + m_path);
        }
    }
    ~WorkFolder() {
        // The lock lets go of its file before the folder is deleted. After a restore that
        // succeeded, job() has already been renamed away and only the shell is left.
        m_lock.reset();
        QDir(m_path).removeRecursively();
    }
    WorkFolder(const WorkFolder&) = delete;
    WorkFolder& operator=(const WorkFolder&) = delete;

    QString job() const { return m_path + "/job"; }

private:
    QString m_path;
    std::unique_ptr<QLockFile> m_lock;
};

// Moves within one drive only, and fails rather than copying. That is why the work folder is made
// in the data folder.
static void rename(const QString& from, const QString& to) {
    if (std::rename(QFile::encodeName(from), QFile::encodeName(to)) != 0)
        throw Failure::fromErrno(errno, from);
}

// In one step, where the drive can do it: whenever the program is killed, both are there.
static bool exchange(const QString& a, const QString& b) {
    // Both paths must exist. A file system that doesn't know the exchange makes this return false
    // with both folders untouched.
    return renameat2(AT_FDCWD, QFile::encodeName(a), AT_FDCWD, QFile::encodeName(b), RENAME_EXCHANGE) == 0;
}

QString JobRestore::putInPlace(const QString& work) {
    const QString old = oldJob();
    if (old.isEmpty()) {
        const QString place = m_dataFolder + u'/' + jobName();
        rename(work, place);
        return place;
    }
    const QString aside = SaveFolder::freeName(
        m_dataFolder, QFileInfo(old).fileName() + "-バックアップ" + QDate::currentDate().toString("yyyyMMdd"),
        "-");
    // The new job leaves the work folder before the exchange. Swapped directly, the old job would
    // end up in the work folder, which is deleted at the end of run(). After the exchange, aside
    // holds the old job.
    rename(work, aside);
    if (!exchange(aside, old)) {
        // The way without an exchange: the new job steps back to free the name aside, the old one
        // moves there, and the new one takes its place. If the last move fails, the old job
        // returns to its name before the failure goes on.
        rename(aside, work);
        rename(old, aside);
        try {
            rename(work, old);
        } catch (...) {
            rename(aside, old);
            throw;
        }
    }
    removeOld(aside);
    return old;
}

// The job that stood there goes where the user can still get it. Files of his own stay.
void JobRestore::removeOld(const QString& folder) {
    const bool hasBin =
        basFileIO::GetDriveKind(folder) == basFileIO::Fixed && !basShell::LacksRecycleBin(folder);
    // Only the parts that belong to the database found here go to the bin. Without a bin nothing
    // is deleted, and the folder stays whole under its new name.
    const QString database = BringBackJob(folder);
    const QStringList parts = database.isEmpty() ? QStringList() : JobParts::of(database);
    if (hasBin && !parts.isEmpty()) basShell::ShellDeleteFiles(parts);
    if (QFileInfo::exists(folder))
        m_notes << (hasBin && !parts.isEmpty()
                        ? "以前のフォルダにあったその他のファイルは、次のフォルダに残してあります。\n"
                        : "ごみ箱を使用できないため、以前のデータを次のフォルダに残してあります。\n") +
                       folder;
}

// Different jobs in folders of the same name. Those of earlier versions may have no ids.
static bool areOthers(const QString& job, const QString& other) {
    const auto idOf = [](const QString& file) {
        // A database that can't be opened counts as having no id. Jobs are called different only
        // when both ids are known, so in doubt run() still carries the papers over.
        return attemptOr(QByteArray(),
                         [&] { return JobId::of(Database::open(file, Database::Mode::ReadOnly)); });
    };
    const QByteArray id = idOf(job), otherId = idOf(other);
    return !id.isEmpty() && !otherId.isEmpty() && id != otherId;
}

// --- the whole way ---------------------------------------------------------------------------------------

JobRestore::Result JobRestore::run(DiscPrompts& prompts, Progress& progress) {
    if (m_first) { // a backup that was renewed since it was chosen has other files
        // Has to be set anew before mediumIn(), which chooses its places by it.
        m_isRenewed = FileExchange::isComplete(m_first->folder);
        m_first = mediumIn(m_first->folder);
    }
    if (!m_first) throw Failure(Failure::FileNotFound, "復元するデータが確認できませんでした。");
    if (!basFileIO::CreateFolderPath(m_dataFolder)) throw Failure::fromErrno(EACCES, m_dataFolder);
    const WorkFolder place(m_dataFolder);
    const QString work = place.job();

    const int media = std::max(1, m_first->log.media);
    bool isOfOneTime = true;
    for (int number = 1; number <= media; ++number) {
        // Each medium gets an equal share of the progress: the second of three runs from 1/3 to
        // 2/3.
        PartProgress part(progress, double(number - 1) / media, double(number) / media);
        if (!part.step(0,
                       media == 1 ? "バックアップデータから工事データを復元しています・・・"
                                  : QString("バックアップデータから工事データを復元しています"
                                            "( %1枚目 / %2枚中 )・・・")
                                        .arg(number)
                                        .arg(media),
                       {}))
            return {};
        const auto medium = find(number, prompts);
        if (!medium) return {};
        // find() looks for the next medium beside this one and offers this folder in its prompt.
        m_source = medium->folder;
        isOfOneTime &= medium->log.when() == m_first->log.when();
        gather(*medium, work, part);
        if (!part.step(1, {}, {})) return {};
    }
    const QString database = BringBackJob(work), old = oldJob();
    // Without a database nothing can be restored, so the list must not stay empty and leave the
    // user without a reason.
    if (m_missing.isEmpty() && database.isEmpty()) m_missing << m_first->log.folder + "/Photo.lxg";
    // Where no job stands, the lowest grade is used, so that nothing found can be worse. This
    // relies on Soundness being ordered from worst to best.
    const Soundness found = SoundnessOf(database),
                    present = old.isEmpty() ? Soundness::Unreadable : SoundnessOf(BringBackJob(old));
    if (!database.isEmpty() && found != Soundness::Sound)
        m_missing.prepend(m_first->log.folder + u'/' + QFileInfo(database).fileName() +
                          " (データベースが壊れています。)");
    bool isWorse = !m_missing.isEmpty();
    // When the logs tell different times, a disc may be of another backup of this job. What the job had lost
    // before is no reason to refuse.
    if (m_missing.isEmpty())
        for (const QString& file : BackupSet::missingFrom(BackupSet::filesBelow(work), database)) {
            m_missing << jobName() + u'/' + file;
            // If the database names photo/a.jpg and the gathered job lacks it, that is only
            // reported while all logs tell one time. If the times differ and the old job has the
            // file, it speaks against the swap.
            isWorse |= !isOfOneTime && !old.isEmpty() && QFileInfo::exists(Paths::resolve(old + u'/' + file));
        }
    // A sound job gives way only to a backup with nothing against it. One that is damaged itself
    // gives way to any that is at least as good, even if files are missing.
    const bool mustStay = present == Soundness::Sound ? isWorse : found < present;
    if (database.isEmpty() || mustStay) return {false, {}, m_missing};
    // Backups of earlier versions have no sheets.
    if (!old.isEmpty() && !areOthers(database, BringBackJob(old)))
        for (const QString& paper : JobPapers::copy(old, work))
            m_notes << QString("ファイル '%1' を以前のデータからコピーできませんでした。").arg(paper);
    // The papers had to be copied before this: from here on the path in old leads to the new job,
    // and work is gone.
    const QString folder = putInPlace(work);
    if (found == Soundness::Damaged)
        m_notes << "データベースは、[ツール] メニューの [データの最適化/修復] で修復できます。"
                   "読み取ることのできるデータは、すべて残ります。";
    return {true, m_notes, m_missing, folder};
}
