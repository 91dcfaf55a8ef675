// Into which form a black-and-white drawing is converted.
#pragma once

#include "PhotoFiles.h"

class QWidget;

namespace frmSelectFileType {

// JPEG when the user doesn't decide.
PhotoFiles::Form choose(QWidget* owner);

} // namespace frmSelectFileType
