// How a window looks to its user.
#pragma once

#include <QWidget>

namespace WindowLook {

// Texts and tabs that don't fit, and controls that reach out of their place, a line each. A text may be cut
// when a tool tip tells it in full. With KEEP_PICTURES=FOLDER a picture of the window stays there under the
// name.
QString faults(QWidget& window, const QString& name);

} // namespace WindowLook
