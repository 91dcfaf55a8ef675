/*
 * Tells by stamps, and for databases also by change counters, whether a copy is out of date, and
 * makes new copies that never put a worse file in a better one's place. Ordinary files are judged
 * and copied directly. A database is first read into a temporary folder, judged there, given its
 * source's times and only then sent to the target.
 */
#include "ChangedFiles.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "DatabaseNames.h"
#include "Failure.h"
#include "FileStamp.h"
#include "Paths.h"
#include "Soundness.h"
#include "basFileTime.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>

static quint32 changesOf(const QString& database) {
    return DatabaseFile(database, false, false).changeCounter();
}

bool ChangedFiles::isChanged(const QString& from, const QString& to) {
    const FileStamp old = FileStamp::of(to);
    // A counter that can't be read counts as a change. With equal stamps, counters of 41 and 42
    // also mean changed.
    if (old.size < 0 || FileStamp::of(from) != old) return true;
    return DatabaseNames::isDatabase(from) &&
           attemptOr(true, [&] { return changesOf(from) != changesOf(to); });
}

// A damaged one is better than none.
static void copyDatabase(const QString& from, const QString& to) {
    try {
        Database::copyFile(from, to);
    } catch (const Failure& failure) {
        if (failure.number() != Failure::DatabaseDamaged) throw;
        DatabaseFile(from, false, false).copyTo(to);
    }
}

// What a repair has kept is damaged, and meant to be.
static bool isKeptByRepair(const QString& path) {
    return QFileInfo(path).dir().dirName().compare("bak", Qt::CaseInsensitive) == 0;
}

// Equal damage passes: only a file worse than the one it would replace is refused.
static void requireBetter(Soundness found, const QString& from, const QString& replaced) {
    if (found == Soundness::Sound || found >= SoundnessOf(replaced)) return;
    throw Failure(Failure::DatabaseDamaged,
                  QFileInfo(from).size() == 0 ? "ファイルが空になっているため、以前のコピーを残してあります。"
                                              : "ファイルが壊れているため、以前のコピーを残してあります。");
}

bool ChangedFiles::copy(const QString& from, const QString& to, const QString& replaced) {
    // The file to be beaten may differ from the one written, as when a copy waits beside the old
    // one.
    const QString old = replaced.isEmpty() ? to : replaced;
    if (!DatabaseNames::isDatabase(from)) {
        const Soundness found = SoundnessOf(from);
        requireBetter(found, from, old);
        Paths::copyFile(from, to, Paths::Durability::OnItsWay);
        return found == Soundness::Sound;
    }
    // While it is read others wait with their changes: a slow drive gets it afterwards.
    const QTemporaryDir place;
    if (!place.isValid()) throw Failure(Failure::AccessDenied, place.errorString());
    const QString copy = place.filePath(QFileInfo(from).fileName());
    // Taken before reading, so a change made during the copying leaves the stamps different and
    // the next comparison finds it.
    const auto times = basFileTime::GetFileTimes(from);
    copyDatabase(from, copy);
    const Soundness found = isKeptByRepair(from) ? Soundness::Sound : SoundnessOf(copy);
    requireBetter(found, from, old);
    if (times) basFileTime::SetFileTimes(copy, *times);
    DatabaseFile::settle(old);
    Paths::copyFile(copy, to);
    return found == Soundness::Sound;
}
