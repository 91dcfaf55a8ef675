// Rich text as jobs store it (RTF), made and read without a widget. The same text always gives the same
// bytes. Where RTF is expected, plain text is taken too.
#pragma once

#include "CFont.h"

#include <QString>
#include <QTextCharFormat>

class QTextDocument;

namespace RichText {

bool isRtf(const QString& text);

// The whole text in one font; empty for an empty text.
QString fromPlain(const QString& text, const CFont& font);
// The same from parts with a font each.
struct Piece {
    QString text;
    CFont font;
};
QString fromPieces(const QList<Piece>& pieces);
// Stored rich texts one behind the other, each in its own fonts. Whatever else there is among the pieces,
// titles and line ends ("\r\n"), is plain text in the font of its piece.
QString joined(const QList<Piece>& pieces);
// Lines are separated by CR LF. Plain text comes back as it is.
QString toPlain(const QString& rtf);

QString fromDocument(const QTextDocument& document);
// Plain text is taken in the given font. Clears the document's undo history.
void toDocument(const QString& rtf, QTextDocument& document, const CFont& plainFont = {});

// How documents hold a font: face names as stored, colour 0 as the automatic one.
QTextCharFormat charFormat(const CFont& font);
CFont fontOf(const QTextCharFormat& format, const QTextDocument& document);

// The font of the first character.
CFont firstFont(const QString& rtf, const CFont& fallback = {});

} // namespace RichText
