/*
 * Tests texts by their CP932 bytes, because the standards count bytes and group characters by code
 * ranges. CheckXMLString encodes a text, checks its length, then walks through the bytes, joins
 * pairs into one code and gives each code to CheckCharacter. That one asks either a plain list of
 * allowed bytes or, for the text classes, the table of tests. The findings are bits that add up
 * over the text; GetCheckMessage words one of them at a time. CharactersWith goes the other way
 * and names the characters behind a finding.
 */
#include "mdlCheckXMLString.h"

#include "Text.h"

#include <algorithm>
#include <array>
#include <cstring>

using namespace mdlCheckXMLString;

namespace {

bool within(unsigned code, unsigned first, unsigned last) {
    return code >= first && code <= last;
}

bool isDigit(unsigned code) {
    return within(code, '0', '9');
}

bool isFullWidthDigit(unsigned code) {
    return within(code, 0x824F, 0x8258);
}

bool isFullWidthLetter(unsigned code) {
    return within(code, 0x8260, 0x8279) || within(code, 0x8281, 0x829A);
}

// Full-width marks that have a half-width form.
bool isDoubledMark(unsigned code) {
    constexpr std::array<std::pair<unsigned, unsigned>, 14> ranges{{{0x8143, 0x8144},
                                                                    {0x8146, 0x8149},
                                                                    {0x814D, 0x814D},
                                                                    {0x814F, 0x8151},
                                                                    {0x815E, 0x815E},
                                                                    {0x8162, 0x8162},
                                                                    {0x8167, 0x816A},
                                                                    {0x816D, 0x8170},
                                                                    {0x817B, 0x817B},
                                                                    {0x8181, 0x8181},
                                                                    {0x8183, 0x8184},
                                                                    {0x818F, 0x8190},
                                                                    {0x8193, 0x8197},
                                                                    {0, 0}}};
    // The last row of the ranges is a filler of zeros, which a code of 0 would match without the
    // first test.
    return code && std::ranges::any_of(
                       ranges, [code](auto range) { return within(code, range.first, range.second); });
}

bool isForbiddenInFileNames(unsigned code) {
    // Both tests before the search are needed: strchr finds the closing zero of the list for code
    // 0, and it looks at the low byte only, so that the two-byte 0x835C (ソ) would pass for a
    // backslash (0x5C).
    return code && code < 0x80 && std::strchr("\\/,*?\":;<>|", int(code));
}

// The tests of the text classes in their order: a character gets the finding of the first that it meets.
struct TextTest {
    bool (*matches)(unsigned code);
    int finding;
    unsigned classes; // bit n for class n
};

constexpr unsigned bit(int characterClass) {
    return 1U << characterClass;
}

// The same four classes that isTextClass accepts. A further text class has to be added to both, or
// its characters would meet none of these tests.
constexpr unsigned allText = bit(FullWidth) | bit(TextNoLowerCase) | bit(MixedText) | bit(FullWidthFileName);

// The order decides: in FullWidth a "1" meets the row for digits first and is a HalfWidthDigit;
// below the row for 0x20 to 0x7F it would turn into OtherHalfWidth. A character outside every row
// that counts for its class is allowed.
constexpr TextTest textTests[] = {
    {[](unsigned c) { return c == '\t'; }, Tab, allText},
    {[](unsigned c) { return c == '\r' || c == '\n'; }, LineBreak, allText},
    {isDigit, HalfWidthDigit, bit(FullWidth)},
    {[](unsigned c) { return within(c, 'a', 'z'); }, LowerCaseLetter, bit(TextNoLowerCase)},
    {[](unsigned c) { return within(c, 0x20, 0x7F); }, OtherHalfWidth, bit(FullWidth)},
    {[](unsigned c) { return within(c, 0xA1, 0xDF); }, HalfWidthKatakana, allText},
    {isFullWidthDigit, FullWidthDigit, allText},
    {isFullWidthLetter, FullWidthLetter, allText},
    {isDoubledMark, FullWidthMark, allText}, // only when asked for
    {[](unsigned c) { return within(c, 0x8540, 0x889E); }, VendorCharacter1, allText},
    {[](unsigned c) { return within(c, 0xED40, 0xEEFC); }, VendorCharacter2, allText},
    {[](unsigned c) { return within(c, 0xFA40, 0xFC4B); }, VendorCharacter3, allText},
    {[](unsigned c) { return within(c, 0xF040, 0xF9FC); }, UserDefinedCharacter, allText},
    {isForbiddenInFileNames, FileNameCharacter, bit(FullWidthFileName)},
};

// Every range lies below 0x80, so half-width katakana and two-byte codes are refused in all these
// classes. UpperHalfWidth leaves out just 0x61 to 0x7A, the letters a to z.
bool isAllowedSingleByte(unsigned code, int characterClass) {
    switch (characterClass) {
    case DecimalDigits:
        return isDigit(code) || code == '.';
    case UpperHalfWidth:
        return within(code, 0x20, 0x60) || within(code, 0x7B, 0x7F);
    case HalfWidth:
        return within(code, 0x20, 0x7F);
    case UpperAlphanumeric:
        return isDigit(code) || within(code, 'A', 'Z') || code == '.' || code == '_';
    case DateCharacters:
        return isDigit(code) || code == '-';
    case NumberCharacters:
        return isDigit(code) || code == '-' || code == '.';
    default:
        return false;
    }
}

// Relies on the text classes having consecutive numbers, 4 to 7. A negative number becomes a huge
// one by the cast and falls outside.
bool isTextClass(int characterClass) {
    return within(unsigned(characterClass), FullWidth, FullWidthFileName);
}

// The gap from 0xA0 to 0xDF holds the half-width katakana, which are single bytes.
bool isLeadByte(uchar byte) {
    return within(byte, 0x81, 0x9F) || within(byte, 0xE0, 0xFC);
}

struct Message {
    int finding;
    const char16_t* alone;
    const char16_t* particle; // joins the label to the same text
};

constexpr char16_t vendorText[] = u"機種依存文字が使用されています。地名や人名などで特殊な文字が必要なときは"
                                  u"、平仮名もしくは片仮名などを使用して下さい。";

// Looked up by exactly one bit, so each finding needs its own row, even where the three vendor
// ranges share a text.
constexpr Message messages[] = {
    {NoFinding, u"エラーはありません。", u"には"},
    {Empty, u"入力されていません。", u"が"},
    {TooLong, u"入力文字数が最大数を超えています。", u"の"},
    {WrongLength, u"文字数が正しくありません。", u"の"},
    {ForbiddenCharacter, u"使用禁止文字が使用されています。", u"に"},
    {UnknownClass, u"無効なパラメータが渡されました。", u"に"},
    {MustBeEmpty, u"誤って文字が入力されています。空白にしてください。", u"に"},
    {WrongValue, u"誤ったデータが設定されています。", u"に"},
    {WrongDateOrder, u"日付の順番が正しくありません。", u"の"},
    {NotFullWidth, u"全角(2 バイト)文字になっていません。", u"が"},
    {XmlReserved, u"XML 予約文字([\"] [&] ['] [<] [>])が使用されています。", u"に "},
    {Tab, u"タブコードが使用されています。", u"に"},
    {LineBreak, u"改行コードが使用されています。", u"に"},
    {HalfWidthDigit, u"半角数字が使用されています。", u"に"},
    {LowerCaseLetter, u"半角英小文字が使用されています。", u"に"},
    {OtherHalfWidth, u"半角英字(半角記号含む)が使用されています。", u"に"},
    {HalfWidthKatakana, u"半角カタカナが使用されています。", u"に"},
    {FullWidthDigit, u"全角数字が使用されています。", u"に"},
    {FullWidthLetter, u"全角英字が使用されています。", u"に"},
    {FullWidthMark, u"半角で使用しなければいけないのに全角で使用している文字があります。", u"に"},
    {VendorCharacter1, vendorText, u"に"},
    {VendorCharacter2, vendorText, u"に"},
    {VendorCharacter3, vendorText, u"に"},
    {UserDefinedCharacter,
     u"外字が使用されています。地名や人名などで特殊な文字が必要なときは、平仮名もしくは片仮名などを使用して下"
     u"さい。",
     u"に"},
    {FileNameCharacter,
     u"Windows ファイル名の禁止文字([\\] [/] [:] [,] [;] [*] [?] [\"] [<] [>] [|]))が使用されています。",
     u"に "},
};

} // namespace

// Outside the text classes there is one possible fault, ForbiddenCharacter. Leaving early for them
// also keeps odd class numbers away from the shift in bit(). Full-width marks pass unless markFlag
// is set. Example: 0x8250 (１) in MixedText passes the rows for tabs, line breaks and half-width
// katakana and ends as FullWidthDigit.
int mdlCheckXMLString::CheckCharacter(unsigned code, int characterClass, bool markFlag) {
    if (!isTextClass(characterClass))
        return isAllowedSingleByte(code, characterClass) ? 0 : ForbiddenCharacter;
    for (const TextTest& test : textTests) {
        if (!(test.classes & bit(characterClass)) || (test.finding == FullWidthMark && !markFlag)) continue;
        if (test.matches(code)) return test.finding;
    }
    return 0;
}

// An empty text and an unknown class end the check at once; other findings are collected. Example:
// "ア1" in FullWidth with room for 10 bytes gives 0x8341 and 0x31, that is 3 bytes for 2
// characters: HalfWidthDigit (4096) and NotFullWidth (256), together 4352.
int mdlCheckXMLString::CheckXMLString(const QString& text, int characterClass, int maxBytes, bool exactLength,
                                      bool markFlag) {
    if (text.isEmpty()) return Empty;
    if (characterClass < DecimalDigits || characterClass > NumberCharacters) return UnknownClass;

    // What CP932 lacks counts as a question mark.
    QStringList lacking;
    QByteArray bytes = Text::toCp932(text, &lacking);
    // Encoded anew, so that each such character takes one byte of the limit and is tested as a
    // half-width mark; in FullWidth it brings OtherHalfWidth.
    if (!lacking.isEmpty()) {
        QString marked = text;
        for (const QString& character : lacking)
            marked.replace(character, QStringLiteral("?"));
        bytes = Text::toCp932(marked);
    }

    // Bytes count, not characters. With exactLength a text that is too long gets both bits: 10
    // bytes where 8 are due give 2 + 4 = 6.
    int findings = bytes.size() > maxBytes ? TooLong : 0;
    if (exactLength && bytes.size() != maxBytes) findings |= WrongLength;

    qsizetype characters = 0;
    for (qsizetype i = 0; i < bytes.size(); ++i, ++characters) {
        unsigned code = uchar(bytes[i]);
        // Steps over the second byte, which may have the value of an ASCII character and must not
        // be tested by itself. A first byte at the very end has no partner and is tested alone.
        if (isLeadByte(uchar(code)) && i + 1 < bytes.size()) code = code << 8 | uchar(bytes[++i]);
        const int finding = CheckCharacter(code, characterClass, markFlag);
        findings |= finding;
        // More characters could only bring the same bit again. Findings about the length are kept.
        if (finding && !isTextClass(characterClass)) return findings;
    }
    // Purely full-width text has exactly two bytes for each character. The mixed classes allow
    // half-width characters and are left out.
    if ((characterClass == FullWidth || characterClass == FullWidthFileName) &&
        bytes.size() != 2 * characters)
        findings |= NotFullWidth;
    return findings;
}

// Goes by code points, so surrogate pairs stay whole. The finding must be a single bit, as it is
// compared and not masked. Characters are tested as MixedText without markFlag: findings that only
// other classes bring, such as LowerCaseLetter, and FullWidthMark give an empty list.
QStringList mdlCheckXMLString::CharactersWith(const QString& text, int finding) {
    QStringList found;
    for (const char32_t character : text.toUcs4()) {
        const QString one = QString::fromUcs4(&character, 1);
        const QByteArray bytes = Text::toCp932(one);
        const unsigned code = bytes.size() > 1  ? uchar(bytes[0]) << 8 | uchar(bytes[1])
                              : bytes.isEmpty() ? 0
                                                : uchar(bytes[0]);
        const int meets = bytes.isEmpty() ? VendorCharacter1 : CheckCharacter(code, MixedText);
        if (meets == finding && !found.contains(one)) found << one;
    }
    return found;
}

// Several bits together match no row and give an empty text, so callers have to ask bit by bit.
// With a label the particle goes between: "工事名" and Empty give "工事名が入力されていません。"
QString mdlCheckXMLString::GetCheckMessage(int finding, const QString& label) {
    const auto found = std::ranges::find(messages, finding, &Message::finding);
    if (found == std::end(messages)) return {};
    const QString text = QString::fromUtf16(found->alone);
    return label.isEmpty() ? text : label + QString::fromUtf16(found->particle) + text;
}
