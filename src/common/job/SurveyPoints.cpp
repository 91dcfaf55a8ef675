/*
 * Reads and writes the rows of tSysSokuten, and makes a series of points by calculation. Writing
 * replaces the whole table, so write() first merges the caller's list with what the table holds by
 * then. make() touches no job.
 */
#include "SurveyPoints.h"

#include "ProjectDatabase.h"

#include <algorithm>
#include <limits>

static constexpr int mostPoints = std::numeric_limits<short>::max();

QString SurveyPoint::distanceText() const {
    return QString::number(distance, 'f', 3);
}

QList<SurveyPoint> SurveyPoints::read(const ProjectDatabase& job) {
    QList<SurveyPoint> points;
    Query row(job.RequireConnection(), "SELECT Namae, AddLength FROM tSysSokuten ORDER BY ViewNo");
    while (row.next())
        points << SurveyPoint{row.text(0), row.real(1)};
    return points;
}

// The list before tells whose change a difference is: a point missing from now was removed by
// others, one left over in now was added by them. With before A, B, now A, C and points A, B, D
// the result is A, D, C, sorted by distance. Without additions the caller's order stays.
static QList<SurveyPoint> merged(QList<SurveyPoint> points, const QList<SurveyPoint>& before,
                                 QList<SurveyPoint> now) {
    for (const SurveyPoint& point : before)
        if (!now.removeOne(point)) points.removeOne(point);
    now.removeIf([&](const SurveyPoint& added) { return points.contains(added); });
    if (now.isEmpty()) return points;
    points << now;
    std::ranges::stable_sort(points, {}, &SurveyPoint::distance);
    return points;
}

void SurveyPoints::write(ProjectDatabase& job, const QList<SurveyPoint>& points,
                         const QList<SurveyPoint>& before) {
    JobTransaction transaction(job);
    const QList<SurveyPoint> all = merged(points, before, read(job));
    const Database& database = job.RequireConnection();
    database.execute("DELETE FROM tSysSokuten");
    int number = 0;
    for (const SurveyPoint& point : all) {
        ++number;
        database.insert(
            "tSysSokuten",
            {{"ID", number}, {"Namae", point.name}, {"AddLength", point.distance}, {"ViewNo", number}});
    }
    transaction.commit();
}

// --- series ----------------------------------------------------------------------------------------------

static qint64 millimetres(double metres) {
    return qRound64(metres * 1000);
}

static QString nameOf(qint64 distance, const QString& header, qint64 interval) {
    // 45000 with an interval of 20000 gives 2 and 5000, "No.2+5"; -5000 gives 0 and -5000,
    // "No.0-5", as the number brings its own minus sign.
    const qint64 rest = distance % interval;
    const QString name = header + QString::number(distance / interval);
    if (rest == 0) return name;
    return name + (rest > 0 ? "+" : "") + QString::number(double(rest) / 1000, 'g', 10);
}

std::optional<QList<SurveyPoint>> SurveyPoints::make(const Series& series) {
    // In whole numbers: fractions of metres would add up to something else.
    const qint64 start = millimetres(series.start), end = millimetres(series.end);
    // At least one millimetre: 0 would divide by zero below and never get to the end.
    const qint64 pitch = std::max(millimetres(series.pitch), qint64(1));
    const qint64 interval = millimetres(series.interval);
    QList<SurveyPoint> points;
    const auto add = [&](qint64 distance) {
        SurveyPoint point{{}, double(distance) / 1000};
        point.name = interval > 0 ? nameOf(distance, series.header, interval) : point.distanceText();
        points << point;
    };
    add(start);
    // A start of -3000 with a pitch of 5000 gives 2000, not the -3000 of a plain %, so the first
    // multiple after it is 0. A start on a multiple gives 0, and the loop begins one pitch later,
    // without repeating it.
    const qint64 behind = (start % pitch + pitch) % pitch; // the multiple before the start
    for (qint64 distance = start - behind + pitch; distance < end; distance += pitch) {
        // The 1 is for the end, which is still to come.
        if (points.size() + 1 >= mostPoints) return {};
        add(distance);
    }
    add(end);
    return points;
}
