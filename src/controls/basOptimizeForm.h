// Sizes of windows that are given by their inner area.
#pragma once

#include "basScreen.h"

#include <QWidget>

namespace basOptimizeForm {

// Makes the inner area at least as large as wanted (twips); a measure that isn't positive stays.
inline void SetClientSize(QWidget* form, double width, double height) {
    if (form) form->resize(form->size().expandedTo(basScreen::toPixels(width, height)));
}

} // namespace basOptimizeForm
