// The pictures of the windows, by what they mean: "folder", "open", "print" (src/controls/icons).
#pragma once

#include <QIcon>
#include <QString>

namespace Icons {

// A null icon when there is no picture of that name.
QIcon get(const QString& name);

} // namespace Icons
