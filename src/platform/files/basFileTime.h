// The times of a file, in local time and whole seconds.
#pragma once

#include <QDateTime>

#include <optional>

namespace basFileTime {

struct FileTimes {
    QDateTime Creation;
    QDateTime LastAccess;
    QDateTime LastWrite;
};

// When the file was last written, as its server tells it: for a moment after a file was read on one of
// Samba's shares, Linux 6.1 takes it for changed.
QDateTime LastWrite(const QString& path);

std::optional<FileTimes> GetFileTimes(const QString& path);
// An invalid time stays as it is, and so does the creation: the system keeps that itself.
bool SetFileTimes(const QString& path, const FileTimes& times);

} // namespace basFileTime
