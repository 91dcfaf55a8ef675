// A window beside the main window in which folders are added one after the other: below or beside the folder
// that is selected there.
#pragma once

#include <QDialog>

class FolderNamePicker;
class FolderTree;
class JobSession;
class QLabel;
class QPushButton;
class QRadioButton;
class TreeNode;

class frmAddFolder : public QDialog {
    Q_OBJECT

public:
    enum AddLevelType { Below, Beside };

    // New folders appear in the tree, and its selection says where they go.
    frmAddFolder(JobSession& session, FolderTree* addTree, QWidget* owner);

    FolderNamePicker* const names;

    void setAddLevelType(AddLevelType type);
    // Follows the tree's selection.
    void showTarget();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void build();
    const TreeNode* target() const; // the parent of what is added; nothing where nothing can be added
    void add();

    JobSession& m_session;
    FolderTree* m_tree;
    QLabel* lblAddTo;
    QRadioButton* optBelow;
    QRadioButton* optBeside;
    QPushButton* cmdAdd;
};
