/*
 * Keeps the folder tree in step with the open job and reports which folder is chosen. Signals of
 * the session fill, refresh or clear the tree; clicks, folding and refreshes end in choose(),
 * which compares the tree's selection with m_current and emits folderChosen only for a different
 * folder. Counting photos, following a click and opening a folder under a drag are put off through
 * the Deferred members. Drops are judged by dropAction() and passed on as signals, so nothing in
 * the job is changed here.
 */
#include "FolderPane.h"

#include "FolderTree.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "Notices.h"
#include "Options.h"
#include "PhotoDrag.h"
#include "ProjectDatabase.h"
#include "ToolStates.h"
#include "mdlLXConst.h"
#include "mdlMain.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QMimeData>
#include <QToolButton>

using mdlLXConst::WholeJob;

FolderPane::FolderPane(JobSession& session, QWidget* parent)
    : QWidget(parent), tvwFolder(new FolderTree), m_session(session), m_current(WholeJob) {
    tvwFolder->setObjectName("tvwFolder");
    tvwFolder->setColouredFolders(mdlMain::GetFolderIconColorBits() >= 16);
    tvwFolder->setIndentation(16);
    setFocusProxy(tvwFolder);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(2, 2, 2, 2);
    layout->setSpacing(2);
    layout->addWidget(tvwFolder, 1);

    connect(&session, &JobSession::opened, this, &FolderPane::fill);
    // No folderChosen is sent on closing. With m_current back at the job itself, nothing points to
    // a folder of the closed job.
    connect(&session, &JobSession::closed, this, [this] {
        tvwFolder->clear();
        m_current = WholeJob;
    });
    connect(&session, &JobSession::returned, this, &FolderPane::refresh);
    connect(&session, &JobSession::foldersGone, this, [this](const QList<int>& folders) {
        // The message needs the node's text, so it must come before forget(). Only the loss of the
        // chosen folder is told; others go silently.
        const TreeNode* node = tvwFolder->folderNode(m_current);
        if (node && folders.contains(m_current)) // another one is chosen in a moment
            Notices::tell(QString("フォルダ '%1' は、ほかのパソコンで削除されました。\n"
                                  "写真は、ごみ箱かほかのフォルダにあります。")
                              .arg(node->text()));
        tvwFolder->forget(folders);
    });
    connect(&session, &JobSession::foldersChanged, this, &FolderPane::refresh);
    connect(&session, &JobSession::standardChanged, this, &FolderPane::refresh); // another title
    connect(&session, &JobSession::photosChanged, this, [this] { m_count.request(); });
    connect(&session, &JobSession::idle, this, [this] { m_count.request(); });

    // The list is loaded when the click has been painted.
    connect(tvwFolder, &TreeView::nodeClick, this, [this] { m_choose.request(); });
    connect(tvwFolder, &TreeView::nodeCollapsed, this, [this](TreeNode* node) {
        if (tvwFolder->selectFolded(node)) m_choose.request();
    });
    connect(tvwFolder, &TreeView::menuRequested, this,
            [this](TreeNode*, const QPoint& position) { emit contextMenuWanted(position); });

    // The tree asks the pane during a drag what a drop would do, because only the pane knows
    // whether the session is busy.
    tvwFolder->dropAction = [this](const QMimeData* data, TreeNode* node) { return dropAction(data, node); };
    connect(tvwFolder, &TreeView::dropped, this, &FolderPane::drop);
    // A wait begins anew with each node that gets the mark and is called off when the mark goes,
    // so passing quickly over folders opens none of them.
    connect(tvwFolder, &TreeView::dropMarkChanged, this,
            [this](const TreeNode* node) { node ? m_hover.request() : m_hover.cancel(); });
}

void FolderPane::setButtons(const QList<QAction*>& upper, const QList<QAction*>& lower) {
    const auto row = [](const QString& caption, const QList<QAction*>& actions) {
        auto* buttons = new QHBoxLayout;
        buttons->setSpacing(0);
        buttons->addWidget(new QLabel(caption), 1);
        for (QAction* action : actions) {
            auto* button = new QToolButton;
            // The button takes icon, tool tip and enabled state from the action and follows its
            // changes, so no code here has to update it.
            button->setDefaultAction(action);
            button->setToolButtonStyle(Qt::ToolButtonIconOnly);
            button->setIconSize({18, 18});
            button->setAutoRaise(true);
            button->setFocusPolicy(Qt::NoFocus); // Tab goes from the tree to the photos and back
            buttons->addWidget(button);
        }
        return buttons;
    };
    auto* all = qobject_cast<QVBoxLayout*>(layout());
    // Both rows go in above the tree that the constructor placed. A second call would add two more
    // rows instead of replacing these, so it is to be called once.
    all->insertLayout(0, row(" フォルダ", upper));
    all->insertLayout(1, row({}, lower));
}

// --- what is shown -------------------------------------------------------------------------------------

void FolderPane::fill() {
    const bool open = Options::isOn(Option::NodeOpen);
    tvwFolder->fill(m_session.database(), open ? Options::value(Option::NodeOpenLevel) : 0);
    tvwFolder->select(tvwFolder->root());
    // Set and sent directly, not through choose(): after opening, m_current is often the whole job
    // already, and choose() would then say nothing and leave listeners without the new job.
    m_current = WholeJob;
    emit folderChosen(m_current);
}

void FolderPane::refresh() {
    // The tree may have lost the selected folder on the way; choose() then reports the one
    // selected now, and stays quiet if it is the same.
    tvwFolder->refresh(m_session.database());
    choose();
}

void FolderPane::refreshCounts() {
    if (m_session.isBusy()) return; // "idle" asks again
    tvwFolder->refreshCounts(m_session.database());
    emit countsChanged();
}

void FolderPane::select(int folderId) {
    // An id that the tree does not have leaves the selection alone. choose() runs anyway and
    // settles a click that was still waiting.
    if (TreeNode* node = tvwFolder->folderNode(folderId)) tvwFolder->select(node);
    choose();
}

void FolderPane::choose() {
    // Whoever calls directly does the waiting work too; without this the request of an earlier
    // click would still run afterwards.
    m_choose.cancel();
    if (tvwFolder->selectedFolder() == m_current) return;
    // Stored before followOthers(): if that makes the session report changed folders, refresh()
    // leads back here and ends at the check above instead of starting over.
    m_current = tvwFolder->selectedFolder();
    m_session.followOthers(); // the job's stick may have been out
    emit folderChosen(m_current);
}

void FolderPane::describe(MainState& state) const {
    const TreeNode* node = tvwFolder->selectedNode();
    // Cleared first, so that without a selection no values of an earlier node remain for the
    // commands.
    state.node = {};
    if (!node) return;
    switch (const int folder = FolderTree::folderOf(node)) {
    case WholeJob:
        state.node.kind = MainState::Node::JobRoot;
        break;
    case mdlLXConst::TopFolder:
        state.node.kind = MainState::Node::ImportFolder;
        break;
    default:
        // The job and the import folder are dealt with above; of the other ids the positive ones
        // are real folders and what is left is the dustbin.
        state.node.kind = folder > 0 ? MainState::Node::Folder : MainState::Node::Dustbin;
    }
    state.node.level = FolderTree::levelOf(node) + 1;
    state.node.isFirst = !node->previousSibling();
    state.node.followsDustbin = !FolderTree::isFolder(node->previousSibling());
    state.node.isLast = !node->nextSibling();
    state.node.hasPhotos = FolderTree::photosBelow(node) > 0;
}

QString FolderPane::photoCounts() const {
    const TreeNode* node = tvwFolder->selectedNode();
    const ProjectDatabase& job = m_session.database();
    if (!node || !job.IsDatabaseOpen()) return {};
    if (!node->parentNode()) {
        // Lives until both counts are made, so that the total and the representative photos belong
        // to the same state of the job.
        const Snapshot state(job.RequireConnection());
        return QString("工事写真合計 %1 枚 ( 代表写真合計 %2 枚 )")
            .arg(JobFolders::CountPhotos(job.RequireConnection(), WholeJob))
            .arg(JobFolders::CountPhotos(job.RequireConnection(), WholeJob, true));
    }
    const QString own = QString("写真枚数 %1 枚").arg(FolderTree::photosIn(node));
    // Import folder and dustbin have no folders below to sum up, so their own count is the whole
    // line.
    if (!FolderTree::isFolder(node)) return own;
    return own + QString(" ( 下層フォルダ合計 %1 枚 )").arg(FolderTree::photosBelow(node));
}

// --- what is dropped -------------------------------------------------------------------------------------

Qt::DropAction FolderPane::dropAction(const QMimeData* data, const TreeNode* node) const {
    const int folder = FolderTree::folderOf(node);
    // The job itself holds no photos directly, and a busy session takes none, whatever is dragged.
    if (m_session.isBusy() || folder == WholeJob) return Qt::IgnoreAction;
    if (!PhotoDrag::photosOf(*data).isEmpty()) return Qt::MoveAction;
    // Nothing is taken straight into the dustbin.
    return folder != mdlLXConst::Dustbin && PhotoDrag::hasFiles(*data) ? Qt::CopyAction : Qt::IgnoreAction;
}

void FolderPane::drop(const QMimeData* data, const TreeNode* node) {
    const int folder = FolderTree::folderOf(node);
    // Photos are looked for first, as in dropAction(): data that carries both photos and files is
    // then moved as photos, just as the pointer showed.
    if (const QList<int> photos = PhotoDrag::photosOf(*data); !photos.isEmpty())
        emit photosDropped(photos, folder);
    else
        emit filesDropped(PhotoDrag::filesOf(*data), folder);
}

// Whoever waits above a folder wants to see what is in it.
void FolderPane::openDropMark() {
    TreeNode* node = tvwFolder->dropMark();
    if (!node || m_session.isBusy()) return;
    // A folded folder is opened first, so that a target below can be reached. One that is open or
    // has nothing below is chosen instead, which shows its photos.
    if (node->childCount() > 0 && !node->isExpanded()) {
        node->setExpanded(true);
        tvwFolder->scrollToItem(node);
    } else {
        select(FolderTree::folderOf(node));
    }
}
