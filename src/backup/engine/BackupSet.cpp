/*
 * Makes the backup of a job on one or more media while others may go on working in it. The job's
 * files are listed, dealt out by size and given places below the save folder; the writer then
 * copies them in passes until a pass finds nothing changed. Databases and new or changed files go
 * to a waiting place first, so that the old set stands until the exchange at the end. The writer's
 * steps share the lists of media, places, copies and faults and depend on their order: what can't
 * be kept is taken out before the logs are written, and these precede the exchange.
 */
#include "BackupSet.h"

#include "ChangedFiles.h"
#include "Database.h"
#include "DatabaseNames.h"
#include "Failure.h"
#include "FileCopies.h"
#include "FileExchange.h"
#include "FileStamp.h"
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
#include <optional>
#include <utility>

using namespace BackupSet;

// The files of a folder, then those of the folders in it.
static void add(Files& files, const QString& root, const QString& folder) {
    // Names are relative to root: a.jpg in root itself is listed as "a.jpg", in the folder PHOTO
    // as "PHOTO/a.jpg". Later steps join them to the job's folder and to the backup's alike.
    const QString place = folder.isEmpty() ? root : root + u'/' + folder;
    if (!folder.isEmpty() && !Paths::linkOutOf(root, place).isEmpty()) return;
    const QString before = folder.isEmpty() ? folder : folder + u'/';
    const auto entries = QDir(place).entryInfoList(
        QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot, QDir::Name);
    for (const QFileInfo& entry : entries) {
        const QString name = entry.fileName();
        // A log describes one medium and is written anew for each, so one that lies in the folder
        // is never part of the job's files.
        const bool isLeftOut = !entry.isFile() ||
                               name.compare(BackupLog::fileName, Qt::CaseInsensitive) == 0 ||
                               DatabaseNames::staysBehind(name);
        if (isLeftOut || (entry.isSymLink() && !Paths::linkOutOf(root, entry.filePath()).isEmpty())) continue;
        files << File{before + name, entry.size()};
    }
    // Linked folders aren't entered, which also keeps the recursion from going in circles. Folders
    // that begin with a dot are left out, but not files that do.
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
        // Databases go to the front and the rest keeps its order. divided() fills the media from
        // the first on, and copyDatabases() looks for databases on the first only.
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

// Begins with all files that the database names and strikes out those in the list; the rest is
// missing. The keys are in lower case, so the names are lowered before they are looked up.
QStringList BackupSet::missingFrom(const Files& files, const QString& jobFile) {
    auto missing = attemptOr(QHash<QString, QString>(),
                             [&] { return NamedFiles::of(jobFile); }); // of older versions: none
    for (const File& file : files)
        missing.remove(file.name.toLower());
    QStringList names;
    for (const QString& name : missing.keys())
        names << name.toUpper();
    names.sort();
    return names;
}

// Counts whole clusters, as a disc does: a file of 5000 bytes takes 8192.
qint64 BackupSet::spaceOf(const Files& files) {
    constexpr qint64 cluster = 4096;
    qint64 space = 0;
    for (const File& file : files)
        space += basFileIO::RoundUpToUnit(file.size, cluster);
    return space;
}

QStringList BackupSet::placesIn(const QString& saveFolder) {
    QStringList places{saveFolder};
    // The wildcard below also lets through names such as DISK-old; only DISK with a number belongs
    // to a set.
    static const QRegularExpression ofSets("^DISK\\d+$", QRegularExpression::CaseInsensitiveOption);
    for (const QString& medium : QDir(saveFolder).entryList({"DISK*"}, QDir::Dirs))
        if (medium.contains(ofSets)) places << saveFolder + u'/' + medium;
    return places;
}

// A divided set has numbered folders even when one medium is enough: with two media these are
// DISK1 and DISK2. An undivided one lies in the save folder itself.
QStringList BackupSet::placesFor(const QString& saveFolder, qsizetype media, bool isDivided) {
    if (!isDivided) return {saveFolder};
    QStringList places;
    for (qsizetype medium = 1; medium <= media; ++medium)
        places << saveFolder + "/DISK" + QString::number(medium);
    return places;
}

// Counts the old files that agree with a new one in name and size. Databases don't count, since a
// new one lies beside the old until the exchange. The default of -1 keeps names that the job no
// longer has from matching.
qint64 BackupSet::spaceOfOld(const Files& files, const QString& job, const QString& place) {
    QHash<QString, qint64> sizes;
    for (const File& file : files)
        sizes[file.name] = file.size;
    Files old = filesBelow(place + u'/' + job);
    old.removeIf(
        [&](const File& file) { return isDatabase(file.name) || sizes.value(file.name, -1) != file.size; });
    return spaceOf(old);
}

// Files stay on the medium they had before if they still fit there; the others fill the last
// medium and then new ones. With a capacity of 100, files of 60, 50 and 40 give 60 on the first
// and 50 and 40 on the second: the 40 doesn't go back to the first. The result never has fewer
// media than before, so their numbers keep their meaning.
QList<Files> BackupSet::divided(const Files& files, qint64 capacity, const QList<Files>& before) {
    QHash<QString, qint64> sizes;
    for (const File& file : files)
        sizes[file.name] = file.size;
    QList<Files> media;
    qint64 used = 0;
    const auto fits = [&](qint64 size) {
        // An empty medium takes any file, so one larger than the capacity gets a medium to itself
        // instead of opening new ones without end. A capacity of 0 or less sets no limit.
        return capacity <= 0 || media.last().isEmpty() || used + size <= capacity;
    };
    const auto place = [&](const File& file) {
        media.last() << file;
        used += file.size;
    };
    for (const Files& medium : before) {
        media << Files();
        used = 0;
        for (const File& file : medium)
            if (const auto size = sizes.constFind(file.name); size != sizes.cend() && fits(*size)) {
                place({file.name, *size});
                // What is left in sizes has no medium yet; the loop over all files below places
                // just that.
                sizes.erase(size);
            }
    }
    // Even without files there is one medium, as place() and the callers use the first or last
    // without asking.
    if (media.isEmpty()) media << Files();
    for (const File& file : files) {
        if (!sizes.contains(file.name)) continue;
        if (!fits(file.size)) {
            media << Files();
            used = 0;
        }
        place(file);
    }
    return media;
}

// --- a new set -------------------------------------------------------------------------------------------

QString BackupSet::logIn(const QString& folder) {
    // Once the exchange counts as complete, the waiting log already describes the valid set, even
    // if it hasn't been moved into place.
    const QString waiting = FileExchange::placeOf(folder, BackupLog::fileName);
    return FileExchange::isComplete(folder) && QFileInfo::exists(waiting)
               ? waiting
               : Paths::resolve(folder + u'/' + BackupLog::fileName);
}

// Better than the job's database may be that of an older backup, with its photos.
static bool isWorseThanOld(const QString& database, const QString& saveFolder, const QString& job) {
    // A greater Soundness is the better one. The old databases are examined only if the job's own
    // isn't sound.
    const Soundness found = SoundnessOf(database);
    return found != Soundness::Sound &&
           std::ranges::any_of(BackupSet::placesIn(saveFolder), [&](const QString& place) {
               return SoundnessOf(place + u'/' + job + u'/' + QFileInfo(database).fileName()) > found;
           });
}

namespace {

// One run of a backup. It keeps a reference to the order, which must outlive it.
class Writing {
public:
    Writing(const Order& order, Progress& progress)
        : m_order(order),
          m_folder(QFileInfo(order.jobFile).path()),
          m_job(QFileInfo(m_folder).fileName()),
          m_progress(progress) {}

    Outcome run(BackupLog log) {
        // Never used by name, but it keeps the job's database open until the run is over.
        const Database held = hold();
        divide();
        const QString saveFolder = m_order.saveFolder;
        // Looks at the places of the old set as well as the new ones, before anything is written
        // to them.
        for (const QString& place : placesIn(saveFolder) + m_places)
            JobLinks::requireNone(place + u'/' + m_job);
        FileExchange::settle(placesIn(saveFolder)); // a backup that was cut off may be divided in another way
        FileExchange exchange(m_places);
        // Runs on every early way out, by exception, too. As long as the exchange isn't complete,
        // the waiting files are dropped and the old set is freed of what was copied over it
        // wrongly; after that nothing is taken back.
        auto keepOld = qScopeGuard([&] {
            if (FileExchange::isComplete(m_places.first())) return;
            exchange.drop();
            removeFromOld();
        });
        if (!follow(exchange)) return {m_refusal.isEmpty() ? faults() : QStringList{m_refusal}};

        // Must come before the next two steps: it takes files out of m_media, from which they
        // learn what belongs to the set.
        removeWrongPictures();
        // A file copied in an early pass may since have been deleted from the job; its waiting
        // copy mustn't get into the set.
        for (qsizetype medium = 0; medium < m_places.size(); ++medium)
            FileExchange::keepOnly(m_places[medium], waitingFor(medium));
        // The logs are put with the waiting files, so that they take effect together with them.
        writeLogs(log);
        exchange.finish();
        keepOld.dismiss();
        attempt([&] { removeLeftovers(); });
        Files all;
        for (const Files& medium : std::as_const(m_media))
            all += medium;
        const QString database = m_places.first() + u'/' + m_job + u'/' + databaseName();
        // Measured by the new database, now in place: the number of files it names that are on no
        // medium.
        return {faults(), missingFrom(all, database).size()};
    }

private:
    QString databaseName() const { return QFileInfo(m_order.jobFile).fileName(); }

    // Nobody gives all photos other numbers meanwhile. A damaged job can't be opened.
    Database hold() const {
        try {
            return Database::open(m_order.jobFile, Database::Mode::ReadOnly);
        } catch (const Failure& failure) {
            // For a damaged database the run goes on without holding it; copyDatabases() decides
            // whether it may replace the old one. Other failures end the run.
            if (failure.number() != Failure::DatabaseDamaged) throw;
            return {};
        }
    }

    // As the job is now.
    void divide() {
        // The division of the last pass goes in as the one before, so files already copied keep
        // their medium and needn't be copied again.
        m_media = divided(filesOf(m_order.jobFile, m_order.content), m_order.capacity, m_media);
        m_places = placesFor(m_order.saveFolder, m_media.size(), m_order.capacity > 0);
    }

    // Colleagues work on meanwhile. What has changed since it was copied comes once more, after the database:
    // once no file has, all belongs together. False when there is no new set.
    bool follow(FileExchange& exchange) {
        double done = 0;
        while (true) {
            if (!copyDatabases(done)) return false;
            // The job may have grown beyond its media. Earlier places keep their index, so those
            // from the old count on are the new ones.
            const qsizetype places = m_places.size();
            divide();
            for (const QString& place : m_places.mid(places)) {
                JobLinks::requireNone(place + u'/' + m_job);
                exchange.add(place);
            }
            const std::optional<QList<FileCopies::File>> changed = changes(done);
            // Nothing changed: the set is whole, unless the user cancels at this last step.
            if (!changed) return m_progress.step(1);
            // Each pass gets nine tenths of what is left of the bar: it ends at 0.9, then 0.99,
            // then 0.999, and never runs backwards.
            const double end = done + (1 - done) * 0.9; // the next time there is less
            if (!copy(*changed, done, end)) return false;
            done = end;
        }
    }

    bool copyDatabases(double done) {
        QList<FileCopies::File> databases;
        for (const File& file : std::as_const(m_media.first())) {
            if (!isDatabase(file.name)) continue;
            const QString from = m_folder + u'/' + file.name, name = m_job + u'/' + file.name,
                          waiting = FileExchange::placeOf(m_places.first(), name);
            // Compared with the copy waiting from an earlier pass, not with the old backup.
            if (!ChangedFiles::isChanged(from, waiting)) continue;
            if (isWorseThanOld(from, m_order.saveFolder, m_job)) {
                m_refusal = "工事のデータベースが壊れているため、以前のバックアップを残してあります。\n"
                            "[ツール] メニューの [データの最適化/修復] をおこなってから、\n"
                            "もう一度バックアップしてください。";
                return false;
            }
            databases << FileCopies::File{from, waiting, m_places.first() + u'/' + name};
        }
        // A database that can't be copied ends the run, since the pictures are of no use without
        // it. A picture that fails is only noted.
        const qsizetype before = m_faults.size();
        return copy(databases, done, done) && m_faults.size() == before;
    }

    // The files that aren't in the set yet as they are now. Nothing when none has changed, come or gone.
    std::optional<QList<FileCopies::File>> changes(double done) {
        QList<FileCopies::File> changed;
        QHash<QString, Copy> present;
        for (qsizetype medium = 0; medium < m_media.size(); ++medium)
            for (const File& file : std::as_const(m_media[medium])) {
                if (isDatabase(file.name)) continue;
                // The list returned is cut short, but it must be a list: nothing would mean that
                // the set is steady.
                if (!m_progress.step(done, {}, QFileInfo(file.name).fileName())) return changed;
                const QString from = m_folder + u'/' + file.name, name = m_job + u'/' + file.name,
                              to = m_places[medium] + u'/' + name;
                Copy& copy = present[file.name] = m_copies.value(file.name);
                // Taken before the file is copied, so a change during the copying shows up in the
                // next pass.
                const FileStamp stamp = FileStamp::of(from);
                if (copy.to == to && copy.source == stamp) continue;
                // The stamp of the old file is kept from the first pass, as the file there may
                // since be one that this run wrote. A file waits if there is no old one or a
                // different one; otherwise it is copied straight over the old.
                copy = {to, copy.to == to ? copy.old : FileStamp::of(to), stamp,
                        !QFileInfo::exists(to) || ChangedFiles::isChanged(from, to)};
                changed << (copy.waits
                                ? FileCopies::File{from, FileExchange::placeOf(m_places[medium], name), to}
                                : FileCopies::File{from, to});
            }
        // Files that came or changed are in the list; one that has gone shows only in the smaller
        // count.
        const bool isSteady = changed.isEmpty() && present.size() == m_copies.size();
        m_copies = present;
        m_faults.removeIf([&](const auto& fault) { return !present.contains(fault.key()); });
        return isSteady ? std::nullopt : std::optional(changed);
    }

    bool copy(const QList<FileCopies::File>& files, double begin, double end) {
        // A disc that was pulled out leaves its place to the disk below.
        if (!QFileInfo(m_order.saveFolder).isDir())
            throw Failure(Failure::PathNotFound, "保存先のフォルダが見つかりません。\n" + m_order.saveFolder);
        // These are tried again, so their earlier faults no longer hold.
        for (const FileCopies::File& file : files)
            m_faults.remove(nameOf(file));
        PartProgress share(m_progress, begin, end);
        for (const FileCopies::Fault& fault : FileCopies::copy(files, share)) {
            const FileCopies::File& file = files[fault.file];
            const QFileInfo source(file.from);
            // If the folder is gone as well, the job may be out of reach, and that remains a
            // fault.
            if (!source.exists() && source.dir().exists()) continue; // a colleague has deleted it
            // With replaced set, the target is the waiting place, and an incomplete copy there can
            // go without harm to the old file.
            if (!file.replaced.isEmpty()) QFile::remove(file.to);    // as it was before
            // m_copies still has the stamp of this file, so it isn't tried again until it changes.
            // That lets the passes come to an end.
            m_faults[nameOf(file)] = fault.reason;
        }
        return share.step(1, {}, {});
    }

    // Cuts off the job's folder and the slash: with C:/jobs/A, C:/jobs/A/PHOTO/x.jpg becomes
    // PHOTO/x.jpg.
    QString nameOf(const FileCopies::File& file) const { return file.from.mid(m_folder.size() + 1); }

    QStringList faults() const {
        QStringList lines;
        for (const auto& [name, reason] : m_faults.asKeyValueRange())
            lines << QString("ファイル名 '%1' のコピーに失敗しました。%2").arg(m_job + u'/' + name, reason);
        return lines;
    }

    // What hadn't changed was copied over the old file: by then a colleague may have put another photo there.
    void removeFromOld() const {
        // Files that went to the waiting place leave the old one as it was, so their stamps agree
        // and they stay.
        for (const Copy& copy : m_copies)
            if (const FileStamp now = FileStamp::of(copy.to); now.size >= 0 && now != copy.old)
                QFile::remove(copy.to);
    }

    // Where a photo couldn't be copied the old set may have another one under its name.
    void removeWrongPictures() {
        QString old;
        for (const QString& place : placesIn(m_order.saveFolder))
            if (const QString file = place + u'/' + m_job + u'/' + databaseName();
                old.isEmpty() && QFileInfo::exists(file))
                old = file;
        // The new database still waits at this point, while the old one is in its place; the two
        // are compared for the names that failed.
        const QString present = FileExchange::placeOf(m_places.first(), m_job + u'/' + databaseName());
        for (const QString& name : NamedFiles::changedHands(m_faults.keys(), old, present)) {
            if (!QFile::remove(m_copies.value(name).to)) continue;
            // Without this the log would list a file that isn't there, and it wouldn't be counted
            // as missing.
            for (Files& medium : m_media)
                medium.removeIf([&](const File& file) { return file.name == name; });
            m_faults[name] =
                "以前のバックアップにあった同じ名前のファイルは、別の写真だったため、削除しました。";
        }
    }

    // Must name the same files that copyDatabases() and changes() sent to the waiting place:
    // databases in any case, others by their flag.
    QSet<QString> waitingFor(qsizetype medium) const {
        QSet<QString> files;
        for (const File& file : m_media[medium])
            if (isDatabase(file.name) || m_copies.value(file.name).waits) files << m_job + u'/' + file.name;
        return files;
    }

    void writeLogs(BackupLog& log) const {
        log.folder = m_job;
        log.media = int(m_media.size());
        // Set once, so that all media of a set bear the same moment.
        log.setNow();
        for (log.medium = 1; log.medium <= log.media; ++log.medium) {
            log.files.clear();
            for (const File& file : m_media[log.medium - 1])
                log.files << m_job + u'/' + file.name;
            const QString place = FileExchange::placeOf(m_places[log.medium - 1]);
            // On a medium where no file waits, the folder may not exist yet.
            basFileIO::CreateFolderPath(place);
            log.write(place);
        }
    }

    // Else a medium outgrows its disc when the next backup divides the job in another way. A photo that the
    // job has lost stays: this may be the last copy.
    void removeLeftovers() const {
        QStringList places = placesIn(m_order.saveFolder);
        // An old medium is cleared only if its log isn't another's and could be deleted. Without
        // the log it no longer passes for part of a set.
        places.removeIf([&](const QString& place) {
            return m_places.contains(place, Qt::CaseInsensitive) || !whyLogMustStay(place, m_job).isEmpty() ||
                   !QFile::remove(Paths::resolve(place + u'/' + BackupLog::fileName));
        });
        places = m_places + places;
        // Old places get empty lists, so that both lists run side by side and nothing there counts
        // as listed.
        const QList<Files> media = m_media + QList<Files>(places.size() - m_media.size());
        QSet<QString> all;
        for (qsizetype medium = 0; medium < places.size(); ++medium)
            for (const File& file : media[medium])
                if (QFileInfo(places[medium] + u'/' + m_job + u'/' + file.name).size() > 0) // could be copied
                    all << file.name.toLower();
        const auto named = NamedFiles::of(m_order.jobFile);
        for (qsizetype medium = 0; medium < places.size(); ++medium) {
            QSet<QString> listed;
            for (const File& file : media[medium])
                listed << file.name.toLower();
            const QString folder = places[medium] + u'/' + m_job;
            for (const File& file : filesBelow(folder)) {
                const QString name = file.name.toLower();
                // Goes if the new set has it elsewhere or if it lies below PHOTO and the database
                // doesn't name it. A picture that moved from DISK1 to DISK2 is in all but not
                // listed for DISK1, so only the copy on DISK1 is removed.
                const bool isOld =
                    all.contains(name) || (name.startsWith(u"photo/") && !named.contains(name));
                if (isOld && !listed.contains(name)) QFile::remove(folder + u'/' + file.name);
            }
        }
    }

    const Order& m_order;
    const QString m_folder, m_job; // the job's folder, and its name
    Progress& m_progress;

    // The files at an index here lie in the place at the same index of m_places; divide() sets
    // both together.
    QList<Files> m_media;
    QStringList m_places; // of the media
    struct Copy {
        QString to;
        FileStamp old;      // of the file there, before the first change
        FileStamp source;   // when it was copied
        bool waits = false; // until the set is whole
    };
    QHash<QString, Copy> m_copies;   // by the files' names, as all below
    QMap<QString, QString> m_faults; // why a file couldn't be copied
    QString m_refusal;               // why there is no new set
};

} // namespace

Outcome BackupSet::write(const Order& order, BackupLog log, Progress& progress) {
    return Writing(order, progress).run(std::move(log));
}
