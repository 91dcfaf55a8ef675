#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobSession.h"
#include "Messages.h"
#include "PhotoActions.h"
#include "PhotoBar.h"
#include "PhotoCells.h"
#include "PhotoClipboard.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PhotoTip.h"
#include "ThumbnailGrid.h"
#include "basRegCtrlEx.h"
#include "frmMain.h"

#include <QKeyEvent>

#include <memory>

namespace {

// All that works on the photo list, for as long as the window lives.
struct Photos {
    explicit Photos(frmMain& window)
        : pane(*window.photos),
          cells(*new PhotoCells(window.session, *pane.table())),
          clipboard(*new PhotoClipboard(window.session, pane, cells)),
          actions(window.session, pane, cells, &window) {}

    PhotoPane& pane;
    PhotoCells& cells;
    PhotoClipboard& clipboard;
    PhotoActions actions;
};
using PhotosPtr = std::shared_ptr<Photos>;

void addViewCommands(frmMain& window, PhotoPane& pane) {
    const QStringList ids{"IDM_VIEW_SIZE1",     "IDM_VIEW_SIZE2",  "IDM_VIEW_SIZE3",
                          "IDM_VIEW_SIZE4",     "IDM_VIEW_SIZE5",  "IDM_VIEW_SIZE6",
                          "IDM_VIEW_THUMBNAIL", "IDM_VIEW_DETAIL", "IDM_VIEW_EXIFINFO"};
    for (int i = 0; i < ids.size(); ++i)
        window.handle(ids[i], [&pane, i] { pane.setViewMode(i + 1); });
}

void addEditCommands(frmMain& window, const PhotosPtr& photos) {
    PhotoPane* pane = &photos->pane;
    const auto handle = [&](const char* id, const frmMain::Handler& handler) {
        window.handle(id, handler, pane);
    };
    handle("EDIT_UNDO", [=] { photos->cells.undo(); });
    handle("EDIT_COPY", [=] { photos->clipboard.copy(); });
    handle("EDIT_PASTE", [=] {
        if (pane->viewMode() == PhotoPane::Details) {
            photos->cells.paste();
        } else if (pane->viewMode() != PhotoPane::ShootingData) {
            photos->clipboard.paste();
        }
    });
    // In the tree the folder gets whatever was copied last, a folder or photos.
    window.handle(
        "EDIT_PASTE",
        [=, &window] {
            window.state.canPasteFolder ? window.run("EDIT_PASTEFOLDER") : photos->clipboard.paste();
        },
        window.folders);
    handle("EDIT_DELETE", [=] { photos->actions.deleteSelected(); });
    window.handle(
        "EDIT_DELETE", [=, &window] { photos->actions.deleteFolder(window.folders->currentFolder()); },
        window.folders);
    window.handle("EDIT_SELALL", [=] { pane->selectAll(); });

    // The keys that old hands know, beside those in the menu.
    const auto alsoBy = [&](const char* id, const char* keys) {
        QAction* action = window.atbMain->action(id);
        action->setShortcuts({action->shortcut(), QKeySequence(keys)});
    };
    alsoBy("EDIT_UNDO", "Alt+Backspace");
    alsoBy("EDIT_COPY", "Ctrl+Ins");
    alsoBy("EDIT_PASTE", "Shift+Ins");
    const auto clearByBackspace = [=](QKeyEvent* event) {
        if (event->key() != Qt::Key_Backspace || event->modifiers() != Qt::NoModifier) return;
        event->accept();
        photos->actions.deleteSelected(true);
    };
    QObject::connect(pane->table(), &FlexGrid::keyPressing, pane, clearByBackspace);
    QObject::connect(pane->thumbnails(), &ThumbnailGrid::keyPressing, pane, clearByBackspace);
}

void addPhotoActions(frmMain& window, const PhotosPtr& photos) {
    PhotoActions* actions = &photos->actions;
    window.handle("IDM_MOVE_FOLDER PICFILE_SEND_PMFOLDER", [=] { actions->moveToChosenFolder(); });
    window.handle("PICFILE_ROTATE_L", [=] { actions->turn(-1); });
    window.handle("PICFILE_ROTATE_R", [=] { actions->turn(1); });
    window.handle("PICFILE_ORDER_SORT", [=] { actions->sort(); });
    window.handle("PICFILE_ORDER_FORWARD", [=] { actions->moveByOne(-1); });
    window.handle("PICFILE_ORDER_BACK", [=] { actions->moveByOne(1); });
    window.handle("IDM_EMPTY_DUSTBIN", [=] { actions->emptyDustbin(); });
    window.handle("IDM_RESTOREALL_DUSTBIN", [=] { actions->restore(true); });
    window.handle("IDM_RESTORE_DUSTBIN", [=] { actions->restore(false); });

    PhotoPane* pane = &photos->pane;
    QObject::connect(pane, &PhotoPane::photosMoved, &window, [=](const QList<int>& moved, int before) {
        actions->moveTo(moved, pane->folder(), before);
    });
    QObject::connect(pane->table(), &PhotoTable::orderWanted, &window,
                     [=](int step) { actions->moveByOne(step); });
    QObject::connect(window.folders, &FolderPane::photosDropped, &window,
                     [=](const QList<int>& moved, int folder) { actions->moveTo(moved, folder); });
}

// A double click edits the cell where that is possible, and opens the photo information elsewhere.
void addActivation(frmMain& window, PhotoPane& pane) {
    QObject::connect(&pane, &PhotoPane::photoActivated, &window,
                     [&] { window.atbMain->click("IDM_PICINFO"); });
    QObject::connect(pane.table(), &FlexGrid::cellDoubleClicked, &window, [&](int row, int column) {
        PhotoTable* table = pane.table();
        if (row < table->fixedRows()) return;
        const bool isData = column >= table->fixedColumns();
        if (isData && pane.viewMode() == PhotoPane::ShootingData) {
            Messages::warn(&window, "Exif情報を編集することはできません。 ");
        } else if (isData && table->isEditable(column)) {
            table->startEdit();
        } else if (isData || column == 0) {
            emit pane.photoActivated(table->photoOf(row));
        }
    });
}

void fillState(MainState& state, const Photos& photos) {
    const PhotoPane& pane = photos.pane;
    const QList<int>& list = pane.photos();
    const QList<int> selection = pane.selection();
    const auto placeOf = [&](int photo) { return pane.file(photo) ? pane.file(photo)->Index : 0; };
    state.listDisplay = pane.viewMode();
    state.photoCount = int(list.size());
    state.selectedCount = int(selection.size());
    state.firstSelected = selection.isEmpty() ? 0 : placeOf(selection.first());
    state.lastSelected = selection.isEmpty() ? 0 : placeOf(selection.last());
    state.undoCount = pane.viewMode() == PhotoPane::Details ? photos.cells.undoCount() : 0;
    const int copied = photos.clipboard.photoCount();
    state.copiedPhotos = copied > 0 ? std::optional(copied) : std::nullopt;
    state.hasCopiedCells = PhotoCells::canPaste();
}

void addBar(frmMain& window, PhotoPane& pane) {
    auto* bar = new PhotoBar(*window.atbMain, pane);
    pane.setBar(bar);
    const auto apply = [=, &window](bool shown) {
        bar->setVisible(shown);
        window.state.photoToolsShown = shown;
        basRegCtrlEx::SaveAppSetting("Options", "PicToolBarShow", shown ? 1 : 0);
        window.UpdateToolStates();
    };
    window.state.photoToolsShown = basRegCtrlEx::GetAppSettingLong("Options", "PicToolBarShow", 1) == 1;
    bar->setVisible(window.state.photoToolsShown);
    window.handle("IDM_MODE_PHOTOTOOLS", [=, &window] { apply(!window.state.photoToolsShown); });
    QObject::connect(bar, &PhotoBar::closeClicked, &window, [=] { apply(false); });
    QObject::connect(&window, &frmMain::commandsUpdated, bar, [=, &window] { bar->update(window.state); });
}

} // namespace

void addPhotoCommands(frmMain& window) {
    const auto photos = std::make_shared<Photos>(window);
    PhotoPane& pane = photos->pane;
    addViewCommands(window, pane);
    addEditCommands(window, photos);
    addPhotoActions(window, photos);
    addActivation(window, pane);
    addBar(window, pane);
    new PhotoTip(window.session, pane);

    window.fillState([=](MainState& state) { fillState(state, *photos); });
    const auto updateSoon = [&window] { window.updateSoon(); };
    QObject::connect(&pane, &PhotoPane::listChanged, &window, updateSoon);
    QObject::connect(&pane, &PhotoPane::selectionChanged, &window, updateSoon);
    QObject::connect(&pane, &PhotoPane::viewModeChanged, &window, updateSoon);
    QObject::connect(&photos->cells, &PhotoCells::undoChanged, &window, updateSoon);
    QObject::connect(&photos->clipboard, &PhotoClipboard::changed, &window, updateSoon);

    QObject::connect(window.folders, &FolderPane::folderChosen, &pane, [=] { photos->cells.forgetSteps(); });
    QObject::connect(&pane, &PhotoPane::contextMenuWanted, &window, [&window](const QPoint& place) {
        window.UpdateToolStates();
        window.atbMain->popup("IDM_POPUP_LIST", place);
    });
}
