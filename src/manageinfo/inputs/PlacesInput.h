// The first stations of a route, or its first distance marks, in four boxes: for forms without a table of
// them.
#pragma once

#include "RouteRecord.h"

#include <QWidget>

class DigitsBox;

class PlacesInput : public QWidget {
    Q_OBJECT

public:
    enum Kind { Stations, DistanceMarks };
    // The digits of a station's number, or of the kilometres.
    PlacesInput(Kind kind, int digits, QWidget* parent = nullptr);

    // With which the route begins.
    void showFirst(const RouteRecord& route);
    void storeFirst(RouteRecord& route) const;

    void setReadOnly(bool readOnly);

signals:
    void changed(); // by the user

private:
    QList<StationPair> RouteRecord::*m_pairs;
    DigitsBox* m_boxes[4];   // as in a StationPair
    bool m_readOnly = false; // numbers keep the digits that they have
};
