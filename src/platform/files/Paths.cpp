/*
 * Finds, checks, reads and writes files by paths that may come from outside. below judges a path
 * by its text alone and leaves its spelling to resolve; linkOutOf judges it by the links on the
 * disk, so neither check replaces the other. What is written goes into an UnfinishedFile that
 * takes the target's name last, so an exception before that leaves the target as it was.
 */
#include "Paths.h"

#include "Failure.h"
#include "FileHandle.h"
#include "FolderNames.h"
#include "UnfinishedFile.h"

#include <QDir>
#include <QFile>

#include <algorithm>
#include <cerrno>
#include <sys/stat.h>

namespace Paths {

QString toNative(const QString& stored) {
    return QString(stored).replace(u'\\', u'/');
}

QString toStored(const QString& native) {
    return QString(native).replace(u'/', u'\\');
}

// Resolves the parent first, then looks the last name up in it. With Data/img/a.png on the disk,
// data\IMG\A.PNG becomes data/IMG/A.PNG, its parent becomes Data/img, and the look-up there gives
// Data/img/a.png.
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

    // For /x the parent stays empty, so that joining gives /x and not //x.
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
    // Even a/../b is refused, though it would stay below the root.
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
        // The added slash matters: /job2/a begins with the root /job, but not with /job/. A link
        // to nothing has an empty target and counts as leading out.
        if (target != inside && !target.startsWith(inside + u'/')) return place;
    }
    return {};
}

void requireInside(const QString& root, const QString& path) {
    if (const QString link = linkOutOf(root, path); !link.isEmpty())
        throw Failure(Failure::DeviceError,
                      QStringLiteral("フォルダの外を指すリンクのため、使用しません。\n") + link);
}

Failure notPlain(const QString& path) {
    if (QFileInfo(path).isDir()) return Failure::fromErrno(EISDIR, path);
    return Failure(Failure::AccessDenied,
                   QStringLiteral("通常のファイルではないため、読み込みません。\n") + path);
}

QByteArray readFile(const QString& path) {
    QFile file(path);
    // Asked before opening, which would wait at a pipe for a writer. A missing file passes, and
    // open gives the reason.
    if (QFileInfo(path).exists() && !QFileInfo(path).isFile()) throw notPlain(path);
    if (!file.open(QFile::ReadOnly)) throw Failure::fromErrno(errno, path);
    const QByteArray content = file.read(file.size()); // those of the system may have no end
    if (file.error() != QFile::NoError)
        throw Failure(Failure::DeviceError, path + u'\n' + file.errorString());
    return content;
}

// A link stays, and the file that it leads to is replaced.
static QString behindLink(const QString& path) {
    const QFileInfo info(path);
    // A link to nothing isn't followed: its own path becomes the target.
    return info.isSymLink() && info.exists() ? info.canonicalFilePath() : path;
}

void writeFile(const QString& path, const QByteArray& content, Durability durability) {
    UnfinishedFile file(behindLink(path), UnfinishedFile::Kind::Replacement);
    file.write(content);
    file.finish(durability);
}

void copyFile(const QString& from, const QString& to, Durability durability) {
    UnfinishedFile file(behindLink(to), UnfinishedFile::Kind::Replacement);
    file.copy(from);
    file.finish(durability);
}

void copyNew(const QString& from, const QString& to, Durability durability) {
    UnfinishedFile file(to, UnfinishedFile::Kind::New);
    file.copy(from);
    file.finish(durability);
}

static bool isStored(const QString& path) {
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    return file && fsync(file.get()) == 0;
}

void flushDrive(const QString& folder, const QStringList& own) {
    const FileHandle handle = FileHandle::open(QFile::encodeName(folder), O_RDONLY | O_DIRECTORY);
    if (handle && syncfs(handle.get()) == 0) return;
    // Kept before isStored, whose calls can change errno.
    const Failure reason = Failure::fromErrno(errno, folder);
    // syncfs may have failed for somebody else's file, so fsync decides for each own one; without
    // own files the fault stands.
    if (own.isEmpty() || !std::ranges::all_of(own, isStored)) throw reason;
}

bool removeFolder(const QString& path) {
    // removeRecursively would go through a link and empty the folder behind it.
    return QFileInfo(path).isSymLink() ? QFile::remove(path) : QDir(path).removeRecursively();
}

bool isReadOnly(const QString& path) {
    const QByteArray name = QFile::encodeName(path);
    struct stat status;
    // A missing file isn't read-only, so that new ones can be made.
    if (::stat(name.constData(), &status) != 0) return false;
    // The write bits count for an administrator too, whom the system would let write.
    if ((status.st_mode & 0222) == 0) return true;
    // A file that only this computer remembers is gone.
    return ::access(name.constData(), W_OK) != 0 && errno != ENOENT && errno != ESTALE;
}

} // namespace Paths
