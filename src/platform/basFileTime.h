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

std::optional<FileTimes> GetFileTimes(const QString& path);
// An invalid time stays as it is, and so does the creation: the system keeps that itself.
bool SetFileTimes(const QString& path, const FileTimes& times);

} // namespace basFileTime
