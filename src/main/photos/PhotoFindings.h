// What the last check of the job's data found about its photos.
#pragma once

#include "ErrLogs.h"

namespace PhotoFindings {

// Null logs stand for no check.
bool has(const ErrLogs* logs, int photo);
// The findings of a photo, in lines of 50 characters. With a limit no more than that many characters are
// given.
QString text(const ErrLogs* logs, int photo, int limit = 0);

} // namespace PhotoFindings
