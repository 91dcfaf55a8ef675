/*
 * Shows the start menu: a bar of view buttons at the left, and at the right a stack with task
 * links, job lists, topics and web links. The checked button is the only record of the current
 * view; checking one, by mouse, key or code, leads to showView(), which picks the page, the list
 * and the default button. A task or an opened job ends in choose(), which notes the action and
 * file for the caller and closes the dialog. Work on a selected job first reads it again, and
 * changes to jobs are carried into both lists and the stored recent files.
 */
#include "frmSelectKoji.h"

#include "Icons.h"
#include "JobFiles.h"
#include "JobList.h"
#include "JobSummaryPane.h"
#include "Messages.h"
#include "NameDialog.h"
#include "OlderJobs.h"
#include "Options.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "StartPages.h"
#include "basComboBox.h"
#include "basFileIO.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "basVQSHBF.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"
#include "mdlRecent.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDir>
#include <QLabel>
#include <QPushButton>
#include <QShortcut>
#include <QStackedWidget>
#include <QTextBrowser>
#include <QToolButton>
#include <QVBoxLayout>

using namespace basRegCtrlEx;

namespace {

// The view serves as the button's id in the group, and the position in the table below as its
// number for the Ctrl keys.
struct ViewButton {
    frmSelectKoji::View view;
    const char* icon;
    const char* text;
};
// From top to bottom.
constexpr ViewButton viewButtons[] = {
    {frmSelectKoji::TopicsView, "info", "トピックス"},
    {frmSelectKoji::NewView, "new", "新規作成"},
    {frmSelectKoji::JobsView, "open", "データを開く"},
    {frmSelectKoji::RecentView, "job", "最近のデータ"},
    {frmSelectKoji::ImportView, "import", "インポート\n（データ取込）"},
    {frmSelectKoji::ExportView, "export", "エクスポート\n（データ出力）"},
    {frmSelectKoji::LinksView, "web", "リンク"},
};

// One link on a task page. Tasks of the same view appear in the order of the table.
struct Task {
    frmSelectKoji::View view;
    frmSelectKoji::Action action;
    const char* text;
    const char* description; // %1 is the title of the program
};
constexpr Task tasks[] = {
    {frmSelectKoji::NewView, frmSelectKoji::NewJob, "新しくデータを作成する", "新しいデータを作成します。"},
    {frmSelectKoji::ImportView, frmSelectKoji::ImportMedium, "提出データを読み込む",
     "提出データを取り込んで %1 のデータを作成します。他社製の電子納品支援ツールで作成した提出データを"
     "読み込むためなどに使用します。"},
    {frmSelectKoji::ImportView, frmSelectKoji::Restore, "バックアップしたデータを復元する",
     "予め作成したバックアップデータからデータの復元をおこないます。作業するパソコンの変更などで、"
     "データを他のパソコンから移動してくる場合にも利用します。"},
    {frmSelectKoji::ImportView, frmSelectKoji::MergeJobs, "データファイルの合成をおこなう",
     "%1 で作成されたデータ同士を結合して、ひとつのデータにまとめます。複数の人で作業を分担する場合などに"
     "利用します。"},
    {frmSelectKoji::ExportView, frmSelectKoji::ExportMedium, "提出データを作成する",
     "発注者に提出するためのデータを作成します。\n\n"
     "※提出データは各省庁などから公表されている要領・基準(案)に沿って作成するため、%1 で編集した"
     "一部のデータが含まれません。"},
    {frmSelectKoji::ExportView, frmSelectKoji::BackUp, "データのバックアップを作成する",
     "万が一に備えて、データのバックアップを作成します。作業するパソコンの変更などで、データを他の"
     "パソコンへ移動させる場合にも利用します。"},
};

QString documents() {
    return mdlLX6App::GetAppPath() + "/doc";
}

} // namespace

// The widgets must exist before the keys, since some keys belong to the lists. The view is set
// last: that runs showView(), which needs the keys and shows the summary of a list already filled.
frmSelectKoji::frmSelectKoji(const ProjectDatabase& openJob, const CanDo& canDo, QWidget* owner)
    : QDialog(owner),
      m_openJob(openJob),
      m_canDo(canDo),
      m_recentFiles(mdlRecent::GetRecentFiles()),
      rbnView(new QButtonGroup(this)),
      m_pages(new QStackedWidget),
      schkAutoOpen(new QCheckBox("次回、工事を自動で開く")),
      scmdOpen(new QPushButton("開く(&O)")),
      scmdCancel(new QPushButton("キャンセル")) {
    setWindowTitle("メニュー");
    buildViews();
    addKeys();
    resize(760, 560);
    basMoveForm::CenterForm(this, 2, 2.8);

    fillPaths();
    const QString usual = mdlDataPath::GetDataPath();
    setDataFolder(usual);
    // setDataFolder() marks every folder that it takes as chosen. That is undone here for the
    // usual one, unless it was changed on the way, as when it turned out to be the folder of a
    // job.
    m_isFolderChosen = m_dataFolder != usual;
    lvwRecent->fill(m_recentFiles);
    schkAutoOpen->setChecked(Options::isOn(Option::ShowFirstKoji));
    // Stored one higher than the view's value, as done() writes it. With nothing stored, JobsView
    // + 1 - 1 gives the job list; so does a number outside the range of the views.
    const int last = GetAppSettingLong("Recent", "RecentTask", JobsView + 1) - 1;
    SetViewIndex(last >= NewView && last <= LinksView ? View(last) : JobsView);
}

// --- views -----------------------------------------------------------------------------------------------

void frmSelectKoji::buildViews() {
    auto* bar = new QVBoxLayout;
    bar->setSpacing(2);
    for (const ViewButton& view : viewButtons) {
        auto* button = new QToolButton;
        button->setText(view.text);
        button->setIcon(Icons::get(view.icon));
        button->setIconSize({24, 24});
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        button->setCheckable(true);
        button->setAutoRaise(true);
        button->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        button->setMinimumHeight(44);
        // With the view as id, checkedId() gives the current view directly.
        rbnView->addButton(button, view.view);
        bar->addWidget(button);
    }
    bar->addStretch();
    // A change of view sends two signals, one for the button that goes off and one for that which
    // goes on; only the second counts.
    connect(rbnView, &QButtonGroup::idToggled, this, [this](int, bool on) {
        if (on) showView();
    });
    // Sent for the user's clicks alone, so a view set by code or by a Ctrl key doesn't read the
    // folder again. A click on the button already checked does, and serves to refresh the list.
    connect(rbnView, &QButtonGroup::idClicked, this, [this](int view) {
        if (view == JobsView) readJobs(); // others may have been copied there meanwhile
    });

    QTextBrowser* webLink = createBrowser();
    webLink->setSource(QUrl::fromLocalFile(documents() + "/link.htm"));
    auto* links = new QWidget;
    auto* linksLayout = new QVBoxLayout(links);
    linksLayout->addWidget(new PageHeading("リンク", "・ 電子納品に関する Web ページへのリンク集です。"));
    linksLayout->addWidget(webLink, 1);

    // Made before the loop, whose list reads the pointer.
    m_topics = new TopicsPage(documents());
    // The numbers in showView() rely on this order: new, jobs, import, export, topics, links.
    for (QWidget* page : {buildTasks(NewView), buildJobs(), buildTasks(ImportView), buildTasks(ExportView),
                          static_cast<QWidget*>(m_topics), links})
        m_pages->addWidget(page);

    scmdOpen->setObjectName("scmdOpen");
    scmdCancel->setObjectName("scmdCancel");
    scmdCancel->setAutoDefault(false);
    connect(scmdOpen, &QPushButton::clicked, this, &frmSelectKoji::openSelected);
    connect(scmdCancel, &QPushButton::clicked, this, &frmSelectKoji::reject);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(schkAutoOpen);
    buttons->addStretch();
    buttons->addWidget(scmdOpen);
    buttons->addWidget(scmdCancel);

    auto* right = new QVBoxLayout;
    right->addWidget(m_pages, 1);
    right->addLayout(buttons);
    auto* layout = new QHBoxLayout(this);
    layout->addLayout(bar);
    layout->addLayout(right, 1);
}

QWidget* frmSelectKoji::buildTasks(View view) {
    const char* title = view == NewView ? "新規作成" : view == ImportView ? "インポート" : "エクスポート";
    auto* page = new TaskPage(title);
    // The table is static, so the reference that a link's function keeps stays valid. Whether a
    // task can be done is asked once, while the page is built. The title goes in by replace()
    // because several descriptions have no place for it, and arg() would log a warning for those.
    for (const Task& task : tasks)
        if (task.view == view)
            page->addTask(task.text, QString(task.description).replace("%1", mdlLX6App::GetAppTitle()),
                          m_canDo(task.action), [this, &task] { choose(task.action); });
    return page;
}

// One page serves two views: the inner stack changes between the jobs of a folder and the recent
// ones, while the summary and its buttons below are shared.
QWidget* frmSelectKoji::buildJobs() {
    cboPath = new QComboBox;
    cboPath->setObjectName("cboPath");
    // A long path would otherwise widen the whole dialog.
    cboPath->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    auto* lblPath = new QLabel("保存場所(&P):");
    lblPath->setBuddy(cboPath);
    auto* scmdKojiPath = new QPushButton("選択(&R)...");
    scmdKojiPath->setAutoDefault(false);
    lvwKoji = new JobList;
    lvwKoji->setObjectName("lvwKoji");
    // Only the folder's list has the entry for a new job, which openSelected() handles before it
    // asks for a file.
    lvwKoji->offerNew();
    lvwRecent = new JobList;
    lvwRecent->setObjectName("lvwRecent");
    auto* lblRecent = new QLabel("最近利用した工事(&L):");
    lblRecent->setBuddy(lvwRecent);
    // Sent only when the user picks an entry. A signal for each change of index would answer
    // fillPaths() too and start setDataFolder() again from within itself.
    connect(cboPath, &QComboBox::activated, this, [this] { setDataFolder(cboPath->currentText()); });
    connect(scmdKojiPath, &QPushButton::clicked, this, &frmSelectKoji::browseDataFolder);

    auto* path = new QHBoxLayout;
    path->addWidget(lblPath);
    path->addWidget(cboPath, 1);
    path->addWidget(scmdKojiPath);
    m_lists = new QStackedWidget;
    // The order matters: showView() takes the folder's list as page 0 and the recent one as page
    // 1.
    for (JobList* jobs : {lvwKoji, lvwRecent}) {
        auto* page = new QWidget;
        auto* layout = new QVBoxLayout(page);
        layout->setContentsMargins(0, 0, 0, 0);
        if (jobs == lvwKoji)
            layout->addLayout(path);
        else
            layout->addWidget(lblRecent);
        layout->addWidget(jobs);
        m_lists->addWidget(page);
        connect(jobs, &JobList::currentItemChanged, this, &frmSelectKoji::showSummary);
        connect(jobs, &JobList::itemDoubleClicked, this, &frmSelectKoji::openSelected);
    }

    using enum JobSummaryPane::Row;
    fraData = new JobSummaryPane({Name, Place, Begin, End, Folder, Software}, "%1管理情報 ／ メンテナンス");
    scmdBackup = fraData->addButton("scmdBackup", "disc", "バックアップ");
    scmdDelete = fraData->addButton("scmdDelete", "dustbin", "ごみ箱へ");
    scmdExplorer = fraData->addButton("scmdExplorer", "folder-open", "データ確認");
    scmdChangeFolderName = fraData->addButton("scmdChangeFolderName", "edit", "フォルダ名変更");
    connect(scmdBackup, &QPushButton::clicked, this, [this] {
        if (const QString file = presentJob(); !file.isEmpty()) choose(BackUp, file);
    });
    connect(scmdDelete, &QPushButton::clicked, this, &frmSelectKoji::deleteSelected);
    connect(scmdExplorer, &QPushButton::clicked, this, &frmSelectKoji::showInExplorer);
    connect(scmdChangeFolderName, &QPushButton::clicked, this, &frmSelectKoji::renameSelected);
    // Afterwards Enter opens a job, and not the same dialog again.
    for (const QPushButton* done : {scmdDelete, scmdExplorer, scmdChangeFolderName})
        connect(done, &QPushButton::clicked, this, [this] {
            // Slots run in the order in which they were connected, so the action itself is over by
            // now.
            if (list()) list()->setFocus();
        });

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->addWidget(m_lists, 1);
    layout->addWidget(fraData);
    return page;
}

frmSelectKoji::View frmSelectKoji::ViewIndex() const {
    return View(rbnView->checkedId());
}

// An id without a button is ignored. Checking the button that is checked already sends no signal
// and so changes nothing.
void frmSelectKoji::SetViewIndex(View view) {
    if (QAbstractButton* button = rbnView->button(view)) button->setChecked(true);
}

// Null on the views without jobs, which callers also use as the test for such a view.
JobList* frmSelectKoji::list() const {
    const View view = ViewIndex();
    return view == JobsView ? lvwKoji : view == RecentView ? lvwRecent : nullptr;
}

void frmSelectKoji::showView() {
    // Indexed by the view's value: the two views with job lists share page 1, so the six pages
    // serve seven views.
    static constexpr int pages[] = {0, 1, 1, 2, 3, 4, 5};
    m_pages->setCurrentIndex(pages[ViewIndex()]);
    for (QShortcut* key : std::as_const(m_topicKeys))
        key->setEnabled(ViewIndex() == TopicsView); // elsewhere they belong to the lists
    JobList* jobs = list();
    scmdOpen->setVisible(jobs);
    schkAutoOpen->setVisible(jobs);
    // Enter opens the selected job, but only where there is a list to select from.
    scmdOpen->setDefault(jobs);
    if (!jobs) return scmdCancel->setFocus();
    // False and true stand for the inner pages 0 and 1.
    m_lists->setCurrentIndex(jobs == lvwRecent);
    jobs->setFocus();
    showSummary();
}

// Goes round at both ends. From the first of 7 buttons a step of -1 gives (0 - 1 + 7) % 7 = 6, the
// last one.
void frmSelectKoji::turnView(int step) {
    const QList<QAbstractButton*> buttons = rbnView->buttons();
    const qsizetype next = buttons.indexOf(rbnView->checkedButton()) + step + buttons.size();
    buttons[next % buttons.size()]->setChecked(true);
}

void frmSelectKoji::addKeys() {
    // Without a widget the key works in the whole dialog; with one, only while the focus is in it.
    const auto key = [this](const QKeySequence& keys, auto&& step, QWidget* where = nullptr) {
        auto* shortcut = new QShortcut(keys, where ? where : this);
        if (where) shortcut->setContext(Qt::WidgetWithChildrenShortcut);
        connect(shortcut, &QShortcut::activated, this, step);
        return shortcut;
    };
    key(Qt::CTRL | Qt::Key_Tab, [this] { turnView(1); });
    key(Qt::CTRL | Qt::SHIFT | Qt::Key_Tab, [this] { turnView(-1); });
    // Shift with Tab often arrives as a key of its own, Backtab, so both forms are bound.
    key(Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab, [this] { turnView(-1); });
    // Ctrl+1 is the topmost button and Ctrl+7 the last. The table's order counts, not the values
    // of the views.
    for (int i = 0; i < int(std::size(viewButtons)); ++i)
        key(QKeySequence(int(Qt::CTRL) | (Qt::Key_1 + i)), [this, i] { SetViewIndex(viewButtons[i].view); });
    for (JobList* jobs : {lvwKoji, lvwRecent})
        key(
            Qt::Key_Delete,
            [this] {
                // The key follows the button's state, and so does nothing while no present job is
                // selected.
                if (scmdDelete->isEnabled()) deleteSelected();
            },
            jobs);
    m_topicKeys = {key(Qt::Key_PageDown, [this] { m_topics->showNext(); }),
                   key(Qt::Key_PageUp, [this] { m_topics->showPrevious(); }),
                   key(Qt::Key_Home, [this] { m_topics->showFirst(); })};
}

// --- the selected job --------------------------------------------------------------------------------------

QString frmSelectKoji::selectedFile() const {
    return list() ? list()->currentFile() : QString();
}

// Compares folders, with links resolved, so that two ways of writing the same path count as one.
// Without an open job the folder is empty and nothing matches.
bool frmSelectKoji::isOpenJob(const QString& file) const {
    const QString folder = m_openJob.GetDataFolder();
    return !folder.isEmpty() && QFileInfo(file).canonicalPath() == QFileInfo(folder).canonicalFilePath();
}

void frmSelectKoji::showSummary() {
    // The constructor fills the lists before any view is checked; the changes of selection this
    // causes end here.
    if (!list()) return;
    const QString file = selectedFile();
    // The drive is asked first, so that one which doesn't answer isn't touched any further.
    const bool isJob = !file.isEmpty() && basFileIO::AnswersInTime(file) &&
                       list()->summaryOf(file).Obstacle != JobObstacle::Away;
    for (QPushButton* button : {scmdDelete, scmdExplorer, scmdChangeFolderName})
        button->setEnabled(isJob);
    scmdBackup->setEnabled(isJob && m_canDo(BackUp));
    if (!isJob) return fraData->clear();
    fraData->showJob(file, list()->summaryOf(file));
    // Only a fixed drive counts as having a bin. deleteSelected() uses the same test for its
    // question, so button and question agree.
    const bool hasBin = basFileIO::GetDriveKind(file) == basFileIO::Fixed;
    scmdDelete->setText(hasBin ? "ごみ箱へ" : "削除する");
    scmdDelete->setIcon(Icons::get(hasBin ? "dustbin" : "delete"));
}

// Both values must be set before accept(), which ends the dialog.
void frmSelectKoji::choose(Action action, const QString& fileName) {
    m_action = action;
    m_fileName = fileName;
    accept();
}

// Leads through the states of a job in turn: a new one, one that can't be reached, one that came
// back, a damaged one, an older one. Each step may end the attempt with the dialog still open.
// Called only where a list shows, so list() isn't null.
void frmSelectKoji::openSelected() {
    // Stored with each attempt, even when no job opens in the end.
    Options::store(Option::ShowFirstKoji, schkAutoOpen->isChecked());
    if (!list()->currentItem()) return Messages::warn(this, "データが選択されていません。", windowTitle());
    if (list()->isNewSelected()) return choose(NewJob);
    const QString file = selectedFile();
    if (!JobFiles::IsHere(file, this)) return;
    // The same job can stand in both lists, so both read it again.
    const auto refresh = [&] {
        for (JobList* jobs : {lvwKoji, lvwRecent})
            jobs->refreshJob(file);
        showSummary();
    };
    if (list()->summaryOf(file).Obstacle == JobObstacle::Away) refresh(); // it's back
    // Asks for the summary anew, as the refresh above may have changed it. Damaged jobs that come
    // from Windows skip the repair and go straight on to being brought up to date.
    if (list()->summaryOf(file).Obstacle == JobObstacle::Damaged && !OlderJobs::IsFromWindows(file)) {
        if (!JobFiles::OfferRepair(file, this)) return;
        refresh();
    }
    // The path to open is the one returned, which need not be the selected one. An empty one
    // leaves the user in the menu.
    const QString current = JobFiles::BringUpToDate(file, this);
    if (!current.isEmpty()) choose(OpenJob, current);
}

// Read again: since the list was made, the folder may have been renamed, and another job have got its name.
QString frmSelectKoji::presentJob() {
    const QString file = selectedFile();
    if (file.isEmpty()) {
        Messages::warn(this, "工事が選択されていません。", windowTitle());
        return {};
    }
    for (JobList* jobs : {lvwKoji, lvwRecent})
        jobs->refreshJob(file);
    showSummary();
    // An empty result means that the user has been told already, so callers just return.
    return JobFiles::IsHere(file, this) ? file : QString();
}

void frmSelectKoji::deleteSelected() {
    const QString file = presentJob();
    if (file.isEmpty()) return;
    if (IsHestrelJob(file))
        return Messages::warn(this,
                              "Lumidex 上からは Hestrel のデータを削除することはできません。\n"
                              "データの削除は Hestrel からおこなってください。",
                              windowTitle());
    const bool hasBin = basFileIO::GetDriveKind(file) == basFileIO::Fixed;
    const QString question =
        QString("'%1' を削除してもよろしいですか？ \n").arg(list()->currentItem()->text(0)) +
        (hasBin ? "（削除された工事データは 'ごみ箱' へ移動されます） "
                : "（削除した工事データは 元に戻すことができません！） ");
    // "No" is the preset answer, so Enter alone deletes nothing.
    if (!Messages::ask(this, question, "工事の削除", QMessageBox::No, QMessageBox::Warning)) return;
    if (isOpenJob(file))
        return Messages::warn(this, "開いている工事を削除することはできません。", windowTitle());

    const PointerHourglass hourglass;
    if (!JobFiles::Delete(file, this)) return;
    // The stored list is updated at once: the job is gone even if the user then cancels the menu.
    m_recentFiles.removeAll(file);
    mdlRecent::SaveRecentFiles(m_recentFiles);
    lvwKoji->removeJob(file);
    lvwRecent->removeJob(file);
}

void frmSelectKoji::renameSelected() {
    const QString file = presentJob();
    if (file.isEmpty()) return;
    if (isOpenJob(file))
        return Messages::warn(this, "開いている工事のフォルダ名を変更することはできません。", windowTitle());

    const QFileInfo folder(QFileInfo(file).path());
    NameDialog dialog(this, "フォルダ名の変更");
    dialog.setText(folder.fileName());
    // The unchanged name passes without checks, or it would be refused as already used by the
    // folder itself; after the dialog it counts as nothing to do. Otherwise the first problem
    // found is shown, and a free name beside the old folder is accepted.
    dialog.acceptName = [&](const QString& name) {
        if (name == folder.fileName()) return true;
        QString problem = name.isEmpty() ? "フォルダ名が入力されていません。" : JobFiles::RefuseName(name);
        if (problem.isEmpty() && QFileInfo::exists(Paths::resolve(folder.path() + u'/' + name)))
            problem = QString("'%1' この名前はすでに使われています。").arg(name);
        if (!problem.isEmpty()) Messages::warn(&dialog, problem, dialog.windowTitle());
        return problem.isEmpty();
    };
    if (dialog.exec() != Accepted || dialog.text() == folder.fileName()) return;

    const QString renamed = JobFiles::Rename(file, dialog.text(), this);
    if (renamed.isEmpty()) return;
    // Replaced where it stands, so the job keeps its rank among the recent ones.
    std::replace(m_recentFiles.begin(), m_recentFiles.end(), file, renamed);
    mdlRecent::SaveRecentFiles(m_recentFiles);
    lvwKoji->replaceJob(file, renamed);
    lvwRecent->replaceJob(file, renamed);
    // The selection may still be on the same entry, which sends no signal although its file has
    // changed.
    showSummary();
}

void frmSelectKoji::showInExplorer() {
    const Messages::Message warning{
        "工事データの保存先をエクスプローラで開きます。 \n\n＜ご注意ください！＞\n"
        "工事データを保存しているフォルダ内にあるファイルについて、ファイル名を変更したり \n"
        "削除や移動などの処理を、直接行わないでください。\n"
        "工事データが正常に開けなくなる可能性があります。\n",
        windowTitle(), QMessageBox::Information, QMessageBox::Ok | QMessageBox::Cancel, QMessageBox::Ok};
    // With nothing selected the warning isn't shown at all.
    if (selectedFile().isEmpty() || Messages::show(this, warning) != QMessageBox::Ok) return;
    basShell::ShellOpen(QFileInfo(selectedFile()).path(), this, true);
}

// --- the data folder ---------------------------------------------------------------------------------------

// Whoever points at the folder of a job means the one that it lies in.
void frmSelectKoji::setDataFolder(const QString& folder) {
    const PointerHourglass hourglass;
    QString chosen = basFileIO::RemoveBackslash(folder);
    if (!basFileIO::AnswersInTime(chosen, true) || !basFileIO::IsDriveReady(chosen)) {
        Messages::warn(this, "指定したドライブの準備ができていません", windowTitle());
        // The box may already show the folder that was refused; this puts back the one still in
        // use.
        return fillPaths();
    }
    // If the folder holds no jobs but is one itself, its parent is listed instead: choosing
    // /data/bridge, where bridge is a job, lists /data.
    QStringList jobs = FindJobs(chosen);
    if (jobs.isEmpty() && !FindJob(chosen).isEmpty()) {
        chosen = QFileInfo(chosen).path();
        jobs = FindJobs(chosen);
    }
    m_dataFolder = chosen;
    m_isFolderChosen = true;
    fillPaths();
    // value(0) is empty when there are no recent files, where an index would fail.
    lvwKoji->fill(jobs, m_recentFiles.value(0));
    lvwKoji->setFocus();
}

void frmSelectKoji::readJobs() {
    const PointerHourglass hourglass;
    // A drive that doesn't answer leaves the old list standing.
    if (!basFileIO::AnswersInTime(m_dataFolder, true)) return;
    // Taken before the list is filled anew, so that the user's selection can be restored.
    const QString chosen = lvwKoji->currentFile();
    lvwKoji->fill(FindJobs(m_dataFolder), chosen.isEmpty() ? m_recentFiles.value(0) : chosen);
}

void frmSelectKoji::fillPaths() {
    QStringList folders = mdlRecent::GetRecentFolders();
    // The folder in use must be among the entries, or the box couldn't select it. With A and B
    // stored and C in use, the box offers C, A, B.
    if (!m_dataFolder.isEmpty() && !folders.contains(m_dataFolder)) folders.prepend(m_dataFolder);
    cboPath->clear();
    cboPath->addItems(folders);
    cboPath->setCurrentText(m_dataFolder);
    cboPath->setToolTip(m_dataFolder);
    basComboBox::FitComboDropWidth(cboPath, this);
}

void frmSelectKoji::browseDataFolder() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = "既定のフォルダを選択してください";
    browser->Flags = CSHBF::FileSystemOnly | CSHBF::NewDialogStyle;
    browser->RootID = -1;
    browser->Path = m_dataFolder;
    const QString chosen = browser->Show(this);
    if (chosen.isEmpty()) return;
    // What is remembered is the folder in use afterwards, not the answer of the browser: that may
    // have been refused, or replaced by its parent. The box is then filled again from the changed
    // list.
    setDataFolder(chosen);
    mdlRecent::AddRecentFolder(m_dataFolder);
    fillPaths();
}

// Accepting and cancelling both come through here, so the view and the folder are kept either way.
void frmSelectKoji::done(int result) {
    SaveAppSetting("Recent", "RecentTask", ViewIndex() + 1);
    // The usual folder is overwritten only by one that was chosen and still exists. A start at
    // which the usual one couldn't be reached therefore doesn't lose it.
    if (m_isFolderChosen && basFileIO::AnswersInTime(m_dataFolder) && QFileInfo(m_dataFolder).isDir())
        SaveAppSetting("Common", "DataPath", m_dataFolder);
    QDialog::done(result);
}
