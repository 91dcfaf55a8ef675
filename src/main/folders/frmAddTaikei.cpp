/*
 * Shows the classification file as a tree and copies the names of a chosen entry, from the third
 * level down, into the open job. Two selections meet here: the one in this window gives the names,
 * the one in the main tree gives the place, which is the folder of level 2 at or above it.
 * UpdateAddButton looks at both, so it has to run after a change of either, and AddFoldersToJob
 * works out the place anew.
 */
#include "frmAddTaikei.h"

#include "FolderTree.h"
#include "Icons.h"
#include "JobSession.h"
#include "Masters.h"
#include "OutlineTree.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "TaikeiFile.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlStringConvMsg.h"

#include <QCheckBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

static constexpr int photoClass = 2; // the level of the folders that get the names
// The deepest level that may be selected in the main tree when names are added.
static constexpr int subkind = 5;

// The folder itself or the one above it that gets the names; null when there is none.
static const TreeNode* photoClassOf(const TreeNode* node) {
    // From level 4 this climbs two steps to level 2. A node that starts at level 1 doesn't move
    // and gives null.
    while (FolderTree::levelOf(node) > photoClass)
        node = node->parentNode();
    return FolderTree::levelOf(node) == photoClass ? node : nullptr;
}

frmAddTaikei::frmAddTaikei(JobSession& session, FolderTree* addTree, QWidget* owner)
    : QDialog(owner),
      m_session(session),
      m_addTree(addTree),
      lblList(new QLabel),
      tvwList(new OutlineTree(true)),
      txtName(new QLineEdit),
      chkDblClick(new QCheckBox("ダブルクリックで追加する(&D)")),
      cmdAdd(new QPushButton("追加(&A)")) {
    lblList->setBuddy(tvwList);
    tvwList->setObjectName("tvwList");
    // The double click is handled below. If the tree also reacted by itself, it would undo the
    // expanding done there.
    tvwList->setExpandsOnDoubleClick(false);
    txtName->setReadOnly(true);
    chkDblClick->setChecked(true);
    cmdAdd->setObjectName("cmdAdd");
    cmdAdd->setDefault(true);
    auto* cmdEdit = new QPushButton("更新(&R)...");
    auto* cmdClose = new QPushButton("閉じる(&C)");
    for (QPushButton* button : {cmdEdit, cmdClose})
        button->setAutoDefault(false);

    auto* name = new QHBoxLayout;
    auto* lblNamae = new QLabel("名前(&N):");
    lblNamae->setBuddy(txtName);
    name->addWidget(lblNamae);
    name->addWidget(txtName, 1);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(cmdEdit);
    buttons->addStretch();
    buttons->addWidget(cmdAdd);
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("フォルダ名に使用する工種以下のフォルダを選択してください。"));
    layout->addWidget(lblList);
    layout->addWidget(tvwList, 1);
    layout->addLayout(name);
    layout->addWidget(chkDblClick);
    layout->addLayout(buttons);
    resize(460, 480);

    connect(tvwList, &QTreeWidget::currentItemChanged, this, [this] {
        txtName->setText(chosenNames().join(u'\\'));
        UpdateAddButton();
    });
    connect(tvwList, &TreeView::nodeDoubleClick, this, [this](TreeNode* node) {
        // Entries of the first two levels give no names, so a double click opens or closes them
        // even when the box is checked.
        if (chkDblClick->isChecked() && !chosenNames().isEmpty()) return cmdAdd->click();
        node->setExpanded(!node->isExpanded());
    });
    connect(cmdAdd, &QPushButton::clicked, this, &frmAddTaikei::AddFoldersToJob);
    connect(cmdEdit, &QPushButton::clicked, this, &frmAddTaikei::fileWanted);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    connect(&session, &JobSession::foldersChanged, this, &frmAddTaikei::UpdateAddButton);
    connect(&session, &JobSession::closed, this, &QWidget::hide);
    CreateTree();
    basMoveForm::CenterForm(this);
}

void frmAddTaikei::CreateTree() {
    const PointerHourglass hourglass;
    basErrTrap::reported([this] {
        // The file is read before anything on the screen is touched, so a failure here leaves the
        // tree and the titles as they were.
        FolderOutline works = TaikeiFile::read(Masters::path(Master::Taikei));
        works.name = Masters::GetTaikeiTitle();
        tvwList->showOutline(works, 1, Icons::get("classification"));
        setWindowTitle(works.name + "の追加");
        lblList->setText(works.name + "一覧(&L):");
    });
}

void frmAddTaikei::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    UpdateAddButton();
    tvwList->setFocus();
}

// The selection in the main tree has to lie on levels 2 to 5. Level 4 passes and its folder of
// level 2 gets the names; level 6 fails although it has such a folder above it.
void frmAddTaikei::UpdateAddButton() {
    const TreeNode* target = m_addTree->selectedNode();
    cmdAdd->setEnabled(photoClassOf(target) && FolderTree::levelOf(target) <= subkind &&
                       !m_session.database().IsReadOnly() && !chosenNames().isEmpty());
}

QStringList frmAddTaikei::chosenNames() const {
    // Drops the first two names of the path: A, B, C, D becomes C, D. An entry with two names or
    // fewer gives an empty list, which keeps the add button off.
    return tvwList->namesOf(tvwList->selectedNode()).mid(photoClass);
}

void frmAddTaikei::AddFoldersToJob() {
    if (m_session.isBusy()) return;
    const TreeNode* target = photoClassOf(m_addTree->selectedNode());
    if (!target) return;
    FolderOutline names;
    // The outline starts empty; asking for the path is what puts the chosen names into it, one
    // inside the other.
    names.at(chosenNames());

    FolderOutlines::Added added;
    const int folder = FolderTree::folderOf(target);
    if (!basErrTrap::reported([&] { added = FolderOutlines::addTo(m_session.database(), names, folder); }))
        return;
    mdlStringConvMsg::ShowStringConvMessage(added.changes);
    if (added.count > 0) emit m_session.foldersChanged();
    // Looked up after the signal, when the tree knows the new folders. This also runs when the
    // count is 0, so the user can be led to a folder without any being added.
    if (const TreeNode* node = m_addTree->folderNode(added.last)) m_addTree->scrollToItem(node);
}
