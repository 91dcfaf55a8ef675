/*
 * Connects the help menu with the functions that show help, pages and version, and runs the
 * update. Only the update has steps of its own: the download comes first, then the window closes,
 * then the installer starts.
 */
#include "CommandHandlers.h"
#include "frmSplash.h"
#include "mdlLX6Help.h"
#include "mdlQuestionMail.h"
#include "mdlUpdate.h"

#include <QApplication>
#include <QFileInfo>

// The installer takes the place of a program that runs: it waits until the window is closed.
static void checkForUpdate(QWidget* window) {
    mdlUpdate::CheckUpdate(window);
    if (mdlUpdate::GetDownloadedFile().isEmpty()) return;
    QApplication::setQuitOnLastWindowClosed(false); // the user is told when nothing takes the installer
    // False when something refuses to close: the installer isn't started then, and the program
    // goes on.
    if (window->close()) {
        mdlUpdate::RunDownloadedFile();
        // Needed because closing the last window no longer ends the program by itself.
        QApplication::quit();
    }
    QApplication::setQuitOnLastWindowClosed(true);
}

void addHelpCommands(CommandContext& context) {
    context.handle("IDM_CONTENTS", [&] { mdlLX6Help::ShowHelpContents(context.window); });
    context.handle("IDM_MANUAL", [&] { mdlLX6Help::ShowManual(context.window); });
    context.handle("IDM_HOMEPAGE", [&] { mdlLX6Help::OpenHomePage(context.window); });
    context.handle("IDM_DOWNLOAD", [&] { mdlLX6Help::OpenDownloadPage(context.window); });
    context.handle("IDM_SUPPORT", [&] { mdlLX6Help::OpenSupportPage(context.window); });
    context.handle("IDM_QUESTIONMAIL", [&] { mdlQuestionMail::SendQuestionMail(context.window); });
    context.handle("IDM_UPDATECHECK", [&] { checkForUpdate(context.window); });
    context.handle("IDM_VERSION", [&] { frmSplash::ShowVersionInfo(context.window); });

    // Looked up once, at the start: a manual that is put there later shows only after the next
    // start.
    context.atbMain->setVisible("IDM_MANUAL", QFileInfo(mdlLX6Help::GetManualPath()).isFile());
}
