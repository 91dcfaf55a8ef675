// LX80, the main program.
#include "Application.h"
#include "mdlMain.h"

int main(int argc, char** argv) {
    Application application(argc, argv);
    return mdlMain::Main();
}
