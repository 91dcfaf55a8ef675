/*
 * Grades a file by trying to read it: a layout is loaded, a database is opened read-only and read
 * through. Files of other kinds pass as Sound once they exist and aren't empty.
 */
#include "Soundness.h"

#include "Database.h"
#include "DatabaseNames.h"
#include "DatabaseRescue.h"
#include "Failure.h"
#include "JetFile.h"
#include "mdlDesignFileIO.h"

#include <QFileInfo>

static bool isWhole(const Database& database) {
    // In a JetFile the damage shows as a failure thrown by a SELECT, so the true below is reached
    // only if every table could be read.
    if (!JetFile::isOpenIn(database)) return IsDatabaseWhole(database);
    for (const QString& table : database.tables())
        database.execute("SELECT * FROM " + Database::quoted(table));
    return true;
}

static Soundness ofDatabase(const QString& path) {
    // Raised step by step: a DatabaseDamaged from open() leaves Unreadable, one from the reading
    // leaves Damaged. Other failures go to the caller.
    Soundness found = Soundness::Unreadable;
    try {
        const Database database = Database::open(path, Database::Mode::ReadOnly);
        if (database.tables().isEmpty()) return found;
        found = Soundness::Damaged;
        if (isWhole(database)) found = Soundness::Sound;
    } catch (const Failure& failure) {
        if (failure.number() != Failure::DatabaseDamaged) throw;
    }
    return found;
}

Soundness SoundnessOf(const QString& path) {
    const QFileInfo file(path);
    if (!file.isFile() || file.size() == 0) return Soundness::Unreadable;
    const QString ending = file.suffix().toLower();
    if (ending == u"lxd")
        return attempt([&] { mdlDesignFileIO::LoadLayoutFile(path); }) ? Soundness::Sound
                                                                       : Soundness::Damaged;
    const bool isText = file.fileName().compare("Taikei.dat", Qt::CaseInsensitive) == 0;
    return DatabaseNames::isDatabase(path) && !isText ? ofDatabase(path) : Soundness::Sound;
}
