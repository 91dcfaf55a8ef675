/*
 * Chooses the entries of the first two levels by their words, and stores the words of the chosen
 * entries without surrounding spaces.
 */
#include "frmSelectKosyu.h"

void frmSelectKosyu::setSelectKosyu1(const QString& workType) {
    m_code = workType;
    if (!workType.isEmpty()) chooseName(0, workType);
}

void frmSelectKosyu::setSelectKosyu2(const QString& method) {
    m_name = method;
    if (!method.isEmpty()) chooseName(1, method);
}

bool frmSelectKosyu::takeChoice() {
    m_code = chosen(0).name.trimmed();
    m_name = chosen(1).name.trimmed();
    return true;
}
