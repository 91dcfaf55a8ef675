#include "CommandHandlers.h"
#include "frmOption.h"

void addOptionCommands(CommandContext& context) {
    context.handle("IDM_OPTION", [&] {
        frmOption dialog(context.session, context.window);
        dialog.exec();
    });
}
