/*
 * Joins the folder tree, the search pane, the photo views and the photo window around one open
 * medium. Menu and toolbar commands arrive as ids and are looked up in m_handlers; the parts
 * report through the signals connected in listen. A folder or a search yields a list of photo ids
 * for photos, whose selection then feeds the item pane and picInfo. Marks chosen anywhere go
 * through setChecks, which writes them to the medium's database and refreshes the views. picInfo
 * exists between openMedium and closeMedium, so code that may run outside that span tests it
 * first.
 */
#include "frmMain.h"

#include "CheckTree.h"
#include "Codes.h"
#include "CommandBars.h"
#include "Icons.h"
#include "ItemPane.h"
#include "Messages.h"
#include "PhotoViews.h"
#include "PointerHourglass.h"
#include "RecordWindow.h"
#include "SearchPane.h"
#include "ViewerCommands.h"
#include "WheelGuard.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmOption.h"
#include "frmPicInfo.h"
#include "frmSetCols.h"
#include "frmSplash.h"
#include "frmStandardVersion.h"
#include "mdlLX5RegView.h"
#include "mdlLX6App.h"
#include "mdlLX6Help.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlVWCheck.h"

#include <QCloseEvent>
#include <QComboBox>
#include <QCoreApplication>
#include <QLabel>
#include <QMenuBar>
#include <QProcess>
#include <QSplitter>
#include <QStackedWidget>
#include <QStatusBar>
#include <QToolBar>

using basErrTrap::reported;

// The settings section for the window's place and its maximised state; the constructor and
// closeEvent must use the same one.
static const QString common = QStringLiteral("Common");
// Commands that need an open medium and nothing else. IDM_EXPAND, IDM_COLLAPSE and IDM_VIEWCHECK
// are left out because updateTools ties them to further conditions.
static const QString forMedium = QStringLiteral(
    "IDM_DBCLOSE IDM_CHECKOPEN IDM_CHECKSAVE IDM_EDIT_COPY IDM_KOJIINFO IDM_PICINFO IDM_STANDARDVERSION "
    "IDM_MODE_LIST IDM_MODE_SEARCH IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 IDM_VIEW_THUMBNAIL "
    "IDM_VIEW_DETAIL IDM_KANRI IDM_EDIT_LIST");

// Builds the fields and texts of the search pane. A field gets its choices either from a query on
// the medium or, for flags and marks, from a fixed list with a condition for each choice.
static SearchPaneSetup searchSetup() {
    const auto folders = [](const QString& column) { // in the order of the medium
        // Grouping lists each name once, and the smallest PicInfoID of a group decides its place.
        // With photos 1 = B, 2 = A, 3 = B the list is B, A. The column name goes into the SQL as
        // it is, so it must be an identifier written in this code.
        return QString("SELECT %1 FROM tPicInfo GROUP BY %1 ORDER BY min(PicInfoID)").arg(column);
    };
    const auto texts = [](const QString& column) {
        return QString("SELECT DISTINCT %1 FROM tPicInfo ORDER BY %1").arg(column);
    };
    // A pair of choices for one flag column: first the photos that have the flag, then those that
    // don't.
    const auto flag = [](const QString& caption, const QString& column) {
        return QList<SearchField::Choice>{
            {"[1] - " + caption, PhotoSearch::isFlagged(column, true)},
            {"[0] - " + caption + "以外", PhotoSearch::isFlagged(column, false)}};
    };
    // Photos without a stored mark have NULL in Viewflag; ifnull counts them as 0, so they are
    // found as unchecked.
    const auto state = [](const QString& caption, int value) {
        return SearchField::Choice{caption, {"ifnull(Viewflag, 0) = ?", {value}}};
    };
    // The entries with {} in third place have no query and bring their own choices. tooMany is the
    // first count above the 10000 that tooManyFound names, so a change of one needs a change of
    // the other.
    return {.fields = {{"写真大分類(&B)", "Folder1", folders("Folder1")},
                       {"写真区分(&K)", "Folder2", folders("Folder2")},
                       {"工種(&L)", "Folder3", folders("Folder3")},
                       {"種別(&M)", "Folder4", folders("Folder4")},
                       {"細別(&S)", "Folder5", folders("Folder5")},
                       {"写真タイトル(&T)", "PicFileTitle", texts("PicFileTitle")},
                       {"撮影箇所(&A)", "Place", texts("Place")},
                       {.caption = "撮影年月日(&D)", .isDate = true},
                       {"代表写真(&I)", "KeyFlags", {}, flag("代表写真", "KeyFlags")},
                       {"提出頻度写真(&P)", "PresentFlags", {}, flag("提出頻度写真", "PresentFlags")},
                       {"閲覧チェック(&C)",
                        "Viewflag",
                        {},
                        {state("0 - 未チェック", 0), state("1 - チェック済", 1), state("2 - 不合格", 2)}}},
            .pageSizes = {4, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100},
            .usualPageSize = 4,
            .keepsPageSize = true,
            .pageSizeText = "%1件",
            .foundText = "%1件中 %2-%3件目",
            .noneText = "0件中 0件目",
            .previousText = "前の%1件",
            .nextText = "次の%1件",
            .nothingFound = "検索条件に該当する写真は見つかりませんでした。\n"
                            "[抽出表示] で写真を絞り込んでいるときは、その中だけを検索します。",
            .tooMany = 10001,
            .tooManyFound =
                "検索結果は10000件を超えています。もう少し検索条件を絞り込んだ方がよいでしょう。\n"
                "結果は10000件まで表示できます。"};
}

// The lambda of m_showItems reads photos, medium and vfaPicInfo when it runs, not here. It is
// requested after a change of selection or columns.
frmMain::frmMain()
    : medium(this),
      atbMain(new CommandBars(this, ViewerCommands::commands(), ViewerCommands::menus())),
      tvwFolder(new CheckTree),
      fraSearch(new SearchPane(searchSetup())),
      photos(new PhotoViews(medium)),
      m_content(new QStackedWidget),
      m_left(new QStackedWidget),
      vfaPicInfo(new ItemPane),
      cboViewType(new QComboBox),
      m_status(new QLabel),
      m_showItems([this] {
          // With nothing selected value(0) gives 0, which stands for no photo. The record then
          // stays empty, and so the pane loses the values of the photo before. Of several selected
          // photos the first is described.
          const int photo = photos->selection().value(0);
          PicInfo3 record;
          if (photo && medium.isOpen())
              reported([&] { record = mdlLXDBPicInfoData::GetPicInfo(medium.job(), photo); });
          vfaPicInfo->showPhoto(record, columnsInUse());
      }) {
    setObjectName("frmMain");
    setWindowTitle(mdlLX6App::GetAppTitle());
    setWindowIcon(Icons::get("photo"));
    // layOut comes first because the later steps use its toolbars and buttons. It also fills
    // cboViewType before listen connects it, so the filling doesn't count as a choice of the user.
    layOut();
    addHandlers();
    listen();
    updateTools();
    basMoveForm::RestoreForm(this, common, {0, 0, 15000, 10500});
    basMoveForm::RestoreMaximised(this, common);
}

frmMain::~frmMain() {
    // They tell of their end while they go, after this object's members.
    photos->disconnect(this);
    tvwFolder->disconnect(this);
}

// Builds the bars and the nested panes. m_content holds the empty page at index 0 and the working
// area at index 1; openMedium and closeMedium switch by these numbers, so the order of the
// addWidget calls matters.
void frmMain::layOut() {
    atbMain->fillMenuBar(menuBar(), "IDM_FILE IDM_EDIT IDM_VIEW IDM_TOOLS IDM_HELP");
    // The bars must exist before the lines below look them up by name. Those names have to match
    // the ids that ViewerCommands::toolBars gives.
    for (const CommandBars::Menu& bar : ViewerCommands::toolBars())
        atbMain->addToolBar(bar.id, bar.items);
    atbMain->toolBar("表示")->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    insertToolBarBreak(atbMain->toolBar("写真一覧"));
    cboViewType->setObjectName("cboViewType");
    // The index in this box is used directly as the view type, in setViewType and in the queries,
    // so the order of viewTypes carries meaning.
    cboViewType->addItems(PhotoChecks::viewTypes());
    cboViewType->setToolTip("写真を抽出して表示します");
    WheelGuard::guard(cboViewType);
    atbMain->toolBar("写真一覧")->addWidget(new QLabel("  抽出表示: "));
    atbMain->toolBar("写真一覧")->addWidget(cboViewType);

    tvwFolder->setObjectName("tvwFolder");
    m_left->addWidget(tvwFolder);
    m_left->addWidget(fraSearch);
    auto* left = new QSplitter(Qt::Vertical);
    left->addWidget(m_left);
    left->addWidget(vfaPicInfo);
    left->setStretchFactor(0, 1);
    left->setSizes({500, 200});
    // Stays hidden until IDM_KANRI is pressed; its handler makes the pane follow the state of the
    // button.
    vfaPicInfo->hide();
    auto* splMain = new QSplitter;
    splMain->setObjectName("splMain");
    splMain->setChildrenCollapsible(false);
    splMain->addWidget(left);
    splMain->addWidget(photos);
    splMain->setStretchFactor(1, 1);
    splMain->setSizes({300, 700});
    auto* nothing = new QWidget;
    nothing->setBackgroundRole(QPalette::Dark);
    nothing->setAutoFillBackground(true);
    m_content->addWidget(nothing);
    m_content->addWidget(splMain);
    setCentralWidget(m_content);
    m_status->setTextFormat(Qt::PlainText);
    statusBar()->setObjectName("sbrMain");
    statusBar()->addWidget(m_status);
    // The tree is the first page of m_left and therefore the current one, so the list button
    // starts pressed. showMode doesn't set the buttons itself.
    atbMain->setPressed("IDM_MODE_LIST", true);
    atbMain->setPressed("IDM_VIEW_THUMBNAIL", true);
}

// Maps each command id to what it does. A command without an entry here is ignored by the
// connection at the end.
void frmMain::addHandlers() {
    m_handlers = {
        {"IDM_DBOPEN",
         [this] {
             // closeMedium returns true at once when nothing is open. If the user keeps the
             // present medium, no other one is asked for.
             if (closeMedium()) openMedium();
         }},
        {"IDM_DBCLOSE", [this] { closeMedium(); }},
        {"IDM_CHECKOPEN", [this] { loadChecks(); }},
        {"IDM_CHECKSAVE", [this] { saveChecks(); }},
        {"IDM_QUIT", [this] { close(); }},
        {"IDM_EDIT_COPY", [this] { copy(); }},
        {"IDM_VIEWCHECK", [this] { advanceCheck(); }},
        {"IDM_EXPAND", [this] { tvwFolder->expandAll(); }},
        {"IDM_COLLAPSE",
         [this] {
             // The root is selected first, so the selection doesn't sit in a branch that is about
             // to fold. The root itself stays open and its direct children are folded; nodes
             // further down keep their own state for the next time they are seen.
             tvwFolder->select(tvwFolder->root());
             for (int i = 0; i < tvwFolder->root()->childCount(); ++i)
                 tvwFolder->root()->childNode(i)->setExpanded(false);
         }},
        {"IDM_KOJIINFO", [this] { reported([this] { RecordWindow(medium, this).exec(); }); }},
        {"IDM_PICINFO", [this] { showPhotoInfo(); }},
        {"IDM_STANDARDVERSION",
         [this] { frmStandardVersion(medium.codes(), medium.version(), this).exec(); }},
        {"IDM_MODE_LIST", [this] { showMode(false); }},
        {"IDM_MODE_SEARCH", [this] { showMode(true); }},
        {"IDM_VIEW_SIZE1", [this] { photos->setMode(PhotoViews::OnePhoto); }},
        {"IDM_VIEW_SIZE2", [this] { photos->setMode(PhotoViews::TwoPhotos); }},
        {"IDM_VIEW_SIZE3", [this] { photos->setMode(PhotoViews::ThreePhotos); }},
        {"IDM_VIEW_THUMBNAIL", [this] { photos->setMode(PhotoViews::Thumbnails); }},
        {"IDM_VIEW_DETAIL", [this] { photos->setMode(PhotoViews::Details); }},
        {"IDM_KANRI", [this] { vfaPicInfo->setVisible(atbMain->isPressed("IDM_KANRI")); }},
        {"IDM_EDIT_LIST", [this] { editColumns(); }},
        {"IDM_OPTION", [this] { editOptions(); }},
        {"IDM_XMLCHECK", [this] { startChecker(); }},
        {"IDM_HOMEPAGE", [this] { mdlLX6Help::OpenHomePage(this); }},
        {"IDM_SUPPORT", [this] { mdlLX6Help::OpenSupportPage(this); }},
        {"IDM_VERSION", [this] { frmSplash::ShowVersionInfo(this); }},
    };
    connect(atbMain, &CommandBars::run, this, [this](const QString& command) {
        if (const auto handler = m_handlers.find(command); handler != m_handlers.end()) handler->second();
    });
}

// Connects the parts with each other. This runs once, in the constructor; the connections of
// picInfo are made in openMedium, since that window is new for each medium.
void frmMain::listen() {
    connect(tvwFolder, &TreeView::nodeClick, this, &frmMain::showFolder);
    // A click on another folder can arrive here and through nodeClick; showFolder drops the second
    // call by comparing folder numbers. The cast needs every item of the tree to be a TreeNode. A
    // null item, as after clearing the tree, passes through and is refused by showFolder.
    connect(tvwFolder, &QTreeWidget::currentItemChanged, this,
            [this](QTreeWidgetItem* item) { showFolder(static_cast<TreeNode*>(item)); });
    connect(tvwFolder, &TreeView::nodeCollapsed, tvwFolder, &FolderTree::selectFolded);
    connect(photos, &PhotoViews::selectionChanged, this, &frmMain::selectionChanged);
    connect(photos, &PhotoViews::photoChosen, this, &frmMain::leaveTree);
    connect(photos, &PhotoViews::photoActivated, this, &frmMain::showPhotoInfo);
    connect(photos, &PhotoViews::menuWanted, this, [this] { atbMain->popup("IDM_POPUP_LIST"); });
    vfaPicInfo->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(vfaPicInfo, &QWidget::customContextMenuRequested, this, [this] {
        vfaPicInfo->setFocus();
        atbMain->popup("IDM_POPUP_LIST2");
    });
    connect(cboViewType, &QComboBox::currentIndexChanged, this, &frmMain::setViewType);
    connect(fraSearch, &SearchPane::searchWanted, this, &frmMain::search);
    // A page of results goes straight to the photo views, without passing through showFolder or
    // m_shownFolder.
    connect(fraSearch, &SearchPane::pageChosen, photos, &PhotoViews::showPhotos);
}

// --- the medium ------------------------------------------------------------------------------------------

void frmMain::start(const QString& path) {
    // With no path and the wizard turned off the window simply stays empty.
    if (!path.isEmpty() || frmOption::showsWizardAtStart()) openMedium(path);
}

// Doesn't close a medium that is already open; callers do that first through closeMedium. False
// means that nothing was opened, and the window is left as it was.
bool frmMain::openMedium(const QString& path) {
    if (!medium.open(path)) return false;
    const PointerHourglass hourglass;
    // State that belongs to a medium is reset before any part is filled, because the tree and the
    // photo list are read by m_viewType.
    m_viewType = 0;
    m_hasUnsavedChecks = false;
    m_isSearchPrepared = false;
    // Setting the index would otherwise call setViewType, which would refresh the tree before it
    // shows this medium. The blocker lasts until the function returns.
    const QSignalBlocker quiet(cboViewType);
    cboViewType->setCurrentIndex(0);
    // Needs the open medium, as it reads the codes and the job in its constructor. When the user
    // steps to another photo there, photoChosen selects it in photos, and selectionChanged leads
    // back to picInfo through follow.
    picInfo = new frmPicInfo(medium, this);
    connect(picInfo, &frmPicInfo::photoChosen, this, [this](int photo) { photos->select({photo}); });
    connect(picInfo, &frmPicInfo::folderWanted, this, &frmMain::moveFolder);
    connect(picInfo, &frmPicInfo::checkChosen, this,
            [this](int photo, PhotoChecks::State state) { setChecks({photo}, state); });

    m_content->setCurrentIndex(1);
    // The medium before may have been left in search mode. showMode does nothing when the list is
    // already showing, so the button is set here and the folder is shown explicitly below.
    atbMain->setPressed("IDM_MODE_LIST", true);
    showMode(false);
    {
        // While the tree is filled and its first folder selected, its signals would each start
        // showFolder. They are held back, and the folder is read once, by showFolderAgain.
        const QSignalBlocker filling(tvwFolder);
        reported([&] { tvwFolder->show(medium.job(), frmOption::openLevel(), m_viewType); });
        tvwFolder->select(tvwFolder->firstWithPhotos());
    }
    showFolderAgain();
    photos->view()->setFocus(); // F2 marks a whole folder only for who went into the tree
    updateTools();
    return true;
}

// Returns true when no medium is open afterwards. The user is asked in both cases, with the choice
// to save when marks are unsaved and with a plain question otherwise.
bool frmMain::closeMedium() {
    if (!medium.isOpen()) return true;
    if (m_hasUnsavedChecks) {
        const auto answer = Messages::show(
            this, {"現在開いている工事を終了します。\n\n閲覧チェックがまだ保存されていません。保存しますか？",
                   {},
                   QMessageBox::Warning,
                   QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                   QMessageBox::Yes});
        // Cancel, or any other answer than these two, keeps the medium open. So does a save that
        // didn't succeed after Yes, since the marks would be lost.
        if (answer != QMessageBox::Yes && answer != QMessageBox::No) return false;
        if (answer == QMessageBox::Yes && !saveChecks()) return false;
    } else if (!Messages::ask(this, "現在開いている工事を終了します。よろしいですか？")) {
        return false;
    }
    // picInfo holds a reference to medium and has to go before medium.close. The exchange sets the
    // member to null before the deletion begins, so a selectionChanged on the way finds no window
    // to call.
    delete std::exchange(picInfo, nullptr);
    {
        // The medium is still open here, so a change of the current item during clear could
        // otherwise start a query in showFolder.
        const QSignalBlocker emptying(tvwFolder);
        tvwFolder->clear();
    }
    medium.close();
    photos->showPhotos({});
    m_hasUnsavedChecks = false;
    m_content->setCurrentIndex(0);
    m_status->clear();
    updateTools();
    return true;
}

// If the user keeps the medium, the event is ignored and the window stays. The settings are saved
// after that decision, for both sets of columns.
void frmMain::closeEvent(QCloseEvent* event) {
    if (!closeMedium()) return event->ignore();
    attempt([this] { basMoveForm::SaveMaximised(this, common); });
    for (const auto view : {mdlLX5RegView::MediumView, mdlLX5RegView::FoundView})
        attempt([view] { mdlLX5RegView::SaveView(view); });
    QMainWindow::closeEvent(event);
}

// Brings commands, toolbar and captions in line with the medium, the mode and the selection. Call
// it after each change of one of these.
void frmMain::updateTools() {
    const bool isOpen = medium.isOpen();
    atbMain->enable(forMedium, isOpen);
    atbMain->enable("IDM_EXPAND IDM_COLLAPSE", isOpen && !isSearching());
    // In list mode the command stays on without a selection, because advanceCheck can then mark
    // the whole folder. While searching there is no folder to mark, so a photo must be selected.
    atbMain->setEnabled("IDM_VIEWCHECK", isOpen && (!photos->selection().isEmpty() || !isSearching()));
    atbMain->toolBar("写真一覧")->setVisible(isOpen);
    const StandardSettings codes = isOpen ? medium.codes() : StandardSettings();
    // Filtering by view type is offered for a photo code other than 0 that isn't among
    // PhotoCodes::older. For the rest the box stays at the index 0 that openMedium gave it.
    cboViewType->setEnabled(isOpen && codes.Photo != 0 && !includes(PhotoCodes::older, codes.Photo));
    const bool isEngagement = codes.IndexD != 0;
    atbMain->setCaption("IDM_KOJIINFO", isEngagement ? "業務情報(&K)..." : "工事情報(&K)...");
    atbMain->setTip("IDM_KOJIINFO", isEngagement ? "業務情報を表示します" : "工事情報を表示します");
}

// --- folders and search ----------------------------------------------------------------------------------

bool frmMain::isSearching() const {
    // The visible page of m_left is the sole record of the mode; there is no separate flag to keep
    // in step.
    return m_left->currentWidget() == fraSearch;
}

mdlLX5RegView::View frmMain::columnsInUse() const {
    return isSearching() ? mdlLX5RegView::FoundView : mdlLX5RegView::MediumView;
}

// Switches between folders and search. The columns change before any photos are shown, since each
// mode has its own set.
void frmMain::showMode(bool isSearch) {
    if (isSearch == isSearching()) return;
    m_left->setCurrentWidget(isSearch ? static_cast<QWidget*>(fraSearch) : tvwFolder);
    photos->setColumnsOf(columnsInUse());
    m_status->clear();
    // The choices of the search fields come from the medium, so they are read on the first entry
    // into search and not again until another medium is opened. The folder's photos are removed at
    // that point, as they are no search result. If reported gives false, the next entry prepares
    // again.
    if (isSearch && !m_isSearchPrepared) {
        photos->showPhotos({});
        m_isSearchPrepared = reported([this] { fraSearch->prepare(medium.database()); });
    } else if (isSearch) {
        fraSearch->showPage(); // as it was left
    } else {
        showFolderAgain();
    }
    updateTools();
}

// The current view type narrows the search too, so results stay within what the extraction box
// lets through.
void frmMain::search() {
    if (medium.isOpen())
        reported([this] { fraSearch->search(medium.database(), PhotoChecks::shownBy(m_viewType)); });
}

// The job itself has no photos to list.
void frmMain::showFolder(TreeNode* node) {
    // In search mode the right side belongs to the results; a change in the hidden tree must not
    // replace them.
    if (!node || !medium.isOpen() || isSearching()) return;
    const int folder = FolderTree::folderOf(node);
    // The exchange stores the new number and compares the old one in one step. Going from folder 3
    // to 7, the first call stores 7 and lists the photos, and a second call for 7 returns.
    // Negative numbers don't count as already shown, so such nodes are handled each time.
    if (std::exchange(m_shownFolder, folder) == folder && folder >= 0) return;
    QList<int> ids;
    if (CheckTree::holdsPhotos(node))
        reported([&] { ids = PhotoChecks::photosIn(medium.database(), folder, m_viewType); });
    photos->showPhotos(ids);
    showCounts();
}

// Forces a new read of the selected folder: -2 equals no folder number, so the check in showFolder
// can't skip it. This is needed when the folder is the same but its medium, view type or mode has
// changed.
void frmMain::showFolderAgain() {
    m_shownFolder = -2;
    showFolder(tvwFolder->selectedNode());
}

void frmMain::showCounts() {
    const TreeNode* node = tvwFolder->selectedNode();
    const int own = CheckTree::shownIn(node), all = CheckTree::shownBelow(node);
    // Three cases: a node that can't hold photos gives the total below it, a folder gives its own
    // number and the total, and a folder with a total of 0 gives an empty line. With 4 photos of
    // its own and 10 in all, the text names 4 and then 10.
    m_status->setText(!CheckTree::holdsPhotos(node) ? QString("%1 枚の写真").arg(all)
                      : all > 0 ? QString("%1 枚の写真（下層フォルダとの合計 %2枚）").arg(own).arg(all)
                                : QString());
}

// The tree is refreshed first, because showCounts takes its numbers from the nodes. In search mode
// the search is repeated with the new type; in list mode the folder is read again and old results
// are dropped, so a later switch to search doesn't bring them back.
void frmMain::setViewType(int type) {
    m_viewType = type;
    if (!medium.isOpen()) return;
    reported([this] { tvwFolder->refreshChecks(medium.database(), m_viewType); });
    if (isSearching()) return search();
    showFolderAgain();
    fraSearch->forgetFound(); // it was by the other type
}

// picInfo sends -1 for the folder before and 1 for the one after. Without a neighbour on that side
// nothing happens. Selecting the target is enough to list its photos, since the tree's signal
// calls showFolder.
void frmMain::moveFolder(int step) {
    TreeNode* target = isSearching() ? nullptr : tvwFolder->neighbour(step);
    if (!target) return;
    tvwFolder->select(target);
    leaveTree();
}

// Who looks at photos marks photos, not their folder. Other windows keep the keyboard.
void frmMain::leaveTree() {
    // focusWidget gives the widget that has the focus within this window, even while another
    // window is active. So the tree can be left while the user works in picInfo.
    if (focusWidget() == tvwFolder) photos->view()->setFocus();
}

// --- photos ----------------------------------------------------------------------------------------------

void frmMain::selectionChanged() {
    m_showItems.request();
    if (picInfo) picInfo->follow(photos->photos(), photos->selection(), !isSearching());
    updateTools();
}

void frmMain::showPhotoInfo() {
    if (!picInfo) return;
    leaveTree();
    photos->ensureSelectionVisible();
    basMoveForm::BringForward(picInfo);
}

void frmMain::copy() {
    vfaPicInfo->hasFocus() ? vfaPicInfo->copy() : photos->copy();
}

// The dialog edits the set of the current mode. The new columns are stored before the views are
// told, and the item pane is requested again because it shows its items by the same set.
void frmMain::editColumns() {
    using namespace mdlLX5RegView;
    const View view = columnsInUse();
    frmSetCols dialog(view, GetColumns(view), this);
    if (dialog.exec() != QDialog::Accepted) return;
    SetColumns(view, dialog.columns());
    photos->columnsChanged();
    m_showItems.request();
}

void frmMain::editOptions() {
    // Only the fonts have to reach an open window. The other options are read when they are next
    // needed, such as the open level in openMedium.
    if (frmOption(this).exec() == QDialog::Accepted && picInfo) picInfo->fontsChanged();
}

// It asks for a medium when none is open here.
void frmMain::startChecker() {
    // The folder is passed as one list element, so spaces in it don't split the argument. The
    // program runs detached and goes on after the viewer has ended.
    const QStringList place = medium.isOpen() ? QStringList(medium.folder()) : QStringList();
    if (!QProcess::startDetached(QCoreApplication::applicationDirPath() + "/LXXMLCHK", place))
        Messages::warn(this, "XMLチェックウィザードを開始できませんでした。");
}

// --- marks -----------------------------------------------------------------------------------------------

// In the tree those of the whole folder, as far as they are shown, unless one photo is shown alone; else the
// selected photos.
void frmMain::advanceCheck() {
    if (!medium.isOpen()) return;
    // The focus decides between folder and selection, which is why leaveTree moves it away from
    // the tree as soon as the user turns to photos.
    const bool isFolder = tvwFolder->hasFocus() && photos->mode() != PhotoViews::OnePhoto;
    const QList<int> ids = isFolder ? photos->photos() : photos->selection();
    if (ids.isEmpty()) return;
    if (!isFolder) photos->ensureSelectionVisible();
    reported([&] {
        const Database& database = medium.database();
        // All photos of the folder get one common mark, the one that follows the state that
        // PhotoChecks::of gives for them together.
        if (isFolder) return setChecks(ids, PhotoChecks::next(PhotoChecks::of(database, ids)));
        // Of several photos those that are behind move on, until all have the same mark.
        QMap<PhotoChecks::State, QList<int>> marked;
        // The map is sorted by state, so its first entry holds the photos with the lowest mark.
        // With marks 0, 0 and 1 the two photos at 0 move on and the third is left alone. Called
        // again, the command works on whatever is lowest then. ids isn't empty here, so first() is
        // valid.
        for (const int id : ids)
            marked[PhotoChecks::of(database, id)] << id;
        setChecks(marked.first(), PhotoChecks::next(marked.firstKey()));
    });
}

// The one place that writes marks, for this window and for picInfo. Afterwards the tree, the photo
// views and picInfo are refreshed, in that order, from the database.
void frmMain::setChecks(const QList<int>& ids, PhotoChecks::State state) {
    reported([&] {
        PhotoChecks::set(medium.database(), ids, state);
        tvwFolder->refreshChecks(medium.database(), m_viewType);
        // The flag follows the database instead of being set to true: once the last mark is taken
        // back there is nothing to ask about on closing.
        m_hasUnsavedChecks = PhotoChecks::anySet(medium.database());
    });
    photos->refreshChecks();
    if (picInfo) picInfo->checksChanged();
}

// The result matters to closeMedium, which keeps the medium open on false. The flag is then left
// set.
bool frmMain::saveChecks() {
    const bool isSaved = mdlVWCheck::SaveViewCheckFile(medium, this);
    if (isSaved) m_hasUnsavedChecks = false;
    return isSaved;
}

void frmMain::loadChecks() {
    if (m_hasUnsavedChecks &&
        !Messages::ask(this,
                       "閲覧チェックがまだ保存されていません。ファイルを開くと、現在の閲覧チェックは"
                       "失われます。\n\nよろしいですか？",
                       {}, QMessageBox::No, QMessageBox::Warning))
        return;
    // Past this point the marks in the database come from a file, so they count as saved. The
    // window returns to the folder list, and each view that shows marks is refreshed.
    if (!mdlVWCheck::LoadViewCheckFile(medium, this)) return;
    m_hasUnsavedChecks = false;
    atbMain->setPressed("IDM_MODE_LIST", true);
    showMode(false);
    reported([this] { tvwFolder->refreshChecks(medium.database(), m_viewType); });
    photos->refreshChecks();
    if (picInfo) picInfo->checksChanged();
}
