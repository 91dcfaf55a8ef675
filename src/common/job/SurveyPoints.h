// The survey points of a job: named stations along the works, each with its distance from the beginning.
// Photos take one as their place.
#pragma once

#include <QList>
#include <QString>

#include <optional>

class ProjectDatabase;

struct SurveyPoint {
    QString name;
    double distance = 0; // metres

    QString distanceText() const; // 12.500
    bool operator==(const SurveyPoint&) const = default;
};

namespace SurveyPoints {

// In their order. Throws, as writing does.
QList<SurveyPoint> read(const ProjectDatabase& job);
// In place of those that were read before. What others have added or removed since then stays so.
void write(ProjectDatabase& job, const QList<SurveyPoint>& points, const QList<SurveyPoint>& before);

// Points at every whole multiple of the pitch, and at both ends. With an interval they are called by the
// number of whole intervals and the rest, as "No.2+5", else by their distance.
struct Series {
    double start = 0, end = 0, pitch = 0; // metres, like the interval
    QString header = {};
    double interval = 0;
};
// Nothing when there would be more than a job can number.
std::optional<QList<SurveyPoint>> make(const Series& series);

} // namespace SurveyPoints
