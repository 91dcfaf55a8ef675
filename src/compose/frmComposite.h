// The wizard that merges two jobs.
#pragma once

#include "JobMerge.h"
#include "WizardFrame.h"

class JobFolderBox;
class QButtonGroup;
class QCheckBox;
class QPushButton;
class SelectJobPage;
class frmSelectFolder;

class frmComposite : public WizardFrame {
    Q_OBJECT

public:
    explicit frmComposite(QWidget* owner);

    QString mergedFile() const { return m_merged; } // empty when there is none
    bool isToBeOpened() const { return m_open; }

private:
    enum Method { IntoFirst, IntoSecond, IntoNew };
    enum FolderChoice { PreferFirst, PreferSecond, PreferChosen };

    void addIntroduction();
    void addJobPage(int number);
    QWidget* unionPage();
    QWidget* folderPage();
    void addWorkPages();
    void updateUnion();
    void enterFolders();
    void prepareFolders();
    std::array<JobMerge::Source, 2> chosenJobs();
    void chooseFolders();
    QStringList notes();
    QString summary();
    Outcome run();
    QStringList merge();

    SelectJobPage* m_jobs[2];
    QButtonGroup* optUnion; // a Method
    QWidget* m_newJob;      // what is asked for one
    JobFolderBox* m_folder;
    QButtonGroup* optKojiInfo;
    QButtonGroup* optFolder; // a FolderChoice
    QPushButton* cmdSelectFolder;
    frmSelectFolder* m_folders = nullptr; // from the first choice on; it keeps the ticks
    QCheckBox* chkOpenFile;
    QString m_merged;
    bool m_open = false;
};
