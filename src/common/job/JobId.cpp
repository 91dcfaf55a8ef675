/*
 * Keeps a job's id and the folder where it got it in one settings row, of type 100. ensure()
 * writes both together, so a later difference between that folder and the present one shows a
 * copy; forget() deletes the row, after which ensure() gives a new id.
 */
#include "JobId.h"

#include "Database.h"
#include "Failure.h"

#include <QFileInfo>
#include <QUuid>

#include <algorithm>

// Its row among the job's settings records; their other types are far below.
constexpr int dataType = 100;

QByteArray JobId::of(const Database& job) {
    return attemptOr(QByteArray(), [&] {
        return job.value("SELECT DataSource FROM tSYSOPTION WHERE DataType = ?", {dataType}).toByteArray();
    });
}

static QString folderOf(const Database& job) {
    return QFileInfo(job.path()).canonicalPath();
}

static QVariant storedHomeOf(const Database& job) {
    return job.value("SELECT Comments FROM tSYSOPTION WHERE DataType = ?", {dataType});
}

QString JobId::homeOf(const Database& job) {
    return attemptOr(QString(), [&] { return storedHomeOf(job).toString(); });
}

bool JobId::wasCopied(const Database& job) {
    // Unlike the readers above, this lets a failure through. Without a row the job isn't a copy.
    const QVariant home = storedHomeOf(job);
    return home.isValid() && home.toString() != folderOf(job);
}

void JobId::ensure(const Database& job) {
    if (!of(job).isEmpty()) return;
    // The row's ID is at least 100: a next ID of 7 becomes 100, one of 130 stays.
    job.insert("tSYSOPTION", {{"ID", std::max(dataType, job.nextId("tSYSOPTION", "ID"))},
                              {"DataType", dataType},
                              {"DataSource", QUuid::createUuid().toRfc4122()},
                              {"Comments", folderOf(job)}});
}

void JobId::forget(const Database& job) {
    job.execute("DELETE FROM tSYSOPTION WHERE DataType = ?", {dataType});
}
