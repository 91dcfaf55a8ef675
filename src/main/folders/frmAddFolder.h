// A window beside the main window in which folders are added one after the other: below or beside the folder
// that is selected there, under a name from the candidates of its level or a new one.
#pragma once

#include <QDialog>

#include <functional>

class FolderTree;
class JobSession;
class ListView;
class QCheckBox;
class QComboBox;
class QLabel;
class QPushButton;
class QRadioButton;
class QTabBar;
class TreeNode;

class frmAddFolder : public QDialog {
    Q_OBJECT

public:
    enum AddLevelType { Below, Beside };

    // New folders appear in the tree, and its selection says where they go.
    frmAddFolder(JobSession& session, FolderTree* addTree, QWidget* owner);

    void setAddLevelType(AddLevelType type);
    // Follows the tree's selection.
    void showTarget();
    // The classification master was changed or exchanged.
    void reloadNames();

    // Edits the candidates of a level; gets the names that lead to the selected one. Without it they can't be
    // edited here.
    std::function<void(int level, const QStringList& names)> editCandidates;

signals:
    void switchWanted(); // another classification master

protected:
    void showEvent(QShowEvent* event) override;

private:
    void build();
    const TreeNode* target() const; // the parent of what is added; nothing where nothing can be added
    void showNames();
    void showList();
    void add();

    JobSession& m_session;
    FolderTree* m_tree;
    int m_level = 0; // whose names are shown; 0: none

    QTabBar* tabQueryChar;
    ListView* lvName;
    QCheckBox* chkFilter;
    QLabel* lblAddTo;
    QRadioButton* optBelow;
    QRadioButton* optBeside;
    QComboBox* cboName;
    QPushButton* cmdEdit;
    QPushButton* cmdAdd;
};
