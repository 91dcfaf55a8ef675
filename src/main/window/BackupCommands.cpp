// Copies for the day on which a disk breaks, and the way back from them.
#include "AutoBackup.h"
#include "CommandHandlers.h"
#include "Messages.h"
#include "mdlCreateObject.h"

#include <QLabel>
#include <QMainWindow>
#include <QStatusBar>

void StartBackupNow(CommandContext& context, QWidget* owner) {
    auto* mirror = context.findChild<AutoBackup*>();
    if (mirror && Messages::ask(owner, "今すぐバックアップを開始しますか？", "バックアップ"))
        mirror->startNow(owner);
}

void addBackupCommands(CommandContext& context) {
    if (!mdlCreateObject::IsInstalled("LXBAKUP8")) return;
    auto* mirror = new AutoBackup(context);
    static_cast<QMainWindow*>(context.window)->statusBar()->addPermanentWidget(mirror->status, 1);
}
