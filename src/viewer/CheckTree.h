// The folders of a medium. Behind a folder's name stands the number of its photos, or what the inspector has
// found: all is checked there and below, or one of its photos failed.
#pragma once

#include "FolderTree.h"

class Database;

class CheckTree : public FolderTree {
    Q_OBJECT

public:
    using FolderTree::FolderTree;

    void show(const ProjectDatabase& medium, int openLevel, int viewType);
    void refreshChecks(const Database& medium, int viewType);

    // How many photos are shown of a node: its own, and with those of all folders below it.
    static int shownIn(const TreeNode* node);
    static int shownBelow(const TreeNode* node);
    // Whether it has photos of its own to list.
    static bool holdsPhotos(const TreeNode* node);

    TreeNode* firstWithPhotos() const; // the root when there are none
    // The folder before (-1) or after (1) the selected one, as the tree would read when it were open. Null at
    // its ends.
    TreeNode* neighbour(int step) const;

protected:
    void paintTag(QPainter* painter, const QRect& area, const TreeNode* node) const override;
    int tagWidth(const TreeNode* node) const override;
};
