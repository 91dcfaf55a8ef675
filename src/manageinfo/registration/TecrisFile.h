// Files of TECRIS, the registration system for engagements: KEIYAKU.FD, HENKO.FD and KANRYO.FD.
#pragma once

#include "CodeTexts.h"

namespace TecrisFile {

// What a file tells; nothing when it can't be read as one.
std::optional<Karte> ReadFile(const QString& path, const CodeTexts& codes);

} // namespace TecrisFile
