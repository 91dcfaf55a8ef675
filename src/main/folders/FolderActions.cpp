/*
 * Carries out the commands on the folder that is selected in the tree: rename, move, expand,
 * collapse, copy and paste. Changes to the database run inside reported(), and the session's
 * signals go out only after they succeed, so that views don't reload a state that was never
 * reached. A copied folder is held in m_clipboard, and m_system remembers how the system clipboard
 * looked at that time; connections made in the constructor drop or renumber the copy when the job
 * or the clipboard changes.
 */
#include "FolderActions.h"

#include "FolderPane.h"
#include "FolderTree.h"
#include "JobSession.h"
#include "Messages.h"
#include "NameDialog.h"
#include "OwnCaptions.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "Text.h"
#include "basErrTrap.h"
#include "frmPasteStyleFolder.h"
#include "mdlLXConst.h"
#include "mdlStrConvMain.h"
#include "mdlStringConv.h"
#include "mdlStringConvMsg.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QScreen>
#include <QTreeWidgetItemIterator>

using basErrTrap::reported;

FolderActions::FolderActions(JobSession& session, FolderPane& pane, QWidget* owner)
    : m_session(session), m_pane(pane), m_owner(owner) {
    // The photos of another job have the same numbers.
    QObject::connect(&session, &JobSession::closed, owner, [this] { m_clipboard.clear(); });
    // A copy holds photo numbers, not photos, so it has to follow when the job numbers them anew.
    QObject::connect(&session, &JobSession::photoNumbersChanged, owner,
                     [this](const QHash<int, int>& numbers) { m_clipboard.followNumbers(numbers); });
    QObject::connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, owner, [this] {
        // A later copy of something else ends the folder copy. A signal that comes while the
        // clipboard still is as remember() found it is ignored.
        if (!m_clipboard.isEmpty() && !m_system.isSame()) m_clipboard.clear();
    });
}

// --- names and order ------------------------------------------------------------------------------------

static const QString renameTitle = QStringLiteral("フォルダ名の変更");

// Makes the name conform to the job's standard, and tells what is wrong with it.
bool FolderActions::accepts(int folder, int level, int parent, QString& name) const {
    const auto refuse = [&](const QString& why) {
        Messages::warn(m_owner, why, renameTitle);
        return false;
    };
    // Changed in place: the caller gets the trimmed and converted text back through the reference,
    // and that is what gets stored.
    name = name.trimmed();
    const ProjectDatabase& job = m_session.database();
    const TextRule rule = mdlStrConvMain::GetRule(job, JobFolders::ItemOf(level));
    const bool converts = job.IsAutoConvertEnabled();
    if (converts) {
        const ConvertedText converted =
            mdlStringConv::ConvertString(job, name, rule.mode, 0); // nothing is cut off unasked
        name = converted.text;
        mdlStringConvMsg::ShowStringConvMessage(converted.changes);
    }
    // Checked after trimming, so a name of nothing but blanks is refused too.
    if (name.isEmpty()) return refuse("名前が入力されていません。");
    // The limit counts bytes, and a full-width character takes two: a limit of 32 is told to the
    // user as 16 full-width or 32 half-width characters. A limit of 0 means none, and with
    // conversion turned off the length isn't checked.
    if (converts && rule.limit > 0 && Text::byteLength(name) > rule.limit)
        return refuse(QString("入力した文字数が多すぎます。\n全角 %1 文字 (半角 %2 文字) 以下にして下さい。")
                          .arg(rule.limit / 2)
                          .arg(rule.limit));
    // Finding the folder itself is no clash; otherwise confirming its present name would be
    // refused.
    const int sameName = JobFolders::FindChild(job.RequireConnection(), parent, name);
    if (sameName != 0 && sameName != folder)
        return refuse(QString("'%1' この名前はすでに使われています。").arg(name));
    return true;
}

void FolderActions::rename() {
    const TreeNode* node = m_pane.tvwFolder->selectedNode();
    if (!FolderTree::isFolder(node)) return;
    const int folder = FolderTree::folderOf(node);
    const int level = FolderTree::levelOf(node);
    // The job's root is no folder. Whatever negative number it yields becomes 0, the parent number
    // used for folders at the top.
    const int parent = std::max(0, FolderTree::folderOf(node->parentNode()));

    NameDialog dialog(m_owner, renameTitle);
    dialog.setText(node->text());
    QString name;
    // Runs while the dialog is open, and false refuses the entry. `name` is captured by reference,
    // so after exec() it holds the converted text rather than what was typed.
    dialog.acceptName = [&](const QString& entered) {
        name = entered;
        return accepts(folder, level, parent, name);
    };
    // The remembered place is used only if the whole dialog fits there on the screen, which may
    // have changed since; otherwise the dialog keeps its usual place.
    if (renameAt && dialog.screen()->availableGeometry().contains(QRect(*renameAt, dialog.sizeHint())))
        dialog.move(*renameAt);
    if (dialog.exec() != QDialog::Accepted || name == node->text()) return;

    const PointerHourglass hourglass;
    QList<int> photos; // they carry the names of their folders
    const bool isRenamed = reported([&] {
        ProjectDatabase& job = m_session.database();
        photos = JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), folder);
        // Made before the folder is renamed and alive until the end of the block, so that it spans
        // the change. The photo list is declared outside because the signals below need it.
        const OwnCaptions captions(job, photos);
        JobFolders::Rename(job, folder, name);
    });
    if (!isRenamed) return;
    emit m_session.foldersChanged();
    emit m_session.photosRevised(photos);
    emit m_session.photosChanged(folder);
}

void FolderActions::move(JobFolders::Direction direction) {
    const TreeNode* node = m_pane.tvwFolder->selectedNode();
    if (!FolderTree::isFolder(node)) return;
    const bool isMoved = reported([&] {
        ProjectDatabase& job = m_session.database();
        JobTransaction transaction(job);
        // Where nothing can be moved, the block ends before commit(), and no signal follows.
        if (!JobFolders::Move(job.RequireConnection(), FolderTree::folderOf(node), direction)) return false;
        transaction.commit();
        return true;
    });
    if (!isMoved) return;
    emit m_session.foldersChanged();
    m_pane.tvwFolder->setFocus();
}

// --- what is seen of the tree ----------------------------------------------------------------------------

void FolderActions::expand(int depth) {
    const PointerHourglass hourglass;
    FolderTree* tree = m_pane.tvwFolder;
    // Noted before the tree expands, because the rows shift then; scrolling back to this node
    // keeps the user's place.
    const TreeNode* top = tree->nodeAt({1, 1});
    // Qt counts depth from 0. A depth of 1 becomes 0 and opens only the job, so the folders
    // directly below it are seen; 2 opens those as well.
    tree->expandToDepth(depth - 1);
    if (!top) top = tree->selectedNode();
    if (top) tree->scrollToItem(top, QTreeView::PositionAtTop);
}

void FolderActions::collapse() {
    FolderTree* tree = m_pane.tvwFolder;
    if (!tree->root()) return;
    {
        // Keeps the tree from sending a signal for each item that closes. The block ends before
        // select(), so the new selection is announced as usual.
        const QSignalBlocker quiet(tree);
        for (QTreeWidgetItemIterator item(tree); *item; ++item)
            (*item)->setExpanded(*item == tree->root());
    }
    m_pane.select(mdlLXConst::WholeJob);
}

// --- copies ----------------------------------------------------------------------------------------------

void FolderActions::copy() {
    const TreeNode* node = m_pane.tvwFolder->selectedNode();
    if (!FolderTree::isFolder(node))
        return Messages::warn(m_owner, "コピーできるフォルダが選択されていません。");
    const PointerHourglass hourglass;
    if (!reported([&] { m_clipboard.copy(m_session, FolderTree::folderOf(node)); })) return;
    // Only after the copy succeeded: from now on the system clipboard is compared with this state,
    // and a difference ends the copy.
    m_system.remember();
    emit m_pane.folderCopied();
}

bool FolderActions::canPaste() const {
    const TreeNode* node = m_pane.tvwFolder->selectedNode();
    // The node without a parent is the job itself, which can take folders though it is none.
    return !m_clipboard.isEmpty() && node && (FolderTree::isFolder(node) || !node->parentNode());
}

void FolderActions::paste() {
    if (!canPaste()) return;
    frmPasteStyleFolder dialog(m_owner, m_pane.tvwFolder->selectedNode());
    if (dialog.exec() != QDialog::Accepted) return;
    const int parent = std::max(0, FolderTree::folderOf(dialog.TargetNode()));
    // The result is 0 when no folder was made, and then the tree isn't scrolled. Otherwise it is
    // the topmost new folder.
    const int added = m_clipboard.paste(m_session, parent, dialog.PastePhoto(), m_owner);
    if (const TreeNode* node = m_pane.tvwFolder->folderNode(added); added > 0 && node)
        m_pane.tvwFolder->scrollToItem(node);
}
