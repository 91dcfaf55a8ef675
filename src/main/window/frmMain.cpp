#include "frmMain.h"

#include "CommandHandlers.h"
#include "Failure.h"
#include "FolderPane.h"
#include "Icons.h"
#include "MainCommands.h"
#include "MainFormView.h"
#include "Paths.h"
#include "PhotoPane.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlLX5RegView.h"
#include "mdlLX6App.h"
#include "mdlLX6Help.h"
#include "mdlLXDBMain.h"

#include <QApplication>
#include <QCloseEvent>
#include <QFileInfo>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QStatusBar>
#include <QToolBar>

using namespace basRegCtrlEx;

static const QString common = QStringLiteral("Common");

frmMain::frmMain()
    : atbMain(new CommandBars(this, MainCommands::commands(), MainCommands::menus())),
      session(mdlLXDBMain),
      folders(new FolderPane(session)),
      photos(new PhotoPane(session)),
      m_status(new QLabel),
      m_activePane(folders) {
    setObjectName("frmMain");
    setWindowTitle(mdlLX6App::GetAppTitle());
    setWindowIcon(Icons::get("photo"));

    atbMain->fillMenuBar(menuBar(), MainCommands::menuBar);
    for (const CommandBars::Menu& bar : MainCommands::toolBars())
        atbMain->addToolBar(bar.id, bar.items);
    atbMain->toolBar("表示")->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    insertToolBarBreak(atbMain->toolBar("写真一覧")); // a second row, once a job is open
    connect(atbMain, &CommandBars::run, this, &frmMain::run);

    layOut();
    for (const auto& addHandlers :
         {addFileCommands, addFolderCommands, addPhotoCommands, addPhotoInfoCommands, addDeliveryCommands,
          addHelpCommands, addImportCommands, addJobCommands})
        addHandlers(*this);
    listen();
    UpdateToolStates();
    restorePlace();
}

void frmMain::layOut() {
    panes = new MainFormView(folders, photos);
    setCentralWidget(panes);
    statusBar()->setObjectName("sbrMain");
    statusBar()->addWidget(m_status);
}

void frmMain::listen() {
    connect(&session, &JobSession::opened, this, &frmMain::jobChanged);
    connect(&session, &JobSession::closed, this, &frmMain::jobChanged);
    connect(&session, &JobSession::returned, this, &frmMain::jobChanged);
    connect(&session, &JobSession::standardChanged, this, &frmMain::jobChanged);
    connect(&session, &JobSession::idle, this, &frmMain::updateSoon);
    connect(&session, &JobSession::foldersChanged, this, &frmMain::updateSoon);
    connect(&session, &JobSession::photosChanged, this, &frmMain::updateSoon);
    connect(folders, &FolderPane::folderChosen, photos, &PhotoPane::showFolder);
    connect(folders, &FolderPane::folderChosen, this, &frmMain::updateSoon);
    connect(folders, &FolderPane::countsChanged, this, &frmMain::updateSoon);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, const QWidget* now) {
        if (now) focusChanged(now); // else the user looks at another program, or this window goes
    });
}

void frmMain::jobChanged() {
    const ProjectDatabase& job = session.database();
    if (!session.isOpen())
        panes->setView(MainView::NoJob);
    else if (panes->view() == MainView::NoJob)
        panes->setView(MainView::FolderList);
    state.standard = session.isOpen() ? std::optional(job.GetStandardSettings()) : std::nullopt;
    state.hasDesignFile =
        session.isOpen() && QFileInfo(Paths::resolve(job.GetDataFolder() + "/design.dt")).isFile();
    SetStandardCaptions(job.GetManageInfoCaption());
    UpdateToolStates();
}

void frmMain::focusChanged(const QWidget* now) {
    for (QWidget* pane : std::initializer_list<QWidget*>{folders, photos}) {
        if (!pane->isAncestorOf(now) || m_activePane == pane) continue;
        m_activePane = pane;
        updateSoon();
    }
}

// --- commands -----------------------------------------------------------------------------------------

void frmMain::handle(const QString& ids, const Handler& handler, const QWidget* pane) {
    for (const QString& id : ids.split(u' ', Qt::SkipEmptyParts))
        m_handlers[id].insert(pane, handler);
}

frmMain::Handler frmMain::handlerOf(const QString& id) const {
    const auto handlers = m_handlers.value(MainCommands::menuTwin(id));
    return handlers.value(m_activePane, handlers.value(nullptr));
}

void frmMain::run(const QString& id) {
    if (session.isBusy()) return;
    if (const Handler handler = handlerOf(id)) handler();
}

void frmMain::UpdateToolStates() {
    if (session.isBusy()) return; // "idle" asks again
    state.view = panes->view();
    state.photosHaveFocus = m_activePane == photos;
    for (const auto& fillIn : m_stateParts)
        fillIn(state);
    m_status->setText(folders->photoCounts());

    const ToolStates states = ToolStates::of(state);
    setUpdatesEnabled(false);
    for (const CommandBars::Command& command : MainCommands::commands()) {
        const bool isMenu = atbMain->action(command.id)->menu();
        atbMain->setEnabled(command.id,
                            states.enabled.value(command.id, true) && (isMenu || handlerOf(command.id)));
    }
    for (auto [id, on] : states.visible.asKeyValueRange())
        atbMain->setVisible(id, on);
    for (auto [id, on] : states.pressed.asKeyValueRange())
        atbMain->setPressed(id, on);
    for (auto [name, on] : states.toolBars.asKeyValueRange())
        atbMain->toolBar(name)->setVisible(on);
    setUpdatesEnabled(true);
    emit commandsUpdated();
}

void frmMain::SetStandardCaptions(const QString& infoName) {
    for (const char* id : {"IDM_KOJIINFO", "IDM_KOJIINFOB"}) {
        atbMain->setCaption(id, infoName + "(&K)...");
        atbMain->setTip(id, infoName);
    }
    atbMain->setCaption("TOOL_DATACHK_INDEX", infoName + "のデータチェック設定(&C)...");
    atbMain->setTip("TOOL_DATACHK_INDEX", infoName + "のデータチェック設定");
}

void frmMain::SetTaikeiCaptions(const QString& title) {
    atbMain->setCaption("IDM_ADD_TAIKEI", title + "の追加(&T)...");
    atbMain->setTip("IDM_ADD_TAIKEI", title + "の追加");
}

// --- place and size, kept in twips ----------------------------------------------------------------------

void frmMain::restorePlace() {
    basMoveForm::RestoreForm(this, common, {0, 0, 9600, 6000});
    constexpr int maximised = 2;
    if (GetAppSettingLong(common, "State", maximised) == maximised) setWindowState(Qt::WindowMaximized);
}

void frmMain::savePlace() {
    if (!isMinimized()) SaveAppSetting(common, "State", isMaximized() ? 2 : 0);
    basMoveForm::SaveForm(this, common);
}

// Nothing but work on the job keeps the window open; each step goes on past a failed one.
void frmMain::closeEvent(QCloseEvent* event) {
    if (session.isBusy()) return event->ignore();
    attempt([this] { session.close(true); });
    attempt([this] { savePlace(); });
    attempt([] { mdlLX6Help::CloseHelp(); });
    attempt(mdlLX5RegView::SaveViewSettings);
    attempt([] {
        const int task = GetAppSettingLong("Recent", "RecentTask", 2);
        if (task != 2 && task != 3) SaveAppSetting("Recent", "RecentTask", 2);
    });
    attempt([] { mdlLXDBMain.CloseAllDatabases(); });
    QMainWindow::closeEvent(event);
}
