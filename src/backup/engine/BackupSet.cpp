#include "BackupSet.h"

#include "ChangedFiles.h"
#include "Database.h"
#include "DatabaseNames.h"
#include "Failure.h"
#include "FileCopies.h"
#include "FileExchange.h"
#include "JobLinks.h"
#include "JobPapers.h"
#include "JobSummary.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "Soundness.h"
#include "basFileIO.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>

#include <algorithm>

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
                               DatabaseNames::staysBehind(name);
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
    if (content == Content::WholeFolder) {
        Files all = filesBelow(job);
        std::ranges::stable_partition(all, [](const File& file) { return isDatabase(file.name); });
        return all;
    }
    Files files{{database.fileName(), database.size()}};
    QStringList parts;
    for (const NamedFiles::Kind& kind : NamedFiles::kinds)
        parts << kind.folder;
    if (content == Content::DataWithThumbnails)
        parts << "PICM"
              << "PICS";
    const QString photos = QFileInfo(Paths::resolve(job + "/PHOTO")).fileName();
    for (const QString& part : parts) {
        const QString folder = QFileInfo(Paths::resolve(job + u'/' + photos + u'/' + part)).fileName();
        add(files, job, photos + u'/' + folder);
    }
    for (const QString& paper : JobPapers::of(job))
        files << File{paper, QFileInfo(job + u'/' + paper).size()};
    return files;
}

bool BackupSet::isDatabase(const QString& name) {
    return allJobFileNames.contains(name, Qt::CaseInsensitive);
}

static QHash<QString, QString> namesIn(const QString& jobFile) {
    return NamedFiles::of(Database::open(jobFile, Database::Mode::ReadOnly));
}

QStringList BackupSet::missingFrom(const Files& files, const QString& jobFile) {
    auto missing = attemptOr(QHash<QString, QString>(), [&] { return namesIn(jobFile); }); // older jobs: none
    for (const File& file : files)
        missing.remove(file.name.toLower());
    QStringList names = missing.keys();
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
        places << saveFolder + "/DISK" + QString::number(medium);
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

QString BackupSet::logIn(const QString& folder) {
    const QString waiting = FileExchange::placeOf(folder, BackupLog::fileName);
    return FileExchange::isComplete(folder) && QFileInfo::exists(waiting)
               ? waiting
               : Paths::resolve(folder + u'/' + BackupLog::fileName);
}

// Better than the job's database may be that of an older backup, with its photos.
static bool isWorseThanOld(const QString& database, const QString& saveFolder, const QString& job) {
    const Soundness found = SoundnessOf(database);
    return found != Soundness::Sound &&
           std::ranges::any_of(BackupSet::placesIn(saveFolder), [&](const QString& place) {
               return SoundnessOf(place + u'/' + job + u'/' + QFileInfo(database).fileName()) > found;
           });
}

// Else a medium outgrows its disc when the next backup divides the job in another way. A photo that the job
// has lost stays: this may be the last copy.
static void removeLeftovers(const QList<Files>& media, const QStringList& places, const QString& job,
                            const QString& jobFile) {
    QSet<QString> all;
    for (qsizetype medium = 0; medium < places.size(); ++medium)
        for (const File& file : media[medium])
            if (QFileInfo(places[medium] + u'/' + job + u'/' + file.name).size() > 0) // could be copied
                all << file.name.toLower();
    const auto named = namesIn(jobFile);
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
    for (const QString& place : placesIn(saveFolder) + places)
        JobLinks::requireNone(place + u'/' + job);
    FileExchange::settle(placesIn(saveFolder)); // a backup that was cut off may be divided in another way
    FileExchange exchange(places);
    const auto clearUp = qScopeGuard([&] {
        if (!FileExchange::isComplete(places.first())) exchange.drop();
    });

    using Copies = QList<FileCopies::File>;
    Copies photos, databases;
    for (qsizetype medium = 0; medium < media.size(); ++medium)
        for (const File& file : media[medium]) {
            if (!progress.step(0, {}, QFileInfo(file.name).fileName())) return {};
            const QString from = jobFolder + u'/' + file.name, name = job + u'/' + file.name,
                          to = places[medium] + u'/' + name;
            const bool isPhoto = !isDatabase(file.name);
            if (!isPhoto && isWorseThanOld(from, saveFolder, job))
                return {"工事のデータベースが壊れているため、以前のバックアップを残してあります。\n"
                        "「ツール」メニューの「データの最適化/修復」をおこなってから、\n"
                        "もう一度バックアップしてください。"};
            if (isPhoto && QFileInfo::exists(to) && !ChangedFiles::isChanged(from, to))
                photos << FileCopies::File{from, to};
            else
                (isPhoto ? photos : databases)
                    << FileCopies::File{from, FileExchange::placeOf(places[medium], name), to};
        }

    QStringList faults;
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

    log.folder = job;
    log.media = int(media.size());
    log.setNow();
    for (log.medium = 1; log.medium <= log.media; ++log.medium) {
        log.files.clear();
        for (const File& file : media[log.medium - 1])
            log.files << job + u'/' + file.name;
        const QString place = FileExchange::placeOf(places[log.medium - 1]);
        basFileIO::CreateFolderPath(place);
        log.write(place);
    }
    exchange.finish();

    QStringList old = placesIn(saveFolder);
    old.removeIf([&](const QString& place) {
        return places.contains(place, Qt::CaseInsensitive) || !whyLogMustStay(place, job).isEmpty() ||
               !QFile::remove(Paths::resolve(place + u'/' + BackupLog::fileName));
    });
    if (!databases.isEmpty())
        attempt([&] {
            removeLeftovers(media + QList<Files>(old.size()), places + old, job, databases.first().from);
        });
    return faults;
}
