/*
 * Compares the folders of a source, a registered structure or another job, with those of the open
 * job and adds the ticked ones in one go. The source tree has check boxes; the preview tree shows
 * the job and, in red, what would come in. Both are matched by path through m_nodes, which
 * LoadJobPreview fills and showTicked extends, so the preview has to be loaded before the source
 * is marked. Adding writes from m_folders, not from the preview, and then loads the preview again.
 */
#include "frmMakeFolders.h"

#include "Icons.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "JobSummary.h"
#include "Messages.h"
#include "OutlineTree.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "RegisteredFolders.h"
#include "basErrTrap.h"
#include "basMSComctlLib.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"
#include "mdlStringConvMsg.h"

#include <QLabel>
#include <QPushButton>
#include <QToolButton>
#include <QTreeWidgetItemIterator>
#include <QVBoxLayout>

#include <algorithm>

static const QColor grey(0x80, 0x80, 0x80);
static constexpr int twipsHigh = 8460;

// Folders with the same path are the same, whatever the letter case.
static QString keyOf(const QStringList& names) {
    // The line break keeps the names apart, so that A, BC and AB, C have different keys.
    return names.join(u'\n').toCaseFolded();
}

// The source that was last added from is taken from the settings. A stored type other than
// OtherJob counts as Registered.
frmMakeFolders::frmMakeFolders(JobSession& session, const Database& registered, QWidget* owner)
    : QDialog(owner),
      m_session(session),
      m_registered(registered),
      m_source{basRegCtrlEx::GetAppSettingLong("Common", "AddFolderSrcType", 0) == FolderSource::OtherJob
                   ? FolderSource::OtherJob
                   : FolderSource::Registered,
               basRegCtrlEx::GetAppSettingLong("Common", "AddFolderRegFolderID", 0),
               basRegCtrlEx::GetAppSettingText("Common", "AddFolderPhotoDB")},
      txtSrcFolderName(new QLabel),
      tvSource(new OutlineTree(false)),
      tvKoji(new OutlineTree(true)),
      cmdAddKoji(new QPushButton("写真一覧ツリーへ追加(&A)")) {
    setWindowTitle("フォルダの一括追加");
    build();
    connect(tvSource, &TreeView::nodeCheck, this, &frmMakeFolders::check);
    connect(cmdAddKoji, &QPushButton::clicked, this, &frmMakeFolders::AddFoldersToJob);
    // The preview comes first: LoadSourceTree marks and previews folders by looking them up in
    // m_nodes, which is filled here.
    LoadJobPreview();
    LoadSourceTree();
    const int height = basRegCtrlEx::GetAppSettingLong("Common", "AddFolderFrmHeight", twipsHigh);
    // The height is stored in twips and doesn't go below 5400. At 15 twips to the pixel the
    // default of 8460 gives 564 pixels, and the lower limit 360.
    resize(760, basScreen::toPixels(0, std::max(height, 5400)).height());
    basMoveForm::CenterForm(this);
}

// Converts the height back to twips, 564 pixels times 15 being 8460 again, so the stored value
// doesn't depend on the screen's resolution. This happens whether or not folders were added.
frmMakeFolders::~frmMakeFolders() {
    basRegCtrlEx::SaveAppSetting("Common", "AddFolderFrmHeight",
                                 int(height() * basScreen::GetTwipsPerPixelY()));
}

void frmMakeFolders::build() {
    tvSource->setObjectName("tvSource");
    tvSource->setCheckBoxes(true);
    tvKoji->setObjectName("tvKoji");
    cmdAddKoji->setObjectName("cmdAddKoji");
    cmdAddKoji->setDefault(true);
    txtSrcFolderName->setObjectName("txtSrcFolderName");
    auto* cmdSelectSrcFolder = new QPushButton("追加元のツリー変更(&S)...");
    cmdSelectSrcFolder->setAutoDefault(false);
    connect(cmdSelectSrcFolder, &QPushButton::clicked, this, &frmMakeFolders::SelectSource);
    auto* cmdClose = new QPushButton("キャンセル");
    cmdClose->setAutoDefault(false);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);

    // A tree below its title and the buttons that open and close all of it.
    const auto column = [](const QString& title, OutlineTree* tree, int closed, const QString& legend) {
        auto* head = new QHBoxLayout;
        head->addWidget(new QLabel(title), 1);
        for (const bool opens : {true, false}) {
            auto* button = new QToolButton;
            button->setIcon(Icons::get(opens ? "expand" : "collapse"));
            button->setToolTip(opens ? "フォルダの表示を展開します" : "フォルダの表示をたたみます");
            button->setAutoRaise(true);
            // Captures by value, since the locals of the lambda and of the loop are gone by the
            // time of the click. The source tree closes to level 0, which shuts all its folders;
            // the preview closes to 1, which leaves its root open and so the first level in sight.
            connect(button, &QToolButton::clicked, tree,
                    [=] { tree->expandAbove(opens ? JobFolders::deepestLevel : closed); });
            head->addWidget(button);
        }
        auto* colours = new QLabel(legend);
        colours->setTextFormat(Qt::RichText);
        auto* layout = new QVBoxLayout;
        layout->addLayout(head);
        layout->addWidget(tree, 1);
        layout->addWidget(colours);
        return layout;
    };
    auto* source = new QHBoxLayout;
    source->addWidget(new QLabel("現在の追加元："));
    source->addWidget(txtSrcFolderName, 1);
    source->addWidget(cmdSelectSrcFolder);
    auto* trees = new QHBoxLayout;
    trees->addLayout(
        column("追加元の工種区分ツリー構成", tvSource, 0,
               "<b>■追加可能なフォルダ</b>　<span style='color:#808080'>■既存のフォルダ</span>"));
    trees->addLayout(column("フォルダ追加後のツリー構成", tvKoji, 1,
                            "<span style='color:red'>■追加されるフォルダ</span>　"
                            "<span style='color:#808080'>■既存のフォルダ</span>"));
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(cmdAddKoji);
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("①一括追加の追加元となるツリー構成を選択します。"));
    layout->addLayout(source);
    layout->addWidget(new QLabel("②追加元のツリーから、追加したいフォルダにチェックをつけます。"));
    layout->addLayout(trees, 1);
    layout->addWidget(new QLabel("③チェックした（赤く表示された）フォルダを写真一覧ツリーへ追加します。"));
    layout->addLayout(buttons);
}

// --- the source ------------------------------------------------------------------------------------------

FolderOutline frmMakeFolders::readSource(QString& name) const {
    // The name is set only after the reads that can fail. If one of them does, or no job file is
    // chosen, the caller's text stays as it was.
    FolderOutline folders;
    if (m_source.SrcType == FolderSource::Registered) {
        const auto structure = RegisteredFolders::read(m_registered, m_source.RegFolderID);
        if (structure) folders = *structure;
        name = "登録フォルダ : " + (structure ? structure->name : "（※登録フォルダが選択されていません）");
    } else if (!m_source.SrcPhotoDB.isEmpty()) {
        // The other job is only read, so it is opened that way.
        folders = FolderOutlines::ofJob(Database::open(m_source.SrcPhotoDB, Database::Mode::ReadOnly));
        const auto job = ReadJobSummary(m_source.SrcPhotoDB);
        // A job without folders also leaves the caller's text, which says that no tree was found.
        // One with folders but no name gets a general title.
        if (!folders.folders.isEmpty())
            name = "工事データ : " + (job && !job->Name.isEmpty() ? job->Name : "工事写真一覧");
    }
    return folders;
}

void frmMakeFolders::LoadSourceTree() {
    const PointerHourglass hourglass;
    const bool isJob = m_source.SrcType == FolderSource::OtherJob;
    QString name = isJob ? "工事データ : (※工事データが選択されていない、または ツリーが見つかりません)"
                         : "登録フォルダ : （※登録フォルダが選択されていません）";
    // A source that can't be read is treated like an empty one: the outline is empty and the name
    // keeps the text set above.
    m_folders = attemptOr(FolderOutline(), [&] { return readSource(name); });
    txtSrcFolderName->setText(name);
    txtSrcFolderName->setToolTip(name);

    const bool hasFolders = !m_folders.folders.isEmpty();
    // Without folders the tree holds a single node with a message, which must not be ticked.
    tvSource->setEnabled(hasFolders);
    // As the job will write them: else what is there already would look new.
    tvSource->showOutline(hasFolders ? FolderOutlines::conformed(m_session.database(), m_folders)
                                     : FolderOutline{{},
                                                     {{isJob ? "(※フォルダツリーが見つかりません)"
                                                             : "(※登録フォルダが選択されていません)"}}},
                          3);
    // Building the tree anew has dropped the former ticks, so showTicked also takes the red
    // folders of the previous source out of the preview.
    markExisting();
    showTicked();
}

void frmMakeFolders::markExisting() {
    for (QTreeWidgetItemIterator item(tvSource); *item; ++item) {
        auto* node = static_cast<TreeNode*>(*item);
        // The paths of the two trees can be compared because namesOf leaves out the root of the
        // preview, while the source has no root to leave out.
        const bool isThere = m_nodes.contains(keyOf(tvSource->namesOf(node)));
        node->setBold(!isThere);
        node->setColor(isThere ? grey : palette().color(QPalette::WindowText));
    }
}

void frmMakeFolders::SelectSource() {
    frmMakeFoldersSelSrc dialog(m_registered, m_session.database(), m_source, this);
    // On cancel the source and its ticks stay. On OK the tree is built again and the ticks are
    // lost, even if the same source was picked.
    if (dialog.exec() != Accepted) return;
    m_source = dialog.source();
    LoadSourceTree();
}

// --- what is ticked --------------------------------------------------------------------------------------

void frmMakeFolders::check(TreeNode* node) {
    // Returning here keeps the text of the message node out of the preview.
    if (m_folders.folders.isEmpty()) return; // the node only says so
    const PointerHourglass hourglass;
    basMSComctlLib::CheckBranch(node);
    showTicked();
}

// The tree has the shape of the source, whose own names tell the user later what was changed in them.
static FolderOutline ticked(const QTreeWidgetItem* item, const FolderOutline& folders) {
    // Walks the items and the outline side by side: child i of the item has to be folder i of the
    // outline. That holds as long as the names are conformed without changing the number or the
    // order of the folders.
    FolderOutline result{folders.name, {}, folders.skipped};
    // An unticked folder leaves out its whole branch, since the walk goes down through ticked
    // items only.
    for (int i = 0; i < item->childCount(); ++i)
        if (item->child(i)->checkState(0) == Qt::Checked)
            result.folders << ticked(item->child(i), folders.folders[i]);
    return result;
}

// --- the preview -----------------------------------------------------------------------------------------

void frmMakeFolders::LoadJobPreview() {
    const PointerHourglass hourglass;
    // Both lists refer to nodes that showOutline is about to delete, so they are emptied before
    // that.
    m_added.clear();
    m_nodes.clear();
    basErrTrap::reported([this] {
        const ProjectDatabase& job = m_session.database();
        FolderOutline folders = FolderOutlines::ofJob(job.RequireConnection());
        folders.name = job.GetProjectTitle("工事写真一覧");
        tvKoji->showOutline(folders, JobFolders::deepestLevel, Icons::get("job"));
    });
    // The root is entered too, under the key of an empty path. That is how showTicked finds the
    // parent of a folder of the first level.
    for (QTreeWidgetItemIterator item(tvKoji); *item; ++item) {
        auto* node = static_cast<TreeNode*>(*item);
        m_nodes.insert(keyOf(tvKoji->namesOf(node)), node);
        if (node->parentNode()) node->setColor(grey);
    }
    // The two nodes that follow are only for show. They are added after m_nodes was filled, so a
    // source folder with the same name isn't taken for one of them.
    TreeNode* root = tvKoji->root();
    if (!root) return;
    // With folders in the job the node is placed as the first beside them, otherwise as a child of
    // the root.
    TreeNode* trash = tvKoji->add(root->firstChild() ? root->firstChild() : root,
                                  root->firstChild() ? TreeView::First : TreeView::Child, {}, "ごみ箱",
                                  Icons::get("dustbin"));
    tvKoji->add(trash, TreeView::First, {}, "取り込み", Icons::get("camera"));
}

void frmMakeFolders::showTicked() {
    // Deleting a node deletes its children with it. From the top down, m_nodes would still hold
    // pointers to children that are already gone, and they would be deleted twice.
    while (!m_added.isEmpty()) // those below stand behind the ones above
        delete m_nodes.take(m_added.takeLast());
    TreeNode* last = nullptr;
    // The iterator comes to a folder before those below it, so a ticked parent is already in
    // m_nodes when its children look for it.
    for (QTreeWidgetItemIterator item(tvSource, QTreeWidgetItemIterator::Checked); *item; ++item) {
        const QStringList names = tvSource->namesOf(static_cast<TreeNode*>(*item));
        const QString key = keyOf(names);
        // For A, B, C this looks up A, B; for A alone it looks up the empty path and gets the
        // root.
        TreeNode* parent = m_nodes.value(keyOf(names.mid(0, names.size() - 1)));
        // Passed over are folders that the job has, repeated paths, and folders whose parent is
        // neither in the job nor previewed. With B ticked below A, and A in neither place, B
        // doesn't appear.
        if (m_nodes.contains(key) || !parent || names.last().isEmpty()) continue;
        last = tvKoji->addFolder(parent, names.last());
        last->setIcons(Icons::get("folder-add"));
        last->setColor(Qt::red);
        parent->setExpanded(true);
        m_nodes.insert(key, last);
        m_added << key;
    }
    if (last) tvKoji->scrollToItem(last);
    // done reads this state as the sign that something is still waiting to be added.
    cmdAddKoji->setEnabled(!m_added.isEmpty() && !m_session.database().IsReadOnly());
}

// Returns false only when writing failed; done then keeps the window open.
bool frmMakeFolders::AddFoldersToJob() {
    FolderOutlines::Added added;
    const bool isDone = basErrTrap::reported([&] {
        const PointerHourglass hourglass;
        // Passes the source's own names rather than the conformed ones in the tree, so that the
        // changes reported can be told to the user.
        added = FolderOutlines::addTo(m_session.database(), ticked(tvSource->invisibleRootItem(), m_folders));
    });
    if (!isDone) return false; // all stays as it is, to be tried again
    emit m_session.foldersChanged();
    // The order matters: the job's folders are read again, the source is marked by them, and then
    // the ticks, which are still set, are compared anew. Those that have arrived are no longer
    // red, and with none left the button goes off.
    LoadJobPreview();
    markExisting();
    showTicked();
    // Remembered only after a successful addition, so a source that was merely looked at doesn't
    // become the next start.
    basRegCtrlEx::SaveAppSetting("Common", "AddFolderSrcType", m_source.SrcType);
    basRegCtrlEx::SaveAppSetting("Common", "AddFolderRegFolderID", m_source.RegFolderID);
    basRegCtrlEx::SaveAppSetting("Common", "AddFolderPhotoDB", m_source.SrcPhotoDB);
    mdlStringConvMsg::ShowStringConvMessage(added.changes);
    return true;
}

// QDialog sends its buttons, Esc and the closing of the window through here, so the question can't
// be passed by. For a read-only job the button is off and nothing is asked.
void frmMakeFolders::done(int result) {
    if (cmdAddKoji->isEnabled()) {
        const auto answer = Messages::show(this, {"追加するフォルダが残っています。工事に追加しますか？",
                                                  windowTitle(), QMessageBox::Warning,
                                                  QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
        if (answer == QMessageBox::Cancel) return;
        // After Cancel or a failed addition QDialog::done isn't reached, and the window stays open
        // with its ticks.
        if (answer == QMessageBox::Yes && !AddFoldersToJob()) return;
    }
    QDialog::done(result);
}
