// Making the delivery data of the job, checking the job before that, and reading delivered media back.
#include "CheckSettingWindows.h"
#include "CommandHandlers.h"
#include "DataChecks.h"
#include "LendJob.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>

// Other commands that a missing library leaves undone say nothing.
static void warnOfMissing(const QString& wizard, QWidget* owner) {
    // The wizard's name opens the sentence, so the text passed in must read on with the particle
    // that follows it.
    Messages::warn(owner, wizard + "を開始できませんでした。\n"
                                   "ファイルが不正に削除されたかレジストリに登録されていません。\n"
                                   "アプリケーションを修復するためにインストールし直してください。");
}

// The wizard works on the file itself while the job is closed here. The path comes from the
// HandOver, which noted it before closing; it is empty when no job was open.
static void exportJob(CommandContext& context) {
    const auto work = [&](LXXMLX8::XMLExport& wizard, const JobSession::HandOver& job) {
        wizard.CurrentEditFile = job.file();
        wizard.StartWizard(context.window);
    };
    // False means that there was no wizard object, and the job hasn't been closed then.
    if (!lendJob(context, mdlCreateObject::CreateXMLExport(), work))
        warnOfMissing("提出データ作成ウィザード", context.window);
}

// Jobs of other programs stay open: those decide which one is.
static void importJob(CommandContext& context) {
    const LinkMode link = context.state.linkMode;
    const bool isLinked =
        link == LinkMode::Portal || link == LinkMode::HestrelKoji || link == LinkMode::HestrelGyomu;
    const auto work = [&](LXXMLX8::XMLImport& wizard, JobSession::HandOver& job) {
        wizard.DisableOpen = isLinked;
        wizard.StartWizard(context.window);
        // This only notes the file. The HandOver opens it when lendJob ends; without the call the
        // job that was open before comes back.
        if (!isLinked && wizard.OpenThisFile()) job.comesBackAs(wizard.ThisFile());
    };
    if (!lendJob(context, mdlCreateObject::CreateXMLImport(), work))
        warnOfMissing("提出データ読み込みウィザード", context.window);
}

// The checker program, for media that others made, too.
static void startChecker(QWidget* owner) {
    const QString program = QCoreApplication::applicationDirPath() + "/LXXMLCHK";
    if (!QFileInfo(program).isFile())
        return Messages::warn(owner, "納品ディスクチェック アプリケーションが見つかりません。");
    // Detached, so the checker lives on when this program ends. It gets no arguments, so it isn't
    // told which job is open.
    if (!QProcess::startDetached(program, {}))
        Messages::warn(owner, "納品ディスクチェックを開始できませんでした。");
}

void addDeliveryCommands(CommandContext& context) {
    // Comes before the library check, since the checker is a program of its own. Without the
    // library the commands below get no handler.
    context.handle("IDM_EXXMLCHK", [&] { startChecker(context.window); });
    if (!mdlCreateObject::IsInstalled("LXXMLX8")) return;
    context.handle("IDM_IMPORT", [&] { importJob(context); });
    context.handle("IDM_EXPORT", [&] { exportJob(context); });

    // Both handlers copy the pointer, as this variable is gone when they run, and so share one
    // object.
    auto* checks = new DataChecks(context);
    context.handle("TOOL_DATACHK", [=] { checks->RunDataCheck(); });
    context.handle("TOOL_CHKLIST", [=] { checks->ToggleCheckList(); });
    // Read anew at each call, so the windows start from the settings of the job that is open then.
    const auto standards = [&context] { return context.session.database().GetStandardSettings(); };
    context.handle("TOOL_DATACHK_INDEX", [=, &context] {
        CheckSettingWindows::ShowIndexCheckSetting(standards(), context.window);
    });
    context.handle("TOOL_DATACHK_PHOTO", [=, &context] {
        CheckSettingWindows::ShowPhotoCheckSetting(standards(), context.window);
    });
}
