// Libraries of the as-built products, which may not be installed. Each is tried once in a run of the program.
#pragma once

namespace mdlZTTmk {

bool IsAsBuiltMasterAvailable();
bool IsDrawLibraryAvailable();

} // namespace mdlZTTmk
