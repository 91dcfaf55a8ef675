// The folder below which new jobs are made.
#pragma once

#include <QString>

namespace mdlDataPath {

// The user's choice when it exists, else the folder 工事データ among the documents. It may not exist yet.
QString GetDataPath();
// The user's choice while it can't be reached; else empty.
QString GetLostPath();

} // namespace mdlDataPath
