/*
 * Finds the text that a photo's record holds for an item by matching the item's table and column
 * names with the lists of the header.
 */
#include "PhotoColumns.h"

#include <algorithm>

using namespace PhotoColumns;

static QString PicInfo3::*memberOf(const PhotoItemInfo& info) {
    const QLatin1String table(info.noteTable), column(info.column);
    if (info.isDrawingItem()) return nullptr;
    // Note items are told by their table. The result is dereferenced unchecked, so each item
    // outside drawings needs an entry.
    if (!table.isEmpty())
        return std::ranges::find(notes, table, [](const Note& note) { return QLatin1String(note.table); })
            ->member;
    return std::ranges::find(texts, column, [](const auto& field) { return QLatin1String(field.column); })
        ->member;
}

QString PhotoColumns::textOf(const PicInfo3& photo, PhotoItem item) {
    static const QList<QString PicInfo3::*> members = [] {
        QList<QString PicInfo3::*> list;
        for (const PhotoItemInfo& info : PhotoItems::all())
            list << memberOf(info);
        return list;
    }();
    const auto member = members[int(item)];
    return member ? photo.*member : QString();
}
