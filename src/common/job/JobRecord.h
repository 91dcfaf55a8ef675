// The record of a job as its database keeps it: one row of tManageInfo, lists of texts, and the routes.
#pragma once

#include "RouteRecord.h"

#include <QMap>
#include <QString>

#include <exception>
#include <optional>

class Database;

struct JobRecord {
    QMap<QString, QString> columns;          // of tManageInfo
    QMap<QString, QList<QStringList>> lists; // by their table (tManageAddr, tManageReserve ...)
    std::optional<QList<RouteRecord>> routes;

    bool operator==(const JobRecord&) const = default;

    // What can be read is, whatever fails; the first failure is handed out. A job without a record has no
    // columns.
    // Of places and sides: with all their digits, as forms take them, or as they stand.
    enum class Numbers { Padded, AsWritten };
    static JobRecord read(const Database& job, std::exception_ptr& failure,
                          Numbers numbers = Numbers::Padded);
    // Writes what the record holds and leaves the rest of the job's as it is; all or nothing.
    void write(const Database& job) const;
    // The same for a record that was edited: what the user left alone, and others have saved since it was
    // read, stays theirs; so do the rows that they have added to lists.
    void write(const Database& job, const JobRecord& asRead, const JobRecord& asShown) const;

    // Where the job is, in one line. An engagement has addresses alone: a place may be left from when the job
    // was one for works, and stands in no form.
    static QString placeOf(const Database& job);

    // Older forms and linked products tell of one route, in the record itself; deliveries take routes from
    // the tables of their own. There the first one becomes as the record tells it.
    static void storeToldRoute(const Database& job);
    static bool lacksToldRoute(const Database& job); // there is none yet
    // The same for a product that owns the record: what it told the last time, and tells no longer, goes.
    // Other places and routes stay, also those that the user wrote into the record.
    static void followToldRoute(const Database& job);
};
