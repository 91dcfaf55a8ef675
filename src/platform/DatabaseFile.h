// A database file that this process has open. One descriptor stands for all connections to it: it tells
// other programs whether the file is shared or held exclusively, and it stays open until the last connection
// is gone, because closing any descriptor of a file ends every lock that the process has on it.
#pragma once

#include <QString>

class DatabaseFile {
public:
    // Throws DatabaseLocked when someone else's hold rules this one out.
    DatabaseFile(const QString& path, bool writable, bool exclusive);
    ~DatabaseFile();
    DatabaseFile(const DatabaseFile&) = delete;
    DatabaseFile& operator=(const DatabaseFile&) = delete;

    // Whether it is one of the editions for Windows, by its first bytes.
    bool isJet() const;
    // SQLite raises it with every change.
    quint32 changeCounter() const;

    // For a database that another file is to replace: the unfinished changes of a program that died would be
    // undone in the new one. Throws when it is in use, or can't be written.
    static void settle(const QString& path);

    // Copies the bytes as they stand. The caller keeps others from writing meanwhile.
    void copyTo(const QString& target) const;

private:
    struct Entry;
    Entry* m_entry;
};
