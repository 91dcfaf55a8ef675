/*
 * Brings a backed-up job back into the data folder, starting from the log that lies with the
 * backup. load() reads the log, fills the fields and creates m_restore; while that is null, Next
 * stays disabled on the selection page. Confirmation then deals with a job of the same name that
 * is already there, and run() lets JobRestore do the work, with DiscWindows for its prompts and
 * the wizard as its progress.
 */
#include "frmRestoreData.h"

#include "BackupSet.h"
#include "Dates.h"
#include "DiscWindows.h"
#include "FileWindows.h"
#include "Icons.h"
#include "JobParts.h"
#include "JobRestore.h"
#include "JobSummary.h"
#include "Messages.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "basStandardCtrl.h"
#include "mdlDataPath.h"

#include <QFileInfo>
#include <QFormLayout>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

frmRestoreData::frmRestoreData(QWidget* owner)
    : BackupWizard("データの復元", "データの復元",
                   "まだデータの復元処理は完了していません。 \nデータの復元処理を中止しますか？", owner),
      txtSelectData(new QLineEdit),
      fraKoji(new QGroupBox) {
    setObjectName("frmRestoreData");
    addPages();
    setPicture(Icons::get("disc"));
    // An empty log gives the fields their default captions. It has to follow addPages(), which
    // creates the labels.
    show(BackupLog());
}

// Defined here, where JobRestore is a complete type, as the unique_ptr needs to delete it.
frmRestoreData::~frmRestoreData() = default;

// --- pages -----------------------------------------------------------------------------------------------

void frmRestoreData::addPages() {
    addIntroduction(
        "データの復元ウィザードの開始",
        "このウィザードを使用して、以前バックアップしたLumidexデータの内容を復元することができます。\n\n"
        "復元する際に、現在の工事データの保存場所に同じ工事名のデータがあった場合、そのデータはゴミ箱へ移動し"
        "て"
        "データの差し替えを行います。",
        {"【Lumidexデータ】\nLumidexで編集した工事情報や写真情報が保存されているデータです。"
         "システム内で入力されたデータは全てこのファイルに保存されています。",
         "【画像データ】\nLumidexに取り込まれた写真や参考図の画像ファイルです。"});
    addPage({.key = "select",
             .title = "復元するバックアップデータを選択",
             .subtitle = "復元するバックアップデータを選んでください。",
             .content = selectPage(),
             .entered = [this] {
                 // A backup already loaded is kept when the user comes back to this page. The
                 // button is set afterwards because propose() may load one.
                 if (!m_restore) propose();
                 setNextEnabled(m_restore != nullptr);
             }});
    addConfirmation(
        "バックアップデータの復元開始", "次の設定でバックアップデータを復元します。",
        [this] { return summary(); }, [this] { return leaveConfirm(); });
    addRunPage({.key = "progress",
                .title = "バックアップデータの復元",
                .subtitle = "指定されたバックアップデータを復元します。"},
               "バックアップデータを復元しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });
    addEnd("バックアップデータ復元ウィザードを終了しました");
}

QWidget* frmRestoreData::selectPage() {
    txtSelectData->setObjectName("txtSelectData");
    basStandardCtrl::ShowOnly(txtSelectData);
    auto* caption = new QLabel("バックアップデータ:");
    auto* cmdKojiSel = new QPushButton("選択(&S)...");
    cmdKojiSel->setObjectName("cmdKojiSel");
    cmdKojiSel->setAutoDefault(false);
    connect(cmdKojiSel, &QPushButton::clicked, this, &frmRestoreData::chooseLog);

    auto* form = new QFormLayout(fraKoji);
    // The six rows match the array in show() by position, and summary() relies on the first two
    // being name and place.
    for (int row = 0; row < 6; ++row) {
        m_captions[row] = new QLabel;
        m_texts[row] = new QLabel;
        // The values come from a log file. As plain text, a name containing something like <b> is
        // shown as written and not taken for markup.
        m_texts[row]->setTextFormat(Qt::PlainText);
        m_texts[row]->setWordWrap(true);
        form->addRow(m_captions[row], m_texts[row]);
    }
    auto* line = new QHBoxLayout;
    line->addWidget(caption);
    line->addWidget(txtSelectData, 1);
    line->addWidget(cmdKojiSel);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph(
        "復元するバックアップしたデータ（BackupLog.logファイル）を指定して下さい。もし、バックアップの"
        "際に分割して保存した場合は、一枚目のメディアのBackupLog.logファイルを指定してください。"));
    layout->addLayout(line);
    layout->addWidget(fraKoji);
    return page;
}

// The latest backup, when it is still there.
void frmRestoreData::propose() {
    const QString last = basRegCtrlEx::GetAppSettingText("Options", "BackupFolderKoji");
    // Asked before any file is looked up, so that a drive or share that doesn't answer isn't
    // waited for below.
    if (last.isEmpty() || !basFileIO::AnswersInTime(last)) return;
    // A divided backup has its first log one level deeper: for E:/Save, E:/Save is tried and then
    // E:/Save/DISK1. The first one that loads ends the search.
    for (const QString& folder : {last, last + "/DISK1"})
        if (QFileInfo(BackupSet::logIn(folder)).isFile() && load(folder + u'/' + BackupLog::fileName)) return;
}

void frmRestoreData::chooseLog() {
    const QString before = txtSelectData->text();
    const QString folder = before.isEmpty() ? basRegCtrlEx::GetAppSettingText("Options", "BackupFolderKoji")
                                            : QFileInfo(before).path();
    const QString chosen =
        FileWindows::toOpen(this, "データの選択", folder, {"バックアップログファイル (BackupLog.log)"});
    // Closing the file window leaves the loaded backup in place, whereas a failed load() drops it.
    // The button therefore follows m_restore and not isLoaded.
    const bool isLoaded = !chosen.isEmpty() && load(chosen);
    setNextEnabled(m_restore != nullptr);
    if (isLoaded) offerNext(this);
}

bool frmRestoreData::load(const QString& path) {
    // The former choice goes first, so that whichever way loading fails, nothing is left that
    // could be restored by mistake.
    m_restore.reset();
    txtSelectData->clear();
    std::optional<BackupLog> log;
    if (!basErrTrap::reported([&] { log = BackupLog::read(BackupSet::logIn(QFileInfo(path).path())); }))
        return false;
    // A divided set must start with its first medium: 1 of 3 is accepted, 2 of 3 refused. With
    // fewer than two media the medium number isn't looked at. A log that yields nothing gets the
    // same message.
    if (!log || (log->media >= 2 && log->medium != 1)) {
        show(BackupLog());
        Messages::warn(
            this,
            "選択されたバックアップのログファイルは、分割して保存した一枚目のデータではありません。 \n"
            "バックアップデータの一枚目の 'BackupLog.log' ファイルを選択してください。",
            windowTitle());
        return false;
    }
    m_restore = std::make_unique<JobRestore>(path, mdlDataPath::GetDataPath());
    txtSelectData->setText(path);
    txtSelectData->setToolTip(path);
    show(*log);
    return true;
}

void frmRestoreData::show(const BackupLog& log) {
    const auto date = [](const QString& text) { return Dates::format(Dates::parse(text), "yyyy/mm/dd"); };
    fraKoji->setTitle(log.heading.isEmpty() ? "工事情報" : log.heading);
    // Captions missing from the log fall back to those of a construction job. The time is shown
    // only beside a size, so the empty log leaves that row blank.
    const std::pair<QString, QString> rows[] = {
        {log.nameCaption.isEmpty() ? "工事名称 :" : log.nameCaption, log.name},
        {log.placeCaption.isEmpty() ? "河川路線名 :" : log.placeCaption, log.place},
        {log.beginCaption.isEmpty() ? "工期開始日 :" : log.beginCaption, date(log.begin)},
        {log.endCaption.isEmpty() ? "工期終了日 :" : log.endCaption, date(log.end)},
        {"バックアップ日時:", log.size.isEmpty() ? QString() : log.when()},
        {"全ファイル容量:", log.size}};
    for (int row = 0; row < 6; ++row) {
        m_captions[row]->setText(rows[row].first);
        m_texts[row]->setText(rows[row].second);
    }
}

QString frmRestoreData::summary() const {
    return "復元するバックアップデータ : \n" + txtSelectData->text() + "\n\n" + m_captions[0]->text() + u' ' +
           m_texts[0]->text() + u'\n' + m_captions[1]->text() + u' ' + m_texts[1]->text() +
           "\n\n復元先 : \n" + mdlDataPath::GetDataPath();
}

bool frmRestoreData::leaveConfirm() {
    // Needs a loaded backup, which the disabled Next button on the selection page ensures. An
    // empty result means that no job has to make way, so there is nothing to ask.
    const QString old = m_restore->oldJob();
    if (old.isEmpty()) return true;
    try {
        // The old job is about to be moved away, so its database is checked before the user is
        // asked. A Failure from either call is shown and keeps the wizard on this page.
        if (const QString database = BringBackJob(old); !database.isEmpty()) JobParts::requireFree(database);
    } catch (const Failure& failure) {
        Messages::warn(this, failure.description());
        return false;
    }
    return Messages::ask(this,
                         "現在のデータの保存先に、復元するデータと同名の工事データが見つかりました。\n"
                         "見つかった工事データはゴミ箱に移動して、復元するデータと差し替えます。\n\n"
                         "データの復元を実行してもよろしいですか？",
                         windowTitle(), QMessageBox::No, QMessageBox::Warning);
}

// --- the work --------------------------------------------------------------------------------------------

WizardFrame::Outcome frmRestoreData::run() {
    DiscWindows prompts(*this);
    const JobRestore::Result result = m_restore->run(prompts, *this);
    m_restoredFolder = result.folder;
    const QString missing = result.missing.join(u'\n');
    // Tested before cancelling, so a job that did come back is reported as restored even if the
    // user pressed cancel late.
    if (result.isRestored) {
        const QString outcome = missing.isEmpty()
                                    ? "データの復元処理は正常に終了しました。"
                                    : "データを復元しましたが、次のファイルはバックアップデータから"
                                      "読み取れませんでした。\n\n" +
                                          missing;
        // Unreadable files make the outcome false although the job is restored. Notes are added
        // below the message, a blank line apart, and don't change the outcome.
        return {missing.isEmpty(), (QStringList{outcome} + result.notes).join("\n\n")};
    }
    if (isCancelled()) return {false, "データの復元処理がキャンセルされました。"};
    return {false, "データの復元処理中にエラーが発生しました。\n"
                   "次のファイルをバックアップデータから読み取れないため、復元しませんでした。"
                   "現在の工事データは変更していません。\n\n" +
                       missing};
}
