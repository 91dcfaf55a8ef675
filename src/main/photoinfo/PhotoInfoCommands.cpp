// The photo information window beside the main window: it follows the photo list, and the list follows it.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "PhotoPane.h"
#include "basMSComctlLib.h"
#include "frmPicInfo.h"
#include "frmSokutenList.h"
#include "mdlLXConst.h"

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

void addPhotoInfoCommands(CommandContext& context) {
    auto* info = new frmPicInfo(context.session, context.window);
    PhotoPane* photos = context.photos;
    const auto follow = [=] { info->follow(photos->photos(), photos->selection(), photos->showsFolder()); };
    QObject::connect(photos, &PhotoPane::listChanged, info, follow);
    QObject::connect(photos, &PhotoPane::selectionChanged, info, follow);
    QObject::connect(info, &frmPicInfo::photoChosen, photos, [=](int photo) { photos->select({photo}); });
    QObject::connect(info, &frmPicInfo::folderWanted, &context, [&](int step) { goToFolder(context, step); });

    context.handle("IDM_PICINFO", [=] {
        info->show();
        info->raise();
        info->activateWindow();
    });
    context.handle("IDM_SOKUTEN", [&context] {
        frmSokutenList(context.session.database(), frmSokutenList::Edits, context.window).exec();
    });
}
