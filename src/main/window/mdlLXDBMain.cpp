/*
 * Defines the one ProjectDatabase that the main window's session works with.
 */
#include "mdlLXDBMain.h"

ProjectDatabase mdlLXDBMain(ProjectDatabase::Owner::MainProgram);
