/*
 * Ties command ids, the pop-up menu, the small buttons and the keys and clicks of the folder tree
 * to the objects that do the work. FolderActions changes folders and FolderWindows opens dialogs;
 * one of each is made here and shared by the handlers. The buttons, F2 and the double click go
 * through the actions of atbMain instead of calling the objects, so that a command has one way in.
 * The context must have its folder pane and atbMain before addFolderCommands() runs, as both are
 * used at once.
 */
#include "CommandHandlers.h"
#include "FolderActions.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "FolderWindows.h"
#include "MainFormView.h"
#include "Masters.h"
#include "mdlFolderCSV.h"
#include "mdlLXConst.h"

#include <QShortcut>

// The pop-up menu of a folder. A new name is asked for where the mouse was.
static void showMenu(CommandContext& context, FolderActions& actions, const QPoint& position) {
    context.UpdateToolStates();
    // Set just around popup(): a rename picked while the menu is up finds the position, and a
    // later one by key or button finds none.
    actions.renameAt = position;
    context.atbMain->popup("IDM_POPUP_FOLDER", position);
    actions.renameAt.reset();
}

void addFolderCommands(CommandContext& context) {
    // Handlers capture these pointers by value, so both objects outlive this function and go when
    // the last handler that holds them goes.
    const auto actions = std::make_shared<FolderActions>(context.session, *context.folders, context.window);
    const auto windows = std::make_shared<FolderWindows>(context);
    FolderPane* pane = context.folders;
    using JobFolders::Direction;

    Masters::RefreshFolderMasterPath();
    context.SetTaikeiCaptions(Masters::GetTaikeiTitle());

    QObject::connect(&context, &CommandContext::mastersChanged, &context, [=] { windows->mastersChanged(); });

    context.handle("IDM_MODE_LIST", [&] {
        context.panes->setView(MainView::FolderList);
        context.UpdateToolStates();
    });
    context.handle("FOLDER_RENAME", [=] { actions->rename(); });
    context.handle("FOLDER_MOVEUP", [=] { actions->move(Direction::Up); });
    context.handle("FOLDER_MOVEDOWN", [=] { actions->move(Direction::Down); });
    context.handle("FOLDER_EXPAND", [=] { actions->expand(5); });
    context.handle("FOLDER_EXPANDALL", [=] { actions->expand(10); });
    context.handle("FOLDER_COLLAPSE", [=] { actions->collapse(); });
    context.handle("IDM_ADD_FOLDERA", [=] { windows->ShowFolderCreateDialog(false); });
    context.handle("IDM_ADD_FOLDERB", [=] { windows->ShowFolderCreateDialog(true); });
    context.handle("IDM_ADD_TAIKEI", [=] { windows->ShowFolderCreateTaikei(); });
    context.handle("IDM_ADD_FOLDERSET", [=] { windows->ShowMakeFolders(); });
    // The context is named apart because [=] alone would capture a copy of it, not the one that
    // the program uses.
    context.handle("FOLDER_EXPORT",
                   [=, &context] { mdlFolderCSV::SaveFolderCSV(context.window, *pane->tvwFolder); });
    context.handle("IDM_CANDIDATE", [=] { windows->ShowCandidate(); });
    // Each handler keeps its own copy of level: IDM_FOLDER3 opens the editor for level 3. By
    // reference they would all look at a loop variable that is gone.
    for (int level = 1; level <= 5; ++level)
        context.handle(QString("IDM_FOLDER%1").arg(level), [=] { windows->ShowFolderEditor(level); });
    context.handle("IDM_FOLDERSWITCH", [=] { windows->ShowFolderSwitch(); });
    context.handle("IDM_TAIKEI_READ", [=] { windows->ShowTaikeiFileRead(); });
    context.handle(
        "EDIT_COPY", [=] { actions->copy(); }, pane);
    context.handle("EDIT_PASTEFOLDER", [=] { actions->paste(); });
    // Runs whenever the state is put together, so the commands follow the selected node and what
    // can be pasted at that time.
    context.fillState([=](MainState& state) {
        pane->describe(state);
        state.canPasteFolder = actions->canPaste();
    });

    // Ids are parted by exactly one blank: split() keeps empty parts, so a second blank would ask
    // for an action without an id.
    const auto buttons = [&](const char* ids) {
        QList<QAction*> list;
        for (const QString& id : QString(ids).split(u' '))
            list << context.atbMain->action(id);
        return list;
    };
    pane->setButtons(buttons("FOLDER_MOVEUP FOLDER_MOVEDOWN FOLDER_EXPANDALL FOLDER_COLLAPSE"),
                     buttons("IDM_ADD_FOLDERA IDM_ADD_FOLDERB IDM_ADD_TAIKEI IDM_ADD_FOLDERSET"));

    QObject::connect(pane, &FolderPane::contextMenuWanted, &context,
                     [=, &context](const QPoint& position) { showMenu(context, *actions, position); });
    // WidgetShortcut limits F2 to the time when the tree itself has the keyboard; elsewhere in the
    // window the key stays free.
    QObject::connect(new QShortcut(Qt::Key_F2, pane->tvwFolder, nullptr, nullptr, Qt::WidgetShortcut),
                     &QShortcut::activated, &context, [&] { context.atbMain->click("FOLDER_RENAME"); });
    // Only the import folder answers a double click here, by starting the import.
    QObject::connect(pane->tvwFolder, &TreeView::nodeDoubleClick, &context, [&](const TreeNode* node) {
        if (FolderTree::folderOf(node) == mdlLXConst::TopFolder) context.atbMain->click("IDM_PICIMPORT");
    });
}
