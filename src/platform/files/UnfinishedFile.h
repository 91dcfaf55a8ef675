// A file that nobody sees before it is finished: it is written beside its target, and then gets the target's
// name. Else it vanishes. All throw a Failure.
#pragma once

#include "FileHandle.h"
#include "Paths.h"

#include <QString>

#include <array>
#include <ctime>
#include <optional>

class QDateTime;

class UnfinishedFile {
public:
    // A new one never takes the place of another: while this computer slept, colleagues may have used the
    // name. A replacement has the rights of the file that it replaces, and leaves one alone that is read
    // only.
    enum class Kind { New, Replacement };

    UnfinishedFile(const QString& target, Kind kind);
    ~UnfinishedFile();
    UnfinishedFile(const UnfinishedFile&) = delete;
    UnfinishedFile& operator=(const UnfinishedFile&) = delete;

    QString path() const; // where it is until it is finished

    void write(QByteArrayView content);
    void copy(const QString& source); // with its times
    void setTime(const QDateTime& lastWrite);

    void finish(Paths::Durability durability);

private:
    [[noreturn]] void fail() const;

    const QString m_target;
    const Kind m_kind;
    QByteArray m_name;
    FileHandle m_file;
    std::optional<std::array<timespec, 2>> m_times;
};
