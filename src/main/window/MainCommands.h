// The commands, menus and tool bars of the main window, as data.
#pragma once

#include "CommandBars.h"

namespace MainCommands {

QList<CommandBars::Command> commands();
// What the menu bar, its submenus and the context menus hold.
QList<CommandBars::Menu> menus();

extern const QString menuBar;
// Named by their ids: "表示", "写真一覧" and so on.
QList<CommandBars::Menu> toolBars();

// A command of a context menu whose id ends in "B" is the menu command of the id without it.
QString menuTwin(const QString& id);

} // namespace MainCommands
