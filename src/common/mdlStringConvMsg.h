// Tells the user what the last string conversion changed, unless he doesn't want to hear it.
#pragma once

class QWidget;

namespace mdlStringConvMsg {

// Forced: also when the notice is switched off.
void ShowStringConvMessage(QWidget* owner, bool force = false);

} // namespace mdlStringConvMsg
