// The text beside the folders of a divided delivery: how to bring them onto discs.
#pragma once

#include <QString>

namespace DivisionNote {

// Throws Failure.
void write(const QString& folder);

} // namespace DivisionNote
