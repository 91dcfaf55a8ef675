/*
 * Finds files by paths written with backslashes or in other letter case, and replaces files in one
 * step. A path is resolved from its topmost folder down, each level asking trueName for the real
 * spelling, which keeps the listings of a few folders behind a mutex. Paths relative to a root are
 * checked for their form before the disk is asked. Writing and copying both fill a Replacement,
 * and the target stays as it was until finish renames the new file over it.
 */
#include "Paths.h"

#include "Failure.h"
#include "FileHandle.h"

#include <QDir>
#include <QFile>
#include <QHash>
#include <QMutex>

#include <cerrno>
#include <ctime>
#include <dirent.h>
#include <memory>
#include <sys/stat.h>

namespace {

// --- look-up without regard to letter case ------------------------------------------------------------

QString folded(const QString& name) {
    return name.toCaseFolded();
}

bool isSame(const timespec& a, const timespec& b) {
    return a.tv_sec == b.tv_sec && a.tv_nsec == b.tv_nsec;
}

// The visitor returns false to stop. The name it gets holds only until the next entry is read. A
// folder that can't be opened counts as empty.
template <typename Visit>
void forEachName(const QByteArray& folder, Visit&& visit) {
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.constData()), closedir);
    if (!entries) return;
    while (const dirent* entry = readdir(entries.get()))
        if (!visit(entry->d_name)) return;
}

// The true spelling of a name in a folder; empty when there is none. The names of a quiet folder are
// remembered; one that was changed just now is read through, since its time may not show the next change.
QString trueName(const QString& folder, const QString& name) {
    struct Names {
        timespec changed{};
        QHash<QString, QString> byFolded;
    };
    static QMutex mutex;
    static QHash<QString, Names> remembered;
    constexpr int foldersRemembered = 16;
    constexpr time_t quietSeconds = 3; // the times of some drives are that coarse

    const QByteArray path = QFile::encodeName(folder);
    struct stat status;
    if (::stat(path.constData(), &status) != 0) return {};
    const QString wanted = folded(name);

    const QMutexLocker lock(&mutex);
    const auto known = remembered.constFind(folder);
    // A name that isn't in the remembered listing gives an empty string here, without another look
    // at the folder.
    if (known != remembered.constEnd() && isSame(known->changed, status.st_mtim))
        return known->byFolded.value(wanted);

    // A folder changed at second 100 is read through until 102 and remembered from 103 on. A
    // listing kept earlier could miss a change that bears the same time.
    if (status.st_mtim.tv_sec + quietSeconds > std::time(nullptr)) {
        const QByteArray bytes = QFile::encodeName(name);
        // For plain ASCII names the bytes can be compared directly, which spares decoding each
        // entry.
        const bool isAscii = std::all_of(bytes.begin(), bytes.end(), [](char c) { return uchar(c) < 0x80; });
        QString found;
        forEachName(path, [&](const char* entry) {
            const bool matches = isAscii ? qstricmp(entry, bytes.constData()) == 0
                                         : folded(QFile::decodeName(entry)) == wanted;
            if (matches) found = QFile::decodeName(entry);
            return !matches;
        });
        return found;
    }

    // Cleared before the reference below is taken, which would otherwise dangle.
    if (remembered.size() >= foldersRemembered) remembered.clear();
    Names& names = remembered[folder];
    // This time was read before the listing. If the folder changes in between, its time no longer
    // matches and the next call reads it again.
    names = {status.st_mtim, {}};
    forEachName(path, [&](const char* entry) {
        const QString spelled = QFile::decodeName(entry);
        // Of two names that differ only in case, the one listed last wins.
        names.byFolded.insert(folded(spelled), spelled);
        return true;
    });
    return names.byFolded.value(wanted);
}

// --- replacing files ----------------------------------------------------------------------------------

// A new file beside the target; it takes the target's place at the end, or vanishes.
class Replacement {
public:
    explicit Replacement(const QString& target) : m_target(target) {
        const QFileInfo info(target);
        // Renaming over a link would replace the link itself, so the file behind it becomes the
        // target. A link that leads nowhere is replaced.
        if (info.isSymLink() && info.exists()) m_target = info.canonicalFilePath();
        if (info.isDir()) throw Failure::fromErrno(EISDIR, target);
        // Renaming asks only for rights in the folder, so a write-protected file would be replaced
        // without this check.
        if (info.exists() && Paths::isReadOnly(m_target)) throw Failure::fromErrno(EACCES, target);

        // In the same folder, because a rename can't cross file systems. mkostemp writes the name
        // it chose over the X's.
        m_name = QFile::encodeName(m_target) + ".XXXXXX";
        m_file = FileHandle(mkostemp(m_name.data(), O_CLOEXEC));
        if (!m_file) {
            m_name.clear();
            fail();
        }

        struct stat old;
        if (::stat(QFile::encodeName(m_target).constData(), &old) == 0) {
            fchmod(m_file.get(), old.st_mode & 07777);
        } else {
            // mkostemp gives rights to the owner alone, so a new file gets the usual ones: with a
            // mask of 022, 0644. The mask can only be read by setting it, hence the second call.
            const mode_t mask = umask(0);
            umask(mask);
            fchmod(m_file.get(), 0666 & ~mask);
        }
    }

    // The name is empty once the file has taken its place; until then every way out removes it.
    ~Replacement() {
        if (!m_name.isEmpty()) ::unlink(m_name.constData());
    }

    Replacement(const Replacement&) = delete;
    Replacement& operator=(const Replacement&) = delete;

    int handle() const { return m_file.get(); }

    // To be called right after the failed call, before anything else can change errno.
    [[noreturn]] void fail() const { throw Failure::fromErrno(errno, m_target); }

    // The system may take fewer bytes than offered, so the loop goes on with the rest.
    void write(const char* data, qsizetype size) {
        while (size > 0) {
            const ssize_t written = ::write(m_file.get(), data, size_t(size));
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) fail();
            data += written;
            size -= written;
        }
    }

    // The order matters: content on the disk, then closing, which can still report a failed write
    // on network drives, then the renaming. A failure at any step leaves the old target as it was.
    void finish(Paths::Durability durability) {
        if (durability == Paths::Durability::OnDisk && fsync(m_file.get()) != 0) fail();
        if (!m_file.close()) fail();
        if (::rename(m_name.constData(), QFile::encodeName(m_target).constData()) != 0) fail();
        m_name.clear();
    }

private:
    QString m_target;
    QByteArray m_name;
    FileHandle m_file;
};

} // namespace

namespace Paths {

QString toNative(const QString& stored) {
    return QString(stored).replace(u'\\', u'/');
}

QString toStored(const QString& native) {
    return QString(native).replace(u'/', u'\\');
}

// With data/img.jpg on the disk, "Data\IMG.JPG" first has its folder resolved to "data", then the
// name, and gives "data/img.jpg". Parts that aren't found keep their spelling, so the result can
// also name a file yet to be made.
QString resolve(const QString& path) {
    if (path.isEmpty() || QFile::exists(path)) return path;
    const QString native = toNative(path);
    const qsizetype slash = native.lastIndexOf(u'/');
    const QString name = native.mid(slash + 1);
    if (slash < 0) {
        const QString found = trueName(QStringLiteral("."), name);
        return found.isEmpty() ? native : found;
    }
    if (name.isEmpty()) return slash == 0 ? native : resolve(native.left(slash)) + u'/';

    // Empty for the root, so that "/x" doesn't become "//x".
    const QString parent = slash == 0 ? QString() : resolve(native.left(slash));
    const QString found = trueName(parent.isEmpty() ? QStringLiteral("/") : parent, name);
    return parent + u'/' + (found.isEmpty() ? name : found);
}

std::optional<QString> childFile(const QString& folder, const QString& name) {
    if (name.contains(u'/') || name.contains(u'\\')) return {};
    return below(folder, name);
}

// Nothing is returned for a refused path; one that merely doesn't exist is returned all the same.
// Doubled slashes collapse: "a//b" is a/b.
std::optional<QString> below(const QString& root, const QString& relative) {
    const QString path = toNative(relative);
    if (path.isEmpty() || path.startsWith(u'/') || path.contains(QChar(0))) return {};
    // "C:" would leave the root wherever drives have letters.
    if (path.size() > 1 && path[1] == u':') return {};
    const QStringList parts = path.split(u'/', Qt::SkipEmptyParts);
    for (const QString& part : parts)
        if (part == u"." || part == u"..") return {};
    return resolve(QDir(root).filePath(parts.join(u'/')));
}

void writeFile(const QString& path, const QByteArray& content, Durability durability) {
    Replacement replacement(path);
    replacement.write(content.constData(), content.size());
    replacement.finish(durability);
}

void copyFile(const QString& from, const QString& to, Durability durability) {
    const FileHandle source = FileHandle::open(QFile::encodeName(from), O_RDONLY);
    struct stat status;
    if (!source || fstat(source.get(), &status) != 0) throw Failure::fromErrno(errno, from);
    // Opening a folder to read succeeds, so it is turned away here, before a new file is made.
    if (S_ISDIR(status.st_mode)) throw Failure::fromErrno(EISDIR, from);

    Replacement replacement(to);
    QByteArray buffer(1 << 20, Qt::Uninitialized);
    for (;;) {
        const ssize_t size = ::read(source.get(), buffer.data(), size_t(buffer.size()));
        if (size < 0 && errno == EINTR) continue;
        if (size < 0) throw Failure::fromErrno(errno, from);
        if (size == 0) break;
        replacement.write(buffer.constData(), size);
    }
    // Set after the last write, which would change the time again, and while the file is still
    // open.
    const timespec times[] = {status.st_atim, status.st_mtim};
    futimens(replacement.handle(), times);
    replacement.finish(durability);
}

// A missing file isn't read-only. Mode 0444 is, whoever asks; with 0644 the answer depends on
// whether this user may write.
bool isReadOnly(const QString& path) {
    const QByteArray name = QFile::encodeName(path);
    struct stat status;
    if (::stat(name.constData(), &status) != 0) return false;
    // The write bits count for an administrator too, whom the system would let write.
    return (status.st_mode & 0222) == 0 || ::access(name.constData(), W_OK) != 0;
}

} // namespace Paths
