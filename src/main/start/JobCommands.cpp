// Choosing the job that is open, and making a new one.
#include "AddDefaultFolders.h"
#include "CommandHandlers.h"
#include "FileWindows.h"
#include "JobFiles.h"
#include "LXUNITE8.h"
#include "LendJob.h"
#include "LinkStart.h"
#include "Messages.h"
#include "basFileIO.h"
#include "frmCreateFile.h"
#include "frmSelectKoji.h"
#include "mdlCreateObject.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"

#include <QFileInfo>

using Menu = frmSelectKoji;

// Tasks of the start menu that are commands of the main window too.
static QString commandOf(Menu::Action action) {
    // An empty result means that the main window has no such command; showJobList relies on this
    // to tell what it may offer.
    switch (action) {
    case Menu::ImportMedium:
        return "IDM_IMPORT";
    case Menu::ExportMedium:
        return "IDM_EXPORT";
    case Menu::BackUp:
        return "BACKUP_KOJI";
    case Menu::Restore:
        return "RESTORE_KOJI";
    default:
        return {};
    }
}

// Two jobs become one, with which the user may go on.
static void mergeJobs(CommandContext& context) {
    lendJob(context, mdlCreateObject::CreateComposite(),
            [&](LXUNITE8::Composite& wizard, JobSession::HandOver& job) {
                // The wizard must have finished before its results are read. Only when it asks for
                // its file to be opened is that file named as the one to come back with.
                wizard.Start(context.window);
                if (wizard.OpenThisFile) job.comesBackAs(wizard.ThisFile);
            });
}

// The order matters: the default folders depend on the standard, so DATA_STANDARD runs before they
// are offered.
static void createNewJob(CommandContext& context) {
    frmCreateFile dialog(context.session.database(), context.window);
    dialog.SetDialogType(frmCreateFile::Works);
    if (dialog.exec() != QDialog::Accepted) return;
    // The new job is opened only after the present one has been closed; if either step fails, no
    // questions about the new job follow.
    if (!context.session.close(true) || !context.session.open(dialog.FileName())) return;
    context.run("DATA_STANDARD");
    context.run("IDM_KOJIINFO");
    AddDefaultFolders(context.session, context.window, context.state.linkMode);
}

static void showJobList(CommandContext& context) {
    // Tells the menu what can be chosen: merging needs its library, a new job is possible at any
    // time, and the rest follows the state of the same command in the main window. An action
    // without a command gets false.
    const auto canDo = [&](Menu::Action action) {
        if (action == Menu::MergeJobs) return mdlCreateObject::IsInstalled("LXUNITE8");
        const QString command = commandOf(action);
        return action == Menu::NewJob || (!command.isEmpty() && context.atbMain->isEnabled(command));
    };
    Menu menu(context.session.database(), canDo, context.window);
    // The view of recent jobs is kept if it was the last one; any other gives way to the list of
    // jobs.
    if (menu.ViewIndex() != Menu::RecentView) menu.SetViewIndex(Menu::JobsView);
    menu.exec();

    // A backup with a file name is for the job picked in the list; without one it falls through to
    // the main window's command. Opening comes last because its condition does the work: folders
    // are offered only when the job did open.
    if (menu.action() == Menu::NewJob)
        createNewJob(context);
    else if (menu.action() == Menu::MergeJobs)
        mergeJobs(context);
    else if (menu.action() == Menu::BackUp && !menu.FileName().isEmpty())
        BackupJobData(context, menu.FileName());
    else if (menu.action() != Menu::OpenJob)
        context.run(commandOf(menu.action()));
    else if (JobFiles::Open(context.session, menu.FileName(), context.window))
        AddDefaultFolders(context.session, context.window, context.state.linkMode);
}

// The open job, else one of the user's choice.
static void compactJob(CommandContext& context) {
    const QString title = "データの最適化/修復";
    QString file = context.session.file();
    if (file.isEmpty()) {
        file = FileWindows::toOpen(context.window, "データの選択", mdlDataPath::GetDataPath(),
                                   {"工事ファイル (*.lxg *.dt)", "すべてのファイル (*)"});
        if (file.isEmpty()) return;
        // Needed because the dialog also offers all files. In capitals, "a.lxg" and "A.LXG" pass
        // alike.
        const QString ending = QFileInfo(file).suffix().toUpper();
        if (ending != u"LXG" && ending != u"DT")
            return Messages::warn(context.window,
                                  file + QString(" :\n\n選択されたファイルは %1 の工事データではありません。")
                                             .arg(mdlLX6App::GetAppTitle()),
                                  title);
    } else if (!Messages::ask(context.window,
                              "この作業には時間がかかることがあります。\n\n最適化/修復を開始しますか?",
                              title)) {
        return;
    }
    // More than the file's own size must be free: a file of 200 MB is refused when exactly 200 MB
    // are left.
    if (basFileIO::GetFreeDiskSpace(file) <= QFileInfo(file).size())
        return Messages::warn(context.window, "最適化/修復を行なうための十分な空き容量がありません。", title);
    // Must stand before the repair and live until the end of the function: the session gives up
    // its job for that time, and Repair starts by demanding that nobody has the file.
    const JobSession::HandOver job(context.session);
    // No message for a failure here, since Repair tells the user itself.
    if (JobFiles::Repair(file, context.window))
        Messages::inform(context.window, "データの最適化/修復が完了しました。", title);
}

// The handlers hold the context by reference, so it must outlive them.
void addJobCommands(CommandContext& context) {
    LinkStart::addCommands(context);
    context.handle("IDM_COMPACT", [&] { compactJob(context); });
    context.handle("IDM_NEWDB", [&] { createNewJob(context); });
    context.handle("IDM_DBOPEN", [&] { showJobList(context); });
}
