/*
 * Leads the user through choosing two jobs, the way to join them and the folders to use, then runs
 * the merge and reports on it. The choices stay in the controls of the pages; chosenJobs turns
 * them into the sources for JobMerge, both for the summary and for the work itself. The folder
 * dialog m_folders is null until the user opens it, and it is thrown away when the method changes,
 * so a null there means that no folders were picked. After exec, the path of the merged job and
 * the wish to open it are what the caller reads.
 */
#include "frmComposite.h"

#include "Failure.h"
#include "Icons.h"
#include "JobFolderBox.h"
#include "PointerHourglass.h"
#include "SelectJobPage.h"
#include "basErrTrap.h"
#include "frmSelectFolder.h"
#include "mdlLX6App.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

#include <utility>

static const QString caption = "工事データ合成ウィザード";

// The place of a text is the id of its button, so the order must match IntoFirst, IntoSecond and
// IntoNew. The summary picks its line by the same id.
static const QStringList methods{"工事データ 1 に工事データ 2 を結合する",
                                 "工事データ 2 に工事データ 1 を結合する",
                                 "結合したデータを別データとして保存する"};
// Here too the place is the button's id: the first two must match PreferFirst and PreferSecond.
static const QStringList folderChoices{"同名のフォルダがある場合には工事 1 のフォルダを優先する",
                                       "同名のフォルダがある場合には工事 2 のフォルダを優先する",
                                       "合成に使用する撮影工種区分フォルダを選択する"};
static const QStringList jobNames{"工事 1", "工事 2"};

frmComposite::frmComposite(QWidget* owner)
    : WizardFrame(caption, owner),
      optUnion(new QButtonGroup(this)),
      m_newJob(new QWidget),
      m_folder(new JobFolderBox),
      optKojiInfo(new QButtonGroup(this)),
      optFolder(new QButtonGroup(this)),
      cmdSelectFolder(new QPushButton("使用するフォルダを選択(&S)...")),
      chkOpenFile(new QCheckBox("合成したファイルを開く(&O)")) {
    setObjectName("frmComposite");
    addIntroduction();
    addJobPage(0);
    addJobPage(1);
    // The key is compared in updateUnion and must stay the same there. On leaving, the folder of
    // the new job is checked only when the method needs one; the other two methods pass at once.
    addPage({.key = "union",
             .title = "データの結合方法の選択",
             .subtitle = "工事 1 、工事 2 のどちら側にデータを結合させるのか選択してください。",
             .content = unionPage(),
             .entered = [this] { updateUnion(); },
             .leaving = [this] { return optUnion->checkedId() != IntoNew || m_folder->check(0); }});
    addPage({.key = "folders",
             .title = "撮影工種区分フォルダの選択",
             .subtitle = "撮影工種区分フォルダが重複した場合の処理を選択してください。",
             .content = folderPage(),
             .entered = [this] { enterFolders(); }});
    addConfirmPage(
        {.key = "confirm", .title = "工事データの合成開始", .subtitle = "次の設定で工事データを合成します。"},
        [this] { return summary(); });
    addWorkPages();
    setPicture(Icons::get("job"));
    setQuestions(caption + "は完了していません。\n合成を中断しますか?",
                 caption + "は完了していません。\n合成を中断しますか?");
}

// --- pages -----------------------------------------------------------------------------------------------

void frmComposite::addIntroduction() {
    auto* hint = new QGroupBox("ヒント");
    (new QVBoxLayout(hint))
        ->addWidget(paragraph(
            "データの合成を行うには、元となるデータが Lumidex 8.0 で作成されている必要があります。\n\n"
            "以前のバージョンのデータを合成したい場合は、そのデータを工事一覧から選択して、ファイルの変換を"
            "先に行ってください。"));
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph("このウィザードを使うと、別々の人が作成した工事データをひとつのデータに"
                                "まとめることができます。"));
    layout->addWidget(hint);
    layout->addStretch();
    layout->addWidget(paragraph(toGoOn));
    addPage({.key = "introduction", .title = caption + "の開始", .content = page, .look = Outer});
}

void frmComposite::addJobPage(int number) {
    const QString key = QString("job%1").arg(number + 1);
    const QString product = mdlLX6App::GetAppTitle();
    // The %1 in the file caption stays open here. That is why the number is appended with a plus:
    // arg() would put it into that place.
    auto* page = new SelectJobPage(
        {}, {.hint = QString("データの合成に利用する 2 つの %1 データを選択します。合成に利用する工事の"
                             " %2 つ目を選択してください。")
                         .arg(product)
                         .arg(number + 1),
             .rows = {JobSummaryPane::Route, JobSummaryPane::Name, JobSummaryPane::Place,
                      JobSummaryPane::Begin, JobSummaryPane::End},
             .fileCaption = QString("%1データ ") + QString::number(number + 1) + u':'});
    // Throws the reason for which a job can't be merged. JobMerge::faultOf throws by itself when
    // the file can't be read, so the page meets both cases in the same way.
    page->look = [](const QString& file) {
        if (const QString fault = JobMerge::faultOf(file); !fault.isEmpty())
            throw Failure(Failure::InvalidCall, fault);
        return QString();
    };
    // The Next button serves whichever page is shown, so a change on this page may touch it only
    // while this page is the current one.
    connect(page, &SelectJobPage::jobChanged, this, [=, this] {
        if (currentPage() == key) setNextEnabled(!page->file().isEmpty());
    });
    m_jobs[number] = page;
    addPage({.key = key,
             .title = QString("合成する工事データの選択 - %1 つ目").arg(number + 1),
             .subtitle = QString("どの %1 データを合成するのか選んでください。").arg(product),
             .content = page,
             .entered = [=] { page->load(); }});
}

// Numbered from 1, below one another.
static void addOptions(QButtonGroup* group, const char* name, const QStringList& texts, QVBoxLayout* layout) {
    for (const QString& text : texts) {
        // Ids count from 0, the labels from 1: the third text gets id 2 and the label "&3: ...",
        // which Alt+3 selects.
        const int id = int(group->buttons().size());
        auto* button = new QRadioButton(QString("&%1: %2").arg(id + 1).arg(text));
        button->setObjectName(QString("%1%2").arg(name).arg(id));
        group->addButton(button, id);
        layout->addWidget(button);
    }
}

QWidget* frmComposite::unionPage() {
    auto* info = new QHBoxLayout;
    auto* lblInfo = new QLabel("作成したデータに使用する工事情報(&K):");
    info->addWidget(lblInfo);
    for (const QString& job : jobNames) {
        const int id = int(optKojiInfo->buttons().size());
        auto* button = new QRadioButton(job);
        button->setObjectName(QString("optKojiInfo%1").arg(id));
        // The label's shortcut leads to the first of the buttons.
        if (id == 0) lblInfo->setBuddy(button);
        optKojiInfo->addButton(button, id);
        info->addWidget(button);
    }
    info->addStretch();
    auto* below = new QVBoxLayout(m_newJob);
    below->setContentsMargins(24, 0, 0, 0);
    below->addWidget(m_folder);
    below->addLayout(info);

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph(
        "工事 1 、工事 2 のどちら側にデータを結合させるのか、それとも結合させたデータを別データとして保存する"
        "のかを選択します。別データとして保存する場合は、そのフォルダ名とデータの作成場所を選択する必要が"
        "あります。"));
    addOptions(optUnion, "optUnion", methods, layout);
    layout->addWidget(m_newJob);
    layout->addStretch();
    for (QButtonGroup* group : {optUnion, optKojiInfo})
        connect(group, &QButtonGroup::idClicked, this, &frmComposite::updateUnion);
    connect(m_folder, &JobFolderBox::changed, this, &frmComposite::updateUnion);
    // The ticks were meant for the way in which the jobs were to come together.
    connect(optUnion, &QButtonGroup::idToggled, this, [this] { delete std::exchange(m_folders, nullptr); });
    return page;
}

void frmComposite::updateUnion() {
    // checkedId() is -1 until the user has chosen, so Next stays off at first. A new job also
    // needs a folder name and the job whose record it takes.
    const int method = optUnion->checkedId();
    m_newJob->setEnabled(method == IntoNew);
    // The controls above are brought up to date in any case, but Next belongs to the page that is
    // shown.
    if (currentPage() != u"union") return;
    setNextEnabled(method >= 0 &&
                   (method != IntoNew || (!m_folder->name().isEmpty() && optKojiInfo->checkedId() >= 0)));
}

QWidget* frmComposite::folderPage() {
    cmdSelectFolder->setObjectName("cmdSelectFolder");
    // A push button in a dialog is otherwise autoDefault, and Enter could open the folder dialog
    // instead of going on.
    cmdSelectFolder->setAutoDefault(false);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph("合成に使用した工事データで、撮影工種区分フォルダが重複していた場合の処理を"
                                "選択します。使用するフォルダを個別に選択する場合には 3 番を選択します。"));
    addOptions(optFolder, "optFolder", folderChoices, layout);
    layout->addWidget(cmdSelectFolder, 0, Qt::AlignRight);
    layout->addStretch();
    // Each of the three choices is enough to go on; the folder dialog needn't be opened, even for
    // the third.
    connect(optFolder, &QButtonGroup::idClicked, this, [this] { setNextEnabled(true); });
    connect(cmdSelectFolder, &QPushButton::clicked, this, &frmComposite::chooseFolders);
    return page;
}

// The job that receives the other keeps all its folders.
void frmComposite::enterFolders() {
    const int method = optUnion->checkedId();
    // Pairs each preference with the method that rules it out. When job 1 goes into job 2, job 2
    // keeps its folders, so preferring those of job 1 can't be chosen; the other pair is the
    // mirror image.
    for (const auto& [choice, against] :
         {std::pair(PreferFirst, IntoSecond), std::pair(PreferSecond, IntoFirst)}) {
        QAbstractButton* button = optFolder->button(choice);
        button->setEnabled(method != against);
        if (button->isEnabled() || !button->isChecked()) continue;
        // An exclusive group doesn't let its checked button be unchecked, so the rule is lifted
        // for a moment. Afterwards nothing is checked, and Next stays off until the user chooses
        // again.
        optFolder->setExclusive(false);
        button->setChecked(false);
        optFolder->setExclusive(true);
    }
    setNextEnabled(optFolder->checkedId() >= 0);
}

// The folders of the job that receives the other stay in any case.
void frmComposite::prepareFolders() {
    // Needs m_folders, which both callers see to. The last argument is true for a job that is
    // preferred or receives the other: with IntoNew and PreferSecond only for job 2, with
    // IntoFirst and the third choice only for job 1.
    const int choice = optFolder->checkedId(), method = optUnion->checkedId();
    for (const int job : {0, 1})
        m_folders->setJob(job, m_jobs[job]->file(),
                          choice == (job == 0 ? PreferFirst : PreferSecond) ||
                              method == (job == 0 ? IntoFirst : IntoSecond));
}

void frmComposite::chooseFolders() {
    // Made at the first use and kept, so that the ticks are still there when the user opens it
    // again. A change of the method deletes it.
    if (!m_folders) m_folders = new frmSelectFolder(this);
    // The dialog opens only when both jobs could be prepared; otherwise the error is reported and
    // the page stays as it was.
    if (basErrTrap::reported([this] { prepareFolders(); })) m_folders->exec();
}

std::array<JobMerge::Source, 2> frmComposite::chosenJobs() {
    // Prepared again because the user may have gone back and changed a job or the preference since
    // the dialog was open. Without a dialog the folders stay unset, which JobMerge takes as all of
    // them.
    if (m_folders) prepareFolders();
    std::array<JobMerge::Source, 2> jobs;
    for (const int job : {0, 1}) {
        jobs[job].file = m_jobs[job]->file();
        if (m_folders) jobs[job].folders = m_folders->folders(job);
    }
    return jobs;
}

// What people would miss in the job that they get.
QStringList frmComposite::notes() {
    // One job gives its photos alone.
    const int method = optUnion->checkedId();
    // For a new job the giver is the one whose record isn't used: with job 1 chosen for the record
    // (id 0), it is 1 - 0 = 1, job 2. Otherwise it is the job that goes into the other.
    const int giver = method == IntoNew ? 1 - optKojiInfo->checkedId() : method == IntoFirst ? 1 : 0;
    const std::array<JobMerge::Source, 2> jobs = chosenJobs();
    QStringList notes;
    // Asks how many of the giver's pictures the receiver has, not the other way round, since the
    // giver's photos are the ones added.
    if (const int shared = JobMerge::sharedPhotos(jobs[1 - giver], jobs[giver]))
        notes << QString(
                     "%1 の写真のうち %2 枚は、%3 にもあります。合成すると、同じ写真が 2 枚ずつになります。")
                     .arg(jobNames[giver])
                     .arg(shared)
                     .arg(jobNames[1 - giver]);
    QStringList left;
    for (const QString& thing : JobMerge::leftBehind(jobs[giver].file))
        left << QString("%1 の%2").arg(jobNames[giver], thing);
    // Without the folder dialog nothing was left out, so there is nothing to list.
    for (const int job : {0, 1})
        for (const QString& folder : m_folders ? m_folders->leftOut(job) : QStringList())
            left << QString("%1 のフォルダ %2").arg(jobNames[job], folder);
    // Only the receiving job brings its albums along, so only they can lose photos. Those of the
    // giver are already listed as left behind.
    for (const QString& thing : JobMerge::lostInAlbums(jobs[1 - giver]))
        left << QString("%1 の%2").arg(jobNames[1 - giver], thing);
    if (left.isEmpty()) return notes;
    // The empty line parts the note on doubled photos from the list; it isn't needed when the list
    // stands alone.
    if (!notes.isEmpty()) notes << QString();
    notes << "合成したデータに含まれないもの:" << left;
    return notes;
}

QString frmComposite::summary() {
    // The ids are used as indexes below, which needs a checked button in each group. updateUnion
    // and enterFolders keep Next off until there is one.
    const int method = optUnion->checkedId();
    QStringList lines;
    // Stays until the method returns: the notes read both databases and compare picture files,
    // which can take a while.
    const PointerHourglass hourglass;
    attempt([&] { lines = notes(); }); // what can't be read is told when the work begins
    if (!lines.isEmpty()) lines << "";
    lines << QStringList{"工事データ1:", m_jobs[0]->file(), "", "工事データ2:", m_jobs[1]->file(), "",
                         "合成方法:",    methods[method]};
    if (method == IntoNew)
        lines << ""
              << "作成場所:" << m_folder->folder() << ""
              << "使用する工事情報:" + jobNames[optKojiInfo->checkedId()];
    lines << ""
          << "重複するフォルダで優先する写真:" << folderChoices[optFolder->checkedId()];
    return lines.join(u'\n') + u'\n';
}

// --- the work --------------------------------------------------------------------------------------------

void frmComposite::addWorkPages() {
    addRunPage({.key = "progress",
                .title = "工事データの合成",
                .subtitle = "指定された設定で工事データを合成します。"},
               "工事データを合成しています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return run(); });
    chkOpenFile->setObjectName("chkOpenFile");
    chkOpenFile->setChecked(true);
    auto* end = new QWidget;
    auto* layout = new QVBoxLayout(end);
    layout->setContentsMargins({});
    layout->addWidget(chkOpenFile);
    layout->addWidget(new QLabel("ウィザードを閉じるには、[完了] をクリックしてください。"));
    // The box stays ticked after a failed run, so its tick alone says too little. It must also be
    // enabled, which run() sees to only after a merge.
    addFinishPage({.key = "finish", .title = caption + "を終了しました", .content = end},
                  [this] { m_open = chkOpenFile->isEnabled() && chkOpenFile->isChecked(); });
}

QStringList frmComposite::merge() {
    const std::array<JobMerge::Source, 2> jobs = chosenJobs();
    const int method = optUnion->checkedId();
    // makeJob sets m_merged itself, once the new job is finished. The wizard passes itself as the
    // progress, so its Cancel button reaches the copying.
    if (method == IntoNew)
        return JobMerge::makeJob({m_folder->folder(), optKojiInfo->checkedId()}, jobs, *this, m_merged);
    // With IntoSecond the target is 1 and jobs[0] gives its photos. m_merged is set only after
    // addTo has returned, so a failure leaves it as it was.
    const int target = method == IntoFirst ? 0 : 1;
    const QStringList missing = JobMerge::addTo(jobs[target].file, jobs[1 - target], *this);
    m_merged = jobs[target].file;
    return missing;
}

WizardFrame::Outcome frmComposite::run() {
    // Switched off before the work and on again only after success, so the last page offers to
    // open a job only when there is a merged one.
    chkOpenFile->setEnabled(false);
    QStringList missing;
    try {
        missing = merge();
    } catch (const Failure& failure) {
        // Holds for both ways: addTo commits its changes last, and makeJob writes only to a new
        // job and reads the two others.
        const QString unchanged = "どちらの工事データも変更されていません。";
        // A cancel arrives as a Failure as well and is told apart by its number, so that it isn't
        // shown as an error.
        if (failure.number() == Failure::DialogCancelled)
            return {false, "工事データの合成を中断しました。" + unchanged};
        return {false, "工事データを合成できませんでした。" + unchanged + "\n\n" + failure.description()};
    }
    chkOpenFile->setEnabled(true);
    // Files that couldn't be copied make the first value false, as a failure does, and are listed
    // in the text. The merge itself stands all the same, and the job can be opened.
    return {missing.isEmpty(), "データ合成が終わりました。\n\n" + missing.join(u'\n')};
}
