/*
 * Converts text to and from CP932, measures and cuts it by its bytes there, reads numbers from its
 * beginning, and brings its letters into narrow, wide or common forms. The functions for CP932
 * share one pair of tables, built at the first call and unchanged from then on. The others build
 * on each other: typedNumber reads what toKeys gives, toKeys narrows first and then replaces
 * dashes and marks, and toKatakana starts from toWide. Texts passed in stay as they are; results
 * are returned as new values.
 */
#include "Text.h"

#include "Failure.h"

#include <QRegularExpression>
#include <QStringDecoder>

#include <array>
#include <cmath>
#include <limits>
#include <memory>

namespace {

constexpr char16_t replacement = 0xfffd;

// The gap from A0 to DF holds the half-width katakana, which are single bytes.
constexpr bool isLead(uchar byte) {
    return (byte >= 0x81 && byte <= 0x9f) || (byte >= 0xe0 && byte <= 0xfc);
}

// These overlap with ASCII and with the lead bytes, so what a byte means can be told only by
// reading from the beginning of the text.
constexpr bool isTrail(uchar byte) {
    return byte >= 0x40 && byte <= 0xfc && byte != 0x7f;
}

// Both directions as plain tables: one look-up a character, and the bytes that Windows would choose where
// CP932 has a character more than once.
struct Cp932 {
    // Indexed by the code, lead byte in the high half; 0 where CP932 has no character, and for NUL
    // itself.
    std::array<char16_t, 0x10000> toUnicode{};
    std::array<quint16, 0x10000> fromUnicode{}; // 0: can't be encoded (except for NUL)

    Cp932() {
        for (int byte = 0; byte < 0x80; ++byte)
            pair(quint16(byte), char16_t(byte));
        // The katakana lie in the same order in both: B1 becomes FF61 + 10, which is ｱ, U+FF71.
        for (int byte = 0xa1; byte < 0xe0; ++byte)
            pair(quint16(byte), char16_t(0xff61 + byte - 0xa1));

        QStringDecoder decoder("CP932");
        const auto row = [&](int lead) {
            for (int trail = 0x40; trail <= 0xfc; ++trail) {
                if (!isTrail(uchar(trail))) continue;
                const char bytes[] = {char(lead), char(trail)};
                const QString text = decoder.decode(QByteArrayView(bytes, 2));
                // A pair that failed must not leave a state behind that spoils the next one.
                decoder.resetState();
                if (text.size() == 1 && text[0] != QChar(replacement))
                    pair(quint16(lead << 8 | trail), text[0].unicode());
            }
        };
        // The first code of a character wins. Rows ED and EE repeat what FA to FC hold, and come last.
        for (int lead = 0x81; lead <= 0xfc; ++lead)
            if (isLead(uchar(lead)) && lead != 0xed && lead != 0xee) row(lead);
        // pair() still enters these codes in toUnicode, so they can be read, but a character that
        // has a code already keeps it for writing.
        row(0xed);
        row(0xee);

        // This copies finished codes, so it must follow the rows. 〜 gets the code of ～ and
        // therefore comes back from CP932 as ～.
        for (const auto& [other, mark] : Text::markTwins)
            fromUnicode[other] = fromUnicode[mark];
    }

    void pair(quint16 code, char16_t character) {
        toUnicode[code] = character;
        if (fromUnicode[character] == 0) fromUnicode[character] = code;
    }

    bool has(char16_t character) const { return fromUnicode[character] != 0 || character == 0; }
    // What CP932 lacks has code 0 and so counts as one byte.
    int bytes(char16_t character) const { return fromUnicode[character] > 0xff ? 2 : 1; }
};

const Cp932& cp932() {
    // The tables take 256 KB, so they are built directly on the heap.
    static const auto table = std::make_unique<Cp932>();
    return *table;
}

// Half-width marks whose full-width form isn't found by a fixed distance.
constexpr std::pair<char16_t, char16_t> markPairs[] = {
    {u' ', 0x3000}, {u'"', 0x201d}, {u'\'', 0x2019}, {u'`', 0x2018}, {u'\\', 0xffe5}};

// The full-width forms of ASCII follow in the same order: A, 0x41, lies 0xfee0 below Ａ, 0xff21.
constexpr int wideDistance = 0xff01 - 0x21;

constexpr QStringView dashes = u"‐‑–—―−－ーｰ";

// Radicals that fonts draw like the kanji beside them, where Unicode doesn't say so or names an older form.
constexpr QStringView radicals =
    u"⺟母⺠民⺩王⺫目⻁虎⻄西⻆角⻑長⻘青⻝食⻣骨⻤鬼⻨麦⻩黄⻫斉⻭歯⻯竜⻲亀⼾戸⿈黄";

bool isRadical(char32_t code) {
    return code >= 0x2e80 && code <= 0x2fd5;
}

QString kanjiOf(QChar radical) {
    // Radicals stand at the even places, each followed by its kanji. The table is asked before
    // Unicode, which would turn ⼾ into the older 戶 instead of 戸.
    for (qsizetype i = 0; i < radicals.size(); i += 2)
        if (radicals[i] == radical) return radicals[i + 1];
    return QString(radical).normalized(QString::NormalizationForm_KC);
}

// Selectors of other forms, joiners, marks of the direction: fonts don't draw them.
bool isInvisible(char32_t code) {
    // Selectors are nonspacing marks too, so toCommonLetters has to ask this before isMark, or
    // they would stay in the text.
    const bool isSelector = (code >= 0xfe00 && code <= 0xfe0f) || (code >= 0xe0100 && code <= 0xe01ef);
    return isSelector || QChar::category(code) == QChar::Other_Format;
}

bool isMark(char32_t code) {
    return QChar::category(code) == QChar::Mark_NonSpacing;
}

} // namespace

namespace Text {

QByteArray toCp932(QStringView text, QStringList* unencodable) {
    const Cp932& table = cp932();
    // No UTF-16 unit takes more than two bytes, so the loop can write without checking for room.
    QByteArray bytes(text.size() * 2, Qt::Uninitialized);
    char* out = bytes.data();
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t character = text[i].unicode();
        if (table.has(character)) {
            const quint16 code = table.fromUnicode[character];
            if (code > 0xff) *out++ = char(code >> 8);
            *out++ = char(code);
            continue;
        }
        // A letter outside the 16-bit range is listed whole, not as two halves, and both halves
        // are passed over.
        const bool isPair = text[i].isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate();
        if (unencodable) {
            const QString lacking = text.mid(i, isPair ? 2 : 1).toString();
            if (!unencodable->contains(lacking)) unencodable->append(lacking);
        }
        if (isPair) ++i;
    }
    bytes.truncate(out - bytes.constData());
    return bytes;
}

QString fromCp932(QByteArrayView bytes) {
    const Cp932& table = cp932();
    QString text(bytes.size(), Qt::Uninitialized);
    QChar* out = text.data();
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        const uchar byte = uchar(bytes[i]);
        char16_t character = 0;
        // A lead byte without a valid second byte is looked up alone and becomes U+FFFD; the byte
        // after it is then read for itself. So 81 0A keeps its line feed. A valid pair without a
        // character gives one U+FFFD for both bytes.
        if (isLead(byte) && i + 1 < bytes.size() && isTrail(uchar(bytes[i + 1])))
            character = table.toUnicode[byte << 8 | uchar(bytes[++i])];
        else
            character = table.toUnicode[byte];
        *out++ = QChar(character || byte == 0 ? character : replacement);
    }
    text.truncate(out - text.constData());
    return text;
}

bool isCp932(QStringView text) {
    const Cp932& table = cp932();
    return std::all_of(text.begin(), text.end(), [&](QChar c) { return table.has(c.unicode()); });
}

qsizetype byteLength(QStringView text) {
    const Cp932& table = cp932();
    qsizetype length = 0;
    for (const QChar c : text)
        length += table.bytes(c.unicode());
    return length;
}

QString leftBytes(const QString& text, qsizetype bytes) {
    const Cp932& table = cp932();
    qsizetype length = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        length += table.bytes(text[i].unicode());
        if (length <= bytes) continue;
        // With "aあ" and 2 bytes, the length goes from 1 to 3 at あ, and "a" is returned. If the
        // second half of a surrogate pair is too much, the first half goes too.
        return text.left(i > 0 && text[i].isLowSurrogate() && text[i - 1].isHighSurrogate() ? i - 1 : i);
    }
    return text;
}

double leadingNumber(QStringView text) {
    QByteArray number;
    // Set at each digit, so "1e+" gives 1 and a lone "-" gives 0.
    qsizetype complete = 0; // an exponent counts only with its digits
    bool hasDigit = false, hasPoint = false, hasExponent = false;
    for (const QChar c : text) {
        if (c == u' ' || c == u'\t' || c == u'\n') continue;
        const bool isDigit = c >= u'0' && c <= u'9';
        const char last = number.isEmpty() ? '\0' : number.back();
        if (isDigit) {
            hasDigit = true;
        } else if (c == u'+' || c == u'-') {
            // A sign may stand at the very beginning or right after the exponent's letter;
            // elsewhere it ends the number, as in "5-3", which gives 5.
            if (last != '\0' && last != 'e') break;
        } else if (c == u'.') {
            if (hasPoint || hasExponent) break;
            hasPoint = true;
        } else if (c == u'e' || c == u'E') {
            if (!hasDigit || hasExponent) break;
            hasExponent = true;
        } else {
            break;
        }
        number += c == u'E' ? 'e' : char(c.unicode());
        if (isDigit) complete = number.size();
    }
    return number.left(complete).toDouble();
}

double typedNumber(const QString& text) {
    return leadingNumber(toKeys(text));
}

int roundToLong(double value) {
    const double rounded = std::nearbyint(value);
    // Written as a negation so that NaN fails as well. The rounded value is tested: 2147483647.4
    // still fits, 2147483647.5 doesn't.
    if (!(rounded >= std::numeric_limits<int>::min() && rounded <= std::numeric_limits<int>::max()))
        throw Failure(Failure::Overflow, QStringLiteral("オーバーフローしました。"));
    return int(rounded);
}

QString toCommonLetters(const QString& text) {
    const auto isCommon = [](QChar c) {
        const char32_t code = c.unicode();
        return !c.isSurrogate() && !isRadical(code) && !isMark(code) && !isInvisible(code);
    };
    if (std::ranges::all_of(text, isCommon)) return text;
    QString common;
    // Whole code points are needed, since some selectors lie outside 16 bits. The text isn't
    // normalized as a whole, because that would also replace variant kanji in names, such as
    // U+FA19 by 神.
    for (const char32_t code : text.toUcs4()) {
        if (isInvisible(code)) continue;
        if (isMark(code) && !common.isEmpty()) {
            // か and U+3099 become が. A mark that finds no joined form stays behind its letter.
            const QString joined = (common.last(1) + QChar(code)).normalized(QString::NormalizationForm_C);
            if (joined.size() == 1) {
                common.back() = joined[0];
                continue;
            }
        }
        common += isRadical(code) ? kanjiOf(QChar(code)) : QString::fromUcs4(&code, 1);
    }
    return common;
}

QString toHyphens(const QString& text) {
    QString plain = text;
    for (QChar& c : plain)
        if (dashes.contains(c)) c = u'-';
    return plain;
}

QString toKeys(const QString& text) {
    constexpr char16_t marks[][2] = {{u'、', u','}, {u'､', u','},  {u'。', u'.'},
                                     {u'｡', u'.'},  {u'・', u'/'}, {u'･', u'/'}};
    // toNarrow already deals with ， ． and ／, so the table needs just the Japanese marks: ２０２４・５・１
    // becomes 2024/5/1.
    QString keys = toHyphens(toNarrow(text));
    for (const auto& [mark, key] : marks)
        keys.replace(mark, key);
    return keys;
}

QString toNarrow(const QString& text) {
    QString narrow = text;
    for (QChar& c : narrow) {
        const char16_t character = c.unicode();
        if (character >= 0xff01 && character <= 0xff5e) c = QChar(character - wideDistance);
        for (const auto& [half, full] : markPairs)
            if (character == full) c = QChar(half);
    }
    return narrow;
}

QString toWide(const QString& text) {
    QString wide;
    wide.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t character = text[i].unicode();
        if (character >= 0xff61 && character <= 0xff9f) {
            // A run of half-width katakana at once, so that a voice mark joins its letter.
            qsizetype end = i;
            while (end < text.size() && text[end].unicode() >= 0xff61 && text[end].unicode() <= 0xff9f)
                ++end;
            // Normalizing turns ｶﾞ into ガ. A voice mark without a fitting letter becomes a
            // combining one, which the replacements turn into a mark that stands alone: ｱﾞ gives
            // ア゛.
            wide += text.mid(i, end - i)
                        .normalized(QString::NormalizationForm_KC)
                        .replace(QChar(0x3099), QChar(0x309b))
                        .replace(QChar(0x309a), QChar(0x309c));
            // The loop's own step then leads to the first character after the run.
            i = end - 1;
            continue;
        }
        char16_t full = character;
        if (character >= 0x21 && character <= 0x7e) full = char16_t(character + wideDistance);
        // Comes after the fixed distance and overrules it: a backslash becomes ￥, not ＼.
        for (const auto& [half, mark] : markPairs)
            if (character == half) full = mark;
        wide += QChar(full);
    }
    return wide;
}

QString toKatakana(const QString& text) {
    QString reading = toWide(text);
    for (QChar& letter : reading)
        if (letter >= u'ぁ' && letter <= u'ゖ') letter = QChar(letter.unicode() + (u'ァ' - u'ぁ'));
    return reading;
}

int compareIgnoringCase(QStringView a, QStringView b) {
    return a.compare(b, Qt::CaseInsensitive);
}

QString withWideNumbers(const QString& text) {
    // Digits after a decimal point aren't padded, because they compare correctly from the left:
    // 1.25 becomes 0000000001.25 and stays before 1.3. In "No.9" no digit precedes the point, so
    // the 9 is padded.
    static const QRegularExpression wholeNumber(QStringLiteral("(?<!\\d)(?<!\\d\\.)\\d+"));
    constexpr int width = 10;
    QString result;
    qsizetype end = 0;
    for (const QRegularExpressionMatch& number : wholeNumber.globalMatch(text)) {
        // Numbers longer than the width stay whole, without zeros before them.
        result += text.mid(end, number.capturedStart() - end) + number.captured().rightJustified(width, u'0');
        end = number.capturedEnd();
    }
    return result + text.mid(end);
}

} // namespace Text
