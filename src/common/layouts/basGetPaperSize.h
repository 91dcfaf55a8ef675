// The papers by their Windows numbers: names and sizes.
#pragma once

#include "CDesignSheets.h"

#include <QStringView>

#include <span>

namespace basGetPaperSize {

// Papers of these numbers have no size of their own.
inline constexpr int UserSize = 42; // the sheet tells it

struct Paper {
    int number;
    QStringView name;
    int shortSide, longSide; // twips; 0 when the number tells no size
};

std::span<const Paper> papers();
QString GetPaperName(int paperNumber);

// In twips; 0 × 0 for a number that tells no size. Orientation 0 is upright, any other lies across.
CSize GetPaperSize(int paperNumber, int orientation);

} // namespace basGetPaperSize
