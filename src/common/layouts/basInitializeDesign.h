// Layouts that are made by themselves: boxes for one to four photos on a paper of any size.
#pragma once

#include "CDesignSheets.h"

namespace basInitializeDesign {

enum class Captions { Left, Right }; // the side that they take

// A layout with one page, under the first free key. The setting DefaultStyle tells which of the two ways
// below places the boxes.
CDesignSheet CreateNewSheet(const CDesignSheets& others, const QString& name, int sizeNo, int orientation,
                            int photos, Captions side);

// As measured on A4, scaled to the paper.
void ApplyStandardLayout(CDesignSheet& sheet, int photos, Captions side);
// From fixed margins. The caption of a single photo always stands at the left.
void ApplyComputedLayout(CDesignSheet& sheet, int photos, Captions side);

// Those that ship with the programs, with the keys "1" to "4" and captions at the right.
CDesignSheets BuiltInSheets();

} // namespace basInitializeDesign
