/*
 * Shows the folders of a job and carries the state of the tree over a new reading. Nodes and
 * folders are tied by keys made from the folder's id; the level is kept as item data and the
 * number of photos as the tag, so the static functions answer from the nodes without asking the
 * database. fill and refresh both clear the tree and call read, and differ only in the rule for
 * what is expanded. refreshCounts leaves the nodes in place and renews the tags.
 */
#include "FolderTree.h"

#include "Failure.h"
#include "Icons.h"
#include "JobFolders.h"
#include "ProjectDatabase.h"
#include "mdlLXConst.h"

#include <QSet>
#include <QTreeWidgetItemIterator>

using namespace mdlLXConst;

constexpr int LevelRole = Qt::UserRole;

FolderTree::FolderTree(QWidget* parent) : TreeView(parent) {
    setRowHeight(fontMetrics().height() + 8);
}

void FolderTree::fill(const ProjectDatabase& job, int openLevel, const QString& title) {
    m_title = title;
    m_openLevel = openLevel;
    clear();
    // With openLevel 3, the folders of levels 1 and 2 are expanded.
    read(job, [&](const QString&, int level) { return level < openLevel; });
}

void FolderTree::refresh(const ProjectDatabase& job) {
    // The import folder and the dustbin are added first, so the last child is a folder only if the
    // job had one. If it had none, there is no state to keep, and new folders open as in fill.
    const bool hadFolders = root() && isFolder(root()->lastChild());
    QSet<QString> expanded;
    for (QTreeWidgetItemIterator item(this); *item; ++item)
        if ((*item)->isExpanded()) expanded.insert(static_cast<TreeNode*>(*item)->key());
    QStringList selected; // with what stands above it
    // Collected from the selected node up to the job, so the first key that still exists below is
    // the nearest one.
    for (const TreeNode* node = selectedNode(); node; node = node->parentNode())
        selected << node->key();

    // Clearing and selecting again would otherwise signal changes of selection that the user
    // didn't make. Callers hear nothing, even when another folder ends up selected.
    const QSignalBlocker quiet(this);
    setUpdatesEnabled(false);
    clear();
    read(job, [&](const QString& key, int level) {
        return hadFolders ? expanded.contains(key) : level < m_openLevel;
    });
    for (const QString& key : std::as_const(selected)) {
        if (!node(key)) continue;
        select(node(key));
        break;
    }
    setUpdatesEnabled(true);
}

void FolderTree::forget(const QList<int>& folders) {
    // Without its key the node is no longer found by its folder, and refresh can't match its state
    // to a new folder with the same number. So this has to come before refresh.
    for (const int folder : folders)
        if (TreeNode* node = folderNode(folder)) setKey(node, {});
}

static QString tagOf(int count) {
    return count > 0 ? QString::number(count) : QString();
}

static QHash<int, int> photoCounts(const ProjectDatabase& job) {
    // When counting fails, the tree still appears, without numbers.
    return attemptOr(QHash<int, int>(), [&] {
        QHash<int, int> counts;
        Query query(job.GetConnection(), "SELECT FolderID2, count(*) FROM tPicInfo GROUP BY FolderID2");
        // Added up, not assigned, so groups whose id reads as the same number don't replace each
        // other.
        while (query.next())
            counts[query.number(0)] += query.number(1);
        return counts;
    });
}

void FolderTree::refreshCounts(const ProjectDatabase& job) {
    const QHash<int, int> counts = photoCounts(job);
    for (QTreeWidgetItemIterator item(this); *item; ++item) {
        auto* node = static_cast<TreeNode*>(*item);
        node->setTag(tagOf(counts.value(folderOf(node))));
    }
}

void FolderTree::read(const ProjectDatabase& job,
                      const std::function<bool(const QString& key, int level)>& isExpanded) {
    // Held to the end of the function, because the counts, the folders and their order come from
    // separate queries.
    const Snapshot state(job.RequireConnection());
    const QHash<int, int> counts = photoCounts(job);
    TreeNode* root =
        add(nullptr, Last, GetFolderKey(WholeJob), job.GetProjectTitle(m_title), Icons::get("job"));
    const auto addNode = [&](TreeNode* parent, int id, int level, const QString& name, const QIcon& icon,
                             const QIcon& selectedIcon = {}) {
        TreeNode* node = add(parent, Child, GetFolderKey(id), name, icon, selectedIcon);
        node->setData(0, LevelRole, level);
        node->setTag(tagOf(counts.value(id)));
        return node;
    };
    addNode(root, TopFolder, 1, "取り込み", Icons::get("camera"));
    addNode(root, Dustbin, 1, "ごみ箱", Icons::get("dustbin"));

    // Each level's pair of icons is made once and shared by its folders.
    QHash<int, std::pair<QIcon, QIcon>> icons; // by level
    QList<TreeNode*> expanded{root};
    // If this fails halfway, the nodes added so far stay, and the expanding below still takes
    // place.
    attempt([&] {
        struct Folder {
            int parent;
            int level;
            QString name;
        };
        QHash<int, Folder> folders;
        for (Query row(job.GetConnection(), "SELECT FolderID, ParentID, Level, Namae FROM tPicInfoFolder");
             row.next();)
            folders.insert(row.number(0), {row.number(1), row.number(2), row.text(3)});
        // Parents come before their children in this list, so a parent's node exists when its
        // child is added. The list also has the ids of the import folder and the dustbin, which
        // are passed over because they have no row or already have a node.
        for (const int id : JobFolders::GetFolderTreeIDs(job.GetConnection(), WholeJob)) {
            const auto folder = folders.constFind(id);
            if (folder == folders.cend() || folderNode(id)) continue;
            TreeNode* parent = folder->parent == 0 ? root : folderNode(folder->parent);
            if (!parent) continue; // another program has just moved it

            const int level = folder->level;
            if (!icons.contains(level))
                icons.insert(level, {folderIcon(level, false), folderIcon(level, true)});
            const auto& [closed, open] = icons[level];
            TreeNode* added = addNode(parent, id, level, folder->name, closed, open);
            if (isExpanded(added->key(), level)) expanded << added;
        }
    });
    for (TreeNode* node : std::as_const(expanded))
        node->setExpanded(true);
}

QIcon FolderTree::folderIcon(int level, bool open) const {
    return Icons::folder(m_coloured ? level : 0, open);
}

TreeNode* FolderTree::folderNode(int folderId) const {
    return node(GetFolderKey(folderId));
}

int FolderTree::selectedFolder() const {
    return folderOf(selectedNode());
}

int FolderTree::folderOf(const TreeNode* node) {
    return node ? GetFolderIDFromKey(node->key()) : WholeJob;
}

// Walks up from the selected node until it meets the folded one, which may be the selected node
// itself. Reaching the top without meeting it leaves null, and the selection stays as it is.
bool FolderTree::selectFolded(TreeNode* node) {
    const TreeNode* selected = selectedNode();
    while (selected && selected != node)
        selected = selected->parentNode();
    if (selected) select(node);
    return selected;
}

bool FolderTree::isFolder(const TreeNode* node) {
    return node && folderOf(node) > 0;
}

int FolderTree::levelOf(const TreeNode* node) {
    // The job's node never gets a level, so the missing value reads as 0.
    return node ? node->data(0, LevelRole).toInt() : 0;
}

int FolderTree::photosIn(const TreeNode* node) {
    return node ? node->tag().toInt() : 0;
}

// Sums the tags, so it is only as recent as the last reading or refreshCounts.
int FolderTree::photosBelow(const TreeNode* node) {
    int count = photosIn(node);
    for (int i = 0; node && i < node->childCount(); ++i)
        count += photosBelow(node->childNode(i));
    return count;
}

QStringList FolderTree::namesOf(const TreeNode* node) {
    if (!isFolder(node)) return {};
    QStringList names = namesOf(node->parentNode());
    // Fills skipped levels with empty names. For a folder of level 4 below A and B of levels 1 and
    // 2, the two names are stretched to three, and its own becomes the fourth. This relies on a
    // level deeper than the parent's, which the walk in GetFolderTreeIDs ensures.
    names.resize(levelOf(node) - 1);
    return names << node->text();
}

// Skipped levels leave no trace here: that same folder, named D, gives /A/B/D.
QString FolderTree::pathOf(const TreeNode* node) {
    QString path;
    for (; isFolder(node); node = node->parentNode())
        path.prepend(u'/' + node->text());
    return path;
}
