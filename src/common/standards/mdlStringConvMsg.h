// Tells the user what was changed in his texts.
#pragma once

#include "mdlStringConv.h"

class QWidget;

namespace mdlStringConvMsg {

// Nothing when there are no changes. Once the user has switched the notice off it tells no widths any more,
// other spellings once, and always what got lost; forced: everything.
void ShowStringConvMessage(QWidget* owner, const TextChanges& changes, bool force = false);

} // namespace mdlStringConvMsg

// The changes in the texts of all windows, told in one notice. It opens when nobody has typed or clicked for
// a second: until then the keys are meant for a field.
namespace ConversionNotice {

void add(const TextChanges& changes);
void show();   // at once: the user has finished his input
void forget(); // he has given it up

} // namespace ConversionNotice
