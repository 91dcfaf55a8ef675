// What a transaction does to the files of a job, noted below PHOTO before it is done. A program that dies on
// the way leaves its notes; by them the next one brings files and rows into line again.
#pragma once

#include "FileHandle.h"

#include <QString>

class Database;

class FileNotes {
public:
    explicit FileNotes(const QString& photoFolder) : m_folder(photoFolder) {}
    ~FileNotes(); // everything was done
    FileNotes(const FileNotes&) = delete;
    FileNotes& operator=(const FileNotes&) = delete;

    // A file that comes or goes, or a folder of copies that have no rows yet. Where no note can be written (a
    // full disk), the work goes on without.
    void touched(const QString& path);
    // "kept" is the old file of that path, until the mark stands in the job; empty: there was none. Throws.
    void replaced(const QString& path, const QString& kept, int mark);

    // For the next transaction, as if this program had died.
    void leave() { m_file.close(); }

    // Gives a kept file its name again.
    static void putBack(const QString& kept, const QString& path);

    // Clears up what dead programs have left. The caller holds the job's write lock and has changed nothing
    // yet: files go that no row names, and a file whose replacement was never committed comes back.
    static bool anyLeft(const QString& photoFolder);
    static void clearUp(const Database& job, const QString& photoFolder);

private:
    bool write(const QString& line);
    bool append(const QByteArray& line) const;

    QString m_folder;
    QString m_path;
    FileHandle m_file; // locked as long as its program lives
};
