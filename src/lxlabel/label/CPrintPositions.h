// Printers feed label paper with a shift of their own. Positions with names, which all jobs share, tell where
// a sheet begins on the paper.
#pragma once

#include "LabelStyle.h"

struct CPrintPosition {
    static const QString Standard; // the first one, which always exists

    QString Name;
    QPoint Margin; // twips: to the right, and down

    bool operator==(const CPrintPosition&) const = default;
};

class CPrintPositions : public QList<CPrintPosition> {
public:
    using QList::QList;

    // A file that isn't there has the standard position alone.
    static CPrintPositions read();
    void write() const; // throws

    // The first free name of 印刷位置, 印刷位置1, 印刷位置2 …
    QString CreateName() const;

    // The position that a sheet names; -1 when there is none (any more): its own offset holds then.
    int placeOf(const LabelSheet& sheet) const;
    QPoint marginOf(const LabelSheet& sheet) const;
    // Also the one that was chosen before the user typed an offset of the sheet's own; -1 when none is known.
    int lastPlaceOf(const LabelSheet& sheet) const;
    // An offset that the user typed: the sheet's own, unless its last position has the same.
    void setMargin(LabelSheet& sheet, const QPoint& margin) const;

private:
    int placeOf(const QString& name) const;
};
