// Making the delivery data of the job, and checking the job before that.
#include "CommandHandlers.h"
#include "DataChecks.h"
#include "Messages.h"
#include "frmMain.h"
#include "mdlCreateObject.h"

static void exportJob(frmMain& window) {
    const auto wizard = mdlCreateObject::CreateXMLExport();
    if (!wizard)
        return Messages::warn(&window, "提出データ作成ウィザードを開始できませんでした。\n"
                                       "ファイルが不正に削除されたかレジストリに登録されていません。\n"
                                       "アプリケーションを修復するためにインストールし直してください。");
    const JobSession::HandOver job(window.session);
    wizard->CurrentEditFile = job.file();
    wizard->StartWizard(&window);
}

void addDeliveryCommands(frmMain& window) {
    if (!mdlCreateObject::IsInstalled("LXXMLX8")) return;
    window.handle("IDM_EXPORT", [&] { exportJob(window); });

    auto* checks = new DataChecks(window);
    window.handle("TOOL_DATACHK", [=] { checks->RunDataCheck(); });
    window.handle("TOOL_CHKLIST", [=] { checks->ToggleCheckList(); });
}
