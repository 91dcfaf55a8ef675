/*
 * Builds a job under the name Photo.new, which finish() turns into Photo.lxg once all is done. An
 * object destroyed between create() and finish() removes its files, and clear() does the same for
 * a folder whose object never got to that.
 */
#include "UnfinishedJob.h"

#include "Database.h"
#include "Failure.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <QDir>

// The database, what lies beside it while it is open, and an empty one whose copying was cut off.
static const QStringList unfinished{"Photo.new*", "Photo.lxg.??????"};

UnfinishedJob::UnfinishedJob(const QString& folder)
    : m_folder(basFileIO::RemoveBackslash(folder)), m_isOwnFolder(!QFileInfo::exists(m_folder)) {}

UnfinishedJob::~UnfinishedJob() {
    if (!m_isUnfinished) return;
    QDir(m_folder + "/PHOTO").removeRecursively();
    // Photo.lxg* too: m_isUnfinished is set before the rename in create(), so this also clears up
    // after a rename that failed.
    for (const QString& name : QDir(m_folder).entryList({"Photo.new*", "Photo.lxg*"}, QDir::Files))
        QFile::remove(m_folder + '/' + name);
    // rmdir removes only an empty folder, so one that has got other files meanwhile stays.
    if (m_isOwnFolder) QDir().rmdir(m_folder);
}

void UnfinishedJob::clear(const QString& folder) {
    const QDir place(folder);
    const QStringList databases = place.entryList(unfinished, QDir::Files);
    const QStringList all =
        place.entryList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot);
    const QString photos = place.filePath("PHOTO");
    // contains() counts as 0 or 1: Photo.new, one file beside it and PHOTO make 3 entries, and 2 +
    // 1 allows 3. A fourth entry is something else, and nothing is deleted.
    if (!databases.contains("Photo.new") || all.size() > databases.size() + all.contains("PHOTO") ||
        QFileInfo(photos).isSymLink())
        return; // no work of ours
    try {
        Database::open(place.filePath("Photo.new"), Database::Mode::Exclusive);
    } catch (const Failure& failure) {
        if (failure.number() == Failure::DatabaseLocked) return; // it is being made
    }
    QDir(photos).removeRecursively();
    for (const QString& name : databases)
        if (name != "Photo.new") QFile::remove(place.filePath(name));
    QFile::remove(place.filePath("Photo.new")); // by which it is known
}

QString UnfinishedJob::file() const {
    return m_folder + "/Photo.new";
}

static void rename(const QString& from, const QString& to) {
    if (!QFile::rename(from, to))
        throw Failure(Failure::DeviceError, "データベースを作成できませんでした。\n" + to);
}

void UnfinishedJob::create() {
    const QString made = ProjectDatabase::CreateProjectData(m_folder);
    m_isUnfinished = true;
    rename(made, file());
}

QString UnfinishedJob::finish() {
    const QString finished = m_folder + "/Photo.lxg";
    rename(file(), finished);
    m_isUnfinished = false;
    return finished;
}
