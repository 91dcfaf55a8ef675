// Row heights and places in a tree, in pixels.
#pragma once

#include "TreeView.h"

namespace basOutlookLikeTree {

inline int GetTreeItemHeight(const TreeView* tree) {
    return tree->rowHeight();
}

inline void SetTreeItemHeight(TreeView* tree, int height) {
    tree->setRowHeight(height);
}

inline QRect GetTreeItemRect(const TreeView* tree, const TreeNode* node) {
    return tree->visualItemRect(node);
}

} // namespace basOutlookLikeTree
