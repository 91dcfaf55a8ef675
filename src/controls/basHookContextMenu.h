// Takes the edit menu of the right mouse button away from a text box, and gives it back.
#pragma once

#include <QWidget>

namespace basHookContextMenu {

inline void HookContextMenu(QWidget* box) {
    box->setContextMenuPolicy(Qt::PreventContextMenu);
}

inline void UnhookContextMenu(QWidget* box) {
    box->setContextMenuPolicy(Qt::DefaultContextMenu);
}

} // namespace basHookContextMenu
