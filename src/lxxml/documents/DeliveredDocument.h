// A delivery file as the check and the import read it: one child of the root at a time, each element with its
// row of the document table and its place in the file.
#pragma once

#include "DocumentTable.h"
#include "Xml.h"

#include <functional>

struct DeliveredElement {
    const DocumentElement* element = nullptr; // null: its group has no such element
    QString name;                             // of one that has no row
    QString text;      // mostly without blanks around it; of a group what stands between its elements, and
                       // of one that has no row the last in it
    QString comment;   // the first one in it
    QString attribute; // the first one that no element of its kind has
    int line = 0;
    int column = 0; // where its text begins
    std::vector<DeliveredElement> children;

    // The one that counts; null when there is none.
    const DeliveredElement* last(QStringView childName) const;
    QString lastText(QStringView childName) const;
};

class DeliveredDocument {
public:
    // Reads up to the root element. Asked for its share now and then, goOn ends the reading with false.
    explicit DeliveredDocument(const QString& path, std::function<bool(double)> goOn = {});

    bool keepsBlanks = false; // around texts, but for those that lay the file out over lines

    QString dtd; // the file that the document type names; empty when the type is for another root
    int dtdLine = 0;
    QString styleSheet; // empty: none is named
    int styleSheetLine = 0;
    QString rootName;
    QString version;       // the root's DTD_version
    DeliveredElement root; // its place; the children aren't kept

    // False behind the last child, and on an error.
    bool next(const DocumentElement& rootElement, DeliveredElement& child);

    QString error() const { return m_file.error(); }
    int line() const { return int(m_file.token().lineNumber()); }
    int column() const { return int(m_file.token().columnNumber()) + 1; }
    bool isShiftJis() const { return m_file.isShiftJis(); }

private:
    QXmlStreamReader::TokenType read();
    void begin(DeliveredElement& element, const DocumentElement* group);
    void readContent(DeliveredElement& element);
    void skip(DeliveredElement& element);

    Xml::FileReader m_file;
    const std::function<bool(double)> m_goOn;
    int m_tokens = 0;
    bool m_isGivenUp = false;
};
