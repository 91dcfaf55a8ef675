// What the orderer would send photos back for, and the files of a medium don't tell their check: dates,
// titles and figures that only look right.
#pragma once

#include <QList>
#include <QString>

class Database;

struct PhotoDoubt {
    int photo; // by its number (Standards::photoNumber); 0: the record's period is wrong
    QString text;
    QString finding{}; // the check's own of the same, where it has one
};

QList<PhotoDoubt> doubtsAbout(const Database& job);
