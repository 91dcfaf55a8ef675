// Converts a job of version 3 into a new folder.
#pragma once

#include "ConversionWizard.h"
#include "JobSummary.h"

class JobFolderBox;

class frmConvertKojiV3 : public ConversionWizard {
    Q_OBJECT

public:
    explicit frmConvertKojiV3(const QString& inputFile, QWidget* owner = nullptr);

private:
    QWidget* startPage();
    QWidget* folderPage();
    void showStart();

    std::optional<JobSummary> m_job; // nothing when it is none of version 3
    JobFolderBox* m_folder;
};
