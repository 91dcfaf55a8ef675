// The job whose record this library has open.
#pragma once

#include "ProjectDatabase.h"

extern ProjectDatabase mdlLXDB;
