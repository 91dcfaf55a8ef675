// The rows from which the table of documents is made: one line for each element, its depth telling its group,
// the codes telling which standards have it so.
#pragma once

#include "Codes.h"
#include "DocumentTable.h"

#include <span>

// The rows are trees written flat, parents before children: depth tells what hangs on what, and
// codes is a bit set with bit n for the standard of code n. DocumentTable.cpp walks a table once
// for each code in its first row, drops the rows without that bit and nests the rest. The helpers
// in Cells fill the source and rule of a row. They nest: an inner one makes the value, an outer
// one takes it by value, changes one field and hands the copy on, so where two set the same field
// the outer one wins.
struct DocumentRow {
    // Compared, never counted: a greater depth than that of the element being built makes a child,
    // an equal or smaller one ends its group.
    int depth;
    // A row without the bit is skipped alone, not with the rows below it. If a group at depth 2
    // lacks a code but its child at depth 3 has it, the child lands in the last element before it
    // with a smaller depth, perhaps a sibling of the skipped group. So a child's codes have to lie
    // within those of its group.
    Codes codes;
    const char16_t* name;
    Occurs occurs;
    ElementSource source;
    ElementRule rule;
    TextForm form = TextForm::Plain;
};

// A table must hold at least its root row, as the first row is taken without a test for emptiness.
// That row's codes decide for which standards a tree is made at all.
std::span<const DocumentRow> worksRows();
std::span<const DocumentRow> engagementRows();
std::span<const DocumentRow> worksSupplementRows();
std::span<const DocumentRow> engagementSupplementRows();
std::span<const DocumentRow> photoRows();
// Of the standards until 2003, and of the motorways.
std::span<const DocumentRow> olderWorksRows();
std::span<const DocumentRow> olderEngagementRows();
std::span<const DocumentRow> olderPhotoRows();
std::span<const DocumentRow> oldestPhotoRows();

// Short words for the cells of the tables.
namespace Cells {

using enum Occurs;
using enum TextForm;
using enum mdlCheckXMLString::CharacterClass;
// Named singly, as opening the whole Severity enumeration would bring in a second Plain beside
// that of TextForm, and the two would clash.
inline constexpr auto Notice = ElementRule::Notice;
inline constexpr auto Warning = ElementRule::Warning;

// --- sources ---------------------------------------------------------------------------------------------
inline constexpr ElementSource unwritten{};
// Others write them; where their texts belong all the same.
constexpr ElementSource onlyRead(const char* column) {
    // The kind stays None, which is what keeps the writer from making the element; the column is
    // there for the reader.
    return {.column = column};
}
constexpr ElementSource onlyRead(const char* table, const char* column) {
    return {.table = table, .column = column};
}
inline constexpr ElementSource group{.kind = ElementSource::Group};
inline constexpr ElementSource filledGroup{.kind = ElementSource::Group,
                                           .presence = ElementSource::WhenFilled};

constexpr ElementSource special(ElementSource::Kind kind, const char* column = "",
                                ElementSource::Presence presence = ElementSource::Always) {
    return {.kind = kind, .column = column, .presence = presence};
}
constexpr ElementSource column(const char* name) {
    return special(ElementSource::Column, name);
}
constexpr ElementSource filled(const char* name) {
    return special(ElementSource::Column, name, ElementSource::WhenFilled);
}
// The wrapped source keeps its own column for the job; this adds the one that the viewer keeps the
// text in.
constexpr ElementSource shownAs(const char* viewerColumn, ElementSource source) {
    source.viewerColumn = viewerColumn;
    return source;
}
constexpr ElementSource stored(ElementSource source) {
    source.converted = false;
    return source;
}
constexpr ElementSource constant(const char16_t* text) {
    return {.kind = ElementSource::Constant, .text = text};
}
// Replaces the presence that the inner helper has set, so around filled() or records() their
// WhenFilled is lost.
constexpr ElementSource when(ElementSource::Presence presence, ElementSource source) {
    source.presence = presence;
    return source;
}
// The folder of drawings, when the job has any.
constexpr ElementSource drawingFolder(const char16_t* name) {
    return {.kind = ElementSource::DrawingFolder, .text = name, .presence = ElementSource::WhenFilled};
}
// A group for each record that has a text.
constexpr ElementSource records(const char* table) {
    return {.kind = ElementSource::Records, .table = table, .presence = ElementSource::WhenFilled};
}
// Unlike records(), this leaves the presence at Always. The columns are told by the rows below it.
constexpr ElementSource pairs(const char* table) {
    return {.kind = ElementSource::Pairs, .table = table};
}
// An element for each text.
constexpr ElementSource texts(const char* table, const char* column) {
    return {.kind = ElementSource::Records,
            .table = table,
            .column = column,
            .presence = ElementSource::WhenFilled};
}
// One element for all texts, and for that of one record.
constexpr ElementSource joined(const char* table, const char* column) {
    return {.kind = ElementSource::Joined,
            .table = table,
            .column = column,
            .presence = ElementSource::WhenFilled};
}
// Numbers begin at 1, as 0 is the default that means the record at hand: nth(2, table, column)
// takes the text of the second record.
constexpr ElementSource nth(int number, const char* table, const char* column,
                            ElementSource::Kind kind = ElementSource::Column) {
    return {.kind = kind,
            .table = table,
            .column = column,
            .presence = ElementSource::WhenFilled,
            .number = number};
}
// An element for each text, but an empty one when there is none.
constexpr ElementSource textsOrEmpty(const char* table, const char* column) {
    // Differs from texts() just in the presence: it stays Always, and that is what asks for the
    // empty element.
    return {.kind = ElementSource::Records, .table = table, .column = column};
}

// --- rules -----------------------------------------------------------------------------------------------
inline constexpr ElementRule known{};
// On a group this reaches everything below it: the build gives each descendant the same rule and
// the source None, whatever their own rows say.
inline constexpr ElementRule unwanted{.shape = ElementRule::Unwanted};
inline constexpr const char* always = "*";

// With requiredBy left empty the group is never required, so the severity matters only together
// with a setting or always.
constexpr ElementRule part(const char* requiredBy = "", ElementRule::Severity missing = Warning,
                           int item = 0) {
    return {.item = item, .shape = ElementRule::Group, .requiredBy = requiredBy, .missing = missing};
}
// The same bits as in the codes of a row: bit n frees the media of code n.
constexpr ElementRule mayLackFor(unsigned codes, ElementRule rule) {
    rule.freeFor = codes;
    return rule;
}
// The limit counts bytes, so 127 has room for 63 characters of two bytes. The other shapes start
// from this one and change the shape afterwards.
constexpr ElementRule single(int item, const char* requiredBy, int characters, int limit,
                             ElementRule::Severity missing = Warning) {
    return {.item = item,
            .shape = ElementRule::Single,
            .requiredBy = requiredBy,
            .missing = missing,
            .characters = characters,
            .limit = limit};
}
// Has to stand outside single(), which sets the shape itself.
constexpr ElementRule shaped(ElementRule::Shape shape, ElementRule rule) {
    rule.shape = shape;
    return rule;
}
constexpr ElementRule lastCounts(int item, const char* requiredBy, int characters, int limit) {
    return shaped(ElementRule::LastCounts, single(item, requiredBy, characters, limit));
}
constexpr ElementRule list(int item, const char* requiredBy, int characters, int limit,
                           ElementRule::Severity missing = Warning) {
    return shaped(ElementRule::List, single(item, requiredBy, characters, limit, missing));
}
// The empty requiredBy goes with the shape: absence passes, and a text is judged once there is
// one.
constexpr ElementRule voluntary(int item, int characters, int limit) {
    return shaped(ElementRule::Voluntary, single(item, "", characters, limit));
}
// An empty text between bars counts as a value: "|1" allows nothing or 1. A wholly empty string
// allows any text, so it can't mean that the element must be empty.
constexpr ElementRule only(const char16_t* values, ElementRule rule) {
    rule.values = values;
    return rule;
}
// The name is the one text that passes, yet the element may be absent or empty, as voluntary() is
// inside.
constexpr ElementRule folder(int item, const char16_t* name) {
    return only(name, voluntary(item, UpperHalfWidth, 127));
}
constexpr ElementRule labelled(const char16_t* label, ElementRule rule) {
    rule.label = label;
    return rule;
}
constexpr ElementRule missingItem(int item, ElementRule rule) {
    rule.missingItem = item;
    return rule;
}
constexpr ElementRule means(ElementRule::Meaning meaning, ElementRule rule) {
    rule.meaning = meaning;
    return rule;
}
// Enough on the group's own row, since the build hands the mark down to everything in it.
constexpr ElementRule ofWorks(ElementRule rule) {
    rule.ofWorks = true;
    return rule;
}
constexpr ElementRule last(ElementRule rule) {
    rule.last = true;
    return rule;
}

} // namespace Cells
