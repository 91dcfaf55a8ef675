/*
 * Keeps a random UUID as the identity of a job, in the tSYSOPTION row with the DataType below.
 * Once forgotten, the next call of ensure creates a different one.
 */
#include "JobId.h"

#include "Database.h"
#include "Failure.h"

#include <QUuid>

#include <algorithm>

// Its row among the job's settings records; their other types are far below.
constexpr int dataType = 100;

QByteArray JobId::of(const Database& job) {
    return attemptOr(QByteArray(), [&] {
        return job.value("SELECT DataSource FROM tSYSOPTION WHERE DataType = ?", {dataType}).toByteArray();
    });
}

void JobId::ensure(const Database& job) {
    if (!of(job).isEmpty()) return;
    // The row's ID is at least 100: a next id of 7 becomes 100, one of 131 stays.
    job.insert("tSYSOPTION", {{"ID", std::max(dataType, job.nextId("tSYSOPTION", "ID"))},
                              {"DataType", dataType},
                              {"DataSource", QUuid::createUuid().toRfc4122()},
                              {"Comments", "データの識別"}});
}

void JobId::forget(const Database& job) {
    job.execute("DELETE FROM tSYSOPTION WHERE DataType = ?", {dataType});
}
