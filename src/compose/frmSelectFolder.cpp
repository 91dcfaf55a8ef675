/*
 * Shows the folder trees of two jobs side by side and reports which folders are ticked. setJob()
 * fills one side from a project file; folders() and leftOut() then read the answer straight from
 * that tree, so there is no second copy to keep in step. When the same job is set again, its
 * missing ticks and the set of known folders carry the user's choice over to the refilled tree.
 */
#include "frmSelectFolder.h"

#include "FolderTree.h"
#include "JobFolders.h"
#include "ProjectDatabase.h"
#include "basMSComctlLib.h"
#include "mdlLXConst.h"

#include <QLabel>
#include <QPushButton>
#include <QSplitter>
#include <QTreeWidgetItemIterator>
#include <QVBoxLayout>

#include <utility>

frmSelectFolder::frmSelectFolder(QWidget* owner) : QDialog(owner) {
    setObjectName("frmSelectFolder");
    setWindowTitle("合成に使用するフォルダを選択");
    auto* sides = new QSplitter;
    sides->setChildrenCollapsible(false);
    sides->addWidget(buildSide(0));
    sides->addWidget(buildSide(1));
    auto* cmdClose = new QPushButton("閉じる(&C)");
    cmdClose->setObjectName("cmdClose");
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(sides, 1);
    layout->addWidget(cmdClose, 0, Qt::AlignRight);
    resize(632, 400);
}

QWidget* frmSelectFolder::buildSide(int number) {
    Side& side = m_sides[number];
    side.tree = new FolderTree;
    side.tree->setObjectName(QString("tvwFolder%1").arg(number));
    side.fixedMark = new QLabel("( 固定 )");
    side.fixedMark->setStyleSheet("color: blue");
    auto* caption = new QLabel(QString("工事&%1 のフォルダ構成 :").arg(number + 1));
    caption->setBuddy(side.tree);
    // The reference stays valid because side is an element of m_sides, which lives as long as the
    // dialog.
    connect(side.tree, &TreeView::nodeCheck, this, [&side](TreeNode* node) {
        if (side.isFixed)
            node->setCheckState(0, Qt::Checked);
        else
            basMSComctlLib::CheckBranch(node);
    });

    auto* head = new QHBoxLayout;
    head->addWidget(caption);
    head->addWidget(side.fixedMark);
    head->addStretch();
    auto* widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addLayout(head);
    layout->addWidget(side.tree, 1);
    return widget;
}

void frmSelectFolder::setJob(int number, const QString& file, bool isFixed) {
    Side& side = m_sides[number];
    side.isFixed = isFixed;
    side.fixedMark->setVisible(isFixed);
    // The ticks have to be read before fill() replaces the nodes. For another file or a fixed job
    // the set stays empty, so nothing loses its tick below.
    const QSet<int> left = side.file == file && !isFixed ? unticked(side) : QSet<int>();
    // Read each time: colleagues may have added folders since the last one.
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    job.OpenProjectFile(file);
    side.tree->fill(job, JobFolders::deepestLevel, "(工事名称無し)");
    // Once removed here, they are named by neither folders() nor leftOut().
    for (const int special : {mdlLXConst::TopFolder, mdlLXConst::Dustbin}) // they always come along
        side.tree->remove(side.tree->folderNode(special));
    side.tree->setCheckBoxes(true);
    side.file = file;
    side.tree->root()->setCheckState(0, Qt::Checked);
    basMSComctlLib::CheckBranch(side.tree->root());
    const QSet<int> known = std::exchange(side.known, {});
    // Parents are visited before their children, so a new branch inherits a missing tick level by
    // level. If 5 was unticked and 9 is new below it, 9 loses its tick, and so does a new 12 below
    // 9. A known 7 below 5 that had a tick keeps it.
    for (QTreeWidgetItemIterator item(side.tree); *item; ++item) {
        const int folder = FolderTree::folderOf(static_cast<TreeNode*>(*item));
        const auto* above = (*item)->parent();
        const bool isBelowLeft = above && above->checkState(0) == Qt::Unchecked;
        if (left.contains(folder) || (isBelowLeft && !known.contains(folder)))
            (*item)->setCheckState(0, Qt::Unchecked);
        side.known << folder;
    }
}

QSet<int> frmSelectFolder::unticked(const Side& side) {
    QSet<int> folders;
    for (QTreeWidgetItemIterator item(side.tree, QTreeWidgetItemIterator::NotChecked); *item; ++item)
        folders << FolderTree::folderOf(static_cast<TreeNode*>(*item));
    return folders;
}

QSet<int> frmSelectFolder::folders(int number) const {
    QSet<int> ticked;
    for (QTreeWidgetItemIterator item(m_sides[number].tree, QTreeWidgetItemIterator::Checked); *item; ++item)
        ticked << FolderTree::folderOf(static_cast<TreeNode*>(*item));
    return ticked;
}

QStringList frmSelectFolder::leftOut(int number) const {
    QStringList paths;
    for (QTreeWidgetItemIterator item(m_sides[number].tree, QTreeWidgetItemIterator::NotChecked); *item;
         ++item) {
        const auto* above = (*item)->parent();
        // Only the top of an unticked branch is listed: with A ticked, B below it and C below B
        // both unticked, B alone appears. The root has no parent and is never listed.
        if (above && above->checkState(0) == Qt::Checked)
            paths << FolderTree::pathOf(static_cast<TreeNode*>(*item));
    }
    return paths;
}
