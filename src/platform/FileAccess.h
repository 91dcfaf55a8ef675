// Who may use a file.
#pragma once

#include <QString>

namespace FileAccess {

// For a file that is to take another's place: its owner and group as far as the user may, and its rights.
void copy(const QString& from, const QString& to);

} // namespace FileAccess
