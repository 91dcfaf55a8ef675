// LX80, the main program.
#include "Application.h"
#include "mdlMain.h"

int main(int argc, char** argv) {
    Application application(argc, argv);
    Application::setApplicationVersion(LX_VERSION);
    return mdlMain::Main();
}
