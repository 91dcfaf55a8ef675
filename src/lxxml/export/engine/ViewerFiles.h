// The orderer's viewer as it ships, to go onto media beside the data.
#pragma once

#include "CFiles.h"

namespace ViewerFiles {

// Empty when it isn't installed.
CFiles of(const QString& folder); // on the medium; what starts it lies at the medium's top
qint64 size();                    // in clusters of a hard disk

} // namespace ViewerFiles
