// The photo information window beside the main window: it follows the photo list, and the list follows it.
// Beside the album editor it does the same with the album's slots.
#include "AlbumCanvas.h"
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "MainFormView.h"
#include "OpenAlbum.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "basMSComctlLib.h"
#include "basMoveForm.h"
#include "frmAlbumEdit.h"
#include "frmPicInfo.h"
#include "frmSokutenList.h"

#include <QApplication>
#include <QWindow>

// The next folder of the tree, also inside a closed one, with its first photo.
static void goToFolder(const CommandContext& context, int step) {
    const FolderTree* tree = context.folders->tvwFolder;
    TreeNode* current = tree->selectedNode();
    const TreeNode* next =
        step > 0 ? basMSComctlLib::GetNextNode(current) : basMSComctlLib::GetPreviousNode(current);
    if (!next || next == tree->root()) return; // the job itself has no photos
    context.folders->select(FolderTree::folderOf(next));
    context.photos->select(context.photos->photos().mid(0, 1));
}

// A window keeps the owner that it had when it was shown, and gets its first one back whenever it is made
// anew: that is, after it was closed.
static void belongTo(frmPicInfo* info, QWidget* owner) {
    info->create();
    if (!owner->windowHandle()) return;
    if (info->windowHandle()->transientParent() == owner->windowHandle()) return;
    const bool wasVisible = info->isVisible();
    const bool wasActive = info->isActiveWindow();
    info->hide();
    info->windowHandle()->setTransientParent(owner->windowHandle());
    if (!wasVisible) return;
    info->setAttribute(Qt::WA_ShowWithoutActivating, !wasActive); // the user works elsewhere
    info->show();
    info->setAttribute(Qt::WA_ShowWithoutActivating, false);
    if (!wasActive) owner->activateWindow();
}

// Comes up once, with the photo that is meant: what is typed meanwhile waits for it.
static void show(frmPicInfo* info, QWidget* owner, bool forAlbum) {
    info->create();
    if (info->windowHandle()->transientParent() != owner->windowHandle()) info->hide();
    info->serveAlbum(forAlbum);
    belongTo(info, owner);
    basMoveForm::BringForward(info);
}

// Whether the user is in this window or a dialog of it. Only then a selection that changes there is his
// choice: it also follows what is done elsewhere.
static bool isUserIn(const QWidget* window) {
    const QWidget* at = QApplication::activeWindow();
    while (at && !qobject_cast<const frmPicInfo*>(at) && !qobject_cast<const frmAlbumEdit*>(at) &&
           at != window)
        at = at->parentWidget();
    return at == window;
}

void addPhotoInfoCommands(CommandContext& context) {
    auto* info = new frmPicInfo(context.session, context.window);
    PhotoPane* photos = context.photos;
    const auto follow = [=, window = context.window] {
        const bool isOther = info->follow(photos->photos(), photos->selection(), photos->showsFolder());
        if (isOther && isUserIn(window)) info->serveAlbum(false);
    };
    QObject::connect(photos, &PhotoPane::listChanged, info, follow);
    QObject::connect(photos, &PhotoPane::selectionChanged, info, follow);
    const auto serve = [=] {
        if (info->isVisible() && !photos->selection().isEmpty()) info->serveAlbum(false);
    };
    // Also the photo that was selected. Queued: by then the click has selected it.
    QObject::connect(photos, &PhotoPane::pressed, info, serve, Qt::QueuedConnection);
    QObject::connect(info, &frmPicInfo::photoChosen, photos, [=](int photo) {
        if (!info->servesAlbum()) photos->goTo(photo);
    });
    QObject::connect(info, &frmPicInfo::folderWanted, &context, [&](int step) { goToFolder(context, step); });
    QObject::connect(context.panes, &MainFormView::viewChanged, info, &QWidget::hide);

    QObject::connect(info, &frmPicInfo::renameWanted, &context, [&context, info] {
        const bool isOfAlbum = info->servesAlbum();
        RenameFile(context, info->photo(), info);
        info->serveAlbum(isOfAlbum); // the photo list follows as well
    });
    QObject::connect(&context, &CommandContext::updated, info, [info, &session = context.session] {
        info->setCanRename(session.isOpen() && !session.database().IsReadOnly());
    });

    context.handle("IDM_PICINFO", [=, &context] { show(info, context.window, false); });
    context.handle("IDM_SOKUTEN", [&context] {
        frmSokutenList(context.session.database(), frmSokutenList::Edits, context.window).exec();
    });
}

void linkPhotoInfo(const CommandContext& context, frmAlbumEdit* editor) {
    auto* info = context.window->findChild<frmPicInfo*>();
    OpenAlbum* album = editor->album;
    const auto follow = [=] {
        frmPicInfo::AlbumSlot shown;
        const int number = album->selection().size() == 1 ? album->selection().first() : 0;
        if (const CLayoutPic* slot = album->slot(number))
            shown = {slot->PicInfoID, slot->SubID, number == 1, number == album->pages().slotCount()};
        if (info->followAlbum(shown) && album->isOpen() && isUserIn(editor)) info->serveAlbum(true);
    };
    QObject::connect(album, &OpenAlbum::selectionChanged, info, follow);
    QObject::connect(album, &OpenAlbum::pagesChanged, info, follow);
    QObject::connect(editor->canvas, &AlbumCanvas::slotPressed, info, [=] { // also the slot that was selected
        if (info->isVisible()) info->serveAlbum(true);
    });
    QObject::connect(info, &frmPicInfo::slotWanted, editor, [=](frmPicInfo::Move move) {
        const int last = album->pages().slotCount();
        if (move == frmPicInfo::Move::First || move == frmPicInfo::Move::Last)
            editor->canvas->moveTo(move == frmPicInfo::Move::First ? 1 : last);
        else
            editor->canvas->moveBy(move == frmPicInfo::Move::Next ? 1 : -1);
    });
    QObject::connect(info, &frmPicInfo::photoChosen, editor, [=](int photo) {
        const auto place = album->pages().findPhoto(photo);
        if (info->servesAlbum() && place) editor->canvas->moveTo(*album->pages().numberOf(*place));
    });
    // The window lies over the one that it serves, else a click there would hide it.
    QWidget* mainWindow = context.window;
    QObject::connect(info, &frmPicInfo::sourceChanged, editor, [=] {
        if (info->isVisible()) belongTo(info, info->servesAlbum() ? editor : mainWindow);
    });
    QObject::connect(editor, &frmAlbumEdit::ShowPicInfo, info, [=] {
        follow();
        show(info, editor, true);
    });
    const auto leave = [=] {
        if (!info->servesAlbum()) return;
        info->close();
        info->serveAlbum(false);
    };
    QObject::connect(editor, &frmAlbumEdit::albumClosed, info, leave);
    QObject::connect(album, &OpenAlbum::gone, info, leave);
}
