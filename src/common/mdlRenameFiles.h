// The log of photo numbers that changed, which linked delivery programs read.
#pragma once

class ProjectDatabase;

namespace mdlRenameFiles {

// The new number is 0 when the photo is gone. Only jobs that such a program keeps have a log; false for
// others.
bool WriteRenameLog(const ProjectDatabase& job, int newId, int oldId);

} // namespace mdlRenameFiles
