// Reads RTF of any program into formatted text. Input may be broken or hostile: what isn't understood is
// passed over, and what has been read so far counts.
#include "RtfText.h"
#include "Text.h"

#include <QHash>
#include <QStringDecoder>

#include <algorithm>
#include <string_view>
#include <unordered_map>

namespace {

// What a control word does. Words that differ only in detail, such as the kinds of underline,
// share one.
enum class Word {
    Bold,
    Italic,
    Underline,
    NoUnderline,
    Strike,
    Face,
    HalfPoints,
    Color,
    Plain,
    ParagraphDefaults,
    Alignment,
    Character,
    Unicode,
    UnicodeFallback,
    Binary,
    FontTable,
    ColorTable,
    Skipped,
    Red,
    Green,
    Blue,
    Charset,
    CodePage,
    DefaultFace,
};

struct Meaning {
    Word word;
    int value = 0; // of the character, the alignment
};

// Names are matched with their letter case. A word that isn't here has no effect, but the text
// behind it still counts, so a group whose text must not show needs an entry or a \* in front.
const std::unordered_map<std::string_view, Meaning> meanings = {
    {"b", {Word::Bold}},
    {"i", {Word::Italic}},
    {"ul", {Word::Underline}},
    {"uld", {Word::Underline}},
    {"uldb", {Word::Underline}},
    {"ulw", {Word::Underline}},
    {"ulth", {Word::Underline}},
    {"ulwave", {Word::Underline}},
    {"uldash", {Word::Underline}},
    {"ulnone", {Word::NoUnderline}},
    {"strike", {Word::Strike}},
    {"striked", {Word::Strike}},
    {"f", {Word::Face}},
    {"fs", {Word::HalfPoints}},
    {"cf", {Word::Color}},
    {"plain", {Word::Plain}},
    {"pard", {Word::ParagraphDefaults}},
    {"ql", {Word::Alignment, 0}},
    {"qc", {Word::Alignment, Qt::AlignHCenter}},
    {"qr", {Word::Alignment, Qt::AlignRight}},
    {"qj", {Word::Alignment, Qt::AlignJustify}},
    {"par", {Word::Character, u'\n'}},
    {"sect", {Word::Character, u'\n'}},
    {"page", {Word::Character, u'\n'}},
    {"row", {Word::Character, u'\n'}},
    {"line", {Word::Character, 0x2028}},
    {"tab", {Word::Character, u'\t'}},
    {"cell", {Word::Character, u'\t'}},
    {"emdash", {Word::Character, 0x2014}},
    {"endash", {Word::Character, 0x2013}},
    {"emspace", {Word::Character, 0x2003}},
    {"enspace", {Word::Character, 0x2002}},
    {"bullet", {Word::Character, 0x2022}},
    {"lquote", {Word::Character, 0x2018}},
    {"rquote", {Word::Character, 0x2019}},
    {"ldblquote", {Word::Character, 0x201c}},
    {"rdblquote", {Word::Character, 0x201d}},
    {"u", {Word::Unicode}},
    {"uc", {Word::UnicodeFallback}},
    {"bin", {Word::Binary}},
    {"fonttbl", {Word::FontTable}},
    {"colortbl", {Word::ColorTable}},
    {"red", {Word::Red}},
    {"green", {Word::Green}},
    {"blue", {Word::Blue}},
    {"fcharset", {Word::Charset}},
    {"ansicpg", {Word::CodePage}},
    {"deff", {Word::DefaultFace}},
    // Groups whose text is not the document's.
    {"stylesheet", {Word::Skipped}},
    {"info", {Word::Skipped}},
    {"pict", {Word::Skipped}},
    {"header", {Word::Skipped}},
    {"headerl", {Word::Skipped}},
    {"headerr", {Word::Skipped}},
    {"headerf", {Word::Skipped}},
    {"footer", {Word::Skipped}},
    {"footerl", {Word::Skipped}},
    {"footerr", {Word::Skipped}},
    {"footerf", {Word::Skipped}},
    {"footnote", {Word::Skipped}},
    {"xe", {Word::Skipped}},
    {"tc", {Word::Skipped}},
};

// The code page that a font's character set stands for. Sets 0 to 2 tell nothing: Japanese programs write
// them for Japanese text too, so the document's own code page holds.
int codePageOf(int charset, int documentCodePage) {
    switch (charset) {
    case 128:
        return 932;
    case 129:
        return 949;
    case 134:
        return 936;
    case 136:
        return 950;
    case 161:
        return 1253;
    case 162:
        return 1254;
    case 204:
        return 1251;
    case 238:
        return 1250;
    default:
        return documentCodePage;
    }
}

bool isLeadByte(int codePage, uchar byte) {
    // The gap from 0xa0 to 0xdf holds half-width katakana, which are single bytes.
    if (codePage == 932) return (byte >= 0x81 && byte <= 0x9f) || (byte >= 0xe0 && byte <= 0xfc);
    return (codePage == 949 || codePage == 936 || codePage == 950) && byte >= 0x81 && byte <= 0xfe;
}

QString decoded(int codePage, const QByteArray& bytes) {
    if (codePage == 932) return Text::fromCp932(bytes);
    // The decoder may know a code page under either name. If it knows neither, Latin-1 at least
    // gives a character for each byte.
    QStringDecoder decoder("windows-" + QByteArray::number(codePage));
    if (!decoder.isValid()) decoder = QStringDecoder("CP" + QByteArray::number(codePage));
    return decoder.isValid() ? QString(decoder(bytes)) : QString::fromLatin1(bytes);
}

// Reads in one pass. The top of m_groups is the state in force: an opening brace copies it, a
// closing one drops the copy, and control words change it. Escaped bytes gather in m_bytes,
// because a character may need two of them, and are decoded before anything that could change the
// font or the target. Text then goes where the target of its group sends it.
class Reader {
public:
    // One group lies below the document's own, so there is always a state to read and change.
    explicit Reader(QStringView rtf) : m_rtf(rtf) { m_groups.push_back({}); }
    RtfText read();

private:
    // Where the text of a group goes. Groups inside it inherit this until a word of theirs sets
    // another.
    enum class Target : uchar { Body, FontTable, ColorTable, Nothing };
    struct Group {
        int face = -1; // the default one
        // 12 points.
        int halfPoints = 24;
        int color = 0;
        int unicodeFallback = 1;
        Qt::Alignment alignment;
        Target target = Target::Body;
        bool bold = false, italic = false, underline = false, strike = false;
    };
    struct Face {
        QString name;
        int charset = 0;
    };
    // Keeps broken input from growing the stack without end.
    static constexpr size_t DeepestGroup = 1000;

    Group& group() { return m_groups.back(); }
    void openGroup();
    void closeGroup();
    void readControl();
    void apply(const Meaning& meaning, int value, bool hasValue);
    void put(QChar c);
    void putByte(uchar byte);
    void flushBytes();
    CFont currentFont() const;
    int codePage() const;
    bool skipFallback(); // true for what only stands in for a Unicode character

    QStringView m_rtf;
    qsizetype m_at = 0;
    std::vector<Group> m_groups;
    // Open groups beyond the deepest one. They are only counted, so that their closing braces
    // don't close others.
    size_t m_tooDeep = 0;

    QHash<int, Face> m_faces;
    int m_face = 0; // whose entry is being read
    int m_defaultFace = 0;
    int m_codePage = 932;
    // In the order of the table, which is what the number of a \cf word refers to.
    std::vector<unsigned> m_colors;
    unsigned m_color = 0;

    QByteArray m_bytes; // of characters that aren't decoded yet
    bool m_leadByte = false;
    int m_fallback = 0; // characters still to be passed over
    // While this is false, put may lengthen the last run without working out the font again.
    bool m_fontChanged = true;
    RtfText m_result;
};

RtfText Reader::read() {
    m_result.text.reserve(m_rtf.size() / 4);
    while (m_at < m_rtf.size() && !m_groups.empty()) {
        const QChar c = m_rtf[m_at++];
        switch (c.unicode()) {
        case u'{':
            openGroup();
            break;
        case u'}':
            closeGroup();
            break;
        case u'\\':
            readControl();
            break;
        case u'\r':
        case u'\n':
        case u'\0':
            break;
        default:
            // A plain character counts as one of those that stand in for a Unicode character.
            if (skipFallback()) break;
            // The second byte of a Japanese character may stand unescaped.
            if (m_leadByte && c.unicode() < 0x80)
                putByte(uchar(c.unicode()));
            else
                put(c);
        }
    }
    // Bytes at the very end have nothing behind them that would have decoded them.
    flushBytes();

    // The last paragraph's end only closes it.
    if (m_result.text.endsWith(u'\n')) {
        m_result.text.chop(1);
        // The run gives up the character too, since the lengths of all runs must add up to the
        // text; an empty run may not stay.
        if (--m_result.runs.back().length == 0) m_result.runs.pop_back();
    } else {
        // Each '\n' has stored the alignment of its paragraph, so only a last one without an end
        // is still missing: "a\par b" has two paragraphs, one stored by put and one here.
        m_result.paragraphs.push_back(m_groups.empty() ? Qt::Alignment() : group().alignment);
    }
    return std::move(m_result);
}

void Reader::openGroup() {
    flushBytes();
    // What stands in for a Unicode character doesn't reach beyond a brace.
    m_fallback = 0;
    if (m_groups.size() < DeepestGroup)
        m_groups.push_back(m_groups.back());
    else
        ++m_tooDeep;
}

void Reader::closeGroup() {
    flushBytes();
    m_fallback = 0;
    if (m_tooDeep > 0) {
        --m_tooDeep;
        return;
    }
    if (m_groups.size() <= 2) { // the document's own group: keep its last state
        // Moving to the end stops read, so whatever follows the document is ignored, while the
        // state stays for the alignment of the last paragraph.
        m_at = m_rtf.size();
        return;
    }
    m_groups.pop_back();
    // The group outside may have another font. Opening a group needs no such mark, as it starts
    // with a copy.
    m_fontChanged = true;
}

void Reader::readControl() {
    if (m_at >= m_rtf.size()) return;
    const char16_t first = m_rtf[m_at].unicode();
    const auto isLetter = [](char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); };

    if (!isLetter(first)) {
        ++m_at;
        if (first == u'\'') {
            bool isHex = false;
            const int byte = m_rtf.mid(m_at, 2).toInt(&isHex, 16);
            // A text that breaks off within the two digits must not move the position past its
            // end.
            m_at = std::min(m_at + 2, m_rtf.size());
            // skipFallback comes first, so that even an unreadable byte counts as one character
            // passed over. Zero bytes are dropped.
            if (!skipFallback() && isHex && byte > 0) putByte(uchar(byte));
        } else if (first == u'*') {
            group().target = Target::Nothing; // a kind of group that only newer programs know
        } else if (skipFallback()) {
        } else if (first == u'\\' || first == u'{' || first == u'}') {
            m_leadByte ? putByte(uchar(first)) : put(QChar(first));
        } else if (first == u'~') {
            put(QChar(QChar::Nbsp));
        } else if (first == u'_') {
            put(QChar(0x2011)); // a hyphen that doesn't break
        } else if (first == u'\r' || first == u'\n') {
            // A backslash before a line end means the same as \par, though a bare line end means
            // nothing.
            put(u'\n');
        }
        return;
    }

    // Longer names are cut but read to their end. No known word comes near this length, so a cut
    // name matches none.
    char name[32];
    size_t length = 0;
    for (; m_at < m_rtf.size() && isLetter(m_rtf[m_at].unicode()); ++m_at)
        if (length < sizeof name) name[length++] = char(m_rtf[m_at].unicode());
    bool negative = false;
    // A minus without a digit behind it isn't part of the word and stays as text.
    if (m_at + 1 < m_rtf.size() && m_rtf[m_at] == u'-' && m_rtf[m_at + 1].isDigit()) {
        negative = true;
        ++m_at;
    }
    int value = 0;
    bool hasValue = false;
    // The limit keeps the value within nine digits, which fit an int. Further digits are still
    // passed over, or they would appear as text.
    for (; m_at < m_rtf.size() && m_rtf[m_at] >= u'0' && m_rtf[m_at] <= u'9'; ++m_at, hasValue = true)
        if (value < 100'000'000) value = value * 10 + (m_rtf[m_at].unicode() - u'0');
    // One blank belongs to the word; a second one is text.
    if (m_at < m_rtf.size() && m_rtf[m_at] == u' ') ++m_at;

    const auto meaning = meanings.find(std::string_view(name, length));
    if (meaning != meanings.end()) apply(meaning->second, negative ? -value : value, hasValue);
}

void Reader::apply(const Meaning& meaning, int value, bool hasValue) {
    if (meaning.word == Word::Binary) {
        // Raw data may hold braces and backslashes, so it is jumped over unread. A negative length
        // jumps nowhere, and one too long stops at the end.
        m_at = std::min(m_at + std::max(value, 0), m_rtf.size());
        return;
    }
    if (meaning.word == Word::Character && skipFallback()) return;
    // The bytes so far belong to the old font and its code page, so they must be decoded before
    // the state changes.
    flushBytes();
    Group& now = group();
    // \b and \b1 switch on, \b0 switches off.
    const bool on = !hasValue || value != 0;
    const auto change = [this](auto& member, auto next) {
        member = next;
        m_fontChanged = true;
    };
    switch (meaning.word) {
    case Word::Bold:
        change(now.bold, on);
        break;
    case Word::Italic:
        change(now.italic, on);
        break;
    case Word::Underline:
        change(now.underline, on);
        break;
    case Word::NoUnderline:
        change(now.underline, false);
        break;
    case Word::Strike:
        change(now.strike, on);
        break;
    case Word::Face:
        if (now.target == Target::FontTable)
            m_face = value;
        else
            change(now.face, value);
        break;
    case Word::HalfPoints:
        // At most 1638 points; without a number, 12.
        change(now.halfPoints, hasValue ? std::clamp(value, 1, 3276) : 24);
        break;
    case Word::Color:
        change(now.color, value);
        break;
    case Word::Plain: {
        // Only the formatting of characters goes back to its defaults. If the target went too,
        // hidden text would appear in the body.
        Group plain;
        plain.target = now.target;
        plain.alignment = now.alignment;
        plain.unicodeFallback = now.unicodeFallback;
        change(now, plain);
        break;
    }
    case Word::ParagraphDefaults:
        now.alignment = {};
        break;
    case Word::Alignment:
        now.alignment = Qt::Alignment(meaning.value);
        break;
    case Word::Character:
        put(QChar(char16_t(meaning.value)));
        break;
    case Word::Unicode:
        // RTF writes these as signed 16-bit numbers, and the cast brings the negative ones back:
        // -28416 is 0x9100. A character beyond 16 bits comes as two such words, whose halves end
        // up side by side.
        put(QChar(char16_t(value)));
        m_fallback = now.unicodeFallback;
        break;
    case Word::UnicodeFallback:
        now.unicodeFallback = std::clamp(value, 0, 16);
        break;
    case Word::FontTable:
        now.target = Target::FontTable;
        break;
    case Word::ColorTable:
        now.target = Target::ColorTable;
        break;
    case Word::Skipped:
        now.target = Target::Nothing;
        break;
    case Word::Red:
        // The parts are combined bit by bit, which needs m_color to be 0 at the start of an entry.
        // Red 255, green 128 and blue 0 give 0x0080ff.
        m_color |= unsigned(value & 0xff);
        break;
    case Word::Green:
        m_color |= unsigned(value & 0xff) << 8;
        break;
    case Word::Blue:
        m_color |= unsigned(value & 0xff) << 16;
        break;
    case Word::Charset:
        // Applies to the entry that the last \f in the font table named.
        m_faces[m_face].charset = value;
        break;
    case Word::CodePage:
        m_codePage = value;
        break;
    case Word::DefaultFace:
        m_defaultFace = value;
        break;
    case Word::Binary:
        break;
    }
}

void Reader::put(QChar c) {
    // Characters must stay in order behind bytes still waiting. When flushBytes itself calls this,
    // it has already emptied m_bytes, so the two don't go round in circles.
    flushBytes();
    switch (group().target) {
    case Target::Body:
        if (c.unicode() < 0x20 && c != u'\t' && c != u'\n') return;
        // A changed font goes through append, which still joins the runs if the fonts turn out
        // equal. So \b\b0 splits nothing.
        if (m_fontChanged || m_result.runs.empty()) {
            m_fontChanged = false;
            m_result.append(QStringView(&c, 1), currentFont());
        } else {
            m_result.text += c;
            ++m_result.runs.back().length;
        }
        // The alignment at the end of a paragraph counts, wherever in the paragraph it was set.
        if (c == u'\n') m_result.paragraphs.push_back(group().alignment);
        break;
    case Target::FontTable:
        if (c != u';') m_faces[m_face].name += c;
        break;
    case Target::ColorTable:
        if (c == u';') {
            // Each semicolon ends an entry, even an empty one, which gets colour 0. Leaving it out
            // would shift the numbers of all that follow.
            m_colors.push_back(m_color);
            m_color = 0;
        }
        break;
    case Target::Nothing:
        break;
    }
}

void Reader::putByte(uchar byte) {
    if (group().target == Target::Nothing) return;
    // A byte right after a lead byte is never one itself: in 93 FA (日) the FA lies in the range of
    // lead bytes too, but completes the character.
    m_leadByte = !m_leadByte && isLeadByte(codePage(), byte);
    m_bytes += char(byte);
}

void Reader::flushBytes() {
    if (m_bytes.isEmpty()) return;
    if (m_leadByte) m_bytes.chop(1); // half a character
    m_leadByte = false;
    // Decoded as one piece, in the code page of the state in force. That is why callers flush
    // before they change it.
    const QString text = decoded(codePage(), std::exchange(m_bytes, {}));
    if (group().target == Target::FontTable)
        m_faces[m_face].name += text;
    else
        for (const QChar c : text)
            put(c);
}

int Reader::codePage() const {
    const Group& now = m_groups.back();
    // Within the font table, a name is in the character set of its own entry, not in that of the
    // text around it.
    const int face = now.target == Target::FontTable ? m_face : now.face < 0 ? m_defaultFace : now.face;
    const auto known = m_faces.constFind(face);
    // A face the table doesn't list counts as set 0, which leaves the document's own code page.
    return codePageOf(known == m_faces.constEnd() ? 0 : known->charset, m_codePage);
}

CFont Reader::currentFont() const {
    const Group& now = m_groups.back();
    CFont font;
    const auto face = m_faces.constFind(now.face < 0 ? m_defaultFace : now.face);
    if (face != m_faces.constEnd() && !face->name.isEmpty()) font.Name = face->name;
    font.Size = now.halfPoints / 2.0;
    font.Bold = now.bold;
    font.Italic = now.italic;
    font.Underline = now.underline;
    font.Strikethrough = now.strike;
    // Number 0 is the automatic colour; a number that the table lacks is treated alike.
    font.Color = now.color > 0 && size_t(now.color) < m_colors.size() ? m_colors[size_t(now.color)] : 0;
    return font;
}

// Asking also counts one character off, so it may be called just once for each.
bool Reader::skipFallback() {
    if (m_fallback == 0) return false;
    --m_fallback;
    return true;
}

} // namespace

void RtfText::append(QStringView more, const CFont& font) {
    // Empty text must not leave a run of length 0, nor bring in a font that no character has.
    if (more.isEmpty()) return;
    text += more;
    if (!runs.empty() && runs.back().font == font)
        runs.back().length += more.size();
    else
        runs.push_back({more.size(), font});
}

void RtfText::append(const RtfText& more) {
    const bool beginsParagraph = text.isEmpty() || text.endsWith(u'\n');
    const auto alignmentOf = [&more](size_t paragraph) {
        return paragraph < more.paragraphs.size() ? more.paragraphs[paragraph] : Qt::Alignment();
    };
    // Fills in alignments that are missing and drops surplus ones, so that each new entry lands at
    // the number of its paragraph.
    paragraphs.resize(size_t(text.count(u'\n')) + 1);
    // Text that goes on within a paragraph keeps the alignment already there: "b\nc" behind "a"
    // brings in only the alignment of c. Behind "a\n" or at the start, its first one counts too.
    if (beginsParagraph) paragraphs.back() = alignmentOf(0);
    for (size_t paragraph = 1; paragraph <= size_t(more.text.count(u'\n')); ++paragraph)
        paragraphs.push_back(alignmentOf(paragraph));

    qsizetype start = 0;
    for (const Run& run : more.runs) {
        // The other append joins the first new run to the last old one when their fonts are equal.
        append(QStringView(more.text).mid(start, run.length), run.font);
        start += run.length;
    }
}

RtfText RtfText::fromRtf(QStringView rtf) {
    return Reader(rtf).read();
}
