// One running main program for each user and display: a second start brings the first one's window to the
// front. On another display it couldn't be seen, so there the program opens anew.
#pragma once

#include <QLocalServer>

namespace basPreventMultInstances {

// True when another instance runs and was told to come forward. Tells the user when an update has put other
// files in the place of those with which it runs.
bool ActivatePrevInstance();

// Listens for later starts for as long as it lives. A killed program leaves nothing that stands in its way.
class Instance {
public:
    Instance();

private:
    QLocalServer m_server;
};

// Brings the open dialog, else the main window or an open designer, to the front; restored when it is
// minimised.
void ActivateInstanceWindow();

} // namespace basPreventMultInstances
