/*
 * Fills a tree with the folders of a medium and keeps in each node's tag a check state and a photo
 * count, which painting and navigation read back. show() builds and trims the tree, then calls
 * refreshChecks(), which can also run alone to renew the tags. mark() works from the bottom up,
 * since a folder is checked only when everything below it is too.
 */
#include "CheckTree.h"

#include "PhotoChecks.h"
#include "PhotoMarks.h"
#include "ProjectDatabase.h"
#include "mdlLXConst.h"

#include <QPainter>

using namespace mdlLXConst;

// A node's tag: its state and its photos, "2#12".
static QString tagOf(PhotoChecks::State state, int photos) {
    return QString("%1#%2").arg(int(state)).arg(photos);
}

// Reads the part before the sign: "2#12" gives state 2.
static PhotoChecks::State stateOf(const TreeNode* node) {
    return PhotoChecks::State(node->tag().section(u'#', 0, 0).toInt());
}

void CheckTree::show(const ProjectDatabase& medium, int openLevel, int viewType) {
    fill(medium, openLevel);
    remove(node(GetFolderKey(Dustbin)));
    TreeNode* others = node(GetFolderKey(TopFolder));
    // The tag must be tested before refreshChecks(), which gives every node in the tree a tag that
    // isn't empty.
    if (others->tag().isEmpty())
        remove(others);
    else
        others->setText("(分類のない写真)");
    refreshChecks(medium.RequireConnection(), viewType);
}

// Returns whether all that is there is checked. Only the whole medium can be: a choice of photos tells
// nothing of the others.
static bool mark(TreeNode* node, const QHash<int, PhotoChecks::Folder>& folders, int viewType) {
    bool isDone = viewType == 0;
    // The &= calls mark() even when isDone is already false, so every subtree gets its tags. With
    // && the rest would keep old ones.
    for (int i = 0; i < node->childCount(); ++i)
        isDone &= mark(node->childNode(i), folders, viewType);
    const PhotoChecks::Folder own = folders.value(FolderTree::folderOf(node));
    isDone &= own.checked == own.photos;
    // A failure outranks the other states, but only the folder's own photos count for it; a parent
    // doesn't take it over.
    node->setTag(tagOf(own.failed > 0 ? PhotoChecks::Failed
                       : isDone       ? PhotoChecks::Checked
                                      : PhotoChecks::Unchecked,
                       own.photos));
    return isDone;
}

void CheckTree::refreshChecks(const Database& medium, int viewType) {
    const auto folders = PhotoChecks::byFolder(medium, viewType);
    if (root()) mark(root(), folders, viewType);
}

// Reads the part after the sign: "2#12" gives 12. A missing node, or a tag without a number,
// counts as 0.
int CheckTree::shownIn(const TreeNode* node) {
    return node ? node->tag().section(u'#', 1).toInt() : 0;
}

int CheckTree::shownBelow(const TreeNode* node) {
    int count = shownIn(node);
    for (int i = 0; node && i < node->childCount(); ++i)
        count += shownBelow(node->childNode(i));
    return count;
}

bool CheckTree::holdsPhotos(const TreeNode* node) {
    return node && folderOf(node) >= 0;
}

// Searches depth first, a node before its children, so the result is the topmost match in reading
// order.
static TreeNode* firstWithPhotosIn(TreeNode* node) {
    if (CheckTree::holdsPhotos(node) && CheckTree::shownIn(node) > 0) return node;
    for (int i = 0; i < node->childCount(); ++i)
        if (TreeNode* found = firstWithPhotosIn(node->childNode(i))) return found;
    return nullptr;
}

TreeNode* CheckTree::firstWithPhotos() const {
    TreeNode* found = root() ? firstWithPhotosIn(root()) : nullptr;
    return found ? found : root();
}

static TreeNode* lastBelow(TreeNode* node) {
    while (node->lastChild())
        node = node->lastChild();
    return node;
}

// With folder A holding A1 and A2, and B after A, a step back from B leads to A2, the last node
// below A. A step forward from A2 climbs to A and gives B. Going back, a parent without photos of
// its own, such as a mere heading, ends the walk.
TreeNode* CheckTree::neighbour(int step) const {
    TreeNode* node = selectedNode();
    if (!node) return nullptr;
    if (step < 0) {
        if (!node->parentNode()) return nullptr;
        if (TreeNode* before = node->previousSibling()) return lastBelow(before);
        return holdsPhotos(node->parentNode()) ? node->parentNode() : nullptr;
    }
    if (node->firstChild()) return node->firstChild();
    while (node->parentNode() && !node->nextSibling())
        node = node->parentNode();
    return node->parentNode() ? node->nextSibling() : nullptr;
}

// --- painting --------------------------------------------------------------------------------------------

// A folder without anything to look at bears no mark.
static QPixmap markOf(const TreeNode* node) {
    const PhotoChecks::State state = stateOf(node);
    if (state == PhotoChecks::Failed) return PhotoMarks::picture(PhotoMarks::Failed);
    if (state == PhotoChecks::Checked && CheckTree::shownBelow(node) > 0)
        return PhotoMarks::picture(PhotoMarks::Checked);
    return {};
}

static QString countOf(const TreeNode* node) {
    const int count = CheckTree::shownIn(node);
    return count > 0 ? QString("(%1)").arg(count) : QString();
}

void CheckTree::paintTag(QPainter* painter, const QRect& area, const TreeNode* node) const {
    const QPixmap mark = markOf(node);
    if (!mark.isNull()) {
        // The height is in logical pixels: a picture 32 pixels high with a device pixel ratio of 2
        // takes up 16, and is centred by that.
        const int height = int(mark.deviceIndependentSize().height());
        painter->drawPixmap(area.left(), area.center().y() - height / 2, mark);
        return;
    }
    painter->setPen(Qt::blue);
    painter->setFont(font());
    painter->drawText(area, Qt::AlignVCenter | Qt::TextSingleLine, countOf(node));
}

// Leaves room for the wider of mark and count, because refreshChecks() can change which of them is
// painted.
int CheckTree::tagWidth(const TreeNode* node) const {
    constexpr int markWidth = 16;
    return std::max(markWidth, fontMetrics().horizontalAdvance(countOf(node)));
}
