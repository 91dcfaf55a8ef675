/*
 * Replaces a job's database by a compacted copy, and keeps dated backups beside it. The copy is
 * written next to the original, given its permissions, forced to disk and only then renamed over
 * it, so a failure before the renaming leaves the original in place. A damaged database is rescued
 * into the copy instead, if the caller wants errors reported.
 */
#include "JobCompaction.h"

#include "Database.h"
#include "Failure.h"
#include "FileHandle.h"
#include "JobRecords.h"
#include "Messages.h"
#include "Paths.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <cerrno>
#include <cstdio>

// Older programs left such files behind when they were interrupted: they stay as they are.
static QString freeName(const QDir& folder) {
    for (int number = 1;; ++number) {
        const QString path = folder.filePath(QString("~lx%1.bak").arg(number));
        if (!QFileInfo::exists(path)) return path;
    }
}

static void saveOnDisk(const QString& path) {
    // Without this a power cut after the renaming could leave the job's name on a file whose
    // contents never reached the disk.
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDWR);
    if (!file || fsync(file.get()) != 0) throw Failure::fromErrno(errno, path);
}

// What can't be read any more may still be of use to somebody: the damaged file is kept.
static void rescue(const Database& job, const QString& file, const QString& copy) {
    if (job.rescueInto(copy)) return;
    QDir folder = QFileInfo(file).dir();
    folder.mkpath("bak");
    const QString kept =
        folder.filePath(QDateTime::currentDateTime().toString("'bak/damaged'yyyyMMddHHmmss'.lxg'"));
    Paths::copyFile(file, kept);
    Messages::warn(nullptr, "データベースが壊れていたため、読み取ることのできたデータだけで修復しました。\n"
                            "修復前のデータベースは次のファイルに残してあります。\n" +
                                kept);
}

static void compact(const QString& file, bool resetCounter, bool repair) {
    const QFileInfo info(file);
    // Original and copy exist side by side until the renaming, so there must be more free space
    // than the present file takes.
    if (basFileIO::GetFreeDiskSpace(info.path()) <= info.size()) throw Failure(Failure::DiskFull);

    // Nobody can open the job, nor commit anything, until the copy has its name.
    Database job = Database::open(file, Database::Mode::Exclusive);
    // In the same folder, hence on the same file system, where rename() can replace the original
    // in one step.
    const QString copy = freeName(info.dir());
    try {
        try {
            job.compactInto(copy);
        } catch (const Failure& failure) {
            if (!repair || failure.number() != Failure::DatabaseDamaged) throw;
            rescue(job, file, copy);
        }
        // Done on the copy, so the new count appears together with the new file. Its result is
        // ignored: a counter that can't be reset doesn't stop the compacting.
        if (resetCounter) ResetCompactCounter(copy);
        QFile::setPermissions(copy, info.permissions());
        saveOnDisk(copy);
        if (std::rename(QFile::encodeName(copy), QFile::encodeName(file)) != 0)
            throw Failure::fromErrno(errno, file);
    } catch (...) {
        QFile::remove(copy);
        throw;
    }
}

bool CompactDatabaseFile(const QString& file, bool resetCounter, bool reportErrors) {
    try {
        // The canonical path makes the renaming replace the file itself and not a link to it. A
        // silent call also does without the rescue, which may show a message.
        compact(QFileInfo(file).canonicalFilePath(), resetCounter, reportErrors);
        return true;
    } catch (...) {
        if (reportErrors) basErrTrap::ShowErrorMessage();
        return false;
    }
}

bool ResetCompactCounter(const QString& file) {
    return attemptOr(false, [&] {
        const Database database = Database::open(file);
        DataOptions options = ReadDataOptions(database);
        options.CompactCount = 0;
        // Days are counted from this start, with the time as a fraction: noon on 1 January 1900 is
        // 2.5. Both times are labelled UTC so that no zone offset enters the difference.
        const QDateTime start(QDate(1899, 12, 30), QTime(0, 0), Qt::UTC);
        QDateTime now = QDateTime::currentDateTime();
        now.setTimeSpec(Qt::UTC); // the local time, as a number of days
        options.CompactDate = double(start.secsTo(now)) / 86400;
        return WriteDataOptions(database, options);
    });
}

void KeepDatedBackup(const QString& file) {
    QDir folder = QFileInfo(file).dir();
    if (!folder.mkpath("bak") || !folder.cd("bak")) return;
    const QString name = QDateTime::currentDateTime().toString("'lx'yyyyMMddHHmm'.lxb'");
    if (!attempt([&] { Database::copyFile(file, folder.filePath(name)); })) return;
    // The twelve places match the digits of the date and time, year first, so sorting by name puts
    // the oldest backup first.
    const QStringList backups = folder.entryList({"lx????????????.lxb"}, QDir::Files, QDir::Name);
    if (backups.size() > 3) folder.remove(backups.first());
}
