#include "CommandHandlers.h"
#include "frmMain.h"
#include "frmSplash.h"
#include "mdlLX6Help.h"
#include "mdlQuestionMail.h"

#include <QFileInfo>

void addHelpCommands(frmMain& window) {
    window.handle("IDM_CONTENTS", [&] { mdlLX6Help::ShowHelpContents(&window); });
    window.handle("IDM_MANUAL", [&] { mdlLX6Help::ShowManual(&window); });
    window.handle("IDM_HOMEPAGE", [&] { mdlLX6Help::OpenHomePage(&window); });
    window.handle("IDM_DOWNLOAD", [&] { mdlLX6Help::OpenDownloadPage(&window); });
    window.handle("IDM_SUPPORT", [&] { mdlLX6Help::OpenSupportPage(&window); });
    window.handle("IDM_QUESTIONMAIL", [&] { mdlQuestionMail::SendQuestionMail(&window); });
    window.handle("IDM_VERSION", [&] { frmSplash::ShowVersionInfo(&window); });

    window.atbMain->setVisible("IDM_MANUAL", QFileInfo(mdlLX6Help::GetManualPath()).isFile());
}
