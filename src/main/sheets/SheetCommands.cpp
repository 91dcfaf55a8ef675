// The three forms of the sewage-works agency, for the standards that have them.
#include "CheckSheets.h"
#include "CommandHandlers.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"

void addSheetCommands(CommandContext& context) {
    // The inner function copies id and sheet, because it runs long after add() has returned. Only
    // the context is held by reference.
    const auto add = [&](const char* id, CheckSheets::Sheet sheet) {
        context.handle(id, [=, &context] {
            basErrTrap::reported([&] {
                const PointerHourglass hourglass;
                const QString file = CheckSheets::make(context.session.database(), sheet, context.window);
                // An empty name means that no sheet was made, so there is nothing to open.
                if (!file.isEmpty()) CheckSheets::open(file, context.window);
            });
        });
    };
    add("IDM_ADVSHEET_JS", CheckSheets::PreConsultation);
    add("IDM_CHKSHEET_JS", CheckSheets::InspectionResult);
    add("IDM_REGSHEET_JS", CheckSheets::Registration);
}
