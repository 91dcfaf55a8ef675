#include "BackupSet.h"

#include "ChangedFiles.h"
#include "DatabaseFile.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileCopies.h"
#include "JobSummary.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "basFileIO.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>

#include <cerrno>
#include <cstdio>

using namespace BackupSet;

// The files of a folder, then those of the folders in it.
static void add(Files& files, const QString& root, const QString& folder) {
    const QString place = folder.isEmpty() ? root : root + u'/' + folder;
    if (!folder.isEmpty() && !Paths::linkOutOf(root, place).isEmpty()) return;
    const QString before = folder.isEmpty() ? folder : folder + u'/';
    const auto entries = QDir(place).entryInfoList(
        QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot, QDir::Name);
    for (const QFileInfo& entry : entries) {
        const QString name = entry.fileName();
        const bool isLeftOut = !entry.isFile() ||
                               name.compare(BackupLog::fileName, Qt::CaseInsensitive) == 0 ||
                               name.endsWith(u"-journal"); // undone in the copy of its database
        if (isLeftOut || (entry.isSymLink() && !Paths::linkOutOf(root, entry.filePath()).isEmpty())) continue;
        files << File{before + name, entry.size()};
    }
    for (const QFileInfo& entry : entries)
        if (entry.isDir() && !entry.isSymLink() && !entry.fileName().startsWith(u'.'))
            add(files, root, before + entry.fileName());
}

Files BackupSet::filesBelow(const QString& folder) {
    Files files;
    add(files, folder, {});
    return files;
}

Files BackupSet::filesOf(const QString& jobFile, Content content) {
    const QFileInfo database(jobFile);
    const QString job = database.path();
    if (content == Content::WholeFolder) return filesBelow(job);
    Files files{{database.fileName(), database.size()}};
    QStringList parts{"PIC", "DRA", "FIG"};
    if (content == Content::DataWithThumbnails)
        parts << "PICM"
              << "PICS";
    const QString photos = QFileInfo(Paths::resolve(job + "/PHOTO")).fileName();
    for (const QString& part : parts) {
        const QString folder = QFileInfo(Paths::resolve(job + u'/' + photos + u'/' + part)).fileName();
        add(files, job, photos + u'/' + folder);
    }
    add(files, job, QFileInfo(Paths::resolve(job + "/style")).fileName()); // its labels
    return files;
}

bool BackupSet::isDatabase(const QString& name) {
    return allJobFileNames.contains(name, Qt::CaseInsensitive);
}

QStringList BackupSet::missingFrom(const Files& files, const QString& jobFile) {
    auto missing =
        attemptOr(QSet<QString>(), [&] { return NamedFiles::of(jobFile); }); // of older versions: none
    for (const File& file : files)
        missing.remove(file.name.toLower());
    QStringList names = missing.values();
    names.sort();
    return names;
}

qint64 BackupSet::spaceOf(const Files& files) {
    constexpr qint64 cluster = 4096;
    qint64 space = 0;
    for (const File& file : files)
        space += basFileIO::RoundUpToUnit(file.size, cluster);
    return space;
}

QStringList BackupSet::placesIn(const QString& saveFolder) {
    QStringList places{saveFolder};
    static const QRegularExpression ofSets("^DISK\\d+$", QRegularExpression::CaseInsensitiveOption);
    for (const QString& medium : QDir(saveFolder).entryList({"DISK*"}, QDir::Dirs))
        if (medium.contains(ofSets)) places << saveFolder + u'/' + medium;
    return places;
}

QStringList BackupSet::placesFor(const QString& saveFolder, qsizetype media, bool isDivided) {
    if (!isDivided) return {saveFolder};
    QStringList places;
    for (qsizetype medium = 1; medium <= media; ++medium)
        places << QString("%1/DISK%2").arg(saveFolder).arg(medium);
    return places;
}

qint64 BackupSet::spaceOfOld(const Files& files, const QString& job, const QString& place) {
    QHash<QString, qint64> sizes;
    for (const File& file : files)
        sizes[file.name] = file.size;
    Files old = filesBelow(place + u'/' + job);
    old.removeIf(
        [&](const File& file) { return isDatabase(file.name) || sizes.value(file.name, -1) != file.size; });
    return spaceOf(old);
}

QList<Files> BackupSet::divided(const Files& files, qint64 capacity) {
    QList<Files> media{{}};
    qint64 used = 0;
    for (const File& file : files) {
        used += file.size;
        if (used > capacity && !media.last().isEmpty()) {
            media << Files();
            used = file.size;
        }
        media.last() << file;
    }
    return media;
}

// --- a new set -------------------------------------------------------------------------------------------

// A file that is to replace one of the old set waits beside it, under its name with this.
static const QString waiting = QStringLiteral(".~new");

// Everything is on the drive already, which needn't be waited for with each file.
static void putInPlace(const QString& target) {
    const QString made = target + waiting;
    if (!QFileInfo::exists(made)) return; // couldn't be copied
    FileAccess::copy(target, made);
    if (std::rename(QFile::encodeName(made), QFile::encodeName(target)) != 0)
        throw Failure::fromErrno(errno, target);
}

// Else a medium outgrows its disc when the next backup divides the job in another way. A photo that the job
// has lost stays: this may be the last copy.
static void removeLeftovers(const QList<Files>& media, const QStringList& places, const QString& job,
                            const QString& jobFile) {
    QSet<QString> all;
    for (qsizetype medium = 0; medium < places.size(); ++medium)
        for (const File& file : media[medium])
            if (QFileInfo::exists(places[medium] + u'/' + job + u'/' + file.name)) // could be copied
                all << file.name.toLower();
    const QSet<QString> named = NamedFiles::of(jobFile);
    for (qsizetype medium = 0; medium < places.size(); ++medium) {
        QSet<QString> listed;
        for (const File& file : media[medium])
            listed << file.name.toLower();
        const QString folder = places[medium] + u'/' + job;
        for (const File& file : BackupSet::filesBelow(folder)) {
            const QString name = file.name.toLower();
            const bool isOld = all.contains(name) || (name.startsWith(u"photo/") && !named.contains(name));
            if (isOld && !listed.contains(name)) QFile::remove(folder + u'/' + file.name);
        }
    }
}

QStringList BackupSet::write(const QString& jobFolder, const QList<Files>& media, bool isDivided,
                             const QString& saveFolder, BackupLog log, Progress& progress) {
    const QString job = QFileInfo(jobFolder).fileName();
    const QStringList places = placesFor(saveFolder, media.size(), isDivided);
    using Copies = QList<FileCopies::File>;
    Copies photos, databases;
    QStringList renewed, faults;
    const auto clearUp = qScopeGuard([&] {
        for (const QString& file : std::as_const(renewed))
            QFile::remove(file + waiting);
    });
    for (qsizetype medium = 0; medium < media.size(); ++medium)
        for (const File& file : media[medium]) {
            if (!progress.step(0, {}, QFileInfo(file.name).fileName())) return faults;
            FileCopies::File copy{jobFolder + u'/' + file.name,
                                  places[medium] + u'/' + job + u'/' + file.name};
            const bool isPhoto = !isDatabase(file.name);
            if (!isPhoto) DatabaseFile::settle(copy.to);
            if (!isPhoto || (QFileInfo::exists(copy.to) && ChangedFiles::isChanged(copy.from, copy.to))) {
                renewed << copy.to;
                copy.to += waiting;
            }
            (isPhoto ? photos : databases) << copy;
        }

    const auto copy = [&](const Copies& files, double begin, double end) {
        // A disc that was pulled out leaves its place to the disk below.
        if (!QFileInfo(saveFolder).isDir())
            throw Failure(Failure::PathNotFound, "保存先のフォルダが見つかりません。\n" + saveFolder);
        PartProgress share(progress, begin, end);
        for (const FileCopies::Fault& fault : FileCopies::copy(files, share))
            faults << QString("ファイル名 '%1' のコピーに失敗しました。%2")
                          .arg(job + u'/' + QDir(jobFolder).relativeFilePath(files[fault.file].from),
                               fault.reason);
        return share.step(1, {}, {});
    };
    if (!copy(photos, 0, 0.95)) return faults;
    const qsizetype before = faults.size();
    if (!copy(databases, 0.95, 1) || faults.size() > before) return faults;

    // Only in these moments no set is whole. A drive may write in another order, and be pulled out.
    QStringList old = placesIn(saveFolder);
    old.removeIf([&](const QString& place) {
        return !whyLogMustStay(place, job).isEmpty() ||
               !QFile::remove(Paths::resolve(place + u'/' + BackupLog::fileName));
    });
    Paths::flushDrive(saveFolder);
    for (const QString& file : std::as_const(renewed))
        putInPlace(file);
    Paths::flushDrive(saveFolder);
    log.folder = job;
    log.media = int(media.size());
    log.setNow();
    for (log.medium = 1; log.medium <= log.media; ++log.medium) {
        log.files.clear();
        for (const File& file : media[log.medium - 1])
            log.files << job + u'/' + file.name;
        basFileIO::CreateFolderPath(places[log.medium - 1]);
        log.write(places[log.medium - 1]);
    }
    old.removeIf([&](const QString& place) { return places.contains(place, Qt::CaseInsensitive); });
    if (!databases.isEmpty())
        attempt([&] {
            removeLeftovers(media + QList<Files>(old.size()), places + old, job, databases.first().from);
        });
    return faults;
}
