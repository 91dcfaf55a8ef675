// Chooses where folders come from: a registered structure, or another job.
#pragma once

#include "Database.h"

#include <QDialog>

class ProjectDatabase;
class QLineEdit;
class QPushButton;
class QRadioButton;

// As the settings keep it.
struct FolderSource {
    enum Type { Registered = 0, OtherJob = 1 };
    int SrcType = Registered;
    int RegFolderID = 0;
    QString SrcPhotoDB;
};

class frmMakeFoldersSelSrc : public QDialog {
    Q_OBJECT

public:
    frmMakeFoldersSelSrc(const Database& registered, const ProjectDatabase& job, const FolderSource& source,
                         QWidget* owner);

    const FolderSource& source() const { return m_source; }

    // What is wrong with a file that is to be another job; empty for a job.
    static QString CheckJobDatabase(const QString& path);

private:
    void chooseStructure();
    void chooseJob();
    void showChoice();

    Database m_registered;
    const ProjectDatabase& m_job;
    FolderSource m_source;
    struct Choice {
        QRadioButton* optSrcType;
        QLineEdit* txtSrcFolderName;
        QPushButton* cmdSelFolder;
    };
    Choice m_choices[2];
    QPushButton* cmdOK;
};
