#include "CommandHandlers.h"
#include "frmMain.h"

// Binds two commands to the window, which must outlive the handlers.
void addFileCommands(frmMain& window) {
    window.handle("IDM_DBCLOSE", [&] { window.session.close(true); });
    window.handle("IDM_QUIT", [&] { window.close(); });
}
