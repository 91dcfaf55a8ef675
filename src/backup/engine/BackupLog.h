// The log that lies beside what was backed up: it tells which medium of how many it is, and of which job.
// Sets made on Windows have the same.
#pragma once

#include <QStringList>

#include <optional>

struct BackupLog {
    static constexpr const char* fileName = "BackupLog.log";

    QString version = "6.0";
    int medium = 1;
    int media = 1;
    QString folder; // of the job
    // What the wizards show of the job: a heading, then captions with their texts.
    QString heading;
    QString nameCaption, name;
    QString placeCaption, place;
    QString beginCaption, begin;
    QString endCaption, end;
    QString date; // in Japanese years
    QString time;
    QString size;
    QStringList files; // below the folder that holds the log, native

    bool operator==(const BackupLog&) const = default;

    void setNow();
    QString when() const; // for the user

    void write(const QString& mediumFolder) const;
    static std::optional<BackupLog> read(const QString& path); // nothing when it is no such log
};

// That of masters has only the last three texts.
struct MasterLog {
    QString date;
    QString time;
    QString size;

    QString when() const;
    void write(const QString& folder) const;
    static std::optional<MasterLog> read(const QString& path);
};

// A folder holds one log, and without it a backup doesn't come back. Why that of a job can't be written
// there, or that of the masters when no job is named; empty when it can.
QString whyLogMustStay(const QString& folder, const QString& job = {});

// Texts of a log lack what Shift_JIS can't spell. By this form they are compared with names on the disc,
// which may be in other letter case, too.
QString asInLog(const QString& name);
