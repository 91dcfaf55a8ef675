// Tells the user what the last string conversion changed, unless he doesn't want to hear it.
#pragma once

#include <QString>

class QWidget;

namespace mdlStringConvMsg {

// Forced: also when the notice is switched off.
void ShowStringConvMessage(QWidget* owner, bool force = false);
// The same for changes that were collected, as mdlStringConv describes them.
void ShowConversions(QWidget* owner, const QString& changes, bool force = false);

} // namespace mdlStringConvMsg
