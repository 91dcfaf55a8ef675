/*
 * Answers from one fixed table how photos are to be classified under a photo standard. The photo
 * code and the kind of works together choose a column; a row holds a class name and, in that
 * column, the signs for the three lower levels. The function classes lists the rows that the
 * column fills, and marks turns one row's signs into Mark values, so both find their column
 * through columnOf. Nothing is kept between calls.
 */
#include "EntryGuide.h"

#include "Codes.h"

#include <algorithm>

namespace {

// A column for each group of standards; those of the agency differ by the kind of works.
enum Column {
    // The values index Row::marks. An Equipment column must directly follow its plain one, because
    // columnOf adds 0 or 1.
    Land,
    Land2008,
    First,
    FirstEquipment,
    Middle,
    MiddleEquipment,
    Latest,
    LatestEquipment,
    Motorway,
};

struct Row {
    const char16_t* photoClass;
    const char16_t* marks[9]; // empty: the standard has no such class
};

constexpr Row rows[] = {
    {u"着手前及び完成写真", {u"×××", u"×××", u"○△×", u"○○○", u"○△×", u"○△△", u"○△×", u"○△△", u""}},
    {u"着手前写真", {u"", u"", u"", u"", u"", u"", u"", u"", u"×××"}},
    {u"施工状況写真", {u"△△△", u"△△△", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○"}},
    {u"機器製作写真", {u"", u"", u"", u"○○○", u"", u"○○○", u"", u"○○○", u""}},
    {u"検査写真", {u"", u"", u"", u"", u"", u"", u"", u"", u"△△△"}},
    {u"安全管理写真", {u"△××", u"△××", u"○××", u"○××", u"○××", u"○××", u"○××", u"○××", u"△△△"}},
    {u"使用材料写真", {u"△△△", u"△△△", u"○△△", u"○○○", u"○△△", u"○○○", u"○△△", u"○○○", u""}},
    {u"品質管理写真", {u"○××", u"○××", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u""}},
    {u"出来形管理写真", {u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u"○○○", u""}},
    {u"完成写真", {u"", u"", u"", u"", u"", u"", u"", u"", u"×××"}},
    {u"災害写真", {u"×××", u"×××", u"△××", u"△××", u"○××", u"○××", u"○××", u"○××", u"△△△"}},
    {u"事故写真", {u"", u"×××", u"", u"", u"", u"", u"○××", u"○××", u""}},
    {u"その他", {u"×××", u"×××", u"△××", u"△××", u"○××", u"○××", u"○××", u"○××", u""}},
    {u"その他写真", {u"", u"", u"", u"", u"", u"", u"", u"", u"×××"}},
};

// Machinery and electrical works share a column. A marked agency code with Machinery gives Latest
// + 1 = 7, LatestEquipment; with Civil it stays at 6. Code 12 has its own pair and is tested
// first.
int columnOf(int photoCode, EntryGuide::Works works) {
    const int equipment = works != EntryGuide::Works::Civil;
    if (photoCode == 12) return First + equipment;
    if (includes(PhotoCodes::agency, photoCode))
        return (includes(PhotoCodes::marked, photoCode) ? Latest : Middle) + equipment;
    if (includes(PhotoCodes::motorways, photoCode)) return Motorway;
    return includes(PhotoCodes::land2008, photoCode) ? Land2008 : Land;
}

EntryGuide::Mark markOf(char16_t sign) {
    return sign == u'○'   ? EntryGuide::Mark::Required
           : sign == u'×' ? EntryGuide::Mark::Empty
                          : EntryGuide::Mark::Free;
}

} // namespace

namespace EntryGuide {

QStringList majorClasses(int photoCode) {
    if (includes(PhotoCodes::agency & ~codes(12), photoCode)) return {"工事"};
    return {"工事", "測量", "調査", "地質", "広報", "設計", "その他"};
}

QStringList classes(int photoCode, Works works) {
    QStringList list;
    // An empty string starts with its terminator, so the class is skipped. The list keeps the
    // table's order.
    for (const Row& row : rows)
        if (*row.marks[columnOf(photoCode, works)]) list << QString::fromUtf16(row.photoClass);
    return list;
}

Marks marks(int photoCode, Works works, const QString& photoClass) {
    Marks result;
    const auto row =
        std::ranges::find(rows, photoClass, [](const Row& row) { return QStringView(row.photoClass); });
    if (row == std::end(rows)) return result;
    const char16_t* signs = row->marks[columnOf(photoCode, works)];
    // An empty entry ends the loop at once and leaves all levels free.
    for (int level = 0; level < 3 && signs[level]; ++level)
        result.levels[level] = markOf(signs[level]);
    return result;
}

} // namespace EntryGuide
