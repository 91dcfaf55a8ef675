#include "JobCompaction.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "DatabaseRescue.h"
#include "Failure.h"
#include "JobSchema.h"
#include "JobSettings.h"
#include "Paths.h"
#include "basFileIO.h"
#include "mdlLXConvKojiDB.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>

#include <algorithm>
#include <cerrno>

// Older programs left such files behind when they were interrupted: they stay as they are.
static QString freeName(const QDir& folder) {
    for (int number = 1;; ++number) {
        const QString path = folder.filePath(QString("~lx%1.bak").arg(number));
        if (const QFileInfo info(path); !info.exists() && !info.isSymLink()) return path;
    }
}

static QDir backupFolder(const QString& file) {
    QDir folder = QFileInfo(file).dir();
    Paths::requireInside(folder.path(), folder.filePath("bak"));
    if (!basFileIO::CreateFolderPath(folder.filePath("bak")) || !folder.cd("bak"))
        throw Failure::fromErrno(EACCES, folder.path());
    return folder;
}

static QString datedName() {
    return QDateTime::currentDateTime().toString("'lx'yyyyMMddHHmm'.lxb'");
}

// The dated backups, the oldest first. Those from a time when the computer's clock was ahead count as the
// oldest.
static QStringList datedBackups(const QDir& folder) {
    QStringList backups = folder.entryList({"lx????????????.lxb"}, QDir::Files, QDir::Name);
    std::ranges::stable_partition(backups, [now = datedName()](const QString& name) { return name > now; });
    return backups;
}

// The newest one; empty when there is none.
static QString newestBackup(const QString& file) {
    const QDir folder(QFileInfo(file).path() + "/bak");
    const QStringList backups = datedBackups(folder);
    return backups.isEmpty() ? QString() : folder.filePath(backups.last());
}

// True when no row is missing.
static bool rescue(const DatabaseFile& damaged, const QString& file, const QString& copy) {
    try {
        const bool isWhole = RescueDatabase(damaged, copy);
        const Database rescued = Database::open(copy);
        if (rescued.tables().isEmpty()) throw Failure(Failure::DatabaseDamaged);
        // A job that has lost tables would count as an old one.
        if (!isWhole && mdlLXConvKojiDB::GetDataVersion(rescued) <= 4) JobSchema::complete(rescued);
        return isWhole;
    } catch (const Failure& failure) {
        if (failure.number() != Failure::DatabaseDamaged) throw;
    }
    QString text = "データベースから読み取れるデータがないため、修復できませんでした。\n" + file;
    if (const QString backup = newestBackup(file); !backup.isEmpty())
        text += "\n\n次のバックアップが残っています。\n" + backup;
    text += "\n\n「バックアップ」で作成したデータがあるときは、復元することができます。";
    throw Failure(Failure::DatabaseDamaged, text);
}

// What can't be read any more may still be of use to somebody.
static QString keepDamaged(const DatabaseFile& damaged, const QString& file) {
    const QString kept =
        backupFolder(file).filePath(QDateTime::currentDateTime().toString("'damaged'yyyyMMddHHmmss'.lxg'"));
    damaged.copyTo(kept);
    return kept;
}

static QString compact(const QString& path, bool resetCounter, bool repair) {
    Paths::requireInside(QFileInfo(path).path(), path);
    const QString file = QFileInfo(path).canonicalFilePath();
    const QFileInfo info(file);
    if (basFileIO::GetFreeDiskSpace(info.path()) <= info.size()) throw Failure::fromErrno(ENOSPC, {});

    const QString copy = freeName(info.dir());
    const auto cleanUp = qScopeGuard([&] { QFile::remove(copy); });
    const auto replace = [&](auto& job) {
        if (resetCounter) ResetCompactCounter(copy);
        job.replaceBy(copy);
    };
    // Either way nobody can open the job, nor commit anything, until the copy has its name.
    try {
        const Database job = Database::open(file, Database::Mode::Exclusive);
        job.compactInto(copy);
        replace(job);
        return {};
    } catch (const Failure& failure) {
        if (!repair || failure.number() != Failure::DatabaseDamaged) throw;
    }
    DatabaseFile damaged(file, true, true);
    const QString kept = rescue(damaged, file, copy) ? QString() : keepDamaged(damaged, file);
    replace(damaged);
    return kept;
}

bool CompactDatabaseFile(const QString& file, bool resetCounter) {
    return attempt([&] { compact(file, resetCounter, false); });
}

QString RepairDatabaseFile(const QString& file) {
    return compact(file, true, true);
}

bool ResetCompactCounter(const QString& file) {
    return attemptOr(false, [&] {
        const Database database = Database::open(file);
        DataOptions options = ReadDataOptions(database);
        options.CompactCount = 0;
        const QDateTime now = QDateTime::currentDateTime(); // as a number of days
        options.CompactDate = double(QDate(1899, 12, 30).daysTo(now.date())) +
                              double(QTime(0, 0).secsTo(now.time())) / 86400;
        return WriteDataOptions(database, options);
    });
}

void KeepDatedBackup(const QString& file) {
    const QString name = datedName();
    attempt([&] {
        QDir folder = backupFolder(file);
        Paths::requireInside(folder.path(), folder.filePath(name));
        Database::copyFile(file, folder.filePath(name));
        const QStringList backups = datedBackups(folder);
        if (backups.size() > 3) folder.remove(backups.first());
    });
}
