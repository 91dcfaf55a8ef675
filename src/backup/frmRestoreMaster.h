// The wizard that brings masters back, from a backup or from the folder of an older version.
#pragma once

#include "BackupWizard.h"
#include "MasterBackup.h"

class QCheckBox;
class QLabel;
class QLineEdit;

class frmRestoreMaster : public BackupWizard {
    Q_OBJECT

public:
    explicit frmRestoreMaster(QWidget* owner);

private:
    QWidget* folderPage();
    QWidget* itemPage();
    void addPages();
    void chooseFolder();
    void showFolder();
    void showItems();
    QList<MasterBackup::Item> chosen() const;
    bool leaveItems();
    bool leaveConfirm();
    Outcome run();

    QLineEdit* txtSelectFolder;
    QLabel* lblBackupInfo;
    QLabel* lblDate;
    QLabel* lblSize;
    QList<QCheckBox*> chkInclude; // for each item
    QString m_place;              // where the masters lie; empty when there are none
};
