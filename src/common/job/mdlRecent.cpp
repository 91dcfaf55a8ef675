/*
 * Keeps two lists of paths in the settings, in the slots File1 to File9 and Folder1 to Folder9
 * below "Recent". Reading goes through recent(), which leaves out what is gone or named twice.
 * Adding takes that list, puts the new path first and writes it back, so the slots are tidied on
 * the way.
 */
#include "mdlRecent.h"

#include "Paths.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QFileInfo>
#include <QSet>

static constexpr int slotCount = 9;
static constexpr char files[] = "File", folders[] = "Folder";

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

// One text for all spellings of a path.
QString identityOf(const QString& path) {
    // canonicalFilePath is empty for what doesn't exist. Then, and when the place doesn't answer
    // in time, the path as written has to do.
    const QString found =
        basFileIO::AnswersInTime(path) ? QFileInfo(Paths::resolve(path)).canonicalFilePath() : QString();
    return found.isEmpty() ? path : found;
}

// Only when it's missing among other things. Without its drive a mount point is an empty folder, or none.
bool isGone(const QString& path, const QString& around) {
    return basFileIO::AnswersInTime(path) && !basFileExist::PathExists(path) && !QDir(around).isEmpty();
}

QStringList recent(const char* list) {
    // Compares addresses, not texts: callers must pass the very arrays above.
    const bool isFile = list == files;
    QStringList result;
    QSet<QString> known;
    for (int number = 1; number <= slotCount; ++number) {
        const QString path = read(list, number);
        if (!path.startsWith(u'/')) continue;
        const QString folder = basFileIO::GetParentPath(path); // of a file that of its job
        // For /jobs/a/x.db it is /jobs that must hold something, since the whole folder "a" may
        // have been deleted.
        if (isGone(path, isFile ? basFileIO::GetParentPath(folder) : folder)) continue;
        const QString identity = identityOf(path);
        if (known.contains(identity)) continue;
        known.insert(identity);
        result << path;
    }
    return result;
}

void add(const char* list, QStringList paths, const QString& path) {
    const QString identity = identityOf(path);
    paths.removeIf([&](const QString& other) { return other == path || identityOf(other) == identity; });
    paths.prepend(path);
    // Slots behind the end of a shorter list keep their old text. It was left out by recent() or
    // stands further up now, where recent() finds it first.
    for (int number = 1; number <= qMin<int>(slotCount, paths.size()); ++number)
        write(list, number, paths[number - 1]);
}

void clear(const char* list) {
    for (int number = 1; number <= slotCount; ++number)
        if (!read(list, number).isEmpty()) write(list, number, {});
}

} // namespace

QStringList mdlRecent::GetRecentFiles() {
    return recent(files);
}

QStringList mdlRecent::GetRecentFolders() {
    return recent(folders);
}

void mdlRecent::AddRecentFile(const QString& path) {
    add(files, GetRecentFiles(), path);
}

void mdlRecent::AddRecentFolder(const QString& path) {
    add(folders, GetRecentFolders(), path);
}

void mdlRecent::SaveRecentFiles(const QStringList& paths) {
    if (paths.isEmpty()) return;
    // Without this, a shorter list would leave the tail of the old one behind.
    ClearRecentFiles();
    for (int number = 1; number <= qMin<int>(slotCount, paths.size()); ++number)
        write(files, number, paths[number - 1]);
}

void mdlRecent::ClearRecentFiles() {
    clear(files);
}

void mdlRecent::ClearRecentFolders() {
    clear(folders);
}
