#include "mdlCheckNNCode.h"

#include "Failure.h"
#include "Masters.h"
#include "mdlCheckXMLString.h"

#include <QRegularExpression>

static bool isListed(const QString& code) {
    const Database master = Database::open(Masters::defaultPath(Master::NNOrder3), Database::Mode::ReadOnly);
    return master.number("SELECT EXISTS (SELECT 1 FROM tOrder2 WHERE NNOrderCode = ?)", {code}) != 0;
}

void mdlCheckNNCode::CheckNNOrderCode(int& findings, const QString& code) {
    static const QRegularExpression form("\\A[0-9]{2}Z[0-9]{5}\\z");
    if (findings & mdlCheckXMLString::ForbiddenCharacter && form.match(code).hasMatch() &&
        attemptOr(false, [&code] { return isListed(code); }))
        findings &= ~mdlCheckXMLString::ForbiddenCharacter;
}
