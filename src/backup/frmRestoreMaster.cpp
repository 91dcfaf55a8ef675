/*
 * Leads the user through bringing master data and print settings back from a backup folder, and
 * copies them on the run page. The folder page turns the typed text into m_place, and the later
 * steps work from it: the item page enables its boxes by what lies there, the confirmation names
 * it, and the run copies from it. The boxes are the other shared state, read through chosen(). The
 * order of pages therefore matters: showFolder() has to set m_place before showItems() looks into
 * it, and that happens when the folder page is left.
 */
#include "frmRestoreMaster.h"

#include "BackupLog.h"
#include "HintBox.h"
#include "Icons.h"
#include "Messages.h"
#include "Paths.h"
#include "SaveFolder.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"
#include "mdlLX6App.h"

#include <QCheckBox>
#include <QFileInfo>
#include <QFormLayout>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

static const QString lastFolder = "BackupFolderMaster";

// The button has no parent until the caller's layout is set on a page. With auto-default off,
// pressing Enter elsewhere in a dialog doesn't trigger it.
static QPushButton* button(const char* name, const QString& text) {
    auto* button = new QPushButton(text);
    button->setObjectName(name);
    button->setAutoDefault(false);
    return button;
}

frmRestoreMaster::frmRestoreMaster(QWidget* owner)
    : BackupWizard("マスタデータの復元", "マスターデータの復元",
                   "まだデータの復元処理は完了していません。 \nデータの復元処理を中止しますか？", owner),
      txtSelectFolder(new QLineEdit),
      lblBackupInfo(new QLabel),
      lblDate(new QLabel),
      lblSize(new QLabel) {
    setObjectName("frmRestoreMaster");
    // The pages come before the text is set, since folderPage() connects the field to
    // showFolder(). Setting the text further down then already fills m_place and the labels.
    addPages();
    setPicture(Icons::get("disc"));
    // Also a disc that can't be written.
    const QString last = basRegCtrlEx::GetAppSettingText("Options", lastFolder);
    // AnswersInTime() is asked first, so isDir() is not called on a remembered place that fails to
    // answer. In both cases, no answer or no folder, the usual place is offered instead.
    txtSelectFolder->setText(
        basFileIO::AnswersInTime(last) && QFileInfo(last).isDir() ? last : SaveFolder::usualPlace({}));
}

// --- pages -----------------------------------------------------------------------------------------------

void frmRestoreMaster::addPages() {
    addIntroduction(
        "マスタデータの復元ウィザードの開始",
        "このウィザードを使用して、以前バックアップしたデータからマスタファイルや印刷時の設定内容を復元する"
        "ことができます。",
        MasterBackup::contents(),
        "現在のマスタファイル、印刷時の設定内容を保存したい場合は、先に『マスタデータのバックアップ』を"
        "行ってください。");
    addPage({.key = "saveto",
             .title = "復元するバックアップのデータフォルダを選択",
             .subtitle = "復元するバックアップデータが保存されているフォルダを選んでください。",
             .content = folderPage(),
             .entered =
                 [this] {
                     // Needed although each change of the text calls it too: showFolder() touches
                     // the Next button only while this page is the current one, and the first text
                     // was set before that.
                     showFolder();
                     txtSelectFolder->setFocus();
                 },
             .leaving =
                 [this] {
                     // Done on leaving, so that going back and taking another folder enables the
                     // boxes anew for that folder.
                     showItems();
                     return true;
                 }});
    addPage({.key = "select",
             .title = "復元するマスター･設定ファイルの選択",
             .subtitle = "復元するマスター・設定ファイルを選択してください。",
             .content = itemPage(),
             .leaving = [this] { return leaveItems(); }});
    addConfirmation(
        "バックアップデータの復元開始", "次の設定でバックアップデータを復元します。",
        [this] {
            QStringList lines{"復元するマスターデータの場所 : ", m_place, "", "復元するデータの種類 : "};
            // A name is listed as its caption without the last four characters, so a caption must
            // have at least four.
            for (const MasterBackup::Item& item : chosen())
                lines << "・" + QString(item.caption).chopped(4);
            return lines.join(u'\n');
        },
        [this] { return leaveConfirm(); });
    addRunPage({.key = "progress",
                .title = "バックアップデータの復元",
                .subtitle = "指定されたバックアップデータを復元します。"},
               "バックアップデータを復元しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });
    addEnd("バックアップデータ復元ウィザードを終了しました");
}

QWidget* frmRestoreMaster::folderPage() {
    txtSelectFolder->setObjectName("txtSelectFolder");
    basStandardCtrl::SelectAllOnFocus(txtSelectFolder);
    lblBackupInfo->setWordWrap(true);
    auto* caption = new QLabel("フォルダ(&T):");
    caption->setBuddy(txtSelectFolder);
    auto* cmdSaveTo = button("cmdSaveTo", "選択(&S)...");
    connect(cmdSaveTo, &QPushButton::clicked, this, &frmRestoreMaster::chooseFolder);
    // Typing and the folder dialog both end up here, so m_place follows the text without a further
    // call.
    connect(txtSelectFolder, &QLineEdit::textChanged, this, &frmRestoreMaster::showFolder);

    auto* line = new QHBoxLayout;
    line->addWidget(caption);
    line->addWidget(txtSelectFolder, 1);
    line->addWidget(cmdSaveTo);
    auto* information = new QGroupBox("フォルダの情報");
    auto* form = new QFormLayout(information);
    form->addRow(lblBackupInfo);
    form->addRow("バックアップ日時:", lblDate);
    form->addRow("全ファイル容量:", lblSize);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph("復元するバックアップデータが保存されているフォルダを指定して下さい。"));
    layout->addLayout(line);
    layout->addWidget(information);
    return page;
}

QWidget* frmRestoreMaster::itemPage() {
    auto* hint = new HintBox;
    hint->setUsual("（チェックボックスにマウスカーソルを合わせると、説明が表示されます）");
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    // Boxes are appended in the order of MasterBackup::items(), and showItems() and chosen() use
    // one index for both lists. The size before appending numbers the object names, so the first
    // box is chkInclude0.
    for (const MasterBackup::Item& item : MasterBackup::items()) {
        auto* box = new QCheckBox(item.caption);
        box->setObjectName(QString("chkInclude%1").arg(chkInclude.size()));
        box->setChecked(true);
        hint->explain(box, QString(item.meaning) + u'\n' + item.whereToSee);
        layout->addWidget(box);
        chkInclude << box;
    }
    auto* buttons = new QHBoxLayout;
    const auto add = [&](const char* name, const QString& text, bool on) {
        auto* all = button(name, text);
        // The handler outlives this method and so takes its own copy of "on", while the outer
        // lambda may use references because it runs only here. Disabled boxes keep their tick,
        // which chosen() ignores.
        connect(all, &QPushButton::clicked, this, [=, this] {
            for (QCheckBox* box : std::as_const(chkInclude))
                if (box->isEnabled()) box->setChecked(on);
        });
        buttons->addWidget(all);
    };
    add("cmdIncludeAll", "すべて選択(&S)", true);
    add("cmdReleaseAll", "すべて解除(&Z)", false);
    buttons->addStretch();
    layout->addLayout(buttons);
    layout->addWidget(hint);
    return page;
}

void frmRestoreMaster::chooseFolder() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = "復元するバックアップデータの保存先を選択してください。";
    browser->RootID = -1;
    browser->Path = txtSelectFolder->text();
    const QString folder = browser->Show(this);
    if (folder.isEmpty()) return;
    txtSelectFolder->setText(folder);
    offerNext(this);
}

void frmRestoreMaster::showFolder() {
    const QString folder = SaveFolder::cleaned(txtSelectFolder->text());
    // Only a path from the root is searched: "backup/a" leaves m_place empty, which blocks Next
    // and shows the notice that nothing was found.
    m_place = folder.startsWith(u'/') ? MasterBackup::placeIn(folder) : QString();
    if (currentPage() == u"saveto") setNextEnabled(!m_place.isEmpty());
    lblBackupInfo->setText(
        m_place.isEmpty()
            ? "※選択されているフォルダに、マスターデータのバックアップファイルが見つかりません。"
            : "選択されているフォルダに、マスターデータのバックアップファイルが見つかりました。");
    // Cleared before the early return, or the date and size of the previous folder would stay
    // beside a folder without a backup.
    lblDate->clear();
    lblSize->clear();
    if (m_place.isEmpty()) return;
    // A log that can't be read counts as none. The backup can still be restored then: the date is
    // shown as unknown and the size is added up from the files, marked as approximate.
    const auto log = attemptOr(std::optional<MasterLog>(), [&] {
        return MasterLog::read(Paths::resolve(m_place + u'/' + BackupLog::fileName));
    });
    lblDate->setText(log ? log->when() : "(不明)");
    lblSize->setText(log ? log->size : "約 " + basFileIO::FormatFileSize(MasterBackup::spaceOf(m_place)));
}

void frmRestoreMaster::showItems() {
    for (qsizetype item = 0; item < chkInclude.size(); ++item)
        chkInclude[item]->setEnabled(!MasterBackup::filesOf(MasterBackup::items()[item], m_place).isEmpty());
}

// A tick alone is not enough, because a box disabled for lack of files may still have one. With
// three ticked boxes and the second disabled, the first and third items are returned.
QList<MasterBackup::Item> frmRestoreMaster::chosen() const {
    QList<MasterBackup::Item> items;
    for (qsizetype item = 0; item < chkInclude.size(); ++item)
        if (chkInclude[item]->isEnabled() && chkInclude[item]->isChecked())
            items << MasterBackup::items()[item];
    return items;
}

bool frmRestoreMaster::leaveItems() {
    if (!chosen().isEmpty()) return true;
    Messages::warn(this, "復元するデータが一つも選択されていません。", windowTitle());
    return false;
}

bool frmRestoreMaster::leaveConfirm() {
    // Canonical paths resolve links and "..", so the master folder is recognised even when it was
    // reached by another way. Restoring it onto itself is refused before the question is asked.
    if (QFileInfo(m_place).canonicalFilePath() ==
        QFileInfo(mdlLX6App::GetMasterFolder()).canonicalFilePath()) {
        Messages::warn(this, "データの復元元と復元先のフォルダが同じになっているため復元を中断します。",
                       windowTitle());
        return false;
    }
    return Messages::ask(
        this,
        "現在の設定が、バックアップの内容に上書きされます。\n\n"
        "現在の設定を保存しておきたい場合は、先に『マスターデータのバックアップ』を行ってください。\n\n"
        "マスターデータの復元を実行してもよろしいですか？",
        windowTitle(), QMessageBox::No, QMessageBox::Warning);
}

// --- the work --------------------------------------------------------------------------------------------

WizardFrame::Outcome frmRestoreMaster::run() {
    const QString fault = "データの復元処理中にエラーが発生しました。\n\n";
    // The folder was checked some pages ago and may have gone since, as when a disc is taken out.
    if (!QFileInfo(m_place).isDir()) return {false, fault + QString("'%1' が見つかりません").arg(m_place)};
    const QStringList faults = MasterBackup::bringBack(m_place, chosen(), *this);
    // Asked before the faults, so that a cancelled run is reported as cancelled and not by
    // whatever faults it had collected.
    if (isCancelled()) return {false, fault + "データの復元処理がキャンセルされました。"};
    if (!faults.isEmpty()) return {false, fault + faults.join(u'\n')};
    // Remembered only after a complete success, for the constructor to offer next time. It is the
    // folder from the field, not m_place, that is saved.
    basRegCtrlEx::SaveAppSetting("Options", lastFolder, SaveFolder::cleaned(txtSelectFolder->text()));
    return {true, "データの復元処理は正常に終了しました。"};
}
