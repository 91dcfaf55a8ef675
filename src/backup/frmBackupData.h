// The wizard that backs up a job, onto one or several media.
#pragma once

#include "BackupSet.h"
#include "BackupWizard.h"

class DivisionBox;
class QCheckBox;
class QRadioButton;
class SaveFolderBox;
class SelectJobPage;

class frmBackupData : public BackupWizard {
    Q_OBJECT

public:
    // Without a choice it's the current job or none.
    frmBackupData(const QString& currentFile, bool canChoose, QWidget* owner);
    bool hasJob() const;

private:
    QWidget* contentPage();
    void addPages();
    void propose();
    bool leaveContent();
    bool leaveSaveTo();
    bool mayReplace();
    QString summary() const;
    BackupLog log() const;
    BackupSet::Content content() const;
    qint64 capacity() const; // of a medium, when the set is divided
    Outcome run();

    SelectJobPage* m_job;
    QRadioButton* optData;
    QRadioButton* optFolder;
    QCheckBox* chkCache;
    SaveFolderBox* m_saveTo;
    DivisionBox* m_division;
    BackupSet::Files m_files;
};
