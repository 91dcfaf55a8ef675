// The classification file: works in five levels, from the business category down to the subkind, under a
// title.
#pragma once

#include "FolderOutline.h"

#include <optional>

namespace TaikeiFile {

inline constexpr int levels = 5;

// Throws when the file can't be read to its end.
FolderOutline read(const QString& path);

// What a file holds: one row for each path of names. What Shift_JIS lacks is left out and listed.
QByteArray make(const QString& title, const QList<QStringList>& rows, QStringList* unencodable = nullptr);

// Whether a row has a name below a missing one: nothing can stand there, so it ends before that.
bool isCutShort(const QStringList& row);

// The title of a file's first line; nothing when that line is a row already.
std::optional<QString> titleOf(const QString& firstLine);

} // namespace TaikeiFile
