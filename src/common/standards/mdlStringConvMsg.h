// Tells the user what was changed in his texts, beside his work.
#pragma once

#include "mdlStringConv.h"

namespace mdlStringConvMsg {

// Nothing when there are no changes. Once the user has switched the notice off it tells no widths any more,
// other spellings once, and always what got lost; forced: everything.
void ShowStringConvMessage(const TextChanges& changes, bool force = false);

} // namespace mdlStringConvMsg
