#include "JobMirror.h"

#include "BackupLog.h"
#include "ChangedFiles.h"
#include "Database.h"
#include "Failure.h"
#include "FileCopies.h"
#include "FileExchange.h"
#include "FileStamp.h"
#include "JobId.h"
#include "JobLinks.h"
#include "JobPapers.h"
#include "JobSummary.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "Soundness.h"
#include "ThisComputer.h"
#include "basFileIO.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QSet>

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <sys/stat.h>
#include <utility>

namespace {

const QString damaged =
    "工事のデータベースが壊れています。[ツール] メニューの [データの最適化/修復] をおこなってください。";

// By their names in small letters: one file has one name, however the data spell it.
using Files = QHash<QString, QString>;

// The files that lie in the folder itself. Nothing when it can't be looked at to its end.
std::optional<Files> filesIn(const QString& folder) {
    Files files;
    std::error_code error;
    std::filesystem::directory_iterator entry(QFile::encodeName(folder).toStdString(), error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        std::error_code unreadable;
        const QString name = QFile::decodeName(entry->path().filename().c_str());
        if (name.startsWith(u'.') || !entry->is_regular_file(unreadable)) continue;
        if (entry->is_symlink(unreadable) && !Paths::linkOutOf(folder, folder + u'/' + name).isEmpty())
            continue;
        files.insert(name.toLower(), name);
    }
    return error ? std::nullopt : std::optional(files);
}

// The program makes them again.
void leaveOutThumbnails(Files& files) {
    files.removeIf([](const Files::iterator& file) {
        return file.key().endsWith(u".tnm") || file.key().endsWith(u".tns");
    });
}

class Mirror {
public:
    Mirror(const QString& jobFolder, const QString& backupFolder, Progress& progress, int filesAtOnce)
        : m_job(QDir::cleanPath(jobFolder)), m_progress(progress), m_filesAtOnce(filesAtOnce) {
        for (const QString& name : jobFileNames)
            if (const QString file = Paths::resolve(m_job + u'/' + name); QFileInfo(file).isFile())
                m_databases << QFileInfo(file).fileName();
        if (m_databases.isEmpty())
            throw Failure(Failure::PathNotFound,
                          "工事のフォルダを読み取れないため、バックアップできませんでした。\n" + m_job);
        if (backupFolder.isEmpty() || !QFileInfo(backupFolder).isDir())
            throw Failure(Failure::PathNotFound,
                          "バックアップの作成先のフォルダが見つかりません。\n" + backupFolder);
        for (const QString& name : std::as_const(m_databases))
            Paths::requireInside(m_job, m_job + u'/' + name);
        m_mirror = placeIn(backupFolder);
        JobLinks::requireNone(m_mirror);
        if (QFileInfo(m_mirror).canonicalFilePath() == QFileInfo(m_job).canonicalFilePath())
            throw Failure(Failure::InvalidCall, "バックアップ元とバックアップ先のフォルダが同じになっている"
                                                "ためバックアップを中断します。");
    }

    // Whenever the run ends, the mirror is a job: the old one, or the new one.
    QStringList update(JobMirror::Leftovers leftovers) {
        if (!QFileInfo::exists(databaseIn(m_mirror))) begin();
        rememberSource();
        FileExchange exchange({m_mirror});
        try {
            while (renew(exchange) && !m_lacking.isEmpty())
                copy(m_lacking);
        } catch (const Failure& failure) {
            // What counts already must get its place; the rest might be in others' way.
            if (!FileExchange::isComplete(m_mirror)) attempt([&] { exchange.drop(); });
            if (!QFileInfo(m_mirror).isDir())
                throw Failure(
                    Failure::DeviceUnavailable,
                    "バックアップの作成先に接続できなくなったため、バックアップは完了していません。\n" +
                        QFileInfo(m_mirror).path());
            if (failure.number() != Failure::DiskFull) throw;
            throw Failure(
                Failure::DiskFull,
                "バックアップの作成先に十分な空き容量がありません。以前のバックアップは、そのまま残して"
                "あります。\n" +
                    m_mirror);
        }
        if (!m_damage.isEmpty()) m_faults.prepend(m_damage);
        if (!m_damage.isEmpty() || !m_progress.step(1)) return m_faults;
        const Named named = NamedFiles::of(databaseIn(m_job));
        for (const NamedFiles::Kind& kind : NamedFiles::kinds)
            compare(folderOf(kind), named, leftovers);
        if (m_lost > 0)
            m_faults.prepend(QString("写真や図のファイル %1 件が、工事のフォルダに見つかりません。"
                                     "バックアップにあるものは残してあります。\n%2")
                                 .arg(m_lost)
                                 .arg(m_mirror));
        return m_faults;
    }

private:
    using Named = QHash<QString, QString>;

    QString databaseIn(const QString& folder) const { return folder + u'/' + m_databases.first(); }
    static QString folderOf(const NamedFiles::Kind& kind) { return QString("PHOTO/") + kind.folder; }

    // --- whose mirror it is ------------------------------------------------------------------------------

    // Another job's folder of the same name isn't touched.
    QString placeIn(const QString& backupFolder) {
        const QString first = QDir(backupFolder).filePath(QFileInfo(m_job).fileName());
        QString place = first;
        QHash<Owner, QString> passed;
        for (int number = 1;; ++number) {
            const Owner owner = ownerOf(place);
            if (owner == Ours) return place;
            if (owner == Nobody) break;
            passed[owner] = place;
            place = first + u'-' + QString::number(number);
        }
        const std::pair<Owner, QString> reasons[] = {
            {OursBeforeRepair, "以前のバックアップには、工事データの修復で失われたデータが残っています。\n"
                               "上書きせずに、新しいバックアップを別に作成しました。\n"
                               "修復する前のバックアップ： %1"},
            {Unknown, "以前のバックアップが壊れているため、新しいバックアップを作成しました。\n"
                      "以前のバックアップ： %1"},
            {OfAnotherCopy,
             "保存先には、ほかのパソコンまたはフォルダの工事から作成したバックアップがあります。\n"
             "上書きせずに、新しいバックアップを別に作成しました。\n"
             "以前のバックアップ： %1"}};
        for (const auto& [owner, text] : reasons)
            if (m_faults.isEmpty() && passed.contains(owner))
                m_faults << text.arg(passed[owner]) + "\n新しいバックアップ： " + place;
        return place;
    }

    // Of a damaged one it can't be told. Throws when the drive refuses to show it.
    enum Owner { Nobody, Ours, OursBeforeRepair, OfAnotherCopy, Others, Unknown };
    Owner ownerOf(const QString& place) const {
        const Owner owner = jobOf(place);
        return owner == Ours && isFromBeforeRepair(place) ? OursBeforeRepair : owner;
    }
    Owner jobOf(const QString& place) const {
        if (isFree(place)) return Nobody;
        const QString ours = databaseIn(m_job), theirs = databaseIn(place);
        if (!QFileInfo(theirs).isFile() || isOfSet(place)) return Others;
        const Database mirror = opened(theirs);
        const QByteArray id = JobId::of(opened(ours)), copied = JobId::of(mirror);
        if (!id.isEmpty() && !copied.isEmpty())
            return id != copied ? Others : isOfAnotherCopy(place, mirror, id) ? OfAnotherCopy : Ours;
        const bool isRemembered = copied.isEmpty() && sourceOf(place) == m_job;
        if (isRemembered && id.isEmpty()) return Ours;
        if (copied.isEmpty() && SoundnessOf(theirs) != Soundness::Sound) return Unknown;
        if (!id.isEmpty()) return Others;
        const bool isHome = JobId::homeOf(mirror) == QFileInfo(m_job).canonicalFilePath();
        const bool isOurs = !ChangedFiles::isChanged(ours, theirs) ||
                            (isHome && SoundnessOf(ours) != Soundness::Sound); // it has lost its id
        return isOurs ? Ours : Others;
    }

    // Not open when it is damaged.
    static Database opened(const QString& file) {
        try {
            return Database::open(file, Database::Mode::ReadOnly);
        } catch (const Failure& failure) {
            if (failure.number() != Failure::DatabaseDamaged) throw;
            return {};
        }
    }

    // Also when a first run was killed: it has left a part of the database.
    static bool isFree(const QString& place) {
        const QFileInfo info(place);
        if (!info.exists()) return true;
        if (!info.isDir()) return false;
        const QDir folder(place);
        QStringList parts;
        for (const QString& name : jobFileNames)
            parts << folder.entryList({name + ".??????"}, QDir::Files);
        if (folder.entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot).size() != parts.size())
            return false;
        for (const QString& part : parts)
            QFile::remove(folder.filePath(part));
        return true;
    }

    // A repair that lost rows keeps the damaged database. What a mirror has from before that may be the last
    // copy that has them; one that was begun later knows of the repair.
    QStringList repairs() const {
        return QDir(m_job + "/bak").entryList({"damaged*.lxg"}, QDir::Files, QDir::Name);
    }
    bool isFromBeforeRepair(const QString& place) const {
        const QStringList noted = sourceLinesOf(place), known = noted.value(Repairs).split(u' ');
        const QDateTime time = QFileInfo(databaseIn(place)).lastModified().addSecs(2); // as drives keep it
        return std::ranges::any_of(repairs(), [&](const QString& name) {
            if (noted.size() > Repairs) return !known.contains(name);
            return QFileInfo(m_job + "/bak/" + name).lastModified() > time; // made by an earlier version
        });
    }

    // A mirror remembers which job it shows: one that may only be read has no id, and copies of a job all
    // have the same. Its folder, as this computer calls it, and as its drive does.
    enum SourceLine { Folder, Computer, Number, Repairs };
    static QString sourceFileIn(const QString& place) { return place + "/.source"; }
    static QStringList sourceLinesOf(const QString& place) {
        return attemptOr(QString(), [&] { return QString::fromUtf8(Paths::readFile(sourceFileIn(place))); })
            .split(u'\n');
    }
    static QString sourceOf(const QString& place) { return sourceLinesOf(place).value(Folder); }
    QStringList source() const {
        struct statx info {};
        const bool isKnown =
            statx(AT_FDCWD, QFile::encodeName(m_job), 0, STATX_INO | STATX_BTIME, &info) == 0;
        return {m_job, QString::fromUtf8(ThisComputer::id()),
                isKnown ? QString("%1 %2").arg(info.stx_ino).arg(info.stx_btime.tv_sec) : QString(),
                repairs().join(u' ')};
    }
    void rememberSource() {
        if (sourceLinesOf(m_mirror) != source())
            Paths::writeFile(sourceFileIn(m_mirror), source().join(u'\n').toUtf8());
    }

    // A job that was only moved, or is seen from another computer, goes on with its mirror.
    bool isOfAnotherCopy(const QString& place, const Database& mirror, const QByteArray& id) const {
        const QStringList noted = sourceLinesOf(place), own = source();
        const auto isCopy = [&](const QString& folder) {
            const QString file = folder.isEmpty() ? QString() : FindJob(folder);
            return !file.isEmpty() &&
                   QFileInfo(folder).canonicalFilePath() != QFileInfo(m_job).canonicalFilePath() &&
                   JobId::of(opened(file)) == id;
        };
        if (noted.size() <= Number) return isCopy(JobId::homeOf(mirror)); // made by an earlier version
        if (!own[Number].isEmpty() && noted[Number] == own[Number]) return false;
        return !ThisComputer::isIn(noted[Computer].toUtf8()) || isCopy(noted[Folder]);
    }

    // A backup that the user made has to stay as its log says.
    static bool isOfSet(const QString& place) {
        const QFileInfo folder(place);
        const auto log = attemptOr(std::optional<BackupLog>(), [&] {
            return BackupLog::read(Paths::resolve(folder.path() + u'/' + BackupLog::fileName));
        });
        return log && log->folder.toLower() == asInLog(folder.fileName());
    }

    // The database says whose mirror it is. A damaged one is better than none.
    void begin() {
        if (!basFileIO::CreateFolderPath(m_mirror)) throw Failure::fromErrno(EACCES, m_mirror);
        for (const QString& name : std::as_const(m_databases))
            if (!ChangedFiles::copy(m_job + u'/' + name, m_mirror + u'/' + name)) m_damage = damaged;
    }

    // --- what has changed --------------------------------------------------------------------------------

    // The job as it stands at one moment takes the place of what the mirror has. False when that stays: the
    // user gives up, or the job is damaged.
    bool renew(FileExchange& exchange) {
        m_named.reset();
        const auto isCurrent = [this](const QString& name) {
            const QString waiting = FileExchange::placeOf(m_mirror, name);
            return !ChangedFiles::isChanged(m_job + u'/' + name,
                                            QFileInfo::exists(waiting) ? waiting : m_mirror + u'/' + name);
        };
        do {
            m_wanted.clear();
            m_keepsOld = !copyDatabases();
            if (!look()) return false;
            if (m_changed.isEmpty()) break;
            copy(m_changed);
            if (!m_progress.step(1)) return false;
        } while (!m_keepsOld && !std::ranges::all_of(m_databases, isCurrent)); // he works on meanwhile

        if (!FileExchange::keepOnly(m_mirror, m_wanted)) return true;
        if (m_keepsOld) return false; // what waits may be photos that have changed their names
        if (ownerOf(m_mirror) != Ours)
            throw Failure(Failure::FileAlreadyOpen, "バックアップの複製が、別の工事として開かれました。\n"
                                                    "次のバックアップで、新しい複製を作成します。");
        // Without a copy of its own a photo would show what another one left under its name.
        const QString database = FileExchange::placeOf(m_mirror, m_databases.first());
        for (const QString& file : NamedFiles::changedHands(m_failed, databaseIn(m_mirror), database))
            QFile::remove(m_mirror + u'/' + file);
        exchange.finish();
        return true;
    }

    // False when the mirror has better ones.
    bool copyDatabases() {
        for (const QString& name : std::as_const(m_databases)) {
            const QString from = m_job + u'/' + name, to = m_mirror + u'/' + name,
                          waiting = FileExchange::placeOf(m_mirror, name);
            if (!ChangedFiles::isChanged(from, to)) continue;
            m_wanted << name;
            if (!ChangedFiles::isChanged(from, waiting)) continue;
            try {
                if (!ChangedFiles::copy(from, waiting, to)) m_damage = damaged;
            } catch (const Failure& failure) {
                if (failure.number() != Failure::DatabaseDamaged) throw;
                m_damage = damaged + "\nバックアップには、以前のデータを残してあります。\n" + m_mirror;
                return false;
            }
        }
        return true;
    }

    // What replaces a file of the mirror waits. What the mirror's database names, but hasn't, comes once the
    // new one is there: by now the name may be another photo's. False when the user gives up.
    bool look() {
        m_changed.clear();
        m_lacking.clear();
        for (const NamedFiles::Kind& kind : NamedFiles::kinds) {
            const QString part = folderOf(kind), folder = Paths::resolve(m_job + u'/' + part);
            std::optional<Files>& present = m_present[part] = ownFilesIn(folder);
            if (!present) continue;
            leaveOutThumbnails(*present);
            for (const QString& name : std::as_const(*present)) {
                if (!m_progress.step(0)) return false; // a slow drive takes its time for each file
                look(folder + u'/' + name, part + u'/' + name);
            }
        }
        for (const QString& paper : JobPapers::of(m_job))
            look(m_job + u'/' + paper, paper);
        return true;
    }

    void look(const QString& from, const QString& file) {
        const QString to = m_mirror + u'/' + file, waiting = FileExchange::placeOf(m_mirror, file);
        if (!ChangedFiles::isChanged(from, to)) return;
        const bool isDone = m_done.value(from) == FileStamp::of(from);
        if (!QFileInfo::exists(to)) {
            if (!isDone) (isNamedByMirror(file) ? m_lacking : m_changed) << FileCopies::File{from, to};
            return;
        }
        m_wanted << file;
        if (!isDone && ChangedFiles::isChanged(from, waiting))
            m_changed << FileCopies::File{from, waiting, to};
    }

    bool isNamedByMirror(const QString& file) {
        if (!m_named) m_named = attemptOr(Named(), [this] { return NamedFiles::of(databaseIn(m_mirror)); });
        return m_named->contains(file.toLower());
    }

    // Nothing of a folder elsewhere, into which a stranger's job may lead.
    std::optional<Files> ownFilesIn(const QString& folder) const {
        return Paths::linkOutOf(m_job, folder).isEmpty() ? filesIn(folder) : std::nullopt;
    }

    void copy(const QList<FileCopies::File>& files) {
        for (const FileCopies::File& file : files)
            m_done[file.from] = FileStamp::of(file.from);
        for (const FileCopies::Fault& fault : FileCopies::copy(files, m_progress, m_filesAtOnce)) {
            const FileCopies::File& file = files[fault.file];
            const QFileInfo source(file.from);
            if (!source.exists() && source.dir().exists()) continue; // colleagues work on meanwhile
            if (!file.replaced.isEmpty()) m_failed << QDir(m_mirror).relativeFilePath(file.replaced);
            m_faults
                << QString("ファイル名 '%1' のコピーに失敗しました。%2").arg(source.fileName(), fault.reason);
        }
    }

    // Which files the job has lost, and which of the mirror's it has no more.
    void compare(const QString& part, const Named& named, JobMirror::Leftovers leftovers) {
        const std::optional<Files>& present = m_present[part];
        const QString before = part.toLower() + u'/', folder = m_mirror + u'/' + part;
        const auto isPresent = [&](const QString& key) { return present && present->contains(key); };
        for (const QString& file : named.keys()) {
            // What came while the run was on its way is there by now.
            if (file.startsWith(before) && !isPresent(file.mid(before.size())) &&
                !QFileInfo::exists(Paths::resolve(m_job + u'/' + file)))
                ++m_lost;
        }
        if (!present || leftovers == JobMirror::Leftovers::Keep) return;
        const Files copies = filesIn(folder).value_or(Files());
        for (const auto& [key, name] : copies.asKeyValueRange())
            if (!isPresent(key) && !named.contains(before + key)) QFile::remove(folder + u'/' + name);
    }

    const QString m_job;
    QString m_mirror;
    QStringList m_databases;
    Progress& m_progress;
    const int m_filesAtOnce;

    QHash<QString, std::optional<Files>> m_present; // the job's files, by their folders
    std::optional<Named> m_named;
    QList<FileCopies::File> m_changed, m_lacking; // to be copied: now, and with the new database
    QSet<QString> m_wanted;                       // what is to wait
    QHash<QString, FileStamp> m_done;             // in this run: some drives don't keep times
    QStringList m_failed;                         // old files of the mirror that couldn't be replaced
    bool m_keepsOld = false;
    QString m_damage;
    QStringList m_faults;
    int m_lost = 0;
};

} // namespace

QStringList JobMirror::update(const QString& jobFolder, const QString& backupFolder, Leftovers leftovers,
                              Progress& progress, int filesAtOnce) {
    return Mirror(jobFolder, backupFolder, progress, filesAtOnce).update(leftovers);
}
