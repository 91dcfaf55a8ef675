/*
 * Walks, ticks and copies branches of a tree, and does some jobs on the rows and columns of a
 * list. GetNextNode goes down first, then sideways, then up through GetNextAfterParent;
 * GetPreviousNode goes the opposite way with GetLastDescendant. None of these walks asks whether a
 * branch is open.
 */
#include "basMSComctlLib.h"

#include "basScreen.h"
#include "basScrollBar.h"

#include <QCursor>
#include <QHeaderView>

TreeNode* basMSComctlLib::FindNode(const TreeView* tree, const QString& key) {
    return tree->node(key);
}

QTreeWidgetItem* basMSComctlLib::FindListItem(const ListView* list, const QString& key) {
    return list->item(key);
}

int basMSComctlLib::GetNodeLevel(const TreeNode* node) {
    // Counts the node and all its parents, so a null pointer gives 0.
    int level = 0;
    for (; node; node = node->parentNode())
        ++level;
    return level;
}

TreeNode* basMSComctlLib::GetLastDescendant(TreeNode* node) {
    while (node && node->childCount())
        node = node->lastChild();
    return node;
}

TreeNode* basMSComctlLib::GetNextNode(TreeNode* node) {
    if (!node) return nullptr;
    if (node->childCount()) return node->firstChild();
    if (TreeNode* next = node->nextSibling()) return next;
    return GetNextAfterParent(node);
}

TreeNode* basMSComctlLib::GetNextAfterParent(TreeNode* node) {
    // The node's own siblings are left out. Under a root A with the children A1 and A2, followed
    // by a root B, both A1 and A2 lead to B.
    for (TreeNode* parent = node ? node->parentNode() : nullptr; parent; parent = parent->parentNode()) {
        if (TreeNode* next = parent->nextSibling()) return next;
    }
    return nullptr;
}

TreeNode* basMSComctlLib::GetPreviousNode(TreeNode* node) {
    if (!node) return nullptr;
    TreeNode* previous = node->previousSibling();
    // The node before B is the deepest last one under A, here A2. A first child has its parent
    // before it, and the first root has nothing.
    return previous ? GetLastDescendant(previous) : node->parentNode();
}

static void checkBelow(QTreeWidgetItem* node, Qt::CheckState state) {
    node->setCheckState(0, state);
    for (int i = 0; i < node->childCount(); ++i)
        checkBelow(node->child(i), state);
}

void basMSComctlLib::CheckBranch(TreeNode* node) {
    const Qt::CheckState state = node->checkState(0);
    checkBelow(node, state);
    // A tick needs every node above it ticked too. Taking a tick away leaves those above as they
    // are.
    for (TreeNode* above = node->parentNode(); above && state == Qt::Checked; above = above->parentNode())
        above->setCheckState(0, state);
}

TreeNode* basMSComctlLib::GetNodeAtCursor(const TreeView* tree) {
    return tree->nodeAt(tree->viewport()->mapFromGlobal(QCursor::pos()));
}

QTreeWidgetItem* basMSComctlLib::GetListItemAtCursor(const ListView* list) {
    return list->itemAt(list->viewport()->mapFromGlobal(QCursor::pos()));
}

double basMSComctlLib::GetListViewInnerWidth(const ListView* list) {
    // Room for the scroll bar is taken off whether it shows or not, so columns of this width still
    // fit when the rows become too many.
    const int pixels = list->width() - 2 * list->frameWidth() - basScrollBar::GetVScrollWidth();
    return pixels * basScreen::GetTwipsPerPixelX();
}

void basMSComctlLib::DisableHeaderButtons(ListView* list) {
    list->header()->setSectionsClickable(false);
}

bool basMSComctlLib::SwapListItems(ListView* list, QTreeWidgetItem* a, QTreeWidgetItem* b) {
    if (!a || !b) return false;
    // The copy takes data and flags, but belongs to no tree and has no children. The items stay in
    // their places and only exchange contents, so a pointer to a then leads to what b showed.
    const QTreeWidgetItem copy(*a);
    *a = *b;
    *b = copy;
    list->viewport()->update(); // an assignment tells nobody
    return true;
}

int basMSComctlLib::CopyNodeTree(TreeView* target, TreeNode* parent, TreeView::Relation relation,
                                 const TreeNode* node, int flags) {
    if (!node) return 0;
    TreeNode* copy = target->add(parent, relation, flags & CopyKeys ? node->key() : QString(), node->text());
    int count = 1;
    for (int i = 0; i < node->childCount(); ++i) {
        // The relation places only the topmost copy; those below are added as children of their
        // copied parent, in the same order. A node with two leaves returns 1 + 1 + 1 = 3.
        count += CopyNodeTree(target, copy, TreeView::Child, node->childNode(i), flags);
    }
    return count;
}
