#include "BackupSet.h"

#include "Failure.h"
#include "FileCopies.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "basFileIO.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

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

int BackupSet::missingFrom(const Files& files, const QString& jobFile) {
    auto missing =
        attemptOr(QSet<QString>(), [&] { return NamedFiles::of(jobFile); }); // of older versions: none
    for (const File& file : files)
        missing.remove(file.name.toLower());
    return int(missing.size());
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
    for (const QString& medium : QDir(saveFolder).entryList({"DISK*"}, QDir::Dirs))
        places << saveFolder + u'/' + medium;
    return places;
}

qint64 BackupSet::spaceOfOld(const Files& files, const QString& job, const QString& place) {
    QSet<QString> names;
    for (const File& file : files)
        names << file.name;
    Files old = filesBelow(place + u'/' + job);
    old.removeIf([&](const File& file) { return !names.contains(file.name); });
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

QStringList BackupSet::write(const QString& jobFolder, const QList<Files>& media, bool isDivided,
                             const QString& saveFolder, BackupLog log, Progress& progress) {
    const QString name = QFileInfo(jobFolder).fileName();
    QStringList faults;
    log.folder = name;
    log.media = int(media.size());
    for (log.medium = 1; log.medium <= log.media; ++log.medium) {
        // A disc that was pulled out leaves its place to the disk below.
        if (!QFileInfo(saveFolder).isDir())
            throw Failure(Failure::PathNotFound, "保存先のフォルダが見つかりません。\n" + saveFolder);
        const Files& files = media[log.medium - 1];
        const QString medium = isDivided ? QString("%1/DISK%2").arg(saveFolder).arg(log.medium) : saveFolder;
        QFile::remove(Paths::resolve(medium + u'/' + BackupLog::fileName)); // of the set that stood here
        QList<FileCopies::File> copies;
        log.files.clear();
        for (const File& file : files) {
            log.files << name + u'/' + file.name;
            copies << FileCopies::File{jobFolder + u'/' + file.name, medium + u'/' + log.files.last()};
        }
        PartProgress share(progress, double(log.medium - 1) / log.media, double(log.medium) / log.media);
        for (const FileCopies::Fault& fault : FileCopies::copy(copies, share))
            faults << QString("ファイル名 '%1' のコピーに失敗しました。%2")
                          .arg(log.files[fault.file], fault.reason);
        if (!share.step(1, {}, {})) return faults;
        log.setNow();
        basFileIO::CreateFolderPath(medium);
        log.write(medium);
    }
    return faults;
}
