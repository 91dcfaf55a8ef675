/*
 * Leads the user from the choice of a job over folder and division to the finished delivery.
 * Choosing a job fills m_job through the look callback, and the later steps take sizes, standards
 * and texts from it. Much of the work is done on leaving a page: the folder is prepared, and the
 * job is checked before the confirmation page lists what was found. Then run() copies the choices
 * into a CreateUnit, with the dialog itself as its progress display, and turns the log into the
 * closing text.
 */
#include "frmExportXML.h"

#include "CreateUnit.h"
#include "DiscWindows.h"
#include "DivisionBox.h"
#include "DivisionPage.h"
#include "DocumentTable.h"
#include "ErrLogs.h"
#include "FindingSummary.h"
#include "Icons.h"
#include "Messages.h"
#include "SaveToPage.h"
#include "SelectJobPage.h"
#include "Standards.h"
#include "XMLCheck.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "mdlLX6App.h"

#include <QCheckBox>
#include <QLabel>
#include <QVBoxLayout>

static const QString caption = "提出データ作成ウィザード";

frmExportXML::frmExportXML(const QString& currentFile, QWidget* owner)
    : WizardFrame(caption, owner),
      m_data(new SelectJobPage(
          currentFile,
          {.hint = QString("提出する %1 データを選んでください。作成するデータが編集中でない場合は、"
                           "[選択] をクリックしてデータを選んでください。")
                       .arg(mdlLX6App::GetAppTitleNoVer()),
           .other = "提出するデータを選択する(&U)"})),
      m_saveTo(new SaveToPage),
      m_division(new DivisionPage),
      chkOpen(new QCheckBox("ウィザードを閉じた後に提出データの作成先を開く(&O)")) {
    setObjectName("frmExportXML");
    chkOpen->setObjectName("chkOpen");
    chkOpen->setChecked(basRegCtrlEx::GetAppSettingLong("Common", "ExportFolderOpen", 1) != 0);
    addPages();
    setPicture(Icons::get("export"));
    setQuestions(caption + "は完了していません。\n作成を中止しますか？",
                 caption + "は完了していません。中断した場合は作成をやり直す必要があります。\n\n"
                           "提出データのコピーを中断しますか?");

    // Runs when the page looks at a job. The result of an earlier check no longer counts then, so
    // m_isChecked is reset first. A job that can't be read leaves m_job empty and gives an empty
    // text.
    m_data->look = [this](const QString& file) {
        m_isChecked = false;
        m_job = ExportJob::read(file);
        return m_job ? m_job->leftOut.join(u'\n') : QString();
    };
    // The button serves whichever page is shown, so a change reported while another page is open
    // must not switch it.
    connect(m_data, &SelectJobPage::jobChanged, this, [this] {
        if (currentPage() == u"selectdata") setNextEnabled(!m_data->file().isEmpty());
    });
    connect(m_saveTo, &SaveToPage::folderChanged, this, [this] {
        if (currentPage() == u"saveto") setNextEnabled(!m_saveTo->folder().isEmpty());
    });
    connect(m_saveTo, &SaveToPage::viewerChosen, this, &frmExportXML::showNeeded);
    connect(m_division, &DivisionPage::reserveChanged, this, &frmExportXML::showNeeded);
}

void frmExportXML::addPages() {
    addPage(
        {.key = "introduction",
         .title = "提出データ作成ウィザードの開始",
         .content = paragraph("このウィザードでは、工事の情報と写真から、発注機関に提出する電子納品データを"
                              "作成します。\n\n" +
                              toGoOn),
         .look = Outer});
    addPage({.key = "selectdata",
             .title = "提出するデータの選択",
             .subtitle =
                 QString("どの %1 データを提出するのか選んでください。").arg(mdlLX6App::GetAppTitleNoVer()),
             .content = m_data,
             .entered = [this] { m_data->load(); },
             .leaving = [this] { return leaveSelectData(); }});
    addPage({.key = "saveto",
             .title = "提出データの保存先の選択",
             .subtitle = "提出データの保存先に、空のフォルダを選んでください。",
             .content = m_saveTo,
             .entered = [this] { m_saveTo->propose(); },
             .leaving = [this] { return leaveSaveTo(); }});
    addPage({.key = "division",
             .title = "提出するデータの分割保存",
             .subtitle = "データが 1 枚のメディアに入らないときは、分割して保存できます。",
             .content = m_division,
             .leaving = [this] {
                 // Goes on whatever was found: the faults appear on the confirmation page, and the
                 // user decides.
                 lookForFaults();
                 return true;
             }});

    addConfirmPage({.key = "confirm",
                    .title = "提出データの作成開始",
                    .subtitle = "次の設定で提出データを作成します。",
                    .leaving = [this] { return leaveConfirm(); }},
                   [this] { return summary(); });
    addRunPage({.key = "progress",
                .title = "提出データの作成",
                .subtitle = "指定された設定で提出データを作成します。"},
               "提出データを作成しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });

    auto* end = new QWidget;
    auto* layout = new QVBoxLayout(end);
    layout->setContentsMargins({});
    layout->addWidget(chkOpen);
    layout->addWidget(new QLabel("ウィザードを閉じるには、[完了] をクリックしてください。"));
    addFinishPage({.key = "finish", .title = "提出データ作成ウィザードを終了しました", .content = end},
                  [this] { finished(); });
}

// Needs m_job to be set. The size is taken here for all later sums, so it has to be stored before
// showNeeded().
bool frmExportXML::leaveSelectData() {
    const ExportJob& job = *m_job;
    m_size = job.size();
    m_saveTo->offer(job);
    showNeeded();
    return true;
}

qint64 frmExportXML::sizeWithViewer() const {
    return m_size + (m_saveTo->exportViewer() ? MediaViewer().size() : 0);
}

void frmExportXML::showNeeded() {
    const QString size = "約 " + basFileIO::FormatFileSize(sizeWithViewer() + m_division->reserve());
    m_saveTo->showNeeded(size);
    m_division->showNeeded(size);
}

bool frmExportXML::leaveSaveTo() {
    m_saveTo->finishInput();
    const QString folder = m_saveTo->folder();
    const Drive drive;
    const bool holdsFolders = drive.holdsFolders(folder);
    // Only drives that can hold the media side by side are measured here; on a removable one the
    // export looks at the discs as they go in. A tenth is added: 500 MB of data and viewer ask for
    // 550 MB. The reserve isn't counted.
    if (holdsFolders && double(drive.freeSpace(folder)) < 1.1 * double(sizeWithViewer())) {
        Messages::show(this, {"提出データを作成するために、十分な空き領域が保存先のドライブに存在しません。\n"
                              "保存先のドライブを変更するか、不要なファイルを移動・削除して十分な空き容量を"
                              "確保してください。",
                              caption, QMessageBox::Critical});
        return false;
    }
    if (!m_folder.prepare(folder, this)) return false;
    m_division->offer(holdsFolders, m_job->codes.Photo == 12 && !m_saveTo->exportViewer());
    return true;
}

// What the orderer would find, before anything is written.
void frmExportXML::lookForFaults() {
    // A completed check holds until a job is looked at again, so paging back and forth doesn't
    // repeat it. After an obstacle m_isChecked stays false, and the next leaving tries once more.
    if (m_isChecked) return;
    m_faults = m_job->leftOut;
    XMLCheck check;
    const QString obstacle = check.run(m_job->file, this);
    m_isChecked = obstacle.isEmpty();
    m_faults << (m_isChecked ? summaryOf(*check.ErrorLogs(), m_job->record.IsEngagement)
                             : obstacle.split(u'\n'));
    if (m_faults.isEmpty()) return;
    // The marks are set before heading and closing hint are added, so those two stay without one.
    for (QString& fault : m_faults)
        fault.prepend("・");
    m_faults.prepend("提出する前に、次の点を確認してください。");
    m_faults << "（[ツール] メニューの [提出データチェック] "
                "の一覧から、それぞれの箇所を開いて直すことができます。"
                "直したあとは、提出データを作成し直してください。）";
}

QString frmExportXML::summary() const {
    const JobSummary& job = m_job->record;
    QStringList lines = m_faults;
    if (!lines.isEmpty()) lines << "";
    lines << QStringList{"工事名称 : " + job.Name, "工事箇所 : " + job.Place,
                         "適用基準 : " + Standards::titleOf(m_job->codes), "保存先 : " + m_saveTo->folder()};
    if (m_division->division().isDivided())
        lines << "データ分割: する"
              << "データ分割方式: " + m_division->division().kindName();
    else
        lines << "データ分割: しない";
    return lines.join(u'\n');
}

bool frmExportXML::leaveConfirm() {
    const QString folder = m_saveTo->folder();
    // The folder was prepared when its page was left, but it may have changed while the user read
    // on. A refusal also keeps the options below from being stored.
    if (!m_folder.prepare(folder, this)) return false;
    const bool isDrive = basFileIO::IsRootPath(folder); // nothing can be made beside it
    // For /home/data/out this stores /home/data; the root of a drive is stored as it is.
    basRegCtrlEx::SaveAppSetting("Common", "RecentExport",
                                 isDrive ? folder : basFileIO::GetParentPath(folder));
    m_saveTo->saveOptions();
    m_division->saveReserve();
    return true;
}

WizardFrame::Outcome frmExportXML::run() {
    CreateUnit unit;
    unit.DatabaseFile = m_job->file;
    unit.SaveFolder = m_saveTo->folder();
    unit.UserDivide = m_division->division().isDivided();
    // Undivided, the unit keeps its own defaults, among them a viewer reserve of 0 bytes.
    if (unit.UserDivide) {
        unit.DiskSize = m_division->division().diskSize();
        unit.SectorSize = m_division->division().sectorSize();
        unit.ViewerNeedValue = m_division->reserve();
    }
    unit.ExportPhoto04DTD = m_saveTo->exportPhoto04DTD();
    unit.ExportStyleSheet = m_saveTo->exportStyleSheet();
    if (m_saveTo->exportViewer()) unit.ExportViewer.emplace();
    unit.MediaInfo = m_saveTo->mediaInfo();
    unit.AppendPicTitle = m_saveTo->appendPicTitle();
    unit.CreateAllFolder = m_saveTo->createAllFolder();

    DiscWindows prompts(*this);
    const bool isMade = unit.Export(*this, prompts);
    const QString unfinished =
        QString("\n'%1' のデータは未完成です。提出には使用しないでください。").arg(unit.SaveFolder);
    // Both are asked, because a cancel that came too late to stop the export leaves complete media
    // behind.
    if (isCancelled() && !isMade)
        return {false, "ユーザーにより提出データの作成が中断されました。\n" + unfinished};
    QStringList lines;
    bool isWhole = isMade;
    for (const auto& finding : unit.ErrorLogs()) {
        lines << finding->ErrMessage;
        // A single finding of another type than Notice takes the message of success away, even if
        // Export() returned true.
        isWhole &= finding->ErrType == ElementRule::Notice;
    }
    const QString faults = m_faults.isEmpty() ? QString() : "\n\n" + m_faults.join(u'\n');
    if (isWhole) {
        lines.prepend("提出データの作成は正常に終了しました。" + QString(lines.isEmpty() ? "" : "\n"));
        return {true, lines.join(u'\n') + faults, !faults.isEmpty()};
    }

    lines.prepend("提出データの作成中にエラーが発生しました。\n");
    // If the media were made, only what the log names is lacking, and the faults of the job are
    // worth repeating. Otherwise the text warns against handing the data in.
    lines << (isMade ? "\n上記のほかは、すべて作成しました。" + faults : unfinished);
    return {false, lines.join(u'\n')};
}

// The constructor reads this setting back for the next delivery and takes a missing one as 1, so
// the box starts out ticked.
void frmExportXML::finished() {
    basRegCtrlEx::SaveAppSetting("Common", "ExportFolderOpen", chkOpen->isChecked() ? 1 : 0);
    if (chkOpen->isChecked()) basShell::ShellOpen(m_saveTo->folder(), this, true);
}
