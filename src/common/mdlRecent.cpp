/*
 * Keeps the recently used files and folders as numbered settings, File1 to File9 and Folder1 to
 * Folder9, with the latest first. Reading leaves out entries that are gone or that repeat an
 * earlier one in another spelling. Adding works on the list read that way, puts the new path in
 * front and writes the slots again.
 */
#include "mdlRecent.h"

#include "Paths.h"
#include "basRegCtrlEx.h"

#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QSet>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <mntent.h>

static constexpr int slotCount = 9;
static constexpr int slowAnswer = 3000; // milliseconds

namespace {

QString slot(const char* list, int number) {
    return list + QString::number(number);
}

QString read(const char* list, int number) {
    return basRegCtrlEx::GetAppSettingText("Recent", slot(list, number));
}

void write(const char* list, int number, const QString& path) {
    basRegCtrlEx::SaveAppSetting("Recent", slot(list, number), path);
}

// One text for all spellings of a path; empty when there is nothing there.
QString identityOf(const QString& path) {
    return QFileInfo(Paths::resolve(path)).canonicalFilePath();
}

// Where the drive is mounted that the folder lies on, by their names alone: a dead server would have to be
// waited for. The folder itself when it isn't below a mount of its own.
QString mountOf(const QString& folder) {
    QString mount;
    FILE* mounts = setmntent("/proc/self/mounts", "r");
    while (const mntent* each = mounts ? getmntent(mounts) : nullptr) {
        const QString place = QFile::decodeName(each->mnt_dir);
        // The longest mount point that holds the folder wins, and a size above 1 is asked for so
        // that the root doesn't count. The added slashes keep /mnt/a from matching /mnt/ab.
        if (place.size() > std::max<qsizetype>(mount.size(), 1) && (folder + u'/').startsWith(place + u'/'))
            mount = place;
    }
    if (mounts) endmntent(mounts);
    return mount.isEmpty() ? folder : mount;
}

// Folders on a server that doesn't answer aren't asked for again while the program runs.
bool answersInTime(const QString& folder) {
    static QSet<QString> slowRoots;
    const QString root = mountOf(folder);
    // Must come before the question whether the folder exists, since that is the call that can
    // block.
    if (slowRoots.contains(root)) return false;
    QElapsedTimer timer;
    timer.start();
    const bool exists = QFileInfo::exists(folder);
    // The wait isn't cut short, only measured. A late answer is dropped even when the folder
    // exists, and its whole mount is passed over from then on.
    if (timer.elapsed() <= slowAnswer) return exists;
    slowRoots.insert(root);
    return false;
}

QStringList recent(const char* list, const std::function<bool(const QString&)>& accepts) {
    QStringList result;
    QSet<QString> known;
    for (int number = 1; number <= slotCount; ++number) {
        const QString path = read(list, number);
        // accepts comes before identityOf, which asks the file system too and would wait for a
        // slow server again.
        if (path.isEmpty() || !accepts(path)) continue;
        const QString identity = identityOf(path);
        if (identity.isEmpty() || known.contains(identity)) continue;
        known.insert(identity);
        result << path;
    }
    return result;
}

void add(const char* list, QStringList paths, const QString& path) {
    const QString identity = identityOf(path);
    // An older entry for the same place gives way, so a path used again moves to the front instead
    // of standing twice.
    paths.removeIf([&](const QString& other) { return other == path || identityOf(other) == identity; });
    paths.prepend(path);
    // Slots past the end of the list keep what they held. Where that repeats an entry written
    // here, recent shows it once.
    for (int number = 1; number <= qMin<int>(slotCount, paths.size()); ++number)
        write(list, number, paths[number - 1]);
}

void clear(const char* list) {
    for (int number = 1; number <= slotCount; ++number)
        if (!read(list, number).isEmpty()) write(list, number, {});
}

} // namespace

QStringList mdlRecent::GetRecentFiles() {
    return recent("File", [](const QString&) { return true; });
}

QStringList mdlRecent::GetRecentFolders() {
    return recent("Folder", answersInTime);
}

void mdlRecent::AddRecentFile(const QString& path) {
    add("File", GetRecentFiles(), path);
}

void mdlRecent::AddRecentFolder(const QString& path) {
    add("Folder", GetRecentFolders(), path);
}

void mdlRecent::SaveRecentFiles(const QStringList& paths) {
    // An empty list leaves the stored one alone; clearing has its own function.
    if (paths.isEmpty()) return;
    // Cleared first, so that a shorter list leaves no old entries in the slots behind it.
    ClearRecentFiles();
    for (int number = 1; number <= qMin<int>(slotCount, paths.size()); ++number)
        write("File", number, paths[number - 1]);
}

void mdlRecent::ClearRecentFiles() {
    clear("File");
}

void mdlRecent::ClearRecentFolders() {
    clear("Folder");
}
