#include "JobMirror.h"

#include "BackupLog.h"
#include "ChangedFiles.h"
#include "Database.h"
#include "Failure.h"
#include "FileCopies.h"
#include "JobId.h"
#include "JobSummary.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "Progress.h"
#include "basFileIO.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QSet>

#include <array>
#include <filesystem>
#include <optional>

namespace {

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
    Mirror(const QString& jobFolder, const QString& backupFolder, Progress& progress)
        : m_job(QDir::cleanPath(jobFolder)), m_progress(progress) {
        for (const QString& name : jobFileNames)
            if (const QString file = Paths::resolve(m_job + u'/' + name); QFileInfo(file).isFile())
                m_databases << QFileInfo(file).fileName();
        if (m_databases.isEmpty())
            throw Failure(Failure::PathNotFound,
                          "工事のフォルダを読み取れないため、バックアップできませんでした。\n" + m_job);
        if (backupFolder.isEmpty() || !QFileInfo(backupFolder).isDir())
            throw Failure(Failure::PathNotFound,
                          "バックアップの作成先のフォルダが見つかりません。\n" + backupFolder);
        m_mirror = placeIn(backupFolder);
        if (QFileInfo(m_mirror).canonicalFilePath() == QFileInfo(m_job).canonicalFilePath())
            throw Failure(Failure::InvalidCall, "バックアップ元とバックアップ先のフォルダが同じになっている"
                                                "ためバックアップを中断します。");
    }

    // The old database with all its photos, or the new one: whenever the run ends, the mirror is a job.
    QStringList update(JobMirror::Leftovers leftovers, int filesAtOnce) {
        if (!QFileInfo::exists(m_mirror + u'/' + m_databases.first())) copyDatabases(); // says whose it is
        std::array<std::optional<Files>, std::size(NamedFiles::folders)> present;
        QList<FileCopies::File> changed;
        for (size_t i = 0; i < present.size(); ++i) {
            const QString folder = Paths::resolve(m_job + u'/' + NamedFiles::folders[i]);
            present[i] = ownFilesIn(folder);
            if (!present[i]) continue;
            if (i == 0) leaveOutThumbnails(*present[i]);
            for (const QString& name : std::as_const(*present[i])) {
                if (!m_progress.step(0)) return {}; // a slow drive takes its time for each file
                const FileCopies::File file{folder + u'/' + name,
                                            m_mirror + u'/' + NamedFiles::folders[i] + u'/' + name};
                if (ChangedFiles::isChanged(file.from, file.to)) changed << file;
            }
        }
        const QString labels = Paths::resolve(m_job + "/style");
        for (const QString& name : ownFilesIn(labels).value_or(Files())) {
            const FileCopies::File file{labels + u'/' + name, m_mirror + "/style/" + name};
            if (ChangedFiles::isChanged(file.from, file.to)) changed << file;
        }
        for (const FileCopies::Fault& fault : FileCopies::copy(changed, m_progress, filesAtOnce))
            m_faults << QString("ファイル名 '%1' のコピーに失敗しました。%2")
                            .arg(QFileInfo(changed[fault.file].to).fileName(), fault.reason);
        if (!m_progress.step(1)) return m_faults;
        copyDatabases();
        const QSet<QString> named = NamedFiles::of(m_job + u'/' + m_databases.first());
        for (size_t i = 0; i < present.size(); ++i)
            compare(NamedFiles::folders[i], named, present[i], leftovers);
        if (m_lost > 0)
            m_faults.prepend(QString("写真や図のファイル %1 件が、工事のフォルダに見つかりません。"
                                     "バックアップにあるものは残してあります。\n%2")
                                 .arg(m_lost)
                                 .arg(m_mirror));
        return m_faults;
    }

private:
    // Nothing of a folder elsewhere, into which a stranger's job may lead.
    std::optional<Files> ownFilesIn(const QString& folder) const {
        return Paths::linkOutOf(m_job, folder).isEmpty() ? filesIn(folder) : std::nullopt;
    }

    // Another job's folder of the same name isn't touched.
    QString placeIn(const QString& backupFolder) const {
        const QString first = QDir(backupFolder).filePath(QFileInfo(m_job).fileName());
        QString place = first;
        for (int number = 1; !isFree(place) && !isOurs(place); ++number)
            place = first + u'-' + QString::number(number);
        return place;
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

    bool isOurs(const QString& place) const {
        const QString ours = m_job + u'/' + m_databases.first(), theirs = place + u'/' + m_databases.first();
        if (!QFileInfo(theirs).isFile() || isOfSet(place)) return false;
        const QByteArray id = idOf(ours), copied = idOf(theirs);
        if (!id.isEmpty()) return id == copied;
        return !ChangedFiles::isChanged(ours, theirs) || (copied.isEmpty() && sourceOf(place) == m_job);
    }

    // A job that may only be read has no id: its mirror remembers where it lies.
    static QString sourceFileIn(const QString& place) { return place + "/.source"; }
    static QString sourceOf(const QString& place) {
        return attemptOr(QString(), [&] { return QString::fromUtf8(Paths::readFile(sourceFileIn(place))); });
    }

    // A backup that the user made has to stay as its log says.
    static bool isOfSet(const QString& place) {
        const QFileInfo folder(place);
        const auto log = attemptOr(std::optional<BackupLog>(), [&] {
            return BackupLog::read(Paths::resolve(folder.path() + u'/' + BackupLog::fileName));
        });
        return log && log->folder.toLower() == asInLog(folder.fileName());
    }

    static QByteArray idOf(const QString& file) {
        return attemptOr(QByteArray(),
                         [&] { return JobId::of(Database::open(file, Database::Mode::ReadOnly)); });
    }

    void copyDatabases() const {
        if (!basFileIO::CreateFolderPath(m_mirror)) throw Failure(Failure::AccessDenied, m_mirror);
        for (const QString& name : m_databases) {
            const QString from = m_job + u'/' + name, to = m_mirror + u'/' + name;
            if (ChangedFiles::isChanged(from, to)) ChangedFiles::copy(from, to);
        }
        if (sourceOf(m_mirror) != m_job && idOf(m_job + u'/' + m_databases.first()).isEmpty())
            Paths::writeFile(sourceFileIn(m_mirror), m_job.toUtf8());
    }

    // Which files the job has lost, and which of the mirror's it has no more.
    void compare(const QString& part, const QSet<QString>& named, const std::optional<Files>& present,
                 JobMirror::Leftovers leftovers) {
        const QString before = part.toLower() + u'/', folder = m_mirror + u'/' + part;
        const auto isPresent = [&](const QString& key) { return present && present->contains(key); };
        for (const QString& file : named) {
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
    QStringList m_faults;
    int m_lost = 0;
};

} // namespace

QStringList JobMirror::update(const QString& jobFolder, const QString& backupFolder, Leftovers leftovers,
                              Progress& progress, int filesAtOnce) {
    return Mirror(jobFolder, backupFolder, progress).update(leftovers, filesAtOnce);
}
