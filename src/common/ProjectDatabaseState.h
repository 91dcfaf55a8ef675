// What an open job consists of; shared by the files that implement ProjectDatabase.
#pragma once

#include "ProjectDatabase.h"
#include "TransactionFiles.h"

#include <QTemporaryDir>

#include <map>

// A settings record of the job. Others may have the job open too: only what was set here is written at
// closing.
template <typename Record>
struct KeptRecord {
    Record value;
    bool isSet = false;
};

struct ProjectDatabase::State {
    explicit State(Owner owner) : owner(owner) {}

    const Owner owner;

    Database connection;
    QString folder; // without a separator at its end
    QString file;
    std::unique_ptr<QTemporaryDir> copy; // in which an older job that can't be written is read
    TransactionFiles files;

    KeptRecord<CurrentDataFlags> currentDataFlags;
    KeptRecord<DataOptions> dataOptions;
    StandardSettings standardSettings;
    WorkSettings workSettings;
    std::array<PageSettings, printKinds> pageSettings;

    std::map<Master, Database> masters;
    std::map<Master, QString> masterOverrides;

    void connect(const QString& path);
    void connectCopy(const QString& path);
    void disconnect();
    // Whether the closing counts for compaction, and compaction is due with it.
    bool saveRecords(bool allowCompaction);

    void begin();
    void commit();
    void rollback();
};
