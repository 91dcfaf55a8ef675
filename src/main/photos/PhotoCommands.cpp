/*
 * Connects the menu ids, keys and signals of the photo list to the objects that do the work.
 * addPhotoCommands makes one Photos set and hands it to the functions above it, whose handlers and
 * slots call its members or the pane. Changes come back the other way: signals of pane, cells and
 * clipboard ask the context for an update, and fillState copies the current counts into MainState.
 * ShowPhotos stands apart: it leads the user to given photos and moves the calling window out of
 * their way.
 */
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobSession.h"
#include "MainFormView.h"
#include "Messages.h"
#include "Options.h"
#include "PhotoActions.h"
#include "PhotoBar.h"
#include "PhotoCells.h"
#include "PhotoClipboard.h"
#include "PhotoFileActions.h"
#include "PhotoItems.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PhotoTip.h"
#include "ThumbnailGrid.h"
#include "mdlCreateObject.h"
#include "mdlLXDBPicInfoData.h"

#include <QKeyEvent>
#include <QScreen>

#include <memory>

namespace {

// All that works on the photo list, for as long as the window lives.
struct Photos {
    // Members are initialised in the order of their declaration below. The later ones take pane
    // and cells, so these two must stay declared before them.
    explicit Photos(CommandContext& context)
        : pane(*context.photos),
          cells(*new PhotoCells(context.session, pane)),
          clipboard(*new PhotoClipboard(context.session, pane, cells)),
          actions(context.session, pane, cells, context.window) {}

    PhotoPane& pane;
    PhotoCells& cells;
    PhotoClipboard& clipboard;
    PhotoActions actions;
};
using PhotosPtr = std::shared_ptr<Photos>;

void addViewCommands(CommandContext& context, PhotoPane& pane) {
    const QStringList ids{"IDM_VIEW_SIZE1",     "IDM_VIEW_SIZE2",  "IDM_VIEW_SIZE3",
                          "IDM_VIEW_SIZE4",     "IDM_VIEW_SIZE5",  "IDM_VIEW_SIZE6",
                          "IDM_VIEW_THUMBNAIL", "IDM_VIEW_DETAIL", "IDM_VIEW_EXIFINFO"};
    // The view mode is the place in the list plus one: IDM_VIEW_SIZE1 sets 1, IDM_VIEW_THUMBNAIL
    // 7, IDM_VIEW_EXIFINFO 9. Another order of the ids would therefore change what the commands
    // show.
    for (int i = 0; i < ids.size(); ++i)
        context.handle(ids[i], [&pane, i] { pane.setViewMode(i + 1); });
}

void addEditCommands(CommandContext& context, const PhotosPtr& photos) {
    PhotoPane* pane = &photos->pane;
    // Binds an id to the photo pane alone, which leaves EDIT_PASTE and EDIT_DELETE free to be
    // bound a second time for the folder pane.
    const auto handle = [&](const char* id, const CommandContext::Handler& handler) {
        context.handle(id, handler, pane);
    };
    handle("EDIT_UNDO", [=] { photos->cells.undo(); });
    handle("EDIT_COPY", [=] { photos->clipboard.copy(); });
    // What is pasted depends on the view: cells in the details, nothing in the shooting data, and
    // whole photos in the others.
    handle("EDIT_PASTE", [=] {
        if (pane->viewMode() == PhotoPane::Details) {
            photos->cells.paste();
        } else if (pane->viewMode() != PhotoPane::ShootingData) {
            photos->clipboard.paste();
        }
    });
    // In the tree the folder gets whatever was copied last, a folder or photos.
    context.handle(
        "EDIT_PASTE",
        [=, &context] {
            // The state is read when the command runs, not when it is bound, hence the context by
            // reference.
            context.state.canPasteFolder ? context.run("EDIT_PASTEFOLDER") : photos->clipboard.paste();
        },
        context.folders);
    handle("EDIT_DELETE", [=] { photos->actions.deleteSelected(); });
    context.handle(
        "EDIT_DELETE", [=, &context] { photos->actions.deleteFolder(context.folders->currentFolder()); },
        context.folders);
    context.handle("EDIT_SELALL", [=] { pane->selectAll(); });
    // A copied folder drops the copied photos, so that the two never compete for the next paste.
    QObject::connect(context.folders, &FolderPane::folderCopied, pane, [=] { photos->clipboard.clear(); });

    // The keys that old hands know, beside those in the menu.
    const auto alsoBy = [&](const char* id, const char* keys) {
        // setShortcuts replaces the whole list, so the key from the menu is passed again, and
        // first, to remain the main one. The id must be one that atbMain knows, as the action is
        // used unchecked.
        QAction* action = context.atbMain->action(id);
        action->setShortcuts({action->shortcut(), QKeySequence(keys)});
    };
    alsoBy("EDIT_UNDO", "Alt+Backspace");
    alsoBy("EDIT_COPY", "Ctrl+Ins");
    alsoBy("EDIT_PASTE", "Shift+Ins");
    const auto clearByBackspace = [=, &context](QKeyEvent* event) {
        // Only the bare key counts. With Alt it has to stay free for undo, and other keys go on to
        // the view untouched.
        if (event->key() != Qt::Key_Backspace || event->modifiers() != Qt::NoModifier) return;
        event->accept();
        context.workWith(Subject::Photos, [&] { photos->actions.deleteSelected(true); });
    };
    // Table and thumbnails each report their own keys, so both are connected.
    QObject::connect(pane->table(), &FlexGrid::keyPressing, pane, clearByBackspace);
    QObject::connect(pane->thumbnails(), &ThumbnailGrid::keyPressing, pane, clearByBackspace);
}

void addPhotoActions(CommandContext& context, const PhotosPtr& photos) {
    // The handlers here hold this bare pointer, not the shared one. It stays valid because the
    // edit handlers and the function given to fillState hold the shared pointer.
    PhotoActions* actions = &photos->actions;
    context.handle("IDM_MOVE_FOLDER PICFILE_SEND_PMFOLDER", [=] { actions->moveToChosenFolder(); });
    // The sign is the direction: -1 turns left and 1 turns right, and below -1 moves forward in
    // the order and 1 back.
    context.handle("PICFILE_ROTATE_L", [=] { actions->turn(-1); });
    context.handle("PICFILE_ROTATE_R", [=] { actions->turn(1); });
    context.handle("PICFILE_ORDER_SORT", [=] { actions->sort(); });
    context.handle("PICFILE_ORDER_FORWARD", [=] { actions->moveByOne(-1); });
    context.handle("PICFILE_ORDER_BACK", [=] { actions->moveByOne(1); });
    context.handle("PICINFO_INIT", [=] { actions->changeInformation(false); });
    context.handle("FOLDER_PICINFO_INIT", [=] { actions->changeInformation(true); });
    context.handle("IDM_EMPTY_DUSTBIN", [=] { actions->emptyDustbin(); });
    context.handle("IDM_RESTOREALL_DUSTBIN", [=] { actions->restore(true); });
    context.handle("IDM_RESTORE_DUSTBIN", [=] { actions->restore(false); });

    PhotoPane* pane = &photos->pane;
    // Asked once, when the commands are bound: without the editor the id gets no handler at all.
    // With several photos selected only the first is edited.
    if (mdlCreateObject::IsInstalled("LXIMGED8"))
        context.handle("PICFILE_EDIT", [=, &context] {
            const QList<int> selection = pane->selection();
            if (!selection.isEmpty())
                PhotoFileActions::edit(context.session, {selection.first()}, context.window);
        });
    // The folder is asked for at the time of the drop, because the list may show another one by
    // then than when the drag began.
    QObject::connect(pane, &PhotoPane::photosMoved, &context, [=](const QList<int>& moved, int before) {
        actions->moveTo(moved, pane->folder(), before);
    });
    QObject::connect(pane->table(), &PhotoTable::orderWanted, &context, [=, &context](int step) {
        context.workWith(Subject::Photos, [&] { actions->moveByOne(step); });
    });
    QObject::connect(context.folders, &FolderPane::photosDropped, &context,
                     [=](const QList<int>& moved, int folder) { actions->moveTo(moved, folder); });
    // Folders open when photos are held over them: afterwards the user is back where he took them.
    QObject::connect(pane, &PhotoPane::dragEnded, context.folders, [folders = context.folders](int folder) {
        // Selecting the folder that is already open is spared.
        if (folders->currentFolder() != folder) folders->select(folder);
    });
}

// A double click edits the cell where that is possible, and opens the photo information elsewhere.
void addActivation(CommandContext& context, PhotoPane& pane) {
    // Goes through the menu command, so a double click does just what the menu does. The captured
    // context and pane are references to lasting objects; a local variable of this function must
    // not be captured this way.
    QObject::connect(&pane, &PhotoPane::photoActivated, &context,
                     [&] { context.atbMain->click("IDM_PICINFO"); });
    QObject::connect(pane.table(), &FlexGrid::cellDoubleClicked, &context, [&](int row, int column) {
        PhotoTable* table = pane.table();
        // The rows above the data are headings and have no photo.
        if (row < table->fixedRows()) return;
        const bool isData = column >= table->fixedColumns();
        // This has to come before the test for editable columns, so that the shooting data gets
        // the warning whatever the column.
        if (isData && pane.viewMode() == PhotoPane::ShootingData) {
            Messages::warn(context.window, "Exif情報を編集することはできません。 ");
        } else if (isData && table->isEditable(column)) {
            // Any other cell opens by itself; this one has a button.
            if (table->itemOf(column)->item == PhotoItem::ShootDate) table->startEdit();
        } else if (isData || column == 0) {
            // Reached from data cells that can't be edited and from column 0. Other fixed columns
            // do nothing.
            emit pane.photoActivated(table->photoOf(row));
        }
    });
}

void fillState(MainState& state, Photos& photos) {
    const PhotoPane& pane = photos.pane;
    const QList<int>& list = pane.photos();
    const QList<int> selection = pane.selection();
    // The place of a photo in its folder, or 0 when the pane has no file for it. An empty
    // selection gives 0 as well.
    const auto placeOf = [&](int photo) { return pane.file(photo) ? pane.file(photo)->Index : 0; };
    state.listDisplay = pane.viewMode();
    state.photoCount = int(list.size());
    state.selectedCount = int(selection.size());
    state.firstSelected = selection.isEmpty() ? 0 : placeOf(selection.first());
    state.lastSelected = selection.isEmpty() ? 0 : placeOf(selection.last());
    // Steps can be undone in the details only, so the other views report none, even while cells
    // still holds some.
    state.undoCount = pane.viewMode() == PhotoPane::Details ? photos.cells.undoCount() : 0;
    const int copied = photos.clipboard.photoCount();
    // No copied photos are told as an empty optional, not as 0.
    state.copiedPhotos = copied > 0 ? std::optional(copied) : std::nullopt;
    state.hasCopiedCells = photos.cells.canPaste();
}

void addBar(CommandContext& context, PhotoPane& pane) {
    auto* bar = new PhotoBar(*context.atbMain, pane);
    pane.setBar(bar);
    // Each switch of the bar goes through here, so that the bar, the state, the stored option and
    // the tools stay in step. At the start the option is only read, which needs no storing.
    const auto apply = [=, &context](bool shown) {
        bar->setVisible(shown);
        context.state.photoToolsShown = shown;
        Options::store(Option::PicToolBarShow, shown);
        context.UpdateToolStates();
    };
    context.state.photoToolsShown = Options::isOn(Option::PicToolBarShow);
    bar->setVisible(context.state.photoToolsShown);
    context.handle("IDM_MODE_PHOTOTOOLS", [=, &context] { apply(!context.state.photoToolsShown); });
    QObject::connect(bar, &PhotoBar::closeClicked, &context, [=] { apply(false); });
    QObject::connect(&context, &CommandContext::updated, bar, [=, &context] { bar->update(context.state); });
}

} // namespace

// To the other end of the screen when it lies over the place.
static void makeWay(QWidget* window, const QRect& place) {
    if (!window || !window->isVisible()) return;
    const QRect desk = window->screen()->availableGeometry();
    QRect frame = window->frameGeometry();
    if (window->isMaximized()) { // the desktop answers later
        const QRect normal = window->normalGeometry();
        // The normal geometry lacks the frame, so the borders are added from the present sizes: a
        // frame of 1920 x 1040 around a window of 1920 x 1010 makes 800 x 630 of a normal 800 x
        // 600.
        frame = {normal.topLeft(), normal.size() + frame.size() - window->size()};
        window->showNormal();
        window->resize(normal.size()); // a move alone would keep it large
    }
    // Done even when the window doesn't cover the place. On a desktop 1040 high, a frame of 630
    // exceeds 520 and is reckoned as 346 from here on.
    if (frame.height() > desk.height() / 2) { // no end of the screen would do
        frame.setHeight(desk.height() / 3);
        window->resize(frame.size());
    }
    if (!frame.intersects(place)) return;
    const bool isLow = place.center().y() > desk.center().y();
    // QRect::bottom is the last row inside, hence the 1: for a desktop from 0 to 1039 and a height
    // of 346 the top becomes 694. The horizontal position is kept.
    window->move(frame.x(), isLow ? desk.top() : desk.bottom() + 1 - frame.height());
}

// The list must not be empty. The first photo decides which folder is opened; when the job has no
// folder for it, the answer is false and nothing on the screen has changed.
bool ShowPhotos(CommandContext& context, const QList<int>& photos, QWidget* leader) {
    const int first = photos.first();
    const QVariant folder = mdlLXDBPicInfoData::GetColumn(context.session.database(), first, "FolderID2");
    if (!folder.isValid()) return false;
    context.panes->setView(MainView::FolderList);
    // The folder comes before the photos, since they can be selected only in the list that shows
    // them, and their place on the screen is known only after that.
    context.folders->select(folder.toInt());
    context.photos->select(photos);
    context.photos->view()->setFocus();
    makeWay(leader, context.photos->placeOf(first));
    return true;
}

void addPhotoCommands(CommandContext& context) {
    const auto photos = std::make_shared<Photos>(context);
    PhotoPane& pane = photos->pane;
    addViewCommands(context, pane);
    addEditCommands(context, photos);
    addPhotoActions(context, photos);
    addActivation(context, pane);
    addBar(context, pane);
    new PhotoTip(context.session, pane);

    // This copy of the shared pointer keeps the set alive for as long as the context keeps the
    // function.
    context.fillState([=](MainState& state) { fillState(state, *photos); });
    const auto updateSoon = [&context] { context.updateSoon(); };
    QObject::connect(&pane, &PhotoPane::listChanged, &context, updateSoon);
    QObject::connect(&pane, &PhotoPane::selectionChanged, &context, updateSoon);
    QObject::connect(&pane, &PhotoPane::viewModeChanged, &context, updateSoon);
    QObject::connect(&photos->cells, &PhotoCells::undoChanged, &context, updateSoon);
    QObject::connect(&photos->clipboard, &PhotoClipboard::changed, &context, updateSoon);

    // The undo steps belong to the cells of the folder that was shown, so they end with it.
    QObject::connect(context.folders, &FolderPane::folderChosen, &pane, [=] { photos->cells.forgetSteps(); });
    QObject::connect(&pane, &PhotoPane::contextMenuWanted, &context, [&context](const QPoint& place) {
        // Updated at once, not soon, because the menu opens in the next step and must show the
        // present state.
        context.UpdateToolStates();
        context.atbMain->popup("IDM_POPUP_LIST", place);
    });
}
