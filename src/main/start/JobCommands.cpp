// Choosing the job that is open, and making a new one.
#include "CommandHandlers.h"
#include "DefaultFolders.h"
#include "frmCreateFile.h"
#include "frmMain.h"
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

static void createNewJob(frmMain& window) {
    frmCreateFile dialog(window.session.database(), &window);
    dialog.SetDialogType(frmCreateFile::Works);
    if (dialog.exec() != QDialog::Accepted) return;
    window.session.close(true);
    if (!window.session.open(dialog.FileName())) return;
    window.run("DATA_STANDARD");
    window.run("IDM_KOJIINFO");
    DefaultFolders::Offer(window.session, &window, window.state.linkMode);
}

static void showJobList(frmMain& window) {
    const auto canDo = [&](Menu::Action action) {
        const QString command = commandOf(action);
        return action == Menu::NewJob || (!command.isEmpty() && window.atbMain->isEnabled(command));
    };
    Menu menu(window.session.database(), canDo, &window);
    if (menu.ViewIndex() != Menu::RecentView) menu.SetViewIndex(Menu::JobsView);
    menu.exec();

    if (menu.action() == Menu::NewJob)
        createNewJob(window);
    else if (menu.action() != Menu::OpenJob)
        window.run(commandOf(menu.action()));
    else if (window.session.open(menu.FileName()))
        DefaultFolders::Offer(window.session, &window, window.state.linkMode);
}

void addJobCommands(frmMain& window) {
    window.handle("IDM_NEWDB", [&] { createNewJob(window); });
    window.handle("IDM_DBOPEN", [&] { showJobList(window); });
}
