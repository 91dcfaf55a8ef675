#include "CommandHandlers.h"
#include "FolderActions.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "MainFormView.h"
#include "ProjectDatabase.h"
#include "frmMain.h"
#include "mdlLXConst.h"

#include <QShortcut>

// The pop-up menu of a folder. A new name is asked for where the mouse was.
static void showMenu(frmMain& window, FolderActions& actions, const QPoint& position) {
    window.UpdateToolStates();
    const QString chosen = window.atbMain->popup("IDM_POPUP_FOLDER", position);
    actions.renameAt = chosen == "FOLDER_RENAME" ? std::optional(position) : std::nullopt;
}

void addFolderCommands(frmMain& window) {
    const auto actions = std::make_shared<FolderActions>(window.session, *window.folders, &window);
    FolderPane* pane = window.folders;
    using JobFolders::Direction;

    window.session.database().RefreshFolderMasterPath();
    window.SetTaikeiCaptions(window.session.database().GetTaikeiTitle());

    window.handle("IDM_MODE_LIST", [&] {
        window.panes->setView(MainView::FolderList);
        window.UpdateToolStates();
    });
    window.handle("FOLDER_RENAME", [=] { actions->rename(); });
    window.handle("FOLDER_MOVEUP", [=] { actions->move(Direction::Up); });
    window.handle("FOLDER_MOVEDOWN", [=] { actions->move(Direction::Down); });
    window.handle("FOLDER_EXPAND", [=] { actions->expand(5); });
    window.handle("FOLDER_EXPANDALL", [=] { actions->expand(10); });
    window.handle("FOLDER_COLLAPSE", [=] { actions->collapse(); });
    window.handle("IDM_ADD_FOLDERA", [=] { actions->showAddWindow(false); });
    window.handle("IDM_ADD_FOLDERB", [=] { actions->showAddWindow(true); });
    window.handle("IDM_FOLDERSWITCH", [=] { actions->chooseMaster(); });
    window.handle(
        "EDIT_COPY", [=] { actions->copy(); }, pane);
    window.handle("EDIT_PASTEFOLDER", [=] { actions->paste(); });
    window.fillState([=](MainState& state) {
        pane->describe(state);
        state.canPasteFolder = actions->canPaste();
    });

    const auto buttons = [&](const char* ids) {
        QList<QAction*> list;
        for (const QString& id : QString(ids).split(u' '))
            list << window.atbMain->action(id);
        return list;
    };
    pane->setButtons(buttons("FOLDER_MOVEUP FOLDER_MOVEDOWN FOLDER_EXPANDALL FOLDER_COLLAPSE"),
                     buttons("IDM_ADD_FOLDERA IDM_ADD_FOLDERB IDM_ADD_TAIKEI IDM_ADD_FOLDERSET"));

    QObject::connect(pane, &FolderPane::contextMenuWanted, &window,
                     [=, &window](const QPoint& position) { showMenu(window, *actions, position); });
    QObject::connect(new QShortcut(Qt::Key_F2, pane->tvwFolder, nullptr, nullptr, Qt::WidgetShortcut),
                     &QShortcut::activated, &window, [&] { window.atbMain->click("FOLDER_RENAME"); });
    QObject::connect(pane->tvwFolder, &TreeView::nodeDoubleClick, &window, [&](const TreeNode* node) {
        if (FolderTree::folderOf(node) == mdlLXConst::TopFolder) window.atbMain->click("IDM_PICIMPORT");
    });
}
