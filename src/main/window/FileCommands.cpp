#include "CommandHandlers.h"
#include "LXMNINF8.h"
#include "frmMain.h"
#include "frmSelectStandardP.h"
#include "mdlCreateObject.h"

static void chooseStandard(frmMain& window) {
    if (!window.session.isOpen()) return;
    if (frmSelectStandardP(window.session.database(), &window).exec() == QDialog::Accepted)
        emit window.session.standardChanged();
}

void ShowManageInfo(frmMain& window, int cursorPos) {
    if (!window.session.isOpen()) return;
    const auto info = mdlCreateObject::CreateManageInfo();
    if (!info) return;
    const JobSession::HandOver handOver(window.session);
    info->DataFile = handOver.file();
    info->PortalFlags = int(window.state.linkMode);
    info->Show(&window, cursorPos);
}

void addFileCommands(frmMain& window) {
    window.handle("IDM_DBCLOSE", [&] { window.session.close(true); });
    window.handle("DATA_STANDARD", [&] { chooseStandard(window); });
    if (mdlCreateObject::IsInstalled("LXMNINF8"))
        window.handle("IDM_KOJIINFO", [&] { ShowManageInfo(window, 0); });
    window.handle("IDM_QUIT", [&] { window.close(); });
}
