// Text as the standards and the older data have it: Shift_JIS in its Windows form (CP932), lengths in
// bytes, numbers that begin a text.
#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

namespace Text {

// Bytes in CP932. Marks that it has in another form take that one: 〜 − ¥ µ become ～ － ￥ μ. What CP932
// lacks is never written: it is left out and, when asked for, listed in unencodable.
QByteArray toCp932(QStringView text, QStringList* unencodable = nullptr);
QString fromCp932(QByteArrayView bytes);
bool isCp932(QStringView text);

// The number of bytes that the text takes in CP932; what it lacks counts as a question mark.
qsizetype byteLength(QStringView text);
// The longest beginning that fits in the bytes; no character is split.
QString leftBytes(const QString& text, qsizetype bytes);

// The value of the number with which the text begins, 0 without one. Blanks, tabs and line feeds are
// passed over wherever they stand; the decimal point is always a full stop.
double leadingNumber(QStringView text);
// The same for what a user has typed, with an input method perhaps.
double typedNumber(const QString& text);
// Rounds halves to the even neighbour. Out of the range of 32 bits: Failure::Overflow.
int roundToLong(double value);

// The same text in the letters that Japanese systems use: a mark joins the letter before it (Macs part them),
// a radical becomes the kanji that it stands for (PDF files have them), what can't be seen goes. All other
// forms of letters stay, those of names too.
QString toCommonLetters(const QString& text);
// Every kind of dash as "-", and the long vowel mark, which input methods give for one. For numbers, codes
// and dates only: names need theirs.
QString toHyphens(const QString& text);
// What a user has typed as a number, code or date, as its keys say it: in Japanese, input methods give
// full-width digits, ー for the key -, and 、。・ for the keys , . and /.
QString toKeys(const QString& text);

// Marks of Shift_JIS that other systems and keyboards write in a form of their own, beside that of Windows.
inline constexpr char16_t markTwins[][2] = {{u'〜', u'～'}, {u'−', u'－'}, {u'‖', u'∥'},  {u'¥', u'￥'},
                                            {u'£', u'￡'},  {u'¢', u'￠'}, {u'¬', u'￢'}, {u'—', u'―'},
                                            {u'–', u'－'},  {u'·', u'・'}, {u'µ', u'μ'},  {u'Å', u'\u212b'}};

// Half-width forms of full-width letters, digits, marks and blanks; katakana stay as they are.
QString toNarrow(const QString& text);
// Full-width forms of everything that has one, katakana with their voice marks included.
QString toWide(const QString& text);
// The same, with katakana for hiragana: the form of readings.
QString toKatakana(const QString& text);
// Equality and order without regard to letter case, full-width letters included.
int compareIgnoringCase(QStringView a, QStringView b);

// Compares as its numbers do: "No.9" before "No.10".
QString withWideNumbers(const QString& text);

} // namespace Text
