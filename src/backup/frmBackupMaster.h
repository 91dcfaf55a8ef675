// The wizard that copies the masters out.
#pragma once

#include "BackupWizard.h"

class SaveFolderBox;

class frmBackupMaster : public BackupWizard {
    Q_OBJECT

public:
    explicit frmBackupMaster(QWidget* owner);

private:
    void propose();
    bool leaveSaveTo();
    Outcome run();

    SaveFolderBox* m_saveTo;
};
