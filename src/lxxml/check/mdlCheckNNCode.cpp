/*
 * Lifts one kind of finding from orderer codes of the form 12Z34567.
 */
#include "mdlCheckNNCode.h"

#include "mdlCheckXMLString.h"

#include <QRegularExpression>

// Other flags in findings stay set; codes of other forms change nothing.
void mdlCheckNNCode::CheckNNOrderCode(int& findings, const QString& code) {
    static const QRegularExpression form("\\A[0-9]{2}Z[0-9]{5}\\z");
    if (form.match(code).hasMatch()) findings &= ~mdlCheckXMLString::ForbiddenCharacter;
}
