// Temporary files, in a folder that only the user can read.
#pragma once

#include <QString>

namespace basTempPath {

// Ends in a separator; empty on failure.
QString GetTempFolder();
// Makes a new, empty file and gives its full name; empty on failure.
QString MakeTempFileName(const QString& prefix);
// The same in another folder; in the temporary one when that doesn't exist.
QString MakeTempFileNameIn(const QString& folder, const QString& prefix);

} // namespace basTempPath
