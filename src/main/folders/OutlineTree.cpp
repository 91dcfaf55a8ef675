/*
 * Turns a FolderOutline into tree nodes and reads it back from them. A folder may stand more than
 * one level below its parent, so addFolder keeps the number of skipped levels in the node, from
 * where levelOf and outline take it up again. Where there is a root it is level 0 and belongs to
 * no path.
 */
#include "OutlineTree.h"

#include "Icons.h"
#include "basMSComctlLib.h"

#include <QTreeWidgetItemIterator>

static constexpr int skippedRole = Qt::UserRole;

void OutlineTree::showOutline(const FolderOutline& outline, int openLevel, const QIcon& rootIcon) {
    setUpdatesEnabled(false);
    clear();
    TreeNode* top = m_hasRoot ? add(nullptr, Last, {}, outline.name, rootIcon) : nullptr;
    addFolders(top, outline);
    expandAbove(openLevel);
    if (root()) select(root());
    setUpdatesEnabled(true);
}

void OutlineTree::addFolders(TreeNode* parent, const FolderOutline& outline) {
    for (const FolderOutline& folder : outline.folders)
        addFolders(addFolder(parent, folder.name, folder.skipped), folder);
}

TreeNode* OutlineTree::addFolder(TreeNode* parent, const QString& name, int skippedLevels) {
    // Below a folder of level 1, one skipped level gives 1 + 1 + 1 = 3; levelOf has to come to the
    // same number.
    const int level = (parent ? levelOf(parent) : 0) + skippedLevels + 1;
    TreeNode* node =
        add(parent, parent ? Child : Last, {}, name, Icons::folder(level, false), Icons::folder(level, true));
    node->setData(0, skippedRole, skippedLevels);
    return node;
}

static FolderOutline read(const QTreeWidgetItem* item) {
    FolderOutline outline{item->text(0), {}, item->data(0, skippedRole).toInt()};
    for (int i = 0; i < item->childCount(); ++i)
        outline.folders << read(item->child(i));
    return outline;
}

FolderOutline OutlineTree::outline() const {
    // A tree that should have a root but is still empty gives an empty outline.
    if (m_hasRoot) return root() ? read(root()) : FolderOutline();
    return read(invisibleRootItem());
}

int OutlineTree::levelOf(const TreeNode* node) const {
    int level = basMSComctlLib::GetNodeLevel(node) - int(m_hasRoot);
    // The skips of the node itself and of all above it push it deeper.
    for (; node; node = node->parentNode())
        level += node->data(0, skippedRole).toInt();
    return level;
}

QStringList OutlineTree::namesOf(const TreeNode* node) const {
    QStringList names;
    // Stops before the root, whose own path is therefore empty.
    for (; node && (node->parentNode() || !m_hasRoot); node = node->parentNode())
        names.prepend(node->text());
    return names;
}

void OutlineTree::expandAbove(int level) {
    for (QTreeWidgetItemIterator item(this); *item; ++item)
        (*item)->setExpanded(levelOf(static_cast<TreeNode*>(*item)) < level);
}
