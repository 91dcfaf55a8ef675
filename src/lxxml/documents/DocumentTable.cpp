/*
 * Turns the flat rows into one tree of elements for each kind and code, and tells which file a
 * document becomes. The trees are built together at the first call of root() and then kept
 * unchanged, so the pointers it gives out stay valid while the program runs. codes() goes by the
 * same root rows, so a code it lists has a tree. file() takes its names from Standards or, for the
 * supplements, from fixed texts; a document that has no file yields an empty DocumentFile, which
 * tests as false.
 */
#include "DocumentTable.h"

#include "DocumentRows.h"
#include "Standards.h"
#include "Text.h"

#include <map>

// Looks among the direct children alone, by the exact name. The pointer leads into the vector, so
// it holds as long as the children aren't changed.
const DocumentElement* DocumentElement::child(QStringView childName) const {
    const auto found = std::ranges::find(children, childName, &DocumentElement::name);
    return found == children.end() ? nullptr : &*found;
}

QString DocumentElement::label() const {
    const QString own = QString::fromUtf16(rule.label);
    return own.isEmpty() ? name : own;
}

// The empty string is caught first, as splitting it would give a list with one empty text, which
// means "must be empty" and not "any". "|1" gives an empty text and 1.
QStringList DocumentElement::values() const {
    const QString texts = QString::fromUtf16(rule.values);
    return texts.isEmpty() ? QStringList() : texts.split(u'|');
}

namespace {

using Table = std::span<const DocumentRow>;

// Generations differ too much to share a table.
std::vector<Table> tablesOf(DocumentKind kind) {
    // The order counts where two tables of a kind name the same code: the first one keeps it, see
    // buildAll().
    switch (kind) {
    case DocumentKind::Works:
        return {worksRows(), olderWorksRows()};
    case DocumentKind::Engagement:
        return {engagementRows(), olderEngagementRows()};
    case DocumentKind::WorksSupplement:
        return {worksSupplementRows()};
    case DocumentKind::EngagementSupplement:
        return {engagementSupplementRows()};
    case DocumentKind::Photo:
        return {photoRows(), olderPhotoRows(), oldestPhotoRows()};
    }
    return {};
}

// Gives the numbers of the set bits in ascending order: bits 1 and 3 give 1, 3. A code beyond 31
// can't be told.
QList<int> codesOf(Codes set) {
    QList<int> list;
    for (int code = 0; code < 32; ++code)
        if (set >> code & 1) list << code;
    return list;
}

// Takes the element of the first row and all that stands below it.
DocumentElement build(Table& rows, Codes code, const ElementRule& group) {
    // The reference outlives the shortening in the next line, as a span merely views the rows.
    const DocumentRow& row = rows.front();
    // The span is the caller's own, so each call uses up its rows and the caller goes on behind
    // the whole subtree. With depths 0 1 2 2 1 the first 1 takes both 2s, returns at the second 1,
    // and the root takes that one.
    rows = rows.subspan(1);
    const QString name = QString::fromUtf16(row.name);
    DocumentElement element{name, Text::toCp932(name), row.occurs, row.form, row.source, row.rule, {}};
    // The whole rule is replaced, and as it is passed on as the group of the children, they become
    // unwanted too.
    if (group.shape == ElementRule::Unwanted) {
        element.source.kind = ElementSource::None;
        element.rule = Cells::unwanted;
    }
    // Must follow the replacement above, which would otherwise wipe out the mark inherited from
    // the group.
    element.rule.ofWorks |= group.ofWorks;
    while (!rows.empty()) {
        // Tested before the depth, so rows of other standards never end a group.
        if (!(rows.front().codes & code))
            rows = rows.subspan(1);
        else if (rows.front().depth > row.depth)
            element.children.push_back(build(rows, code, element.rule));
        else
            break;
    }
    return element;
}

using Roots = std::map<std::pair<DocumentKind, int>, DocumentElement>;

Roots buildAll() {
    Roots roots;
    for (const DocumentKind kind : documentKinds)
        for (const Table& table : tablesOf(kind))
            for (const int code : codesOf(table.front().codes)) {
                // A copy, as build() uses up the span and the next code needs the table from its
                // start.
                Table rows = table;
                // The empty rule as group means that a root inherits nothing. emplace keeps a tree
                // that is already there for the kind and code.
                roots.emplace(std::pair(kind, code), build(rows, codes(code), {}));
            }
    return roots;
}

DocumentFile indexFile(DocumentKind kind, int code, const Standards::Index& standard, const char* sheets) {
    return {kind,
            code,
            QString::fromUtf16(standard.file),
            QString::fromUtf16(standard.dtd),
            QString::fromUtf16(standard.dtdFolder),
            QString::fromUtf16(standard.styleSheet),
            sheets,
            QString::fromUtf16(standard.dtdVersion)};
}

} // namespace

namespace DocumentTable {

const DocumentElement* root(DocumentKind kind, int code) {
    // Built once, at the first call, even if several threads ask at the same time. Nodes of a map
    // stay in place, so the address may be handed out.
    static const Roots roots = buildAll();
    const auto found = roots.find({kind, code});
    return found == roots.end() ? nullptr : &found->second;
}

QList<int> codes(DocumentKind kind) {
    Codes all = 0;
    for (const Table& table : tablesOf(kind))
        all |= table.front().codes;
    return codesOf(all);
}

DocumentFile file(DocumentKind kind, int code, bool newer) {
    switch (kind) {
    case DocumentKind::Works:
        if (const Standards::Index* standard = Standards::works(code))
            return indexFile(kind, code, *standard, "XSLC");
        break;
    case DocumentKind::Engagement:
        if (const Standards::Index* standard = Standards::services(code))
            return indexFile(kind, code, *standard, "XSLD");
        break;
    case DocumentKind::WorksSupplement:
        // One file name and document type serve every code here, so the tree is what tells whether
        // the code has a supplement.
        if (root(kind, code))
            return {kind, code, "INDEX_CJ.XML", "IND_CJ01.DTD", "JS", "IND_CJ01.XSL", "XSLC", "01"};
        break;
    case DocumentKind::EngagementSupplement:
        if (root(kind, code))
            return {kind, code, "INDEX_DJ.XML", "IND_DJ01.DTD", "JS", "IND_DJ01.XSL", "XSLD", "01"};
        break;
    case DocumentKind::Photo:
        // Has to come before the lookup, which goes by the code alone and can't tell the two
        // versions apart. For other codes newer changes nothing.
        if (code == 9 && newer)
            return {kind, code, "PHOTO.XML", "PHOTO04.DTD", "KK", "PHOTO04.XSL", "XSLC", "04"};
        // A standard whose document type has no name is passed over and ends in the empty
        // DocumentFile below.
        if (const Standards::Photo* standard = Standards::photo(code); standard && *standard->dtd)
            return {kind,
                    code,
                    "PHOTO.XML",
                    QString::fromUtf16(standard->dtd),
                    QString::fromUtf16(standard->dtdFolder),
                    QString::fromUtf16(standard->styleSheet),
                    "XSLC",
                    QString::fromUtf16(standard->dtdVersion)};
        break;
    }
    return {};
}

} // namespace DocumentTable
