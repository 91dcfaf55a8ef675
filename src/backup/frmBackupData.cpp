/*
 * Leads the user from the choice of a job through content, target folder and division to the
 * copying itself. The pages are bound to lambdas: leaving the content page fixes m_files, and the
 * space check, the log and the size check in run() all work from that list. The target is checked
 * when its page is left and again at confirmation, when the division is known. BackupSet does the
 * writing and gets this wizard as its progress, so cancelling goes through the wizard. Faults come
 * back as text in the outcome of run().
 */
#include "frmBackupData.h"

#include "Database.h"
#include "DivisionBox.h"
#include "Drive.h"
#include "Failure.h"
#include "HintBox.h"
#include "Icons.h"
#include "JobId.h"
#include "Messages.h"
#include "SaveFolder.h"
#include "SaveFolderBox.h"
#include "SelectJobPage.h"
#include "Soundness.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QCheckBox>
#include <QDate>
#include <QFileInfo>
#include <QRadioButton>
#include <QVBoxLayout>

#include <algorithm>

static constexpr MediaKind kinds[] = {
    {u"CD-R (650MB) 形式", 640, 2048},   {u"CD-R (700MB) 形式", 685, 2048},
    {u"DVD-R (4.7GB) 形式", 4650, 2048}, {u"DVD-R (9.4GB) 形式", 9300, 2048},
    {u"MO (1.3GB) 形式", 1280, 2048},    {u"MO (640MB) 形式", 620, 2048},
    {u"MO (540MB) 形式", 520, 512},      {u"MO (230MB) 形式", 220, 512},
    {u"MO (128MB) 形式", 120, 512},
};

// run() stores the folder under this key once the copy is complete. frmRestoreData reads the same
// key to offer the latest backup, so the two spellings must agree.
static const QString lastFolder = "BackupFolderKoji";
static const QString dataHint = "Lumidexで使用しているファイルをすべてバックアップします。\n"
                                "これまでの作業内容のすべてがバックアップされます。";
static const QString folderHint =
    "Lumidexデータが保存されているフォルダの内容をすべてバックアップします。\n"
    "もし、お客様がLumidexでは使用しないデータを、このフォルダ内に保存している場合は、一緒にバックアップする"
    "ことができます。Lumidexのみでこのフォルダを使用している場合は、このバックアップは必要ありません。";
static const QString cacheHint =
    "Lumidexで写真を高速に表示するためのファイルも保存する場合は、チェックをつけます。\n"
    "このファイルは写真を表示するときに自動で作成されるので、必ずしもバックアップする必要はありませんが、"
    "もし今回作成するバックアップデータを復元することになった場合は、初回利用時の写真の表示が遅くなります。";

frmBackupData::frmBackupData(const QString& currentFile, bool canChoose, QWidget* owner)
    : BackupWizard("データのバックアップ", "作成",
                   "まだバックアップ処理は完了していません。 \nバックアップ処理を中止しますか？", owner),
      m_job(new SelectJobPage(
          currentFile,
          {.hint =
               QString("バックアップデータを作成する %1 データを選んでください。作成するデータが編集中でない"
                       "場合は、[選択] をクリックしてデータを選んでください。")
                   .arg(mdlLX6App::GetAppTitle()),
           .other = "バックアップするデータを選択する(&U)",
           .rows = {JobSummaryPane::Name, JobSummaryPane::Route, JobSummaryPane::Begin,
                    JobSummaryPane::End}})),
      optData(new QRadioButton("Lumidexデータをバックアップする(&O)")),
      optFolder(new QRadioButton("Lumidexデータの保存されているフォルダの内容をすべてバックアップする(&A)")),
      chkCache(new QCheckBox("システム使用時に高速に写真を表示するためのキャッシュファイルもコピーする(&C)")),
      m_saveTo(new SaveFolderBox),
      m_division(new DivisionBox(kinds)) {
    setObjectName("frmBackupData");
    addPages();
    setPicture(Icons::get("disc"));
    // The signal counts only while the selection page is shown; otherwise a job loaded elsewhere
    // would switch the Next button of another page. The handler for the target folder below keeps
    // to the same rule.
    connect(m_job, &SelectJobPage::jobChanged, this, [this] {
        if (currentPage() == u"selectdata1") setNextEnabled(hasJob());
    });
    connect(m_saveTo, &SaveFolderBox::changed, this, [this] {
        if (currentPage() == u"saveto") setNextEnabled(!m_saveTo->folder().isEmpty());
    });
    // Without a choice the wizard opens at selectdata2, and the entered handler of selectdata1,
    // which otherwise loads the job, is passed over. So the job is loaded here, before
    // leaveContent() needs its file.
    if (canChoose) return;
    m_job->load();
    setFirstPage("selectdata2");
    goTo("selectdata2");
}

bool frmBackupData::hasJob() const {
    return !m_job->file().isEmpty();
}

// --- pages -----------------------------------------------------------------------------------------------

void frmBackupData::addPages() {
    addIntroduction("データのバックアップウィザードの開始",
                    "このウィザードを使うと、Lumidexデータのバックアップを作成することができます。\n"
                    "「データの復元」の機能からバックアップに取っておいたデータを復元することができます。",
                    {"【Lumidexデータ】\nLumidexで編集した工事情報や写真情報が保存されているデータです。"
                     "システム内で入力されたデータは全てこのファイルに保存されています。",
                     "【画像データ】\nLumidexに取り込まれた写真や参考図の画像ファイルです。"});
    addPage({.key = "selectdata1",
             .title = "バックアップするデータの選択",
             .subtitle = QString("どの %1 データのバックアップを作成するのか選んでください。")
                             .arg(mdlLX6App::GetAppTitle()),
             .content = m_job,
             .entered = [this] { m_job->load(); }});
    addPage({.key = "selectdata2",
             .title = "バックアップ方法の選択",
             .subtitle = "バックアップする内容を選んでください。",
             .content = contentPage(),
             .leaving = [this] { return leaveContent(); }});
    // The order in leaving matters: the question about overwriting comes only after the folder has
    // passed its checks, so nobody is asked about a folder that is then refused.
    addPage({.key = "saveto",
             .title = "バックアップデータの保存先の選択",
             .subtitle = "バックアップするデータをどこへ保存するか選んでください。",
             .content = m_saveTo,
             .entered = [this] { propose(); },
             .leaving = [this] { return leaveSaveTo() && mayReplace(); }});
    addPage({.key = "division",
             .title = "バックアップするデータの分割保存",
             .subtitle = "データが 1 枚のメディアに入らないときは、分割して保存できます。",
             .content = m_division});
    // The folder is checked a second time here because the division has been chosen since, which
    // changes where the files go and how much old data makes room. The question about overwriting
    // isn't repeated.
    addConfirmation(
        "バックアップデータの作成開始", "次の設定でバックアップデータを作成します。",
        [this] { return summary(); }, [this] { return leaveSaveTo(); });
    addRunPage({.key = "progress",
                .title = "バックアップデータの作成",
                .subtitle = "指定された設定でバックアップデータを作成します。"},
               "バックアップデータを作成しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });
    addEnd("バックアップデータ作成ウィザードを終了しました", [this] { return m_saveTo->folder(); });
}

QWidget* frmBackupData::contentPage() {
    optData->setObjectName("optData");
    optFolder->setObjectName("optFolder");
    chkCache->setObjectName("chkCache");
    chkCache->setChecked(true);
    auto* hint = new HintBox;
    hint->explain(optData, dataHint);
    hint->explain(optFolder, folderHint);
    hint->explain(chkCache, cacheHint);
    // Thumbnails are a separate choice only for the data backup, so the box is disabled for the
    // whole folder. Its tick stays as it was and comes back into use when the user returns to
    // optData.
    connect(optData, &QRadioButton::toggled, this, [=, this](bool on) {
        chkCache->setEnabled(on);
        hint->setUsual(on ? dataHint : folderHint);
    });
    // Must come after the connection above: this first toggle is what sets the usual hint.
    optData->setChecked(true);

    auto* page = new QWidget;
    auto* cache = new QHBoxLayout;
    cache->addSpacing(24);
    cache->addWidget(chkCache, 1);
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(optData);
    layout->addLayout(cache);
    layout->addWidget(optFolder);
    layout->addSpacing(12);
    layout->addWidget(hint);
    return page;
}

BackupSet::Content frmBackupData::content() const {
    using BackupSet::Content;
    // The whole folder is tested first, since chkCache can still be ticked while it is disabled.
    return optFolder->isChecked()  ? Content::WholeFolder
           : chkCache->isChecked() ? Content::DataWithThumbnails
                                   : Content::Data;
}

// Builds the file list anew each time the page is left, so a changed choice also changes the space
// shown on the next page. Nothing here can refuse, hence the constant result.
bool frmBackupData::leaveContent() {
    m_files = BackupSet::filesOf(m_job->file(), content());
    m_saveTo->showNeeded("約 " + basFileIO::FormatFileSize(BackupSet::spaceOf(m_files)));
    return true;
}

void frmBackupData::propose() {
    // A folder that is already acceptable is kept, so going back and forth doesn't lose the user's
    // choice. Otherwise a new dated name is proposed, starting from the parent of the last backup
    // folder rather than inside that backup.
    if (!SaveFolder::faultOf(m_saveTo->folder(), "PHOTO").isEmpty()) {
        const QString last = basRegCtrlEx::GetAppSettingText("Options", lastFolder);
        const QString place = SaveFolder::usualPlace(last.isEmpty() ? last : basFileIO::GetParentPath(last));
        const QString name = "バックアップデータ" + QDate::currentDate().toString("yyyyMMdd");
        m_saveTo->setFolder(SaveFolder::freeName(place, name, "-"));
    }
    m_saveTo->takeFocus();
}

bool frmBackupData::leaveSaveTo() {
    const QString folder = m_saveTo->folder();
    const auto refuse = [this](const QString& fault) {
        Messages::warn(this, fault, windowTitle());
        return false;
    };
    if (const QString fault = SaveFolder::faultOf(folder, "PHOTO"); !fault.isEmpty()) return refuse(fault);
    // This is the job's folder, not its database: for C:/Data/Job1/x.db, path() gives C:/Data/Job1
    // and job.fileName() gives Job1. A backup lies under that name in each place, so E:/Save is
    // compared as E:/Save/Job1.
    const QFileInfo job(QFileInfo(m_job->file()).path());
    // Canonical paths see through links and differing spellings of one folder. Where the target
    // has no such folder yet the path is empty, which can't match a job folder that exists.
    for (const QString& place : BackupSet::placesIn(folder))
        if (QFileInfo(place + u'/' + job.fileName()).canonicalFilePath() == job.canonicalFilePath())
            return refuse("バックアップ元とバックアップ先のフォルダが同じになっているため"
                          "バックアップを中断します。");
    // Before the user has chosen the division, all that lies there may make room.
    const bool isPlanned = currentPage() == u"confirm";
    // What is needed is the new size less the old files that give way: 900 MB to write over 600 MB
    // of old files asks for 300 MB free.
    qint64 needed = BackupSet::spaceOf(m_files);
    for (const QString& place : BackupSet::placesIn(folder)) {
        if (const QString fault = whyLogMustStay(place, job.fileName()); !fault.isEmpty())
            return refuse(fault);
        if (!isPlanned) needed -= BackupSet::spaceOfOld(m_files, job.fileName(), place);
    }
    // With the division known, old files count only against the medium that will lie in the same
    // place. The files of the second medium are matched with places[1] and not with the first, so
    // less may be credited than before and a folder accepted earlier can now be refused. Both
    // lists run in step, one place for each medium.
    if (isPlanned) {
        const QList<BackupSet::Files> files = BackupSet::divided(m_files, capacity());
        const QStringList places = BackupSet::placesFor(folder, files.size(), m_division->isDivided());
        for (qsizetype medium = 0; medium < files.size(); ++medium)
            needed -= BackupSet::spaceOfOld(files[medium], job.fileName(), places[medium]);
    }
    const Drive drive;
    if (drive.freeSpace(folder) < needed)
        return refuse("保存先のドライブに十分な空き容量がありません。\n"
                      "保存先を変更するか、不要なファイルを削除してください。");
    // Comes after the refusals above, so a folder turned down for its position, its log or lack of
    // space is never prepared.
    if (!SaveFolder::prepare(folder, this, "PHOTO")) return false;
    // The division page comes next and has to know by then whether this drive can hold folders.
    m_division->offer(drive.holdsFolders(folder));
    return true;
}

// What lies there under the job's name may be the only backup of another job.
bool frmBackupData::mayReplace() {
    const QString name = QFileInfo(QFileInfo(m_job->file()).path()).fileName();
    const QString folder = m_saveTo->folder();
    // Looks for a folder or file with the name of the job's folder. One hit in any place is enough
    // to ask.
    const auto holds = [&](const QString& place) { return QFileInfo::exists(place + u'/' + name); };
    if (std::ranges::none_of(BackupSet::placesIn(folder), holds)) return true;
    return Messages::ask(this,
                         QString("保存先には、'%1' のバックアップデータが既にあります。\n"
                                 "上書きしてもよろしいですか？")
                             .arg(name),
                         windowTitle(), QMessageBox::No, QMessageBox::Warning);
}

QString frmBackupData::summary() const {
    const JobSummary& job = m_job->summary();
    QStringList lines{"工事名称 : " + job.Name, "工事箇所 : " + job.Place, "保存先 : " + m_saveTo->folder(),
                      ""};
    if (optFolder->isChecked()) {
        lines << "Lumidexデータフォルダの内容を全てバックアップする";
    } else {
        lines << "Lumidexデータをバックアップする";
        if (chkCache->isChecked()) lines << "※システムで高速に写真を表示するファイルも含める";
    }
    if (m_division->isDivided())
        lines << "データ分割: する"
              << "データ分割方式: " + m_division->kindName();
    else
        lines << "データ分割: しない";
    return lines.join(u'\n');
}

// --- the work --------------------------------------------------------------------------------------------

BackupLog frmBackupData::log() const {
    const JobSummary& job = m_job->summary();
    // The captions depend on the kind of job and are written into the log, so frmRestoreData can
    // label the values without opening the database.
    const auto caption = [&](JobSummaryPane::Row row) {
        return JobSummaryPane::caption(row, job.IsEngagement);
    };
    BackupLog log;
    log.heading = job.IsEngagement ? "業務情報" : "工事情報";
    log.nameCaption = caption(JobSummaryPane::Name);
    log.name = job.Name;
    log.placeCaption = caption(JobSummaryPane::Route);
    log.place = job.Route;
    log.beginCaption = caption(JobSummaryPane::Begin);
    log.begin = job.BeginDate;
    log.endCaption = caption(JobSummaryPane::End);
    log.end = job.EndDate;
    // The size must not be empty: frmRestoreData shows the time of the backup only when the log
    // has one.
    log.size = "約 " + basFileIO::FormatFileSize(BackupSet::spaceOf(m_files));
    return log;
}

qint64 frmBackupData::capacity() const {
    // Zero stands for an undivided set. The cast comes before the product because a disk size of
    // 4650 gives 4,650,000,000 bytes, more than a 32-bit int holds.
    return m_division->isDivided() ? qint64(m_division->diskSize()) * 1'000'000 : 0;
}

WizardFrame::Outcome frmBackupData::run() {
    const QString fault = "バックアップデータの作成中にエラーが発生しました。\n\n";
    // A file that exceeds the capacity stops the run before anything is copied, and all such files
    // are named together. One of exactly the capacity still passes.
    if (m_division->isDivided()) {
        QStringList tooLarge;
        for (const BackupSet::File& file : std::as_const(m_files))
            if (file.size > capacity())
                tooLarge << QString("ファイル名 '%1'のファイルサイズが分割メディアサイズを超えています。")
                                .arg(QFileInfo(file.name).fileName());
        if (!tooLarge.isEmpty()) return {false, fault + tooLarge.join(u'\n')};
    }
    step(0, "ファイルをコピーしています・・・");
    // Another job may lie in a folder of the same name where the backup comes back.
    attempt([&] { JobId::ensure(Database::open(m_job->file())); });
    BackupSet::Outcome outcome;
    try {
        outcome = BackupSet::write({m_job->file(), content(), m_saveTo->folder(), capacity()}, log(), *this);
    } catch (const Failure& failure) {
        return {false, fault + failure.description()};
    }
    // Cancelling is looked at before the faults, so a user who gave up reads that and not a list
    // of files. Either way the stored folder remains that of the last complete backup.
    const auto& [faults, missing] = outcome;
    if (isCancelled()) return {false, fault + "バックアップ処理がキャンセルされました。"};
    if (!faults.isEmpty()) return {false, fault + faults.join(u'\n')};
    // Saved before the two checks below, since by now the backup exists and can be offered for
    // restoring even if one of them has something to report.
    basRegCtrlEx::SaveAppSetting("Options", lastFolder, m_saveTo->folder());
    // From here on a false outcome doesn't mean that no backup was made. It makes the user read
    // that the copy holds a damaged database or lacks pictures; the damage is reported first, and
    // then missing files go unmentioned.
    if (SoundnessOf(m_job->file()) != Soundness::Sound)
        return {false, "バックアップを作成しましたが、工事のデータベースが壊れています。\n"
                       "[ツール] メニューの [データの最適化/修復] をおこなってから、\n"
                       "もう一度バックアップしてください。"};
    if (missing > 0)
        return {false,
                QString("バックアップを作成しましたが、写真や図のファイル %1 件は工事のフォルダに見つからない"
                        "ため、含まれていません。")
                    .arg(missing)};
    return {true, "バックアップは正常に終了しました。"};
}
