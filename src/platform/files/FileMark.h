// Tells whether another file has taken the place of one: its number on the drive, and when it was made.
#pragma once

#include <QByteArray>

class FileHandle;

struct FileMark {
    quint64 number = 0; // no file
    qint64 seconds = 0;
    quint32 nanoseconds = 0;

    // Asked of the server, without opening the file.
    static FileMark of(const QByteArray& path);
    // As this computer knows it.
    static FileMark of(const FileHandle& file);
    explicit operator bool() const { return number != 0; }
    bool operator==(const FileMark&) const = default;
};
