// XML documents from outside: read without outside entities and without the network.
#pragma once

#include <QByteArray>
#include <QDomDocument>
#include <QString>

namespace Xml {

struct Loaded {
    QDomDocument document;
    QString error; // empty when the document was read
    int line = 0;
    int column = 0;
    explicit operator bool() const { return error.isEmpty(); }
};

// By the declaration: CP932 (Shift_JIS) or UTF-8.
Loaded load(const QString& path);
Loaded parse(const QByteArray& content);

// The text of a document with its declared encoding resolved; for readers that stream.
QString decode(const QByteArray& content);

// & < > " as references; characters that XML forbids are left out.
QString escaped(const QString& text);

// The same as Shift_JIS documents hold it. Characters that the encoding has on Windows only, or not at all,
// become references by number, so that everybody reads them.
QByteArray toShiftJis(const QString& text);

} // namespace Xml
