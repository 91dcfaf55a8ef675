// The photos of a medium on their way into a database: each gets its number, its folder, and in a job the
// names of its files.
#pragma once

#include "CFiles.h"
#include "DocumentReader.h"
#include "PicInfo3.h"

#include <QHash>

#include <vector>

class Database;

class PhotoIntake {
public:
    PhotoIntake(const Database& database, DocumentReader::Target target);

    // The folders lead from the top down to the photo, without empty names. The full names of its files say
    // where they lie on its disc. Its serial number becomes its own; a photo without one, or with one that
    // came before, waits until finish finds it a free one.
    void add(PicInfo3 photo, const QStringList& folders);
    void finish();
    // One that photos may follow into; so the tree keeps the order of the medium.
    void addFolder(const QStringList& path) { folderOf(path); }

    int count() const { return m_count; }
    CFiles takeFiles() { return std::exchange(m_files, {}); } // to copy into the job, of the photos so far
    const QStringList& renumbered() const { return m_renumbered; } // by the names of their files

private:
    void write(int id, PicInfo3& photo, const QStringList& folders);
    void nameFiles(PicInfo3& photo, int disc);
    QString named(QChar letter, int number, const QString& delivered, const QString& source, int disc,
                  int photo);
    int folderOf(const QStringList& path);

    const Database& m_database;
    const DocumentReader::Target m_target;
    std::vector<bool> m_isTaken; // numbers of photos
    int m_count = 0;
    int m_drawings = 0;
    QHash<QString, int> m_folders; // by their paths
    QHash<int, int> m_photosIn;
    QList<std::pair<PicInfo3, QStringList>> m_waiting;
    QStringList m_renumbered;
    CFiles m_files;
};
