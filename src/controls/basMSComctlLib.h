// Ways through trees and lists. "Nothing" is a null pointer, in and out.
#pragma once

#include "ListView.h"
#include "TreeView.h"

namespace basMSComctlLib {

TreeNode* FindNode(const TreeView* tree, const QString& key);
QTreeWidgetItem* FindListItem(const ListView* list, const QString& key);

int GetNodeLevel(const TreeNode* node); // 1 for a root
TreeNode* GetLastDescendant(TreeNode* node);
// The order in which a tree that is fully open shows its nodes.
TreeNode* GetNextNode(TreeNode* node);
TreeNode* GetNextAfterParent(TreeNode* node);
TreeNode* GetPreviousNode(TreeNode* node);

// A node was ticked or not: all below it follow, and nothing is ticked under a node that isn't.
void CheckBranch(TreeNode* node);

TreeNode* GetNodeAtCursor(const TreeView* tree);
QTreeWidgetItem* GetListItemAtCursor(const ListView* list);

// The width that the columns can share, in twips.
double GetListViewInnerWidth(const ListView* list);
void DisableHeaderButtons(ListView* list);
// Exchanges all that the two rows show and carry, keys included.
bool SwapListItems(ListView* list, QTreeWidgetItem* a, QTreeWidgetItem* b);

enum CopyFlags { CopyTexts = 0, CopyKeys = 1 };
// Copies a node with all below it (texts, and keys if wanted) and returns how many nodes that were.
int CopyNodeTree(TreeView* target, TreeNode* parent, TreeView::Relation relation, const TreeNode* node,
                 int flags);

} // namespace basMSComctlLib
