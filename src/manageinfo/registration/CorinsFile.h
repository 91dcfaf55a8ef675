// Files of CORINS, the registration system for works: XML, or the older form with commas.
#pragma once

#include "CodeTexts.h"

namespace CorinsFile {

// The first record of a file; nothing when it can't be read as one.
std::optional<Karte> ReadFileXML(const QString& path, const CodeTexts& codes);
std::optional<Karte> ReadFileCFD(const QString& path, const CodeTexts& codes);

} // namespace CorinsFile
