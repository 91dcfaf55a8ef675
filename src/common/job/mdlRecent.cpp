#include "mdlRecent.h"

#include "Paths.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"

#include <QFileInfo>
#include <QSet>

#include <functional>

static constexpr int slotCount = 9;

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

QStringList recent(const char* list, const std::function<bool(const QString&)>& accepts) {
    QStringList result;
    QSet<QString> known;
    for (int number = 1; number <= slotCount; ++number) {
        const QString path = read(list, number);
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
    paths.removeIf([&](const QString& other) { return other == path || identityOf(other) == identity; });
    paths.prepend(path);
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
    return recent("Folder", basFileIO::AnswersInTime);
}

void mdlRecent::AddRecentFile(const QString& path) {
    add("File", GetRecentFiles(), path);
}

void mdlRecent::AddRecentFolder(const QString& path) {
    add("Folder", GetRecentFolders(), path);
}

void mdlRecent::SaveRecentFiles(const QStringList& paths) {
    if (paths.isEmpty()) return;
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
