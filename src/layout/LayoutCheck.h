// What would keep an album from showing a layout as it was drawn.
#pragma once

#include "CDesignSheets.h"

#include <QStringList>

namespace LayoutCheck {

// A question for each problem; the user may save all the same.
QStringList questions(const CDesignSheet& sheet);

} // namespace LayoutCheck
