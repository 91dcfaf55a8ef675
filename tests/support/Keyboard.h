// Types as a user does: into the window that has the keyboard, whatever field it leads the keys to.
#pragma once

#include <QString>
#include <Qt>

class QWindow;

namespace Keyboard {

// After a window that closed, the one below it gets the keyboard a moment later.
QWindow* windowInUse();

void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {});
// With "\t" and "\n" for Tab and Enter.
void type(const QString& text);

} // namespace Keyboard
