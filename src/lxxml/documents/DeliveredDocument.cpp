/*
 * Turns the token stream of an XML file into small trees of elements, so that a file needn't stand
 * in memory whole. The constructor reads up to the root's start tag and stops just behind it; from
 * there each call of next builds the tree of one child and leaves the stream behind its end tag.
 * They and the helpers below share that position, so each must consume just the element it began.
 * Tokens come through read(), where the caller can end the work.
 */
#include "DeliveredDocument.h"

#include <QRegularExpression>

#include <algorithm>

using Token = QXmlStreamReader;

// Only these four blanks go, so a full-width space stays, which QString::trimmed would take. Text
// of blanks alone becomes empty, since the search from the back stops at first.
static QString withoutBlanks(const QString& text) {
    const auto isBlank = [](QChar c) { return c == u' ' || c == u'\n' || c == u'\t' || c == u'\r'; };
    const auto first = std::find_if_not(text.begin(), text.end(), isBlank);
    const auto last = std::find_if_not(text.rbegin(), std::reverse_iterator(first), isBlank).base();
    return last - first == text.size() ? text : QString(first, last - first);
}

const DeliveredElement* DeliveredElement::last(QStringView childName) const {
    // Searched from the back, so of repeated elements the later one wins. Children without a row
    // are passed over.
    const auto found = std::find_if(children.rbegin(), children.rend(), [childName](const auto& child) {
        return child.element && child.element->name == childName;
    });
    return found == children.rend() ? nullptr : &*found;
}

QString DeliveredElement::lastText(QStringView childName) const {
    const DeliveredElement* child = last(childName);
    return child ? child->text : QString();
}

// The text behind name= in a processing instruction.
static QString pseudoAttribute(QStringView data, const QString& name) {
    const QRegularExpression form(name + R"(\s*=\s*["']([^"']*)["'])");
    return form.match(data.toString()).captured(1);
}

DeliveredDocument::DeliveredDocument(const QString& path, std::function<bool(double)> goOn)
    : m_file(path), m_goOn(std::move(goOn)) {
    QString declaredRoot;
    for (;;)
        switch (read()) {
        case Token::DTD:
            dtd = m_file.token().dtdSystemId().toString();
            dtdLine = line();
            declaredRoot = m_file.token().dtdName().toString();
            break;
        case Token::ProcessingInstruction:
            if (m_file.token().processingInstructionTarget() != u"xml-stylesheet") break;
            styleSheet = pseudoAttribute(m_file.token().processingInstructionData(), "href");
            styleSheetLine = line();
            break;
        case Token::StartElement:
            // Without a group begin leaves the row null and so keeps the name, which is then
            // compared with the document type's.
            begin(root, nullptr);
            rootName = root.name;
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

Token::TokenType DeliveredDocument::read() {
    constexpr int pause = 1024;
    // Asked at the first token and at each 1024th after it. Giving up sticks: from then on the
    // loops see Invalid, as they do on an error.
    if (m_goOn && m_tokens++ % pause == 0) m_isGivenUp |= !m_goOn(m_file.share());
    return m_isGivenUp ? Token::Invalid : m_file.next();
}

// Needs a fresh child: text and children are added to what it holds, not cleared first.
bool DeliveredDocument::next(const DocumentElement& rootElement, DeliveredElement& child) {
    for (;;)
        switch (read()) {
        case Token::StartElement:
            begin(child, &rootElement);
            readContent(child);
            return !m_isGivenUp && error().isEmpty();
        case Token::Characters:
            if (!m_file.token().isWhitespace()) root.text += m_file.token().text();
            break;
        // The children's end tags were consumed by readContent, so this one is the root's. Reading
        // on to the end lets an error behind the root still reach error().
        case Token::EndElement:
            while (read() != Token::Invalid && m_file.token().tokenType() != Token::EndDocument) {
            }
            return false;
        case Token::Invalid:
        case Token::EndDocument:
            return false;
        default:
            break;
        }
}

void DeliveredDocument::begin(DeliveredElement& element, const DocumentElement* group) {
    const QStringView name = m_file.token().name();
    element.element = group ? group->child(name) : nullptr;
    if (!element.element) element.name = name.toString();
    element.line = line();
    element.column = column();
    const QXmlStreamAttributes attributes = m_file.token().attributes();
    for (const QXmlStreamAttribute& attribute : attributes)
        if (group || attribute.qualifiedName() != u"DTD_version") {
            element.attribute = attribute.qualifiedName().toString();
            break;
        }
}

void DeliveredDocument::readContent(DeliveredElement& element) {
    // Elements without a row are passed over by counting, not by recursion, so their nesting costs
    // no stack.
    if (!element.element) return skip(element);
    for (;;)
        switch (read()) {
        case Token::StartElement:
            begin(element.children.emplace_back(), element.element);
            readContent(element.children.back());
            break;
        // Text may come in pieces, parted by comments or entities, so it is added up.
        case Token::Characters:
            if (!element.element->isGroup() || !m_file.token().isWhitespace())
                element.text += m_file.token().text();
            break;
        case Token::EntityReference: // declared nowhere
            element.text += QChar::ReplacementCharacter;
            break;
        case Token::Comment:
            if (element.comment.isEmpty()) element.comment = m_file.token().text().toString();
            break;
        // With keepsBlanks a plain text keeps its edges unless they hold a line break: " abc "
        // stays, while "\n  abc\n" has two breaks against none when trimmed and becomes "abc".
        case Token::EndElement:
            if (const QString text = withoutBlanks(element.text);
                !keepsBlanks || element.element->isGroup() || text.isEmpty() ||
                element.text.count(u'\n') > text.count(u'\n'))
                element.text = text;
            return;
        case Token::Invalid:
        case Token::EndDocument:
            return;
        default:
            break;
        }
}

void DeliveredDocument::skip(DeliveredElement& element) {
    // The start tag is already read, so the count begins at 1 and reaches 0 at the element's own
    // end tag.
    for (int depth = 1; depth > 0;) {
        const auto token = read();
        if (token == Token::Characters && !m_file.token().isWhitespace())
            element.text = m_file.token().text().toString();
        if (token == Token::StartElement) ++depth;
        if (token == Token::EndElement) --depth;
        if (token == Token::Invalid || token == Token::EndDocument) return;
    }
}
