// What an open job consists of; shared by the files that implement ProjectDatabase.
#pragma once

#include "ProjectDatabase.h"
#include "TransactionFiles.h"

#include <QTemporaryDir>

#include <map>

struct ProjectDatabase::State {
    explicit State(Owner owner) : owner(owner) {}

    const Owner owner;

    Database connection;
    QString folder; // without a separator at its end
    QString file;
    std::unique_ptr<QTemporaryDir> copy; // in which an older job that can't be written is read
    TransactionFiles files;

    CurrentDataFlags currentDataFlags;
    DataOptions dataOptions;
    WorkSettings workSettings;
    StandardSettings standardSettings;
    std::array<PageSettings, printKinds> pageSettings;

    std::map<Master, Database> masters;
    std::map<Master, QString> masterOverrides;

    void connect(const QString& path);
    void connectCopy(const QString& path);
    void disconnect();

    void begin();
    void commit();
    void rollback();
};
