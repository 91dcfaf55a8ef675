// A window beside the main window that shows the classification file. Its work types, kinds and subkinds
// become folders below the photo class that is selected there.
#pragma once

#include <QDialog>

class FolderTree;
class JobSession;
class OutlineTree;
class QCheckBox;
class QLabel;
class QLineEdit;
class QPushButton;
class TreeNode;

class frmAddTaikei : public QDialog {
    Q_OBJECT

public:
    frmAddTaikei(JobSession& session, FolderTree* addTree, QWidget* owner);

    void CreateTree();      // reads the file again
    void UpdateAddButton(); // follows the selection of the main window's tree

signals:
    void fileWanted(); // another classification file

protected:
    void showEvent(QShowEvent* event) override;

private:
    QStringList chosenNames() const; // of the work type and what follows
    void AddFoldersToJob();

    JobSession& m_session;
    FolderTree* m_addTree;
    QLabel* lblList;
    OutlineTree* tvwList;
    QLineEdit* txtName;
    QCheckBox* chkDblClick;
    QPushButton* cmdAdd;
};
