/*
 * Takes the user from an introduction to a target folder, a confirmation and the copying of the
 * masters. The folder is proposed on entering its page and checked both there and at confirmation.
 * MasterBackup does the copying with this wizard as its progress, and run() turns its list of
 * faults into the closing message.
 */
#include "frmBackupMaster.h"

#include "BackupLog.h"
#include "Icons.h"
#include "MasterBackup.h"
#include "Messages.h"
#include "SaveFolder.h"
#include "SaveFolderBox.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QDate>
#include <QFileInfo>

// A key of its own, so that backups of masters and of jobs each propose a place by their own last
// folder.
static const QString lastFolder = "BackupFolderMaster";

frmBackupMaster::frmBackupMaster(QWidget* owner)
    : BackupWizard("マスタデータのバックアップ", "バックアップ",
                   "まだバックアップ処理は完了していません。 \nバックアップ処理を中止しますか？", owner),
      m_saveTo(new SaveFolderBox) {
    setObjectName("frmBackupMaster");
    addIntroduction("マスタデータのバックアップウィザードの開始",
                    "このウィザードを使うと、Lumidexで使用しているマスターファイルや印刷時の設定内容のバック"
                    "アップを作成する"
                    "ことができます。\n「マスターデータの復元」の機能からバックアップに取っておいた内容を復元"
                    "することができます。",
                    MasterBackup::contents());
    addPage({.key = "saveto",
             .title = "バックアップデータの保存先の選択",
             .subtitle = "バックアップするデータをどこへ保存するか選んでください。",
             .content = m_saveTo,
             .entered = [this] { propose(); },
             .leaving = [this] { return leaveSaveTo(); }});
    addConfirmation(
        "バックアップデータの作成開始", "次の設定でバックアップデータを作成します。",
        [this] { return "保存先 : " + m_saveTo->folder(); }, [this] { return leaveSaveTo(); });
    addRunPage({.key = "progress",
                .title = "バックアップデータの作成",
                .subtitle = "指定された設定でバックアップデータを作成します。"},
               "バックアップデータを作成しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });
    addEnd("バックアップデータ作成ウィザードを終了しました", [this] { return m_saveTo->folder(); });
    setPicture(Icons::get("disc"));
    connect(m_saveTo, &SaveFolderBox::changed, this, [this] {
        if (currentPage() == u"saveto") setNextEnabled(!m_saveTo->folder().isEmpty());
    });
}

void frmBackupMaster::propose() {
    m_saveTo->showNeeded("約 " + basFileIO::FormatFileSize(MasterBackup::spaceNeeded()));
    // Replaces the folder only when it has a fault, so a choice made earlier survives going back.
    // The new name carries today's date and starts from the parent of the last backup.
    if (!SaveFolder::faultOf(m_saveTo->folder(), SaveFolder::nothing).isEmpty()) {
        const QString last = basRegCtrlEx::GetAppSettingText("Options", lastFolder);
        const QString place = SaveFolder::usualPlace(last.isEmpty() ? last : basFileIO::GetParentPath(last));
        const QString name = "ルミデックス_マスターデータ" + QDate::currentDate().toString("yyyyMMdd");
        m_saveTo->setFolder(SaveFolder::freeName(place, name, "-"));
    }
    m_saveTo->takeFocus();
}

bool frmBackupMaster::leaveSaveTo() {
    const QString folder = m_saveTo->folder();
    // A folder yet to be created has an empty canonical path and so differs from a masters folder
    // that exists.
    const bool isSame =
        QFileInfo(folder).canonicalFilePath() == QFileInfo(mdlLX6App::GetMasterFolder()).canonicalFilePath();
    const QString fault =
        isSame ? "バックアップ元とバックアップ先のフォルダが同じになっているためバックアップを中断します。"
               : whyLogMustStay(folder);
    if (!fault.isEmpty()) {
        Messages::warn(this, fault, windowTitle());
        return false;
    }
    return SaveFolder::prepare(folder, this, SaveFolder::nothing);
}

WizardFrame::Outcome frmBackupMaster::run() {
    const QString fault = "バックアップデータの作成中にエラーが発生しました。\n\n";
    const QStringList faults = MasterBackup::copyOut(m_saveTo->folder(), *this);
    // Cancelling goes first, as copyOut() may return faults as well. The folder is stored below
    // only after a copy without faults.
    if (isCancelled()) return {false, fault + "バックアップ処理がキャンセルされました。"};
    if (!faults.isEmpty()) return {false, fault + faults.join(u'\n')};
    basRegCtrlEx::SaveAppSetting("Options", lastFolder, m_saveTo->folder());
    return {true, "バックアップは正常に終了しました。"};
}
