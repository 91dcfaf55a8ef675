/*
 * Handles closing the job, choosing its standard, showing its record and quitting. The record is
 * shown through lendJob, so the job is closed here while its window is up and is taken back
 * afterwards.
 */
#include "CommandHandlers.h"
#include "LXMNINF8.h"
#include "LendJob.h"
#include "frmSelectStandardP.h"
#include "mdlCreateObject.h"

#include <QFileInfo>

static void chooseStandard(CommandContext& context) {
    if (!context.session.isOpen()) return;
    // Listeners hear of it only after the dialog was accepted; a cancelled one leaves captions and
    // rules alone.
    if (frmSelectStandardP(context.session.database(), context.window).exec() == QDialog::Accepted)
        emit context.session.standardChanged();
}

void ShowManageInfo(CommandContext& context, int cursorPos) {
    if (!context.session.isOpen()) return;
    lendJob(context, mdlCreateObject::CreateManageInfo(),
            [&](LXMNINF8::Info& info, const JobSession::HandOver& job) {
                info.DataFile = job.file();
                // The records of other jobs are the user's.
                if (QFileInfo(job.file()) == QFileInfo(context.linkedJob))
                    info.PortalFlags = int(context.state.linkMode);
                info.Show(context.window, cursorPos);
            });
}

void addFileCommands(CommandContext& context) {
    // This closing counts for compaction, unlike the one in a HandOver, which passes false.
    context.handle("IDM_DBCLOSE", [&] { context.session.close(true); });
    context.handle("DATA_STANDARD", [&] { chooseStandard(context); });
    if (mdlCreateObject::IsInstalled("LXMNINF8"))
        context.handle("IDM_KOJIINFO", [&] { ShowManageInfo(context, 0); });
    // Closing the window lets whoever filters its close event, such as the label designer, still
    // refuse.
    context.handle("IDM_QUIT", [&] { context.window->close(); });
}
