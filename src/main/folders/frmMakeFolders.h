// Adds many folders to the open job at once: those that the user ticks in a registered structure or in the
// tree of another job. A preview shows in red what comes in.
#pragma once

#include "FolderOutline.h"
#include "frmMakeFoldersSelSrc.h"

#include <QHash>

class JobSession;
class OutlineTree;
class QLabel;
class TreeNode;

class frmMakeFolders : public QDialog {
    Q_OBJECT

public:
    frmMakeFolders(JobSession& session, const Database& registered, QWidget* owner = nullptr);
    ~frmMakeFolders() override;

    void done(int result) override; // asks about folders that are ticked, but not added

private:
    void build();
    void LoadSourceTree();
    FolderOutline readSource(QString& name) const;
    void LoadJobPreview();
    void markExisting();
    void check(TreeNode* node);
    void showTicked();
    bool AddFoldersToJob();
    void SelectSource();

    JobSession& m_session;
    Database m_registered;
    FolderSource m_source;
    FolderOutline m_folders;           // of the source, with the names that they have there
    QHash<QString, TreeNode*> m_nodes; // of the preview, by their paths
    QStringList m_added;               // paths of those that aren't in the job yet

    QLabel* txtSrcFolderName;
    OutlineTree* tvSource;
    OutlineTree* tvKoji;
    QPushButton* cmdAddKoji;
};
