// The start menu: what to do next. Above all it lists the jobs of the data folder and those used last, tells
// about each, and keeps them: deleting, renaming, bringing older data up to date.
#pragma once

#include <QDialog>

#include <functional>

class JobList;
class JobSummaryPane;
class ProjectDatabase;
class QButtonGroup;
class QCheckBox;
class QComboBox;
class QPushButton;
class QShortcut;
class QStackedWidget;
class TopicsPage;

class frmSelectKoji : public QDialog {
    Q_OBJECT

public:
    enum View { NewView, JobsView, RecentView, ImportView, ExportView, TopicsView, LinksView };
    // What the user chose; the main window does it.
    enum Action { Nothing, NewJob, OpenJob, ImportMedium, ExportMedium, MergeJobs, BackUp = 7, Restore };
    using CanDo = std::function<bool(Action)>; // tasks that can't be done are grey

    frmSelectKoji(const ProjectDatabase& openJob, const CanDo& canDo, QWidget* owner = nullptr);

    Action action() const { return m_action; }
    QString FileName() const { return m_fileName; } // a job's database; empty where the user chooses it later

    View ViewIndex() const;
    void SetViewIndex(View view);

    void done(int result) override;

private:
    void buildViews();
    QWidget* buildJobs();
    QWidget* buildTasks(View view);
    void addKeys();
    void showView();
    void showSummary();
    void turnView(int step);

    void choose(Action action, const QString& fileName = {});
    void openSelected();
    void deleteSelected();
    void renameSelected();
    void showInExplorer();

    void setDataFolder(const QString& folder);
    void readJobs();
    void fillPaths();
    void browseDataFolder();

    JobList* list() const; // of the current view; null without one
    QString selectedFile() const;
    QString presentJob(); // the selected one as it is now; empty when it isn't there: the user has been told
    bool isOpenJob(const QString& file) const;

    const ProjectDatabase& m_openJob;
    CanDo m_canDo;
    Action m_action = Nothing;
    QString m_fileName;
    QString m_dataFolder;
    bool m_isFolderChosen = false; // else it may only stand in for one on a drive that isn't there today
    QStringList m_recentFiles;

    QButtonGroup* rbnView;
    QStackedWidget* m_pages;
    TopicsPage* m_topics;
    QList<QShortcut*> m_topicKeys;
    QComboBox* cboPath;
    QStackedWidget* m_lists;
    JobList* lvwKoji;
    JobList* lvwRecent;
    JobSummaryPane* fraData;
    QPushButton* scmdBackup;
    QPushButton* scmdDelete;
    QPushButton* scmdExplorer;
    QPushButton* scmdChangeFolderName;
    QCheckBox* schkAutoOpen;
    QPushButton* scmdOpen;
    QPushButton* scmdCancel;
};
