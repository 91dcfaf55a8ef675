// Helpers for list boxes.
#pragma once

#include <QListWidget>

namespace basListBox {

// How many rows fit into the box.
inline int GetListBoxVisibleRows(const QListWidget* list) {
    const int height = list && list->count() ? list->sizeHintForRow(0) : 0;
    return height > 0 ? list->viewport()->height() / height : 0;
}

} // namespace basListBox
