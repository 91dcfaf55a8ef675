/*
 * Defines the job database that the library's code shares.
 */
#include "mdlLXDB.h"

ProjectDatabase mdlLXDB(ProjectDatabase::Owner::Library);
