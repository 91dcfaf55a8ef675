// The zooms that a designer offers, in per cent.
#pragma once

#include <QList>
#include <QString>

struct ZoomRange {
    int least, most;
    QList<int> steps;

    // The zoom that the user typed, with or without a per cent sign; nothing but numbers within the range
    // count. The problem tells why there is none.
    int read(QString text, QString& problem) const;
};
