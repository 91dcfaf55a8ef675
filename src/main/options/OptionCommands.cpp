/*
 * Opens the option dialog for its command; the dialog lives until exec() returns, so the handlers
 * may refer to it.
 */
#include "CommandHandlers.h"
#include "frmOption.h"
#include "mdlStyleFileIO.h"

void addOptionCommands(CommandContext& context) {
    context.handle("IDM_OPTION", [&] {
        frmOption dialog(context.session, context.window);
        QObject::connect(&dialog, &frmOption::StartBackup, [&] { StartBackupNow(context, &dialog); });
        mdlStyleFileIO::exec(dialog, dialog.layouts, context.session, context.window);
    });
}
