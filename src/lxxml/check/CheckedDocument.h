// A delivery file as the check reads it: one child of the root at a time, each element with its row of the
// document table and its place in the file.
#pragma once

#include "DocumentTable.h"
#include "Xml.h"

#include <functional>

struct CheckedElement {
    const DocumentElement* element = nullptr; // null: its group has no such element
    QString name;                             // of one that has no row
    QString text;      // without blanks around it; of a group what stands between its elements
    QString comment;   // the first one in it
    QString attribute; // the first one that no element of its kind has
    int line = 0;
    int column = 0; // where its text begins
    std::vector<CheckedElement> children;

    // The one that counts; null when there is none.
    const CheckedElement* last(QStringView childName) const;
    QString lastText(QStringView childName) const;
};

class CheckedDocument {
public:
    // Reads up to the root element. Asked for its share now and then, goOn ends the reading with false.
    explicit CheckedDocument(const QString& path, std::function<bool(double)> goOn = {});

    QString dtd; // the file that the document type names; empty when the type is for another root
    int dtdLine = 0;
    QString styleSheet; // empty: none is named
    int styleSheetLine = 0;
    QString rootName;
    QString version;     // the root's DTD_version
    CheckedElement root; // its place; the children aren't kept

    // False behind the last child, and on an error.
    bool next(const DocumentElement& rootElement, CheckedElement& child);

    QString error() const { return m_file.error(); }
    int line() const { return int(m_file.token().lineNumber()); }
    int column() const { return int(m_file.token().columnNumber()) + 1; }
    bool isShiftJis() const { return m_file.isShiftJis(); }

private:
    QXmlStreamReader::TokenType read();
    void begin(CheckedElement& element, const DocumentElement* group);
    void readContent(CheckedElement& element);
    void skip();

    Xml::FileReader m_file;
    const std::function<bool(double)> m_goOn;
    int m_tokens = 0;
    bool m_isGivenUp = false;
};
