/*
 * Makes the text of the document types from the element trees, and reads back what such a file
 * declares. all() reduces each tree to names and occurrences, merges those that share a folder and
 * file name, and writes one declaration for each element, groups before their contents. Merging
 * can only loosen: what one standard lacks becomes optional, what one repeats may repeat. read()
 * is independent of the tables and searches by patterns for element names and the version, without
 * judging order or occurrence.
 */
#include "DocumentType.h"

#include "Text.h"
#include "Xml.h"

#include <QFile>
#include <QRegularExpression>

#include <algorithm>
#include <map>

namespace {

// What one or more standards have under a name. Several may share a document type: it allows what each does.
struct Declared {
    QString name;
    Occurs occurs;
    std::vector<Declared> children;
};

Declared declared(const DocumentElement& element) {
    Declared result{element.name, element.occurs, {}};
    for (const DocumentElement& child : element.children)
        result.children.push_back(declared(child));
    return result;
}

bool mayMiss(Occurs occurs) {
    return occurs == Occurs::AtMostOnce || occurs == Occurs::AnyNumber;
}

bool mayRepeat(Occurs occurs) {
    return occurs == Occurs::OnceOrMore || occurs == Occurs::AnyNumber;
}

// The four values are the answers to two questions, may it miss and may it repeat. Merging asks
// them apart, joins each by "or" and puts the value together here: AtMostOnce with OnceOrMore
// gives AnyNumber.
Occurs occursOf(bool miss, bool repeat) {
    if (repeat) return miss ? Occurs::AnyNumber : Occurs::OnceOrMore;
    return miss ? Occurs::AtMostOnce : Occurs::Once;
}

// Keeps the repetition: Once becomes AtMostOnce, OnceOrMore becomes AnyNumber.
void optional(Declared& element) {
    element.occurs = occursOf(true, mayRepeat(element.occurs));
}

// Widens the first so that it also takes in the second, keeping the children in order. With a, b,
// c and a, x, c the result is a, x?, b?, c: b is missing in the second, x in the first.
void merge(Declared& into, const Declared& other) {
    into.occurs = occursOf(mayMiss(into.occurs) || mayMiss(other.occurs),
                           mayRepeat(into.occurs) || mayRepeat(other.occurs));
    // Has to run before the insertions; it covers the children that the second lacks, which the
    // loop below never meets.
    for (Declared& child : into.children)
        if (std::ranges::find(other.children, child.name, &Declared::name) == other.children.end())
            optional(child);
    // Where the next new child goes: right behind the last one handled, so that it stands after
    // the same neighbour as in the other standard.
    auto place = into.children.begin();
    for (const Declared& child : other.children) {
        auto same = std::ranges::find(into.children, child.name, &Declared::name);
        if (same == into.children.end()) {
            // Inserting may move the vector's storage and void older iterators, so from here the
            // returned one is used and place is set anew from it.
            same = into.children.insert(place, child);
            optional(*same);
        } else {
            merge(*same, child);
        }
        place = same + 1;
    }
}

QString mark(Occurs occurs) {
    switch (occurs) {
    case Occurs::Once:
        return {};
    case Occurs::AtMostOnce:
        return "?";
    case Occurs::OnceOrMore:
        return "+";
    case Occurs::AnyNumber:
        return "*";
    }
    return {};
}

// A group with b once and c at most once gets the content "b, c?", the commas fixing the order. An
// element without children is declared as text.
void declare(const Declared& element, QStringList& lines) {
    QStringList parts;
    for (const Declared& child : element.children)
        parts << child.name + mark(child.occurs);
    lines << QString("<!ELEMENT %1 (%2)>").arg(element.name, parts.isEmpty() ? "#PCDATA" : parts.join(", "));
    for (const Declared& child : element.children)
        declare(child, lines);
}

struct Type {
    Declared root;
    QString version;
};

} // namespace

// The map is sorted by folder and then by name, so the files come in the same order each time.
QList<DocumentType::File> DocumentType::all() {
    std::map<std::pair<QString, QString>, Type> types;
    const auto add = [&types](DocumentKind kind, int code, bool newer) {
        const DocumentFile file = DocumentTable::file(kind, code, newer);
        const Declared root = declared(*DocumentTable::root(kind, code));
        // The first standard to come with a document type gives its version; later ones add to the
        // tree alone.
        const auto [type, isNew] = types.try_emplace({file.dtdFolder, file.dtd}, Type{root, file.version});
        if (!isNew) merge(type->second.root, root);
    };
    // Both values of newer are tried for every code. Where they name the same file, the tree is
    // merged with its equal, which changes nothing; photo code 9 gets two files from one tree.
    for (const DocumentKind kind : documentKinds)
        for (const int code : DocumentTable::codes(kind))
            for (const bool newer : {false, true})
                add(kind, code, newer);

    QList<File> files;
    for (const auto& [name, type] : types) {
        QStringList lines{R"(<?xml version="1.0" encoding="shift_jis"?>)"};
        declare(type.root, lines);
        if (!type.version.isEmpty())
            lines << QString(R"(<!ATTLIST %1 DTD_version CDATA #FIXED "%2">)")
                         .arg(type.root.name, type.version);
        // The bytes have to agree with the encoding that the first line names.
        files.append({name.first, name.second, Text::toCp932(lines.join("\r\n") + "\r\n")});
    }
    return files;
}

DocumentType::Declarations DocumentType::read(const QString& path) {
    // Comments are taken out before the search, across line ends too, so that a declaration inside
    // one doesn't count. The shortest match keeps what stands between two comments.
    static const QRegularExpression comment("<!--.*?-->", QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression element(R"(<!ELEMENT\s+([^\s(>]+))");
    // Captures what follows the attribute's name up to the end of the declaration; the fixed value
    // is then sought in that piece, with either kind of quotes.
    static const QRegularExpression version(R"re(<!ATTLIST\s[^>]*\bDTD_version\b([^>]*))re");
    static const QRegularExpression fixed(R"re(#FIXED\s+["']([^"']*)["'])re");
    // 1,048,576 bytes; what lies beyond isn't read, and its declarations don't appear.
    constexpr qint64 longest = 1 << 20;
    QFile file(path);
    // The result is the same as for a file that declares nothing, so a caller can't tell the two
    // apart by it.
    if (!file.open(QIODevice::ReadOnly)) return {};
    const QString text = Xml::decode(file.read(longest)).remove(comment);

    Declarations declarations;
    for (auto found = element.globalMatch(text); found.hasNext();)
        declarations.elements << found.next().captured(1);
    if (const auto found = version.match(text); found.hasMatch()) {
        declarations.hasVersion = true;
        // Without #FIXED nothing is captured and the version stays empty, while hasVersion is
        // true: any value goes. With #FIXED "04" it is 04.
        declarations.version = fixed.match(found.captured(1)).captured(1);
    }
    return declarations;
}
