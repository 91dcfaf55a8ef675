// Choosing the job that is open, and making a new one.
#include "CommandHandlers.h"
#include "AddDefaultFolders.h"
#include "JobFiles.h"
#include "frmCreateFile.h"
#include "frmSelectKoji.h"

using Menu = frmSelectKoji;

// Tasks of the start menu that are commands of the main window too.
static QString commandOf(Menu::Action action) {
    switch (action) {
    case Menu::ImportMedium:
        return "IDM_IMPORT";
    case Menu::ExportMedium:
        return "IDM_EXPORT";
    case Menu::Restore:
        return "RESTORE_KOJI";
    default:
        return {};
    }
}

static void createNewJob(CommandContext& context) {
    frmCreateFile dialog(context.session.database(), context.window);
    dialog.SetDialogType(frmCreateFile::Works);
    if (dialog.exec() != QDialog::Accepted) return;
    context.session.close(true);
    if (!context.session.open(dialog.FileName())) return;
    context.run("DATA_STANDARD");
    context.run("IDM_KOJIINFO");
    AddDefaultFolders(context.session, context.window, context.state.linkMode);
}

static void showJobList(CommandContext& context) {
    const auto canDo = [&](Menu::Action action) {
        const QString command = commandOf(action);
        return action == Menu::NewJob || (!command.isEmpty() && context.atbMain->isEnabled(command));
    };
    Menu menu(context.session.database(), canDo, context.window);
    if (menu.ViewIndex() != Menu::RecentView) menu.SetViewIndex(Menu::JobsView);
    menu.exec();

    if (menu.action() == Menu::NewJob)
        createNewJob(context);
    else if (menu.action() != Menu::OpenJob)
        context.run(commandOf(menu.action()));
    else if (JobFiles::Open(context.session, menu.FileName(), context.window))
        AddDefaultFolders(context.session, context.window, context.state.linkMode);
}

void addJobCommands(CommandContext& context) {
    context.handle("IDM_NEWDB", [&] { createNewJob(context); });
    context.handle("IDM_DBOPEN", [&] { showJobList(context); });
}
