// XML documents from outside: read without outside entities and without the network.
#pragma once

#include <QByteArray>
#include <QDomDocument>
#include <QFile>
#include <QString>
#include <QStringDecoder>
#include <QXmlStreamReader>

#include <optional>

namespace Xml {

struct Loaded {
    QDomDocument document;
    QString error; // empty when the document was read
    int line = 0;
    int column = 0;
    explicit operator bool() const { return error.isEmpty(); }
};

// By the declaration: CP932 (Shift_JIS) or UTF-8, unless the text itself shows that it is the other.
Loaded load(const QString& path);
Loaded parse(const QByteArray& content);

// The text of a document with its declared encoding resolved; for readers that stream.
QString decode(const QByteArray& content);

// A document that may be too long to keep: its file is read and decoded piece by piece.
class FileReader {
public:
    explicit FileReader(const QString& path);

    // The next token; Invalid after an error and behind the end.
    QXmlStreamReader::TokenType next();
    // The latest token. Never ask it for the next one.
    const QXmlStreamReader& token() const { return m_reader; }

    // Empty while all is well. Bytes that aren't of the encoding are none: their place holds U+FFFD.
    QString error() const;
    double share() const;                            // of the file that is read
    bool isShiftJis() const { return m_isShiftJis; } // and declared so

private:
    bool readPiece();

    QFile m_file;
    QByteArray m_rest; // half a character at the end of the latest piece
    bool m_isTooLong = false;
    bool m_isShiftJis = false;
    QXmlStreamReader m_reader;
    std::optional<QStringDecoder> m_decoder; // none for CP932
};

// & < > " as references; characters that XML forbids are left out.
QString escaped(const QString& text);

// The same as Shift_JIS documents hold it. Characters that the encoding has on Windows only, or not at all,
// become references by number, so that everybody reads them.
QByteArray toShiftJis(const QString& text);

} // namespace Xml
