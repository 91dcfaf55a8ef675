/*
 * Lists the files and folders that make up a job, and checks whether another program has its
 * database open.
 */
#include "JobParts.h"

#include "Database.h"
#include "Failure.h"
#include "Messages.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

// The job file comes first and is not checked for existence; the rest is listed only if found
// beside it.
QStringList JobParts::of(const QString& jobFile) {
    const QDir folder = QFileInfo(jobFile).dir();
    QStringList parts{jobFile};
    for (const QString& name : folder.entryList({"PHOTO", "bak", "style"}, QDir::Dirs))
        parts << folder.filePath(name);
    // Before a conversion, and from one that was cut off.
    static const QRegularExpression ofConversion("^(Photo\\.bak\\d*|~tmPhoto\\.new(-journal)?)$",
                                                 QRegularExpression::CaseInsensitiveOption);
    // The whole name must match, in any letter case: Photo.bak2 and ~tmPhoto.new-journal do,
    // Photo.bak.old does not.
    for (const QString& name : folder.entryList(QDir::Files).filter(ofConversion))
        parts << folder.filePath(name);
    return parts;
}

bool JobParts::areFree(const QString& jobFile, QWidget* owner) {
    try {
        // The result is not kept; what counts is whether opening throws.
        Database::open(jobFile, Database::Mode::Exclusive);
    } catch (const Failure& failure) {
        // Only a lock makes the answer false. Other failures fall through to true.
        if (failure.number() == Failure::DatabaseLocked) {
            Messages::warn(
                owner,
                "この工事は、ほかのプログラムで開かれています。\n閉じてから、もう一度おこなってください。");
            return false;
        }
    }
    return true;
}
