#include "UnfinishedJob.h"

#include "Database.h"
#include "Failure.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <QDir>

UnfinishedJob::UnfinishedJob(const QString& folder)
    : m_folder(basFileIO::RemoveBackslash(folder)), m_isOwnFolder(!QFileInfo::exists(m_folder)) {}

UnfinishedJob::~UnfinishedJob() {
    if (!m_isUnfinished) return;
    QDir(m_folder + "/PHOTO").removeRecursively();
    for (const QString& name : QDir(m_folder).entryList({"Photo.new*", "Photo.lxg*"}, QDir::Files))
        QFile::remove(m_folder + '/' + name);
    if (m_isOwnFolder) QDir().rmdir(m_folder);
}

void UnfinishedJob::clear(const QString& folder) {
    const QDir place(folder);
    QStringList others =
        place.entryList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot);
    const QStringList left{"Photo.new", "Photo.new-journal", "PHOTO"};
    if (!others.contains(left[0])) return;
    others.removeIf([&](const QString& name) { return left.contains(name); });
    if (!others.isEmpty() || QFileInfo(place.filePath("PHOTO")).isSymLink()) return; // no work of ours
    try {
        Database::open(place.filePath(left[0]), Database::Mode::Exclusive);
    } catch (const Failure& failure) {
        if (failure.number() == Failure::DatabaseLocked) return; // it is being made
    }
    QDir(place.filePath("PHOTO")).removeRecursively();
    QFile::remove(place.filePath(left[1]));
    QFile::remove(place.filePath(left[0]));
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
