/*
 * Reads the job's name, route, dates, company and place for covers, headers and footers. The names
 * and dates come from the first row of tManageInfo; without a row they stay empty or invalid.
 */
#include "CPrintManageInfo.h"

#include "JobRecord.h"
#include "ProjectDatabase.h"

// Dates are stored as eight digits; anything else is none.
static QDate dateOf(const QString& stored) {
    return QDate::fromString(stored, QStringLiteral("yyyyMMdd"));
}

CPrintManageInfo CPrintManageInfo::read(const ProjectDatabase& job) {
    CPrintManageInfo info;
    info.isDesignWork = job.GetStandardSettings().IndexD != 0;
    const Database& rows = job.RequireConnection();
    Query row(rows, "SELECT * FROM tManageInfo LIMIT 1");
    if (row.next()) {
        if (info.isDesignWork) info.KojiName = row.text("GyomuName");
        // Design work without a name of its own falls back to KojiName. The dates below have no
        // such fallback.
        if (info.KojiName.isEmpty()) info.KojiName = row.text("KojiName");
        info.KojiRosen = row.text("KojiRosen");
        info.KojiBegin = dateOf(row.text(info.isDesignWork ? "GyomuBegin" : "KojiBegin"));
        info.KojiEnd = dateOf(row.text(info.isDesignWork ? "GyomuEnd" : "KojiEnd"));
        info.CompName = row.text("CompName");
    }
    info.KojiPlace = JobRecord::placeOf(rows);
    return info;
}
