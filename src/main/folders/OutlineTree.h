// A tree of folder names on the screen, without ids: what isn't a job's folders, or isn't yet.
#pragma once

#include "FolderOutline.h"
#include "TreeView.h"

class OutlineTree : public TreeView {
    Q_OBJECT

public:
    // The node of the whole stands above the folders of the first level, where there is one.
    explicit OutlineTree(bool hasRoot, QWidget* parent = nullptr) : TreeView(parent), m_hasRoot(hasRoot) {}

    // In place of what was there. Folders above that level are expanded.
    void showOutline(const FolderOutline& outline, int openLevel, const QIcon& rootIcon = {});
    FolderOutline outline() const;

    TreeNode* addFolder(TreeNode* parent, const QString& name, int skippedLevels = 0);
    int levelOf(const TreeNode* node) const;         // 0 for the whole
    QStringList namesOf(const TreeNode* node) const; // from the first level down to the node
    void expandAbove(int level);                     // and collapse the others

private:
    void addFolders(TreeNode* parent, const FolderOutline& outline);

    const bool m_hasRoot;
};
