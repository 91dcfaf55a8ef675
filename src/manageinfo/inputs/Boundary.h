// The boundary of a job's area: the longitude of its east and west ends, the latitude of its north and south
// ends.
#pragma once

#include <QString>

// The texts as their boxes hold them; any may be empty.
struct Coordinate {
    QString degrees, minutes, seconds;

    // As jobs store it: degrees in three digits, minutes and seconds in two, a minus sign before them when
    // need be; "99999999" when the job has no area.
    static Coordinate fromStored(const QString& value);
    QString toStored() const;

    static Coordinate noArea();
    bool isComplete() const;
    bool operator==(const Coordinate&) const = default;
};

struct Boundary {
    Coordinate east, west, north, south;

    // Tells ends that lie the wrong way round; empty when all is well.
    QString caution() const;
    // The question before a boundary with impossible values is saved; empty when there are none.
    // Older standards know neither other quarters of the earth than ours nor jobs without an area.
    QString warnings(bool onlyNortheast = false) const;
    bool operator==(const Boundary&) const = default;
};
