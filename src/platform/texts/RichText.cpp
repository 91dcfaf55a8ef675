/*
 * Converts between RTF, plain text and QTextDocument, always by way of RtfText: one text, runs of
 * a length and a font that cover it in order, and an alignment for each paragraph. What comes in
 * is first read into that form, with a given font for text that isn't RTF, and then written out in
 * the form wanted. A '\n' there ends a paragraph, while RtfText::LineBreak only breaks a line
 * within one.
 */
#include "RichText.h"

#include "RtfText.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>

#include <cmath>

namespace RichText {
namespace {

// Every kind of line end becomes one '\n'.
QString withParagraphs(QString text) {
    // CR LF has to go first, or its two characters would become two paragraphs.
    text.replace(QLatin1String("\r\n"), QLatin1String("\n"));
    text.replace(u'\r', u'\n');
    text.replace(QChar(QChar::ParagraphSeparator), u'\n');
    text.replace(u'\v', RtfText::LineBreak);
    return text;
}

RtfText read(const QString& text, const CFont& plainFont) {
    if (isRtf(text)) return RtfText::fromRtf(text);
    RtfText plain;
    plain.append(withParagraphs(text), plainFont);
    return plain;
}

} // namespace

bool isRtf(const QString& text) {
    // The mark must be at the very start; RTF behind a blank or a line end is taken as plain text.
    return text.startsWith(QLatin1String("{\\rtf"));
}

QString fromPlain(const QString& text, const CFont& font) {
    return fromPieces({{text, font}});
}

QString fromPieces(const QList<Piece>& pieces) {
    RtfText content;
    // Unlike in joined, a piece that is RTF itself isn't interpreted here; its markup would show
    // as text.
    for (const Piece& piece : pieces)
        content.append(withParagraphs(piece.text), piece.font);
    return content.toRtf();
}

QString joined(const QList<Piece>& pieces) {
    RtfText content;
    for (const Piece& piece : pieces)
        content.append(read(piece.text, piece.font));
    return content.toRtf();
}

QString toPlain(const QString& rtf) {
    if (!isRtf(rtf)) return rtf;
    QString text = RtfText::fromRtf(rtf).text;
    // Line breaks must become '\n' before the next step, or they would end up as LF without CR.
    text.replace(RtfText::LineBreak, u'\n');
    text.replace(u'\n', QLatin1String("\r\n"));
    return text;
}

QTextCharFormat charFormat(const CFont& font) {
    QTextCharFormat format;
    format.setFontFamilies(Fonts::families(font.Name));
    format.setFontPointSize(font.Size);
    format.setFontWeight(font.Bold ? QFont::Bold : QFont::Normal);
    format.setFontItalic(font.Italic);
    format.setFontUnderline(font.Underline);
    format.setFontStrikeOut(font.Strikethrough);
    // Colour 0 sets no brush, by which fontOf recognises the automatic colour on the way back.
    if (font.Color != 0) format.setForeground(Fonts::color(font.Color));
    return format;
}

CFont fontOf(const QTextCharFormat& format, const QTextDocument& document) {
    // A format holds only what was set on it; the rest comes from the document's default font.
    const QFont used = format.font().resolve(document.defaultFont());
    CFont font;
    font.Name = used.family();
    // 10.3 points become 20.6 halves, rounded to 21, so 10.5. A font sized in pixels has no
    // positive point size and leaves the size of a new CFont.
    if (used.pointSizeF() > 0) font.Size = std::round(used.pointSizeF() * 2) / 2; // RTF knows half points
    font.Bold = used.weight() >= QFont::DemiBold;
    font.Italic = used.italic();
    font.Underline = used.underline();
    font.Strikethrough = used.strikeOut();
    if (format.foreground().style() != Qt::NoBrush) font.Color = Fonts::rgb(format.foreground().color());
    return font;
}

QString fromDocument(const QTextDocument& document) {
    RtfText content;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        // The '\n' between blocks takes the font of the text before it, so that it starts no run
        // of its own. Only when nothing precedes it does the block's own format count.
        if (block != document.begin())
            content.append(u"\n", content.runs.empty() ? fontOf(block.charFormat(), document)
                                                       : content.runs.back().font);
        content.paragraphs.push_back(block.blockFormat().alignment());
        for (auto part = block.begin(); !part.atEnd(); ++part) {
            QString text = part.fragment().text();
            text.remove(QChar(QChar::ObjectReplacementCharacter)); // captions hold no pictures
            content.append(text, fontOf(part.fragment().charFormat(), document));
        }
    }
    return content.toRtf();
}

void toDocument(const QString& rtf, QTextDocument& document, const CFont& plainFont) {
    const RtfText content = read(rtf, plainFont);
    const bool undo = document.isUndoRedoEnabled();
    // Switching undo off drops the history and keeps the filling itself from being undone; the
    // former setting returns at the end.
    document.setUndoRedoEnabled(false);
    document.clear();

    QTextCursor cursor(&document);
    cursor.beginEditBlock();
    size_t paragraph = 0;
    const auto align = [&] {
        QTextBlockFormat format;
        // There may be fewer alignments than lines, and an alignment of 0 is none: both leave the
        // block at its default.
        if (paragraph < content.paragraphs.size() && content.paragraphs[paragraph])
            format.setAlignment(content.paragraphs[paragraph]);
        cursor.setBlockFormat(format);
        ++paragraph;
    };
    // What is typed into an empty text has the font of its place.
    cursor.setBlockCharFormat(charFormat(content.runs.empty() ? plainFont : content.runs.front().font));
    // The cleared document already has one block, which takes the first alignment; each further
    // block gets its own once it is inserted.
    align();
    qsizetype start = 0;
    for (const RtfText::Run& run : content.runs) {
        const QTextCharFormat format = charFormat(run.font);
        const QStringView text = QStringView(content.text).mid(start, run.length);
        start += run.length;
        bool first = true;
        // A run may hold several paragraphs or just part of one, so only a '\n' opens a block. A
        // run "a\n" gives "a" and an empty line, where the next run goes on.
        for (const QStringView line : text.split(u'\n')) {
            if (!first) {
                cursor.insertBlock({}, format);
                align();
            }
            first = false;
            cursor.insertText(line.toString(), format);
        }
    }
    cursor.endEditBlock();
    document.setUndoRedoEnabled(undo);
    document.setModified(false);
}

CFont firstFont(const QString& rtf, const CFont& fallback) {
    const RtfText content = read(rtf, fallback);
    // For plain text that isn't empty, this is the fallback too, as read gave it that font.
    return content.runs.empty() ? fallback : content.runs.front().font;
}

} // namespace RichText
