// The registered folder structures: made, changed, read from the open job, sent to others as files.
#pragma once

#include "Database.h"
#include "FolderOutline.h"

#include <QDialog>

class OutlineTree;
class ProjectDatabase;
class QAction;
class QComboBox;
class QToolBar;
class TreeNode;

class frmMakeMFolder : public QDialog {
    Q_OBJECT

public:
    // Shows the structure of that id first; 0: none.
    frmMakeMFolder(const Database& master, const ProjectDatabase& job, int registId,
                   QWidget* owner = nullptr);

    int LastSaveID() const { return m_lastSaved ? m_lastSaved : m_id; }

    void done(int result) override; // asks about unsaved changes

private:
    void build();
    QAction* addAction(QToolBar* bar, const char* icon, const QString& text,
                       const std::function<void()>& run);
    void enableActions();

    // What is edited. An id of 0 gets a number when it is saved.
    void edit(const FolderOutline& structure, int id, bool isChanged);
    void FillFolderNameList();
    void choose(int id);
    QString freeName() const;
    void endInput();
    bool askToSave(); // false when the user wants to stay
    bool SaveRegisteredFolder();
    void NewRegisteredFolder();
    void DeleteRegisteredFolder();
    void ReadJobFolderStructure();
    void ImportRegisteredFolder();
    void ExportRegisteredFolder();

    // Its folders.
    void ShowAddFolder();
    void DeleteFolder();
    void move(int by);
    bool acceptLabel(TreeNode* node, const QString& text);
    QString faultOf(const TreeNode* node, const QString& text) const;
    void nameTyped(const QString& name);
    void nameEntered();

    Database m_master;
    const ProjectDatabase& m_job;
    int m_id = 0;
    int m_lastSaved = 0;
    bool m_isChanged = false;

    QComboBox* cboFolderName;
    OutlineTree* tvMst;
    QAction* m_deleteStructure;
    QAction* m_addFolder;
    QAction* m_deleteFolder;
    QAction* m_rename;
    QAction* m_up;
    QAction* m_down;
};
