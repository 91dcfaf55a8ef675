// The user's settings of an older version, for the first start of this one.
#pragma once

namespace mdlLXRegConvert {

// Takes over recent jobs and folders, options and what was set for printing. Once: not when this version has
// been started before.
void ConvertOldSettings();

} // namespace mdlLXRegConvert
