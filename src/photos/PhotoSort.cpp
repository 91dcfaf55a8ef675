/*
 * Sorts photos by one or more items. The records are read once, each key turns them into a list of
 * comparable values, and then the indexes of the records are sorted by these lists. So the values
 * of a key and the records must stay parallel: the same index stands for the same photo in all of
 * them.
 */
#include "PhotoSort.h"

#include "PhotoColumns.h"
#include "ProjectDatabase.h"
#include "SurveyPoints.h"
#include "Text.h"
#include "mdlKanriGridMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QHash>
#include <QRegularExpression>

#include <algorithm>
#include <limits>
#include <numeric>

namespace {

struct Value {
    double number = 0;
    QString text; // compared when the numbers are equal
    bool isEmpty = false;
};

// Some write "No.4+0" for what others call "No.4".
QString stationOf(QString place) {
    // Takes off "+0", "+00" or "+0.00" at the end; "No.4+0.5" and "No.4+05" stay as they are.
    static const QRegularExpression noRest(QStringLiteral("\\+0+(\\.0*)?$"));
    return place.remove(noRest);
}

QHash<QString, double> surveyPoints(const ProjectDatabase& job) {
    QHash<QString, double> points;
    // When two points have the same name after stationOf(), the first one read counts.
    for (const SurveyPoint& point : SurveyPoints::read(job))
        if (const QString name = stationOf(point.name); !points.contains(name))
            points.insert(name, point.distance);
    return points;
}

// Survey points by their distance along the route; other places behind them.
Value valueOf(const QString& place, const QHash<QString, double>& points) {
    const QString station = stationOf(place);
    // The whole name is tried first, so a point that is itself listed as "No.0+5" keeps its own
    // distance.
    const auto point = points.constFind(station);
    if (point != points.cend()) return {*point, {}, false};
    // "No.0+5" lies five metres behind "No.0".
    static const QRegularExpression rest(QStringLiteral("^(.+)\\+(\\d+(?:\\.\\d+)?)m?$"));
    const QRegularExpressionMatch parts = rest.match(station);
    // Without a match the captured name is empty, which is why hasMatch() is asked before this
    // result is used. With "No.0" at 20, "No.0+5.5m" gives 25.5.
    const auto before = points.constFind(parts.captured(1));
    if (parts.hasMatch() && before != points.cend())
        return {*before + parts.captured(2).toDouble(), {}, false};
    // The largest number puts other places behind the survey points when ascending, and their
    // equal numbers leave the order among them to the text.
    return {std::numeric_limits<double>::max(), Text::withWideNumbers(place), place.isEmpty()};
}

QList<Value> valuesOf(const ProjectDatabase& job, const QList<PicInfo3>& photos, PhotoItem item) {
    // Only sorting by place needs the survey points, so they aren't read for other items.
    const QHash<QString, double> points =
        item == PhotoItem::Place ? surveyPoints(job) : QHash<QString, double>();
    QList<Value> values;
    values.reserve(photos.size());
    for (const PicInfo3& photo : photos) {
        QString text = PhotoColumns::textOf(photo, item);
        if (item == PhotoItem::KanriText) // as the list shows them
            text = mdlKanriGridMain::DeliveredValues(job.RequireConnection(), text, photo.KanriGridID);
        if (item == PhotoItem::SerialNo || item == PhotoItem::MediaNo) {
            values << Value{Text::leadingNumber(text), {}, false};
        } else if (item == PhotoItem::Place) {
            values << valueOf(text, points);
        } else {
            values << Value{0, Text::withWideNumbers(text), text.isEmpty()};
        }
    }
    return values;
}

int compare(const Value& a, const Value& b, bool descending) {
    // Decided before the direction is applied; otherwise descending order would bring the empty
    // ones to the front.
    if (a.isEmpty != b.isEmpty) return a.isEmpty ? 1 : -1;
    const int order =
        a.number != b.number ? (a.number < b.number ? -1 : 1) : a.text.compare(b.text, Qt::CaseInsensitive);
    return descending ? -order : order;
}

} // namespace

QList<int> PhotoSort::sorted(const ProjectDatabase& job, const QList<int>& photos, const QList<Key>& keys) {
    const QList<PicInfo3> records = mdlLXDBPicInfoData::GetPicInfos(job, photos);
    QList<QList<Value>> values;
    const Snapshot state(job.RequireConnection());
    for (const Key& key : keys)
        values << valuesOf(job, records, key.item);

    // Indexes are sorted instead of records, so that values[key][index] still fits while the order
    // changes.
    QList<int> order(records.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) {
        for (int i = 0; i < keys.size(); ++i)
            if (const int way = compare(values[i][a], values[i][b], keys[i].descending)) return way < 0;
        return false;
    });
    QList<int> sorted;
    for (const int place : std::as_const(order))
        sorted << records[place].picid;
    return sorted;
}
