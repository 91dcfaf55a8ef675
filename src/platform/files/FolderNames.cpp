#include "FolderNames.h"

#include "FileHandle.h"

#include <QFile>
#include <QMultiHash>
#include <QMutex>

#include <algorithm>
#include <dirent.h>
#include <memory>
#include <sched.h>
#include <sys/inotify.h>
#include <sys/stat.h>

namespace {

struct Names {
    timespec changed{};  // of the folder, when its names were last right
    bool isTold = false; // the system told of changes since then, and they are in
    QMultiHash<QString, QString> byFolded;

    bool isUpToDate(const timespec& now) const {
        return isTold || (changed.tv_sec == now.tv_sec && changed.tv_nsec == now.tv_nsec);
    }
};

// Some systems part a letter from its marks (カ ゛): the name is the same.
QString folded(const QString& name) {
    return name.normalized(QString::NormalizationForm_C).toCaseFolded();
}

QMultiHash<QString, QString> read(const QByteArray& folder) {
    QMultiHash<QString, QString> names;
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.constData()), closedir);
    while (const dirent* entry = entries ? readdir(entries.get()) : nullptr) {
        const QString name = QFile::decodeName(entry->d_name);
        names.insert(folded(name), name);
    }
    return names;
}

// The system tells at once of every change that this computer makes. Changes that another one makes on a
// network drive show in the folder's time.
class Watcher {
public:
    QStringList find(const QString& folder, const QStringList& wanted) {
        const QMutexLocker lock(&m_mutex);
        const QMultiHash<QString, QString> names = namesIn(QFile::encodeName(folder));
        QStringList found;
        for (const QString& name : wanted) {
            const QString key = folded(name), spelled = names.contains(key, name) ? name : names.value(key);
            if (!spelled.isEmpty()) found << spelled;
        }
        return found;
    }

private:
    QMultiHash<QString, QString> namesIn(const QByteArray& path) {
        takeChanges();
        const int watch = inotify_add_watch(m_events.get(), path.constData(),
                                            IN_CREATE | IN_DELETE | IN_MOVED_FROM | IN_MOVED_TO |
                                                IN_DELETE_SELF | IN_ONLYDIR);
        if (watch < 0) return read(path); // too many watches: without memory

        struct stat status;
        if (::stat(path.constData(), &status) != 0) return {};
        waitForNews(watch, status.st_mtim);
        if (!m_folders.contains(watch)) makeRoom();
        Names& names = m_folders[watch];
        if (!names.isUpToDate(status.st_mtim)) names.byFolded = read(path);
        names.changed = status.st_mtim;
        names.isTold = false;
        return names.byFolded;
    }

    // A folder's time changes a moment before the system tells what has changed in it. Threads that fill one
    // folder together meet that moment all the time, and would read thousands of names again for each file.
    void waitForNews(int watch, const timespec& changed) {
        constexpr int patience = 100;
        for (int i = 0; i < patience; ++i) {
            const auto folder = m_folders.constFind(watch);
            if (folder == m_folders.cend() || folder->isUpToDate(changed)) return;
            sched_yield();
            takeChanges();
        }
    }

    void makeRoom() {
        constexpr int foldersRemembered = 32;
        if (m_folders.size() < foldersRemembered) return;
        for (auto folder = m_folders.begin(); folder != m_folders.end();) {
            inotify_rm_watch(m_events.get(), folder.key());
            folder = m_folders.erase(folder);
        }
    }

    void takeChanges() {
        alignas(inotify_event) char buffer[16384];
        for (;;) {
            const ssize_t size = ::read(m_events.get(), buffer, sizeof buffer);
            if (size <= 0) return;
            for (const char* at = buffer; at < buffer + size;) {
                const auto* event = reinterpret_cast<const inotify_event*>(at);
                take(*event);
                at += sizeof(inotify_event) + event->len;
            }
        }
    }

    void take(const inotify_event& event) {
        if (event.mask & IN_Q_OVERFLOW) m_folders.clear();
        if (event.mask & (IN_IGNORED | IN_DELETE_SELF)) m_folders.remove(event.wd);
        const auto folder = m_folders.find(event.wd);
        if (folder == m_folders.end() || event.len == 0) return;
        const QString name = QFile::decodeName(event.name), key = folded(name);
        folder->byFolded.remove(key, name);
        if (event.mask & (IN_CREATE | IN_MOVED_TO)) folder->byFolded.insert(key, name);
        folder->isTold = true;
    }

    QMutex m_mutex;
    FileHandle m_events{inotify_init1(IN_NONBLOCK | IN_CLOEXEC)};
    QHash<int, Names> m_folders; // by the number of their watch
};

} // namespace

QString FolderNames::find(const QString& folder, const QString& name) {
    return findAll(folder, {name}).value(0);
}

QStringList FolderNames::findAll(const QString& folder, const QStringList& names) {
    static Watcher watcher;
    return watcher.find(folder, names);
}

QString FolderNames::whyHidden(const QString& folder) {
    const auto isHidden = [](const QString& name) { return name.contains(QChar::ReplacementCharacter); };
    if (std::ranges::none_of(read(QFile::encodeName(folder)), isHidden)) return {};
    return QStringLiteral(
        "名前が文字化けしていて、開くことのできないフォルダまたはファイルがあります。\n"
        "ファイルマネージャーで名前を変更すると、開けるようになります。\n"
        "Windows の ZIP ファイルから取り出したものは、unar コマンドで展開し直すと、元の名前になります。");
}
