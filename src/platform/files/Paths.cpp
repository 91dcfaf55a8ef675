#include "Paths.h"

#include "Failure.h"
#include "FileAccess.h"
#include "FileHandle.h"
#include "FolderNames.h"

#include <QDir>
#include <QFile>

#include <cerrno>
#include <sys/stat.h>

namespace {

// What new files deny to others. It can only be read by changing it: before there are other threads.
const mode_t usualMask = [] {
    const mode_t mask = umask(0);
    umask(mask);
    return mask;
}();

// The target's own name with an ending, as far as names may be long.
QByteArray nameBeside(const QString& target) {
    constexpr qsizetype longest = 255;
    const QByteArray ending = ".XXXXXX";
    const QFileInfo info(target);
    QString name = info.fileName();
    while (QFile::encodeName(name).size() + ending.size() > longest)
        name.chop(1);
    return QFile::encodeName(info.path() + u'/' + name) + ending;
}

// A new file beside the target; it takes the target's place at the end, or vanishes.
class Replacement {
public:
    explicit Replacement(const QString& target) : m_target(target) {
        const QFileInfo info(target);
        if (info.isSymLink() && info.exists()) m_target = info.canonicalFilePath();
        if (info.isDir()) throw Failure::fromErrno(EISDIR, target);
        if (info.exists() && Paths::isReadOnly(m_target)) throw Failure::fromErrno(EACCES, target);

        m_name = nameBeside(m_target);
        m_file = FileHandle(mkostemp(m_name.data(), O_CLOEXEC));
        if (!m_file) {
            m_name.clear();
            fail();
        }

        if (info.exists()) {
            FileAccess::copy(m_target, QFile::decodeName(m_name));
        } else {
            const bool isShared = FileAccess::isShared(QFileInfo(m_target).path());
            fchmod(m_file.get(), (0666 & ~usualMask) | (isShared ? S_IRGRP | S_IWGRP : 0));
        }
    }

    ~Replacement() {
        if (!m_name.isEmpty()) ::unlink(m_name.constData());
    }

    Replacement(const Replacement&) = delete;
    Replacement& operator=(const Replacement&) = delete;

    int handle() const { return m_file.get(); }

    [[noreturn]] void fail() const { throw Failure::fromErrno(errno, m_target); }

    void write(const char* data, qsizetype size) {
        while (size > 0) {
            const ssize_t written = ::write(m_file.get(), data, size_t(size));
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) fail();
            data += written;
            size -= written;
        }
    }

    // Some servers' drives forget times that a file gets while it's still open.
    void finish(Paths::Durability durability, const timespec* times = nullptr) {
        if (durability == Paths::Durability::OnDisk && fsync(m_file.get()) != 0) fail();
        if (durability == Paths::Durability::OnItsWay)
            sync_file_range(m_file.get(), 0, 0, SYNC_FILE_RANGE_WRITE); // only a hint
        if (!m_file.close()) fail();
        if (times) utimensat(AT_FDCWD, m_name.constData(), times, 0);
        if (!FileAccess::rename(QFile::decodeName(m_name), m_target)) fail();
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

QString resolve(const QString& path) {
    if (path.isEmpty() || QFile::exists(path)) return path;
    const QString native = toNative(path);
    const qsizetype slash = native.lastIndexOf(u'/');
    const QString name = native.mid(slash + 1);
    if (slash < 0) {
        const QString found = FolderNames::find(QStringLiteral("."), name);
        return found.isEmpty() ? native : found;
    }
    if (name.isEmpty()) return slash == 0 ? native : resolve(native.left(slash)) + u'/';

    const QString parent = slash == 0 ? QString() : resolve(native.left(slash));
    const QString found = FolderNames::find(parent.isEmpty() ? QStringLiteral("/") : parent, name);
    return parent + u'/' + (found.isEmpty() ? name : found);
}

std::optional<QString> childFile(const QString& folder, const QString& name) {
    if (name.contains(u'/') || name.contains(u'\\')) return {};
    return below(folder, name);
}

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

QString linkOutOf(const QString& root, const QString& path) {
    const QString relative = QDir(root).relativeFilePath(path);
    if (relative == u".." || relative.startsWith(QStringLiteral("../"))) return path;
    QString place = QDir::cleanPath(root);
    for (const QString& part : relative.split(u'/')) {
        place += u'/' + part;
        const QFileInfo info(place);
        if (!info.isSymLink()) continue;
        const QString inside = QFileInfo(root).canonicalFilePath();
        const QString target = info.canonicalFilePath();
        if (target != inside && !target.startsWith(inside + u'/')) return place;
    }
    return {};
}

void requireInside(const QString& root, const QString& path) {
    if (const QString link = linkOutOf(root, path); !link.isEmpty())
        throw Failure(Failure::DeviceError,
                      QStringLiteral("フォルダの外を指すリンクのため、使用しません。\n") + link);
}

static Failure notPlain(const QString& path) {
    if (QFileInfo(path).isDir()) return Failure::fromErrno(EISDIR, path);
    return Failure(Failure::AccessDenied,
                   QStringLiteral("通常のファイルではないため、読み込みません。\n") + path);
}

QByteArray readFile(const QString& path) {
    QFile file(path);
    if (QFileInfo(path).exists() && !QFileInfo(path).isFile()) throw notPlain(path);
    if (!file.open(QFile::ReadOnly)) throw Failure::fromErrno(errno, path);
    const QByteArray content = file.readAll();
    if (file.error() != QFile::NoError)
        throw Failure(Failure::DeviceError, path + u'\n' + file.errorString());
    return content;
}

void writeFile(const QString& path, const QByteArray& content, Durability durability) {
    Replacement replacement(path);
    replacement.write(content.constData(), content.size());
    replacement.finish(durability);
}

void copyFile(const QString& from, const QString& to, Durability durability) {
    const FileHandle source = FileHandle::open(QFile::encodeName(from), O_RDONLY | O_NONBLOCK);
    struct stat status;
    if (!source || fstat(source.get(), &status) != 0) throw Failure::fromErrno(errno, from);
    if (!S_ISREG(status.st_mode)) throw notPlain(from);
    struct statx fresh {}; // see basFileTime::LastWrite
    if (statx(source.get(), "", AT_EMPTY_PATH | AT_STATX_FORCE_SYNC, STATX_MTIME, &fresh) == 0)
        status.st_mtim = {fresh.stx_mtime.tv_sec, fresh.stx_mtime.tv_nsec};

    Replacement replacement(to);
    // The system copies on its own, without a way through this program, as far as it can. The loop below does
    // the rest, and tells what went wrong.
    while (copy_file_range(source.get(), nullptr, replacement.handle(), nullptr, 1 << 30, 0) > 0) {
    }
    QByteArray buffer(1 << 17, Qt::Uninitialized);
    for (;;) {
        const ssize_t size = ::read(source.get(), buffer.data(), size_t(buffer.size()));
        if (size < 0 && errno == EINTR) continue;
        if (size < 0) throw Failure::fromErrno(errno, from);
        if (size == 0) break;
        replacement.write(buffer.constData(), size);
    }
    const timespec times[] = {status.st_atim, status.st_mtim};
    futimens(replacement.handle(), times);
    replacement.finish(durability, times);
}

void flushDrive(const QString& folder) {
    const FileHandle handle = FileHandle::open(QFile::encodeName(folder), O_RDONLY | O_DIRECTORY);
    if (!handle || syncfs(handle.get()) != 0) throw Failure::fromErrno(errno, folder);
}

bool removeFolder(const QString& path) {
    return QFileInfo(path).isSymLink() ? QFile::remove(path) : QDir(path).removeRecursively();
}

bool isReadOnly(const QString& path) {
    const QByteArray name = QFile::encodeName(path);
    struct stat status;
    if (::stat(name.constData(), &status) != 0) return false;
    // The write bits count for an administrator too, whom the system would let write.
    if ((status.st_mode & 0222) == 0) return true;
    // A file that only this computer remembers is gone.
    return ::access(name.constData(), W_OK) != 0 && errno != ENOENT && errno != ESTALE;
}

} // namespace Paths
