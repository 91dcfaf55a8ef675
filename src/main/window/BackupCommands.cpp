// Copies for the day on which a disk breaks, and the way back from them.
#include "AutoBackup.h"
#include "CommandHandlers.h"
#include "JobFiles.h"
#include "JobSummary.h"
#include "LendJob.h"
#include "Messages.h"
#include "mdlCreateObject.h"

#include <QFileInfo>
#include <QLabel>
#include <QMainWindow>
#include <QStatusBar>

void StartBackupNow(CommandContext& context, QWidget* owner) {
    auto* mirror = context.findChild<AutoBackup*>();
    if (mirror && Messages::ask(owner, "今すぐバックアップを開始しますか？", "バックアップ"))
        mirror->startNow(owner);
}

void BackupJobData(CommandContext& context, const QString& file) {
    auto* mirror = context.findChild<AutoBackup*>();
    if (!mirror || !mirror->mayInterrupt(
                       "現在自動バックアップ中です。現在実行中のバックアップを中断して再実行しますか？"))
        return;
    lendJob(context, mdlCreateObject::CreateBackupData(),
            [&](LXBAKUP8::BackupData& wizard, const JobSession::HandOver& job) {
                wizard.NotDataSelect = !file.isEmpty();
                wizard.CurrentEditFile = file.isEmpty() ? job.file() : file;
                wizard.StartBackup(context.window);
            });
}

// In the place of the open job its backup is another job, which is opened as any other: windows still hold
// pages and photo numbers of the old one.
static void restoreJob(CommandContext& context) {
    QString inItsPlace;
    lendJob(context, mdlCreateObject::CreateRestoreData(),
            [&](LXBAKUP8::RestoreData& wizard, JobSession::HandOver& job) {
                wizard.StartRestore(context.window);
                const QString& restored = wizard.RestoredFolder;
                if (restored.isEmpty() || QFileInfo(restored) != QFileInfo(QFileInfo(job.file()).path()))
                    return;
                job.doesNotComeBack();
                inItsPlace = BringBackJob(restored);
            });
    if (!inItsPlace.isEmpty()) JobFiles::Open(context.session, inItsPlace, context.window);
}

void addBackupCommands(CommandContext& context) {
    if (!mdlCreateObject::IsInstalled("LXBAKUP8")) return;
    context.handle("BACKUP_KOJI", [&] { BackupJobData(context, {}); });
    context.handle("RESTORE_KOJI", [&] { restoreJob(context); });
    context.handle("BACKUP_MASTER", [&] {
        if (const auto wizard = mdlCreateObject::CreateBackupMaster()) wizard->StartBackup(context.window);
    });
    context.handle("RESTORE_MASTER", [&] {
        if (const auto wizard = mdlCreateObject::CreateRestoreMaster()) wizard->StartRestore(context.window);
        emit context.mastersChanged();
        emit context.session.optionsChanged(); // page layouts are among them
    });
    auto* mirror = new AutoBackup(context);
    static_cast<QMainWindow*>(context.window)->statusBar()->addPermanentWidget(mirror->status, 1);
}
