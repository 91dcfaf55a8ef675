/*
 * Reads an XML file as a stream, one child of the root at a time. The constructor runs as far as
 * the root's start tag and keeps the DTD; each call of next() then fills one child with what lies
 * below it, matching names against the DocumentElement tree, until it returns false at the end or
 * on a fault, which error() tells apart. The reading methods move the same m_file, so
 * readContent() and skip() must stop exactly at the end tag of their element.
 */
#include "CheckedDocument.h"

#include <algorithm>

using Token = QXmlStreamReader;

static QString withoutBlanks(const QString& text) {
    const auto isBlank = [](QChar c) { return c == u' ' || c == u'\n' || c == u'\t' || c == u'\r'; };
    const auto first = std::find_if_not(text.begin(), text.end(), isBlank);
    // The search from the back stops at `first`, so a text of blanks alone gives an empty string;
    // " a b " gives "a b" with its inner blank.
    const auto last = std::find_if_not(text.rbegin(), std::reverse_iterator(first), isBlank).base();
    return last - first == text.size() ? text : QString(first, last - first);
}

const CheckedElement* CheckedElement::last(QStringView childName) const {
    const auto found = std::find_if(children.rbegin(), children.rend(), [childName](const auto& child) {
        return child.element && child.element->name == childName;
    });
    return found == children.rend() ? nullptr : &*found;
}

QString CheckedElement::lastText(QStringView childName) const {
    const CheckedElement* child = last(childName);
    return child ? child->text : QString();
}

CheckedDocument::CheckedDocument(const QString& path) : m_file(path) {
    QString declaredRoot;
    for (;;)
        switch (m_file.next()) {
        case Token::DTD:
            dtd = m_file.token().dtdSystemId().toString();
            dtdLine = line();
            declaredRoot = m_file.token().dtdName().toString();
            break;
        case Token::StartElement:
            begin(root, nullptr);
            rootName = root.name;
            // A DOCTYPE that names another root does not describe this document, so its DTD is
            // dropped.
            if (declaredRoot != rootName) dtd.clear();
            version = m_file.token().attributes().value(QStringLiteral("DTD_version")).toString();
            return;
        case Token::Invalid:
        case Token::EndDocument:
            return;
        default:
            break;
        }
}

bool CheckedDocument::next(const DocumentElement& rootElement, CheckedElement& child) {
    for (;;)
        switch (m_file.next()) {
        case Token::StartElement:
            // `child` must come in new: text and children are added to what it holds, not
            // replaced.
            begin(child, &rootElement);
            readContent(child);
            return error().isEmpty();
        case Token::Characters:
            if (!m_file.token().isWhitespace()) root.text += m_file.token().text();
            break;
        case Token::EndElement:
            // Read to the end, so that a fault behind the root can still reach error().
            while (m_file.next() != Token::Invalid && m_file.token().tokenType() != Token::EndDocument) {
            }
            return false;
        case Token::Invalid:
        case Token::EndDocument:
            return false;
        default:
            break;
        }
}

void CheckedDocument::begin(CheckedElement& element, const DocumentElement* group) {
    const QStringView name = m_file.token().name();
    element.element = group ? group->child(name) : nullptr;
    if (!element.element) element.name = name.toString();
    element.line = line();
    element.column = column();
}

void CheckedDocument::readContent(CheckedElement& element) {
    if (!element.element) return skip();
    for (;;)
        switch (m_file.next()) {
        case Token::StartElement:
            begin(element.children.emplace_back(), element.element);
            readContent(element.children.back());
            break;
        case Token::Characters:
            // Blanks between the children of a group are layout. In a leaf they are kept, since a
            // text can come in several pieces, and the outer ones are trimmed at the end tag.
            if (!element.element->isGroup() || !m_file.token().isWhitespace())
                element.text += m_file.token().text();
            break;
        case Token::Comment:
            if (element.comment.isEmpty()) element.comment = m_file.token().text().toString();
            break;
        case Token::EndElement:
            element.text = withoutBlanks(element.text);
            return;
        case Token::Invalid:
        case Token::EndDocument:
            return;
        default:
            break;
        }
}

void CheckedDocument::skip() {
    // The start tag is already read, so the count begins at 1: an element with one empty child
    // goes 1, 2, 1, 0.
    for (int depth = 1; depth > 0;) {
        const auto token = m_file.next();
        if (token == Token::StartElement) ++depth;
        if (token == Token::EndElement) --depth;
        if (token == Token::Invalid || token == Token::EndDocument) return;
    }
}
