// A list that two people have edited since both read it: each one's corrections, additions and removals stay.
#pragma once

#include <QList>

#include <algorithm>
#include <optional>

namespace MergedList {

// What has become of each item, and what stands before it (and behind the last one) anew.
template <typename Item>
struct Changes {
    QList<std::optional<Item>> items; // nothing where it was removed
    QList<QList<Item>> added;
};

template <typename Item>
Changes<Item> changes(const QList<Item>& before, const QList<Item>& now) {
    const qsizetype oldSize = before.size(), newSize = now.size();
    // The most items that the rests of both lists have in common.
    QList<QList<int>> common(oldSize + 1, QList<int>(newSize + 1));
    for (qsizetype i = oldSize - 1; i >= 0; --i)
        for (qsizetype j = newSize - 1; j >= 0; --j)
            common[i][j] =
                before[i] == now[j] ? common[i + 1][j + 1] + 1 : std::max(common[i + 1][j], common[i][j + 1]);

    Changes<Item> result{QList<std::optional<Item>>(oldSize), QList<QList<Item>>(oldSize + 1)};
    qsizetype i = 0, j = 0;
    while (i < oldSize || j < newSize) {
        const qsizetype first = i, firstNew = j;
        while ((i < oldSize || j < newSize) && !(i < oldSize && j < newSize && before[i] == now[j]))
            j == newSize || (i < oldSize && common[i + 1][j] >= common[i][j + 1]) ? ++i : ++j;
        // Between two items that stayed, what is new takes the place of what has gone.
        const qsizetype corrected = std::min(i - first, j - firstNew);
        for (qsizetype k = 0; k < corrected; ++k)
            result.items[first + k] = now[firstNew + k];
        result.added[i] << now.mid(firstNew + corrected, j - firstNew - corrected);
        for (; i < oldSize && j < newSize && before[i] == now[j]; ++i, ++j)
            result.items[i] = now[j];
    }
    return result;
}

// "theirs" is what the others have stored meanwhile. Where both corrected one item, one's own counts; and
// what either corrected outlives its removal by the other.
template <typename Item>
QList<Item> of(const QList<Item>& mine, const QList<Item>& before, const QList<Item>& theirs) {
    if (theirs == before) return mine;
    const Changes<Item> my = changes(before, mine), their = changes(before, theirs);
    QList<Item> merged;
    for (qsizetype i = 0; i <= before.size(); ++i) {
        merged << my.added[i];
        for (const Item& item : their.added[i])
            if (!my.added[i].contains(item)) merged << item;
        if (i == before.size()) break;
        const bool isTheirs = my.items[i] == before[i] || (!my.items[i] && their.items[i] != before[i]);
        if (const std::optional<Item>& item = isTheirs ? their.items[i] : my.items[i]) merged << *item;
    }
    return merged;
}

} // namespace MergedList
