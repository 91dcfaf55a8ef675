// Writes formatted text as RTF that word processors open: fonts and colours in the order of their use,
// letters outside ASCII as Unicode escapes.
#include "RtfText.h"
#include "Text.h"

#include <QHash>

#include <cmath>
#include <cstring>

namespace {

// RTF counts sizes in half points, so 10.5 becomes 21. Sizes that round alike, such as 10.5 and
// 10.6, count as the same in changes().
int halfPoints(const CFont& font) {
    return int(std::lround(font.Size * 2));
}

// A face's name is written in bytes of Japanese Windows' encoding: older programs know no other there.
QString fontEntry(qsizetype index, const QString& name) {
    static thread_local QHash<QString, QString> known; // a job has few faces, and thousands of texts
    if (known.size() > 100) known.clear();
    // A new name gets an empty body here, which marks it as still to be filled. The face's number
    // stays out of the body, because one face has different numbers in different texts.
    QString& body = known[name];
    if (body.isEmpty()) {
        const QByteArray bytes = Text::toCp932(name);
        // More bytes than letters means that some letter took two: 明朝 has 2 letters and 4 bytes.
        const bool japanese = bytes.size() > name.size();
        body = japanese ? QStringLiteral("\\fnil\\fcharset128 ") : QStringLiteral("\\fnil\\fcharset0 ");
        // Second bytes can equal ASCII signs: 表 is 95 5C, and 5C alone would read as a backslash.
        // So a Japanese name is escaped byte by byte.
        for (const char byte : bytes)
            if (japanese || strchr("\\{};", byte))
                body += QStringLiteral("\\'%1").arg(uchar(byte), 2, 16, QLatin1Char('0'));
            else
                body += QLatin1Char(byte);
        body += QStringLiteral(";}");
    }
    return QStringLiteral("{\\f") + QString::number(index) + body;
}

void appendText(QString& out, QStringView text) {
    for (const QChar c : text) {
        const char16_t code = c.unicode();
        if (code == u'\n')
            out += QLatin1String("\\par\r\n");
        else if (c == RtfText::LineBreak)
            out += QLatin1String("\\line ");
        else if (code == u'\t')
            out += QLatin1String("\\tab ");
        else if (code == u'\\' || code == u'{' || code == u'}')
            out += QLatin1Char('\\'), out += c;
        else if (code >= 0x80)
            out += QLatin1String("\\u"), out += QString::number(short(code)), out += QLatin1Char('?');
        else if (code >= 0x20)
            out += c;
    }
}

QLatin1String alignmentWord(Qt::Alignment alignment) {
    if (alignment & Qt::AlignHCenter) return QLatin1String("\\qc");
    if (alignment & Qt::AlignRight) return QLatin1String("\\qr");
    return QLatin1String(alignment & Qt::AlignJustify ? "\\qj" : "");
}

// What the state of one run must change to become the next one's.
QString changes(const CFont& before, const CFont& font, qsizetype face, qsizetype color, bool first) {
    QString words;
    const auto toggle = [&](bool was, bool is, const char* on, const char* off) {
        if (was != is) words += QLatin1String(is ? on : off);
    };
    // The first run names its face and size even where they equal those of a fresh CFont, as
    // nothing before it in the body has set them.
    if (first || before.Name != font.Name)
        words += QStringLiteral("\\dbch\\af%1\\loch\\f%1").arg(face); // Japanese letters, then others
    if (first || halfPoints(before) != halfPoints(font))
        words += QStringLiteral("\\fs") + QString::number(halfPoints(font));
    if (before.Color != font.Color) words += QStringLiteral("\\cf") + QString::number(color);
    toggle(before.Bold, font.Bold, "\\b", "\\b0");
    toggle(before.Italic, font.Italic, "\\i", "\\i0");
    toggle(before.Underline, font.Underline, "\\ul", "\\ulnone");
    toggle(before.Strikethrough, font.Strikethrough, "\\strike", "\\strike0");
    return words;
}

// The place of a value in a table that grows in the order of use.
template <typename Value>
qsizetype placeOf(QList<Value>& table, const Value& value) {
    const qsizetype known = table.indexOf(value);
    if (known >= 0) return known;
    table += value;
    return table.size() - 1;
}

} // namespace

// The body is built before the head: walking the runs fills the tables of faces and colours, which
// stand in front of it in the result.
QString RtfText::toRtf() const {
    if (text.isEmpty()) return {};
    QStringList faces;
    QList<unsigned> colors{0}; // black is the automatic colour, which has no entry
    QString body;
    body.reserve(text.size() * 8 + 64);

    size_t paragraph = 0;
    const auto beginParagraph = [&] {
        const Qt::Alignment before =
            paragraph > 0 && paragraph <= paragraphs.size() ? paragraphs[paragraph - 1] : Qt::Alignment();
        const Qt::Alignment alignment =
            paragraph < paragraphs.size() ? paragraphs[paragraph] : Qt::Alignment();
        const QLatin1String word = alignmentWord(alignment);
        // \par hands the paragraph's form on to the next one, so \pard is needed just where the
        // alignment changes. Words are compared, not flags: the left and no alignment both give an
        // empty word.
        if (paragraph == 0 || word != alignmentWord(before))
            body += QLatin1String("\\pard") + word + QLatin1Char(' ');
        ++paragraph;
    };

    beginParagraph();
    CFont state;
    qsizetype start = 0;
    for (const Run& run : runs) {
        const QString words = changes(state, run.font, placeOf<QString>(faces, run.font.Name),
                                      placeOf(colors, run.font.Color), start == 0);
        if (!words.isEmpty()) body += words + QLatin1Char(' ');
        state = run.font;
        const qsizetype end = start + run.length;
        while (start < end) {
            // Without a further line feed, indexOf gives -1 and stop is 0. With "ab\ncd" in one
            // run, the first round writes up to 3 and begins a paragraph; the second finds no line
            // feed and goes on to 5.
            qsizetype stop = text.indexOf(u'\n', start) + 1;
            const bool ends = stop > 0 && stop <= end;
            if (!ends) stop = end;
            appendText(body, QStringView(text).mid(start, stop - start));
            start = stop;
            if (ends) beginParagraph();
        }
    }

    QString rtf = QStringLiteral("{\\rtf1\\ansi\\ansicpg932\\deff0{\\fonttbl");
    for (qsizetype i = 0; i < faces.size(); ++i)
        rtf += fontEntry(i, faces[i]);
    rtf += u'}';
    // The empty first entry stands for colour 0, so that the numbers from placeOf fit the table.
    if (colors.size() > 1) {
        rtf += QStringLiteral("{\\colortbl ;");
        // Red lies in the lowest byte: 0x0000ff gives \red255\green0\blue0.
        for (const unsigned color : colors.mid(1))
            rtf += QStringLiteral("\\red%1\\green%2\\blue%3;")
                       .arg(color & 0xff)
                       .arg(color >> 8 & 0xff)
                       .arg(color >> 16 & 0xff);
        rtf += u'}';
    }
    // Readers drop the last paragraph's end.
    return rtf + QStringLiteral("\r\n\\uc1") + body + QStringLiteral("\\par\r\n}");
}
