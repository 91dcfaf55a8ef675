// Makes a text conform to a character class: each character that the class forbids is replaced by the first
// of its other forms that it allows.
#pragma once

#include "LXCMLIB8.h"

// The mode is a character class of the standards, or one of these; 0 allows every character.
enum ConversionMode {
    AnyCharacters = 0,
    DateMode = 7,
    FileNameMode = 13,
    FullWidthMode = 15,
};

LXCMLIB8::ConvertedText convertText(const QString& text, int mode, int limit, int options);
