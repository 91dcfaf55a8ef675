// The folder chooser that windows share.
#pragma once

#include "CSHBF.h"

#include <memory>

namespace basVQSHBF {

inline std::unique_ptr<CSHBF> CreateFolderBrowser() {
    return std::make_unique<CSHBF>();
}

} // namespace basVQSHBF
