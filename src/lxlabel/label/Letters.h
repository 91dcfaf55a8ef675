// Texts whose letters are placed one by one.
#pragma once

#include "PageText.h"

#include <vector>

// The size of a label's font is the height of its lines. This is the font whose lines are as high.
CFont fontOfHeight(const CFont& font);

std::vector<PageText> lettersOf(const QString& text, const CFont& font);
