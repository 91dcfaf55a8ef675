// The stations of a route, or its distance marks: pairs of places, typed in a small window over their cell.
#pragma once

#include "RouteRecord.h"
#include "RowTable.h"

class StationTable : public RowTable {
    Q_OBJECT

public:
    enum Kind { Stations, DistanceMarks };
    explicit StationTable(Kind kind, QWidget* parent = nullptr);

    QList<StationPair> pairs() const;
    void setPairs(const QList<StationPair>& pairs);

    void setReadOnly(bool readOnly) override;
    // Numbers keep the digits that they have.
    void setAsWritten(bool asWritten) { m_asWritten = asWritten; }

protected:
    void edit() override;
    bool keyPressed(QKeyEvent* event) override;

private:
    void setPlace(int row, int column, QString number, QString distance);
    void clearSelection();
    void moveOn();

    int m_numberDigits;
    bool m_asWritten = false;
};
