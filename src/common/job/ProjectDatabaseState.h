// What an open job consists of; shared by the files that implement ProjectDatabase.
#pragma once

#include "JobChanges.h"
#include "ProjectDatabase.h"
#include "TransactionFiles.h"

#include <QTemporaryDir>

#include <array>
#include <optional>

struct ProjectDatabase::State {
    explicit State(Owner owner) : owner(owner) {}

    const Owner owner;

    Database connection;
    QString folder; // without a separator at its end
    QString file;
    std::unique_ptr<QTemporaryDir> copy; // in which an older job that can't be written is read
    std::optional<Snapshot> reading;     // of a write-protected job that is open alone: nobody can commit
    JobChanges changes;
    TransactionFiles files{connection};
    QStringList notices;

    CurrentDataFlags currentDataFlags;
    DataOptions dataOptions;
    StandardSettings standardSettings;
    WorkSettings workSettings;
    std::array<PageSettings, printKinds> pageSettings;

    QString photoFolder() const;

    void connect(const QString& path, bool alone);
    void connectCopy(const QString& path);
    void disconnect();
    void readRecords();
    QList<int> hiddenPhotos() const;
    // Counts a closing. Whether compaction is due with it.
    bool countClosing();

    void begin();
    void commit();
    void rollback();
};
