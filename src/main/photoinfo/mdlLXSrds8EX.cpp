#include "mdlLXSrds8EX.h"

#include "Messages.h"
#include "basRegCtrlEx.h"
#include "basShell.h"

#include <QCoreApplication>
#include <QFileInfo>

QString mdlLXSrds8EX::SelectDrawingFile(QWidget* owner) {
    const QString folder = QCoreApplication::applicationDirPath(), program = folder + "/LXSRDS8EX";
    if (!QFileInfo(program).isFile()) {
        Messages::warn(owner, "アプリケーションの実行に必要なファイルが見つかりません。");
        return {};
    }
    // It leaves its answer in the settings.
    const QString answer = "DrawSendSelectFile";
    basRegCtrlEx::SaveAppSetting("Options", answer, "");
    if (!basShell::RunProgram(program, {}, folder)) return {};
    return basRegCtrlEx::GetAppSettingText("Options", answer);
}
