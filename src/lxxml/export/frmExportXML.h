// The wizard that makes the delivery data of a job.
#pragma once

#include "ExportJob.h"
#include "SaveFolder.h"
#include "WizardFrame.h"

class DivisionPage;
class QCheckBox;
class SaveToPage;
class SelectJobPage;

class frmExportXML : public WizardFrame {
    Q_OBJECT

public:
    frmExportXML(const QString& currentFile, QWidget* owner);

private:
    void addPages();
    void lookForFaults();
    bool leaveSelectData();
    bool leaveSaveTo();
    bool leaveConfirm();
    qint64 sizeWithViewer() const;
    void showNeeded();
    QString summary() const;
    Outcome run();
    void finished();

    SelectJobPage* m_data;
    std::optional<ExportJob> m_job;
    SaveToPage* m_saveTo;
    SaveFolder::Own m_folder;
    DivisionPage* m_division;
    QCheckBox* chkOpen;
    qint64 m_size = 0;    // of the job's data
    QStringList m_faults; // of the medium to be made, for the user
    bool m_isChecked = false;
};
