// Size and time of a file: by them a copy, which keeps the time, tells whether its source has changed.
#pragma once

#include <QString>

#include <cstdlib>

struct FileStamp {
    qint64 size = -1; // no file
    qint64 time = 0;  // seconds

    static FileStamp of(const QString& path);
    // Some drives keep times only to two seconds.
    bool operator==(const FileStamp& other) const {
        return size == other.size && std::abs(time - other.time) <= 2;
    }
};
