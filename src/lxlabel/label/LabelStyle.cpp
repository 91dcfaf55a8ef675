/*
 * Names the kinds of sheets and finds sheet names that are still free.
 */
#include "LabelStyle.h"

#include "Text.h"

#include <algorithm>

QString LabelSheet::kindName(int kind) {
    static const QStringList names{QStringLiteral("CD-Rラベル"), QStringLiteral("CD-Rラベルシール"),
                                   QStringLiteral("MOラベルシール"), QStringLiteral("ケースラベルシール")};
    // A kind outside the list gives an empty name.
    return names.value(kind);
}

bool LabelStyle::SheetNameExists(const QString& name, const LabelSheet* besides) const {
    return std::ranges::any_of(sheets, [&](const LabelSheet& sheet) {
        // Compared by address: besides must point into sheets, as a copy would not be left out.
        return &sheet != besides && Text::compareIgnoringCase(sheet.Name, name) == 0;
    });
}

QString LabelStyle::CreateName() const {
    for (int number = 1;; ++number) {
        const QString name = QStringLiteral("レイアウト%1").arg(number);
        if (!SheetNameExists(name)) return name;
    }
}
