// The commands that only a start by a linked product offers.
#include "LinkStart.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlStringConvMsg.h"
#include "mdlZTSekou.h"

#include <QFileInfo>

// Adds folders from the linked plan to the open job, after the user agrees. The plan's path is
// checked again at this point, because the file may have gone since the command's state was worked
// out.
static void importPlan(CommandContext& context) {
    const QString title = "施工計画書のインポート";
    ProjectDatabase& job = context.session.database();
    if (!job.IsDatabaseOpen() ||
        !Messages::ask(context.window,
                       "ザノメルで作成した工事内容からフォルダを追加します。\n\nよろしいですか?", title))
        return;
    const QString plan = Paths::resolve(context.planFile);
    if (!QFileInfo(plan).isFile())
        return Messages::warn(context.window, "施工計画書のデータが見つかりません。\n" + plan, title);

    auto result = mdlZTSekou::Result::Nothing;
    TextChanges changes;
    const bool isRead = basErrTrap::reported([&] {
        const PointerHourglass hourglass;
        result = mdlZTSekou::ImportSekouFolders(job, plan, changes);
    });
    if (!isRead) return;
    // Nothing is also the starting value, so success is told only when the import has returned
    // another result.
    if (result == mdlZTSekou::Result::Nothing)
        return Messages::warn(context.window, "データからフォルダを追加できませんでした。", title);
    // Sent only after folders were added, and before the messages, so that views needn't wait for
    // the user to close them.
    emit context.session.foldersChanged();
    mdlStringConvMsg::ShowStringConvMessage(changes);
    Messages::inform(context.window, "データからフォルダを追加しました。", title);
}

void LinkStart::addCommands(CommandContext& context) {
    // Both lambdas hold the context by reference, so it must outlive them. planFile is empty until
    // a linked start sets it.
    context.fillState([&context](MainState& state) {
        state.linkSourceExists =
            !context.planFile.isEmpty() && QFileInfo(Paths::resolve(context.planFile)).isFile();
    });
    context.handle("IDM_IMPORT_SEKOU", [&] { importPlan(context); });
}
