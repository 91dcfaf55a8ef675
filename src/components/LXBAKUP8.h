// LXBAKUP8: copies of jobs and masters for the day on which a disk breaks, and the way back from them.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXBAKUP8 {

// Keeps a mirror of a job in a folder of the same name. The job may be open; its owner lets the mirror end
// before he gives the job away.
class Backup : public QObject {
    Q_OBJECT

public:
    enum Mode {
        Background, // while the user works; files that the job has no more go from the mirror
        OnCommand,  // he watches, and is told how it ended
    };
    virtual void StartBackup(const QString& SrcPath, const QString& BackupPath, Mode mode,
                             QWidget* owner = nullptr) = 0;
    virtual void EndBackup() = 0;
    virtual bool Busy() const = 0;

signals:
    // In the background, unless it was stopped. The fault is for the user; empty when all is well.
    void Ended(const QString& fault);
};

// Each wizard returns when the user has closed it.

class BackupData : public QObject {
    Q_OBJECT

public:
    QString CurrentEditFile;    // the database of the job that is offered first; its owner has closed it
    bool NotDataSelect = false; // it's this one and no other

    virtual void StartBackup(QWidget* owner) = 0;
};

class RestoreData : public QObject {
    Q_OBJECT

public:
    QString RestoredFolder; // of the job that came back; empty when none did

    virtual void StartRestore(QWidget* owner) = 0;
};

class BackupMaster : public QObject {
    Q_OBJECT

public:
    virtual void StartBackup(QWidget* owner) = 0;
};

class RestoreMaster : public QObject {
    Q_OBJECT

public:
    virtual void StartRestore(QWidget* owner) = 0;
};

} // namespace LXBAKUP8
