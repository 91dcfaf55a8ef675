// The pictures of the windows, by what they mean: "folder", "open", "print" (src/controls/icons).
#pragma once

#include <QIcon>
#include <QString>

namespace Icons {

// A null icon when there is no picture of that name.
QIcon get(const QString& name);

// A classification folder of a level: 1 to 5 have colours of their own, the others are plain.
QIcon folder(int level, bool open);
// The same for any other yellow picture.
QIcon get(const QString& name, int level);

} // namespace Icons
