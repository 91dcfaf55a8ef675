// A river system or road route of a job, with all that hangs on it.
#pragma once

#include <QList>
#include <QStringList>

// A place on a route: a number and the distance from there on, as "0012+005" or, in kilometres, "012+005".
// Forms store them with as many digits as they show.
struct StationPair {
    QString startNumber, startDistance;
    QString endNumber, endDistance;

    bool isEmpty() const {
        return startNumber.isEmpty() && startDistance.isEmpty() && endNumber.isEmpty() &&
               endDistance.isEmpty();
    }
    bool operator==(const StationPair&) const = default;
};

// Lists hold no empty entries.
struct RouteRecord {
    QString RosenCode; // works have it from the picker only
    QString Rosen;
    QString RoadDivision;
    QStringList KasenCodes; // rivers
    QStringList LRCodes;    // left or right bank, up or down line; two digits each
    QList<StationPair> Sokuten;
    QList<StationPair> Kyorihyo; // distance marks

    bool operator==(const RouteRecord&) const = default;
};

// The number with as many leading zeros as give it the width; a minus sign counts. No other digit goes: a
// number can be longer.
QString paddedNumber(const QString& number, int width);

constexpr int StationDigits = 4, MarkDigits = 3, DistanceDigits = 3; // motorways number marks by four
// Brings a place into the form in which it is shown and stored. One part alone makes the other zero.
void completePlace(QString& number, QString& distance, int numberDigits);
