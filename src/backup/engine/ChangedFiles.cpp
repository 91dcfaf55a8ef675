#include "ChangedFiles.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "Failure.h"
#include "FileStamp.h"
#include "Paths.h"
#include "basFileTime.h"

#include <QFileInfo>
#include <QTemporaryDir>

// Nobody may look into one by other means: that would end the locks of whoever has it open here.
static bool mayBeDatabase(const QString& path) {
    static const QStringList endings{"lxg", "dt", "dat", "lxb"};
    return endings.contains(QFileInfo(path).suffix(), Qt::CaseInsensitive);
}

static quint32 changesOf(const QString& database) {
    return DatabaseFile(database, false, false).changeCounter();
}

bool ChangedFiles::isChanged(const QString& from, const QString& to) {
    const FileStamp old = FileStamp::of(to);
    if (old.size < 0 || FileStamp::of(from) != old) return true;
    return mayBeDatabase(from) && attemptOr(true, [&] { return changesOf(from) != changesOf(to); });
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

void ChangedFiles::copy(const QString& from, const QString& to) {
    if (!mayBeDatabase(from)) return Paths::copyFile(from, to, Paths::Durability::OnItsWay);
    // While it is read others wait with their changes: a slow drive gets it afterwards.
    const QTemporaryDir place;
    if (!place.isValid()) throw Failure(Failure::AccessDenied, place.errorString());
    const QString copy = place.filePath("copy");
    const auto times = basFileTime::GetFileTimes(from);
    copyDatabase(from, copy);
    if (times) basFileTime::SetFileTimes(copy, *times);
    DatabaseFile::settle(to);
    Paths::copyFile(copy, to);
}
