// The commands of the label designer, its menus and tool bars.
#pragma once

#include "CommandBars.h"

namespace LabelMenus {

QList<CommandBars::Command> commands();
QList<CommandBars::Menu> menus();

// The tool bars that the user can hide, by their commands.
struct ToolBar {
    const char* id;
    const char* name;
    const char* items;
};
extern const ToolBar toolBars[8];

// What makes no sense without a layout on the canvas. The second half is enabled by what lies there.
extern const QString ofSheet;
extern const QString ofObjects;

} // namespace LabelMenus
