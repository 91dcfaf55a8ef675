/*
 * Lists what belongs to a closed job, so that it can be handled as a whole without touching the
 * user's own files, and tests whether the job is open. Each folder or file is added as a path, and
 * at the end the list shrinks to the job's folder if that holds nothing else.
 */
#include "JobParts.h"

#include "Database.h"
#include "Failure.h"
#include "FileExchange.h"
#include "JobPapers.h"
#include "basFileIO.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>

static constexpr auto everything = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;

// The folder, or only its files of those names when it holds others, too.
static QStringList ownOf(const QFileInfo& folder, const QStringList& names) {
    const QDir dir(folder.filePath());
    QStringList files = dir.entryList(names, QDir::Files | QDir::Hidden);
    // With three backups and nothing else, "bak" itself is the part; with a fourth file of another
    // name, the three paths are. A linked folder is named as the link, not by the files behind it.
    if (folder.isSymLink() || files.size() == dir.entryList(everything).size()) return {folder.filePath()};
    for (QString& file : files)
        file = dir.filePath(file);
    return files;
}

QStringList JobParts::of(const QString& jobFile) {
    const QDir folder = QFileInfo(jobFile).dir();
    // Put together from the folder like the other paths, because they are compared as texts below.
    QStringList parts{folder.filePath(QFileInfo(jobFile).fileName())};
    for (const QString& name : folder.entryList({"PHOTO"}, QDir::Dirs))
        parts << folder.filePath(name);
    // Users make folders of these names themselves.
    for (const QFileInfo& backups : folder.entryInfoList({"bak"}, QDir::Dirs))
        parts << ownOf(backups, {"lx*.lxb", "damaged*.lxg"});
    for (const QFileInfo& labels : folder.entryInfoList({JobPapers::labelFolder}, QDir::Dirs))
        parts << ownOf(labels, {JobPapers::labels});
    for (const QString& sheet : folder.entryList(JobPapers::sheets, QDir::Files))
        parts << folder.filePath(sheet);
    // Whose mirror it was, and what has come of a backup that was cut off.
    for (const QString& name : {folder.filePath(".source"), FileExchange::placeOf(folder.path())})
        if (QFileInfo::exists(name)) parts << name;
    // Before a conversion, and from one that was cut off.
    static const QRegularExpression ofConversion("^(Photo\\.bak\\d*|~tmPhoto\\.new(-journal)?)$",
                                                 QRegularExpression::CaseInsensitiveOption);
    for (const QString& name : folder.entryList(QDir::Files).filter(ofConversion))
        parts << folder.filePath(name);
    // Only direct entries are compared. If "bak" gave single files, "bak" itself is missing among
    // the parts, and the job's folder isn't returned as a whole.
    const bool isAll = std::ranges::all_of(folder.entryList(everything), [&](const QString& name) {
        return parts.contains(folder.filePath(name));
    });
    return isAll && !basFileIO::IsRootPath(folder.path()) ? QStringList{folder.path()} : parts;
}

void JobParts::requireFree(const QString& jobFile) {
    try {
        Database::open(jobFile, Database::Mode::Exclusive);
    } catch (const Failure& failure) {
        // Only a locked database counts as in use. Other failures are dropped, so a job whose
        // database can't be opened can still be deleted or moved.
        if (failure.number() == Failure::DatabaseLocked) throw;
    }
}
