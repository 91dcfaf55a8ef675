// The value rules of the standards: which characters a text may hold and how many bytes it may take. The
// checks of delivery media test with them, and the conversion of what users type obeys them.
#pragma once

#include <QString>
#include <QStringList>

namespace mdlCheckXMLString {

enum CharacterClass {
    DecimalDigits = 1,  // digits and full stop
    UpperHalfWidth = 2, // half-width without lower-case letters
    HalfWidth = 3,
    FullWidth = 4,       // full-width kana, kanji and marks; no digits, no letters
    TextNoLowerCase = 5, // half-width upper-case, digits and marks among full-width kana and kanji
    MixedText = 6,       // the same with lower-case letters
    FullWidthFileName = 7,
    UpperAlphanumeric = 8, // digits, upper-case letters, full stop and low line
    DateCharacters = 9,    // digits and hyphen
    NumberCharacters = 10, // digits, hyphen and full stop
};

// What can be wrong with a text, as a set of bits.
enum Finding {
    NoFinding = 0,
    Empty = 1,
    TooLong = 2,
    WrongLength = 4,
    ForbiddenCharacter = 8,
    UnknownClass = 16,
    MustBeEmpty = 32,
    WrongValue = 64,
    WrongDateOrder = 128,
    NotFullWidth = 256,
    XmlReserved = 512,
    Tab = 1024,
    LineBreak = 2048,
    HalfWidthDigit = 4096,
    LowerCaseLetter = 8192,
    OtherHalfWidth = 16384,
    HalfWidthKatakana = 32768,
    FullWidthDigit = 65536,
    FullWidthLetter = 131072,
    FullWidthMark = 262144,
    VendorCharacter1 = 524288,
    VendorCharacter2 = 1048576,
    VendorCharacter3 = 2097152,
    UserDefinedCharacter = 4194304,
    FileNameCharacter = 8388608,
};

int CheckXMLString(const QString& text, int characterClass, int maxBytes, bool exactLength = false,
                   bool markFlag = false);

// The message for one bit, with or without the item's label in front; empty for an unknown bit.
QString GetCheckMessage(int finding, const QString& label = {});

// Those characters of a text that bring a finding of the text classes, each once. What Shift_JIS lacks counts
// as VendorCharacter1.
QStringList CharactersWith(const QString& text, int finding);

// What one character, by its CP932 code, breaks in a class; 0 when it is allowed.
int CheckCharacter(unsigned code, int characterClass, bool markFlag = false);

} // namespace mdlCheckXMLString
