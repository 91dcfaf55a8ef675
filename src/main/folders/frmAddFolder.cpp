/*
 * Adds one folder at a time to the open job, below or beside the node selected in the main tree.
 * target works out the parent, showTarget shows its path and has the picker offer names for that
 * place, and add converts the picked name, writes it and announces it with foldersChanged. That
 * signal also leads back to showTarget, so the window keeps in step with the tree.
 */
#include "frmAddFolder.h"

#include "FolderNamePicker.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlStrConvMain.h"
#include "mdlStringConvMsg.h"

#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

static const QString caption = QStringLiteral("フォルダの追加");

frmAddFolder::frmAddFolder(JobSession& session, FolderTree* addTree, QWidget* owner)
    : QDialog(owner),
      names(new FolderNamePicker(session.database())),
      m_session(session),
      m_tree(addTree),
      lblAddTo(new QLabel),
      optBelow(new QRadioButton("下の階層(&U)")),
      optBeside(new QRadioButton("同じ階層(&S)")),
      cmdAdd(new QPushButton("追加(&A)")) {
    setWindowTitle(caption);
    build();
    // The two radio buttons exclude each other, so the signal of one tells of a switch in either
    // direction.
    connect(optBeside, &QRadioButton::toggled, this, &frmAddFolder::showTarget);
    // A click on a disabled button does nothing, so a name chosen in the picker can't get past the
    // state that showTarget has set.
    connect(names, &FolderNamePicker::chosen, cmdAdd, &QPushButton::click);
    connect(cmdAdd, &QPushButton::clicked, this, &frmAddFolder::add);
    connect(&session, &JobSession::foldersChanged, this, &frmAddFolder::showTarget);
    connect(&session, &JobSession::closed, this, &QWidget::hide);
    basMoveForm::CenterForm(this);
}

void frmAddFolder::build() {
    optBelow->setChecked(true);
    lblAddTo->setMinimumWidth(1); // a long path is told by its tool tip
    cmdAdd->setDefault(true);
    auto* cmdClose = new QPushButton("閉じる(&C)");
    cmdClose->setAutoDefault(false);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);

    auto* place = new QHBoxLayout;
    place->addWidget(new QLabel("追加先 :"));
    place->addWidget(lblAddTo, 1);
    place->addWidget(optBelow);
    place->addWidget(optBeside);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(cmdAdd);
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(place);
    layout->addWidget(names, 1);
    layout->addLayout(buttons);
    resize(520, 460);
}

void frmAddFolder::setAddLevelType(AddLevelType type) {
    (type == Below ? optBelow : optBeside)->setChecked(true);
}

void frmAddFolder::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    // While the window is hidden showTarget returns at once, so what was selected in the meantime
    // is caught up with here.
    showTarget();
}

const TreeNode* frmAddFolder::target() const {
    const TreeNode* node = m_tree->selectedNode();
    // Beside a node means below its parent. The top node has no parent, so nothing can go beside
    // it.
    if (node && optBeside->isChecked()) node = node->parentNode();
    // The top node may be a parent without being a folder; any other node has to be a folder.
    return node && (!node->parentNode() || FolderTree::isFolder(node)) ? node : nullptr;
}

void frmAddFolder::showTarget() {
    if (!isVisible()) return;
    const TreeNode* parent = target();
    const QString path = FolderTree::pathOf(parent);
    lblAddTo->setText(path);
    lblAddTo->setToolTip(path);
    if (parent && !m_session.database().IsReadOnly())
        names->showNames(FolderTree::namesOf(parent));
    else
        names->hideNames();
    cmdAdd->setEnabled(names->level() > 0);
    setWindowTitle(names->level() > 0 ? caption + " - " + names->levelName() : caption);
}

void frmAddFolder::add() {
    const TreeNode* parent = target();
    if (!parent || m_session.isBusy()) return;
    ProjectDatabase& job = m_session.database();
    // A negative id becomes 0, the parent id under which folders of the first level are looked up
    // and added.
    const int parentId = std::max(0, FolderTree::folderOf(parent)); // the job itself is the top
    const ConvertedText converted =
        mdlStrConvMain::Convert(job, JobFolders::ItemOf(names->level()), names->name());
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
    const QString name = converted.text.trimmed();
    if (name.isEmpty()) return;

    int added = 0;
    const bool isDone = basErrTrap::reported([&] {
        JobTransaction transaction(job);
        const Database& database = job.RequireConnection();
        // The search and the insertion share one transaction. If the name is already there, added
        // stays 0, and the warning further down depends on that.
        if (JobFolders::FindChild(database, parentId, name) == 0)
            added = JobFolders::Add(database, parentId, name);
        transaction.commit();
    });
    if (!isDone) return;
    if (added == 0)
        return Messages::warn(this, QString("フォルダ名 '%1' は既に存在します。").arg(name), windowTitle());
    // The signal goes out before the node is looked up, because the tree has to take in the new
    // folder first.
    emit m_session.foldersChanged();
    m_tree->scrollToItem(m_tree->folderNode(added));
    names->enterName(); // the next name takes its place
}
