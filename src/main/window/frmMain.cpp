/*
 * Builds the main window and ties the job session, the folder and photo panes and the commands
 * together. Signals of the session run either jobChanged(), which brings view, title and command
 * state in line with the job, or just a later update of the commands. A chosen folder goes from
 * the folder pane to the photo pane. Closing the window closes the job first, and saves settings
 * only when that isn't refused.
 */
#include "frmMain.h"

#include "CommandHandlers.h"
#include "Failure.h"
#include "FocusRing.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "Icons.h"
#include "MainCommands.h"
#include "MainFormView.h"
#include "Paths.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "ThumbnailGrid.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "mdlLX5RegView.h"
#include "mdlLX6App.h"
#include "mdlLX6Help.h"
#include "mdlLXDBMain.h"

#include <QCloseEvent>
#include <QDrag>
#include <QFileInfo>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QStatusBar>
#include <QToolBar>

using namespace basRegCtrlEx;

static const QString common = QStringLiteral("Common");

// Members are initialised in the order of their declaration in the header, whatever the order
// here. The panes need the session, MainFormView needs both panes, and commands needs all of
// these, so a new member must be declared after those it uses.
frmMain::frmMain()
    : atbMain(new CommandBars(this, MainCommands::commands(), MainCommands::menus())),
      session(mdlLXDBMain),
      folders(new FolderPane(session)),
      photos(new PhotoPane(session)),
      panes(new MainFormView(folders, photos)),
      commands(this, session, atbMain, panes, folders, photos),
      m_status(new QLabel) {
    setObjectName("frmMain");
    setWindowTitle(mdlLX6App::GetAppTitle());
    setWindowIcon(Icons::get("photo"));

    atbMain->fillMenuBar(menuBar(), MainCommands::menuBar);
    for (const CommandBars::Menu& bar : MainCommands::toolBars())
        atbMain->addToolBar(bar.id, bar.items);
    atbMain->toolBar("表示")->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    insertToolBarBreak(atbMain->toolBar("写真一覧")); // a second row, once a job is open

    layOut();
    // Each function adds its handlers to the same commands object. The function of a new handler
    // file must be listed here, or its commands get no handlers.
    for (const auto& addHandlers :
         {addFileCommands, addFolderCommands, addPhotoCommands, addPhotoInfoCommands, addDeliveryCommands,
          addHelpCommands, addImportCommands, addJobCommands, addLabelCommands, addOptionCommands,
          addPrintCommands, addBackupCommands, addSearchCommands, addAlbumCommands, addPanoramaCommands,
          addRenumberCommands, addSendCommands, addSheetCommands})
        addHandlers(commands);
    listen();
    commands.UpdateToolStates();
    restorePlace();
}

void frmMain::layOut() {
    setCentralWidget(panes);
    for (QWidget* view :
         std::initializer_list<QWidget*>{folders->tvwFolder, photos->thumbnails(), photos->table()})
        new FocusRing(view);
    statusBar()->setObjectName("sbrMain");
    statusBar()->addWidget(m_status);
}

void frmMain::listen() {
    // These four can change view, title or standard and need the whole of jobChanged(); the three
    // after them only affect which commands are possible.
    connect(&session, &JobSession::opened, this, &frmMain::jobChanged);
    connect(&session, &JobSession::closed, this, &frmMain::jobChanged);
    connect(&session, &JobSession::returned, this, &frmMain::jobChanged);
    connect(&session, &JobSession::standardChanged, this, &frmMain::jobChanged);
    connect(&session, &JobSession::idle, &commands, &CommandContext::updateSoon);
    connect(&session, &JobSession::foldersChanged, &commands, &CommandContext::updateSoon);
    connect(&session, &JobSession::photosChanged, &commands, &CommandContext::updateSoon);
    const auto showFolder = [this] {
        // A folder chosen while search results are shown doesn't replace them.
        if (panes->view() != MainView::SearchResult) photos->showFolder(folders->currentFolder());
    };
    connect(folders, &FolderPane::folderChosen, this, showFolder);
    // A text that couldn't be saved may have kept the user from the folder that he has clicked.
    const auto goOn = [this, showFolder] {
        folders->choose();
        // Loads the folder only if the photo pane shows another one, so that an ordinary end of
        // editing leaves the list alone.
        if (photos->folder() != folders->currentFolder()) showFolder();
    };
    // Queued, so that the table is done with ending the edit before its contents may be exchanged.
    connect(photos->table(), &FlexGrid::editEnded, this, goOn, Qt::QueuedConnection);
    connect(folders, &FolderPane::folderChosen, &commands, &CommandContext::updateSoon);
    connect(folders, &FolderPane::countsChanged, &commands, &CommandContext::updateSoon);
    connect(&commands, &CommandContext::updated, this, [this] {
        m_status->setText(panes->view() == MainView::SearchResult ? QString() : folders->photoCounts());
    });
}

void frmMain::jobChanged() {
    const ProjectDatabase& job = session.database();
    // An open job changes the view only from NoJob, so search results stay when just the standard
    // has changed.
    if (!session.isOpen())
        panes->setView(MainView::NoJob);
    else if (panes->view() == MainView::NoJob)
        panes->setView(MainView::FolderList);
    const LinkMode link = commands.state.linkMode;
    const bool isFromHestrel = link == LinkMode::HestrelKoji || link == LinkMode::HestrelGyomu;
    setWindowTitle(mdlLX6App::GetAppTitle() +
                   (session.isOpen() && job.IsReadOnly() ? "（読み取り専用）" : "") +
                   (isFromHestrel ? "    [ Hestrelから起動中 ]" : ""));
    // Without an open job the state must not keep the settings of the last one. The fields of the
    // state are filled before UpdateToolStates(), which works from them.
    commands.state.standard = session.isOpen() ? std::optional(job.GetStandardSettings()) : std::nullopt;
    commands.state.hasDesignFile =
        session.isOpen() && QFileInfo(Paths::resolve(job.GetDataFolder() + "/design.dt")).isFile();
    commands.SetStandardCaptions(job.GetManageInfoCaption());
    commands.UpdateToolStates();
    if (session.isOpen()) commands.takeFocusBack();
}

void frmMain::changeEvent(QEvent* event) {
    QMainWindow::changeEvent(event);
    // The event comes both when the window becomes active and when it stops being so; only the
    // first is meant.
    if (event->type() == QEvent::ActivationChange && isActiveWindow() && session.isOpen())
        commands.takeFocusBack();
}

// --- place and size, kept in twips ----------------------------------------------------------------------

void frmMain::restorePlace() {
    // At 96 dpi a pixel is 15 twips, so 15000 and 10500 stand for 1000 and 700 pixels.
    basMoveForm::RestoreForm(this, common, {0, 0, 15000, 10500});
    basMoveForm::RestoreMaximised(this, common);
}

// Nothing but work on the job keeps the window open; each step goes on past a failed one.
void frmMain::closeEvent(QCloseEvent* event) {
    QDrag::cancel(); // its picture is a window, too: with Qt 6.8 the program would run on without any other
    // A busy session isn't even asked to close. The fallback of true lets a close() that fails
    // count as done, so that an error can't lock the user in; only an answer of false keeps the
    // window open.
    if (session.isBusy() || !attemptOr(true, [this] { return session.close(true); })) return event->ignore();
    // Saved only from here on, because an ignored event has returned above and the window lives
    // on.
    attempt([this] { basMoveForm::SaveMaximised(this, common); });
    attempt([] { mdlLX6Help::CloseHelp(); });
    attempt(mdlLX5RegView::SaveViewSettings);
    attempt([] {
        // Only 2 and 3 may stay stored: a 5 becomes 2. A missing entry is read as 2 and isn't
        // written.
        const int task = GetAppSettingLong("Recent", "RecentTask", 2);
        if (task != 2 && task != 3) SaveAppSetting("Recent", "RecentTask", 2);
    });
    attempt([] { mdlLXDBMain.CloseAllDatabases(); });
    QMainWindow::closeEvent(event);
}
