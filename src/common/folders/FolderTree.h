// The folders of a job as a tree: the job itself, its import folder and dustbin, and the folders into which
// its photos are sorted, each with the number of its photos. Nodes have the keys of mdlLXConst.
#pragma once

#include "TreeView.h"

class ProjectDatabase;

class FolderTree : public TreeView {
    Q_OBJECT

public:
    explicit FolderTree(QWidget* parent = nullptr);

    // Folders above this level are expanded. The title stands in for a job without a name.
    void fill(const ProjectDatabase& job, int openLevel,
              const QString& title = QStringLiteral("工事写真一覧"));
    // Reads the folders again. What was expanded stays so; when the selected folder is gone, the nearest one
    // above it is selected.
    void refresh(const ProjectDatabase& job);
    // These folders are gone. Their numbers may be those of new ones when it is read again: what was selected
    // and expanded isn't taken over for them.
    void forget(const QList<int>& folders);
    void refreshCounts(const ProjectDatabase& job);

    void setColouredFolders(bool coloured) { m_coloured = coloured; } // before filling

    TreeNode* folderNode(int folderId) const;
    // For a folder that was folded: selects it when what is selected lies in it, and would be out of sight.
    // False when nothing of it was selected.
    bool selectFolded(TreeNode* node);
    int selectedFolder() const;                 // WholeJob when none is selected
    static int folderOf(const TreeNode* node);  // its id
    static bool isFolder(const TreeNode* node); // not the job, the import folder or the dustbin
    static int levelOf(const TreeNode* node);   // of a folder its own; 0 for the job, 1 for the other two
    static int photosIn(const TreeNode* node);
    static int photosBelow(const TreeNode* node); // its own included
    // From the first level down to the node's, empty where none has a folder; none for what isn't a folder.
    static QStringList namesOf(const TreeNode* node);
    // The same as "/工事/着手前".
    static QString pathOf(const TreeNode* node);

private:
    void read(const ProjectDatabase& job,
              const std::function<bool(const QString& key, int level)>& isExpanded);
    QIcon folderIcon(int level, bool open) const;

    QString m_title;
    int m_openLevel = 0;
    bool m_coloured = true;
};
