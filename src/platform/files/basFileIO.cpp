/*
 * Splits and formats path texts by plain string work, and asks the file system about folders and
 * drives. Questions about a drive first go back to the nearest part of the path that exists, so a
 * path still to be made gets the answer of the mount it would lie on. Figures of space all pass
 * through known(), which turns an unknown value into nothing. Only AnswersInTime keeps changing
 * state between calls: a table of checks still waiting for a drive, under a mutex.
 */
#include "basFileIO.h"

#include "Background.h"
#include "FileAccess.h"
#include "Paths.h"
#include "basFileExist.h"

#include <QDir>
#include <QLocale>
#include <QMimeDatabase>
#include <QRegularExpression>
#include <QStorageInfo>
#include <QTemporaryFile>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <mntent.h>
#include <mutex>

using namespace std::chrono_literals;

namespace {

constexpr bool isSeparator(QChar c) {
    return c == u'/' || c == u'\\';
}

qsizetype lastSeparator(const QString& path) {
    return std::max(path.lastIndexOf(u'/'), path.lastIndexOf(u'\\'));
}

QString grouped(double number, int decimals = 0) {
    // Halves away from zero, as people round.
    const double unit = std::pow(10, decimals);
    // With two decimals 0.125 becomes 12.5, then 13, then 0.13.
    return QLocale(QLocale::English).toString(std::round(number * unit) / unit, 'f', decimals);
}

// The part of a path that exists already; empty for a path without a root.
QString existingPart(const QString& path) {
    QString existing = Paths::resolve(path.trimmed());
    if (!QDir::isAbsolutePath(existing)) return {};
    // Ends at "/" at the latest, which exists. A relative path would end at "." and so name the
    // current folder, hence the return above.
    while (!QFileInfo::exists(existing))
        existing = QFileInfo(existing).path();
    return existing;
}

// The mount that a path lies on, or would lie on when it is made.
QStorageInfo driveOf(const QString& path) {
    const QString existing = existingPart(path);
    return existing.isEmpty() ? QStorageInfo() : QStorageInfo(existing);
}

// Below a changed root the list of mounts lacks the root itself.
QString rootOf(const QString& path) {
    const QString root = driveOf(path).rootPath();
    return root.isEmpty() ? QStringLiteral("/") : root;
}

// Asked of the path itself, not of the list of mounts; all values -1 when it can't be told. KDE's mounts
// (kio-fuse 5.0) say 0 of everything: their drives count as large, until a write fails.
std::filesystem::space_info spaceOf(const QString& path) {
    constexpr std::uintmax_t plenty = 1LL << 50, unknown = -1;
    std::error_code error;
    const auto space = std::filesystem::space(QFile::encodeName(existingPart(path)).toStdString(), error);
    // The order is capacity, free, available: only the free space is taken as plenty (2^50 bytes),
    // the other two read as nothing.
    return space.capacity == 0 ? std::filesystem::space_info{unknown, plenty, unknown} : space;
}

std::optional<qint64> known(std::uintmax_t bytes) {
    // The unknown value is the largest unsigned number and turns into -1 here; 0 stays a real
    // answer.
    return qint64(bytes) < 0 ? std::nullopt : std::optional(qint64(bytes));
}

// A root as Windows spells it, in data that came from there: "C:\", or server and share.
QString windowsRoot(const QString& path) {
    // "C:\a" gives "C:\", "C:" gives itself, "\\server\share\a" gives "\\server\share"; "C:a" and
    // relative paths give an empty text.
    static const QRegularExpression root(QStringLiteral(R"(^(?:[A-Za-z]:(?:\\|$)|\\\\[^\\]+\\[^\\]+))"));
    return root.match(path).captured();
}

} // namespace

namespace basFileIO {

QString GetParentPath(const QString& path) {
    const qsizetype separator = lastSeparator(path);
    // Without this "/a" would give an empty text instead of the root.
    if (separator == 0 && path[0] == u'/') return QStringLiteral("/");
    return separator < 0 ? path : path.left(separator);
}

QString GetFileName(const QString& path) {
    return path.mid(lastSeparator(path) + 1);
}

QString GetFileBaseName(const QString& path) {
    const QString name = GetFileName(path);
    const qsizetype point = name.lastIndexOf(u'.');
    // "a.tar.gz" gives "a.tar", and ".profile" an empty text.
    return point < 0 ? name : name.left(point);
}

QString GetExtension(const QString& path) {
    const QString name = GetFileName(path);
    return name.mid(name.lastIndexOf(u'.') + 1);
}

QString RemoveExtension(const QString& path) {
    // The search starts behind the last separator, so a point in a folder's name doesn't count:
    // "a.b/c" stays whole, "a.b/c.tar.gz" gives "a.b/c".
    const qsizetype point = path.indexOf(u'.', lastSeparator(path) + 1);
    return point < 0 ? path : path.left(point);
}

QString AddBackslash(const QString& path) {
    if (path.isEmpty() || isSeparator(path.back())) return path;
    // A backslash only where the path has backslashes and no slash; "a" and "a\b/c" get a slash.
    return path + (path.contains(u'\\') && !path.contains(u'/') ? u'\\' : u'/');
}

QString RemoveBackslash(const QString& path) {
    QString shorter = path;
    while (!shorter.isEmpty() && shorter != u"/" && isSeparator(shorter.back()))
        shorter.chop(1);
    return shorter;
}

QString RemoveQuotes(const QString& text) {
    QString inner = text.trimmed();
    // Takes off nested pairs one by one. The size test keeps a lone quote from pairing with
    // itself.
    while (inner.size() > 1 && (inner[0] == u'"' || inner[0] == u'\'') && inner.back() == inner[0])
        inner = inner.mid(1, inner.size() - 2).trimmed();
    return inner;
}

qint64 RoundUpToUnit(qint64 size, qint64 unit) {
    if (unit <= 0) return size;
    // A size of 0 still takes one unit. With a unit of 4096, 4096 gives 4096 and 4097 gives 8192.
    return size <= 0 ? unit : unit * ((size - 1) / unit + 1);
}

int FilterFileNameChar(int character, bool strict) {
    const QString refused = strict ? QStringLiteral("\\/:*?\"<>|+,;=[]") : QStringLiteral("\\/:*?\"<>|");
    return character > 0 && refused.contains(QChar(char16_t(character))) ? 0 : character;
}

QString FormatFileSize(qint64 bytes, SizeForm form) {
    static const QStringList units = {QStringLiteral(" バイト"), QStringLiteral(" KB"), QStringLiteral(" MB"),
                                      QStringLiteral(" GB"),     QStringLiteral(" TB"), QStringLiteral(" PB"),
                                      QStringLiteral(" EB")};
    double value = double(bytes);
    int unit = 0;
    if (bytes >= 1024) {
        // Moves on at 1000, not 1024, so that no more than three digits stand before the point:
        // 1,023,999 bytes round to 1000 KB and become 0.98 MB. The test above keeps 1000 to 1023
        // in bytes.
        for (; std::round(value) >= 1000; ++unit)
            value /= 1024;
    }
    if (bytes == 0) return QStringLiteral("0") + units[0];
    // 1500 bytes give 1.46 KB, 102,400 give 100 KB. The viewer's form has decimals for bytes too.
    const bool withDecimals = (unit > 0 || form == SizeForm::Viewer) && std::round(value) < 100;
    QString number = grouped(value, withDecimals ? 2 : 0);
    if (form == SizeForm::Viewer) number.remove(u',');
    return number + units[unit];
}

QString FormatFileSizeKB(qint64 bytes) {
    if (bytes <= 0) return QStringLiteral("0 KB");
    // Taking 1 off before rounding halves to even sends them to the odd number: 1.5 KB gives 1,
    // 2.5 KB gives 3. The maximum keeps small files from showing 0 KB.
    return grouped(std::max(std::nearbyint(double(bytes) / 1024 - 1) + 1, 1.)) + QStringLiteral(" KB");
}

QString GetFileTypeName(const QString& path) {
    if (basFileExist::FileExists(path)) {
        const QMimeType type = QMimeDatabase().mimeTypeForFile(Paths::resolve(path));
        const QString comment = type.comment().trimmed();
        if (!type.isDefault() && !comment.isEmpty()) return comment;
    }
    return GetTypeNameByExtension(GetExtension(path));
}

QString GetTypeNameByExtension(const QString& extension) {
    return extension + QStringLiteral(" ファイル");
}

QString GetDriveKindName(const QString& path) {
    switch (GetDriveKind(path)) {
    case Removable:
        return QStringLiteral("リムーバブル ディスク");
    case Fixed:
        return QStringLiteral("ハード ディスク");
    case Network:
        return QStringLiteral("ネットワーク ドライブ");
    case CdRom:
        return QStringLiteral("CD-ROM");
    default:
        return {};
    }
}

bool CreateFolderPath(const QString& path) {
    // Cleaned of a slash at the end, so that info.path() below is the parent and not the same
    // folder again.
    const QString folder = QDir::cleanPath(Paths::resolve(path));
    if (!QDir::isAbsolutePath(folder)) return false;
    const QFileInfo info(folder);
    if (info.isDir()) return true;
    // Makes the parents first, back to the first folder that exists. A file in the way ends it.
    if (info.exists() || !CreateFolderPath(info.path())) return false;
    if (!QDir().mkdir(folder)) return QFileInfo(folder).isDir(); // another program was faster
    // Reached only for a folder made by this very call; those that were there already are left
    // alone.
    FileAccess::shareNew(folder);
    return true;
}

bool IsFolderWritable(const QString& path) {
    const QString folder = Paths::resolve(path.trimmed());
    if (folder.isEmpty() || !QFileInfo(folder).isDir()) return false;
    // Tries it with a real file, which also tells of a read-only mount; QTemporaryFile removes it
    // on return.
    QTemporaryFile probe(QDir(folder).filePath(QStringLiteral("f.XXXXXX")));
    return probe.open();
}

QString GetRelativePath(const QString& fromFolder, const QString& toFile) {
    return QDir(fromFolder).relativeFilePath(toFile);
}

QString GetPathRoot(const QString& path) {
    const QString trimmed = path.trimmed();
    return trimmed.startsWith(u'/') ? rootOf(trimmed) : windowsRoot(trimmed);
}

bool IsRootPath(const QString& path) {
    const QString trimmed = path.trimmed();
    // The empty match of windowsRoot would equal an empty text and make it a root.
    if (trimmed.isEmpty()) return false;
    if (trimmed.startsWith(u'/')) return QDir::cleanPath(trimmed) == rootOf(trimmed);
    return windowsRoot(trimmed) == trimmed;
}

int GetDriveKind(const QString& path) {
    const QStorageInfo drive = driveOf(path);
    // A path that has an existing part but no valid mount counts as fixed; only one without a root
    // is unknown.
    if (!drive.isValid()) return existingPart(path).isEmpty() ? Unknown : Fixed;
    return Drives::kindOf(drive);
}

bool AnswersInTime(const QString& path, bool isWanted) {
    static std::mutex mutex;
    static std::map<QString, std::future<void>> unanswered; // by the mount, or the link that leads there
    const auto isReady = [](const std::future<void>& answer, std::chrono::seconds patience) {
        return answer.wait_for(patience) == std::future_status::ready;
    };
    // The slash on both sides keeps "/mnt/ab" from counting as below "/mnt/a".
    const auto isBelow = [&](const auto& silent) { return (path + u'/').startsWith(silent.first + u'/'); };
    const auto isSilent = [&](const auto& silent) { return isBelow(silent) && !isReady(silent.second, 0s); };
    {
        // Held for the look at the table only, not while waiting, so one silent drive doesn't hold
        // up questions about others.
        const std::lock_guard guard(mutex);
        if (!isWanted && std::ranges::any_of(unanswered, isSilent)) return false;
    }

    const QString mount = Drives::mountPointOf(path);
    // Shared with the background task, which may outlive this call, and atomic because it is read
    // here while that still runs.
    const auto reached = std::make_shared<std::atomic<qsizetype>>(mount.size());
    std::future<void> answer =
        inBackground([path, reached, end = mount == path ? 0 : mount.size()]() mutable {
            while (end < path.size()) {
                // With the mount "/mnt/nas", "/mnt/nas/a/b" is looked at as "/mnt/nas/a" and then
                // whole. A path that is itself the mount is walked from its start.
                const qsizetype next = path.indexOf(u'/', end + 1);
                end = next < 0 ? path.size() : next;
                const QFileInfo folder(path.left(end));
                if (!folder.isSymLink()) continue;
                *reached = end;
                folder.exists(); // follows it
            }
            QFileInfo::exists(path);
        });
    const bool answers = isReady(answer, 3s);
    const std::lock_guard guard(mutex);
    if (answers)
        std::erase_if(unanswered, isBelow);
    else
        unanswered[path.left(*reached)] = std::move(answer);
    return answers;
}

bool IsDriveReady(const QString& path) {
    return known(spaceOf(path).capacity).has_value();
}

qint64 GetSectorSize(const QString& path) {
    const int size = driveOf(path).blockSize();
    // Never 0 or less, so the result can be divided by.
    return size > 0 ? size : 512;
}

qint64 GetFreeDiskSpace(const QString& path) {
    // Unlike the two below, this gives 0 for unknown, the same as for a full drive.
    return known(spaceOf(path).free).value_or(0);
}

std::optional<qint64> GetAvailableDiskSpace(const QString& path) {
    return known(spaceOf(path).available);
}

std::optional<qint64> GetTotalDiskSpace(const QString& path) {
    return known(spaceOf(path).capacity);
}

} // namespace basFileIO
