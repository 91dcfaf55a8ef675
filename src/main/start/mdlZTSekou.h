// Folders for the works that a construction plan lists.
#pragma once

#include "mdlStringConv.h"

class ProjectDatabase;

namespace mdlZTSekou {

enum class Result { Nothing, Added };
// Adds those that the job lacks below 施工状況写真 and 出来形管理写真, all or none. Nothing: the plan lists
// no works. The changes are in names that didn't conform to the job's standard. Throws.
Result ImportSekouFolders(ProjectDatabase& job, const QString& planFile, TextChanges& changes);

} // namespace mdlZTSekou
