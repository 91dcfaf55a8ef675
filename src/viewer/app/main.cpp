// lxvw80, the orderer's viewer of delivery media. The command line may name a medium: its folder, or a file
// on it.
#include "Application.h"
#include "mdlMain.h"

int main(int argc, char** argv) {
    Application application(argc, argv);
    return mdlMain::Main();
}
