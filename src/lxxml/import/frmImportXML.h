// The wizard that reads a delivered medium into a new job.
#pragma once

#include "ReadWizard.h"
#include "SaveFolder.h"

class QCheckBox;
class SaveFolderBox;

class frmImportXML : public ReadWizard {
    Q_OBJECT

public:
    // The new job may be offered to be opened.
    frmImportXML(bool canOpen, QWidget* owner);

    QString ThisFile() const { return m_file; } // the database of the new job; empty when there is none
    bool OpenThisFile() const { return m_opens; }

private:
    void addPages();
    bool proposeFolder();
    bool leaveSaveTo();
    QString summary() const;
    void showEnd();

    const bool m_canOpen;
    SaveFolderBox* m_saveTo;
    QCheckBox* chkOpenThisFile;
    SaveFolder::Own m_folder; // for the job
    QString m_file;
    bool m_opens = false;
};
