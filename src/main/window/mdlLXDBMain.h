// The open job of the main program.
#pragma once

#include "ProjectDatabase.h"

extern ProjectDatabase mdlLXDBMain;
