// The commands of the viewer's main window, and where they stand.
#pragma once

#include "CommandBars.h"

namespace ViewerCommands {

QList<CommandBars::Command> commands();
QList<CommandBars::Menu> menus();
QList<CommandBars::Menu> toolBars(); // by their names

} // namespace ViewerCommands
