/*
 * Looks up the codes of a keyword to choose its entry, and takes the keyword back from the entry
 * chosen on the last level.
 */
#include "frmSelectKeyword.h"

#include "Failure.h"
#include "PointerHourglass.h"

void frmSelectKeyword::setSelectKeyword(const QString& keyword) {
    m_name = keyword;
    if (keyword.isEmpty()) return;
    const PointerHourglass pointer;
    attempt([&] {
        // A keyword may stand under several first codes; the order settles on the lowest code1
        // and, within it, the earliest row.
        Query row(m_master,
                  QString("SELECT code1, code2 FROM tKeyword2 WHERE TRIM(keyword2) = ? COLLATE %1 "
                          "ORDER BY code1, rowid")
                      .arg(Database::collation),
                  {keyword});
        if (row.next())
            choose({row.text(0), row.text(1)});
        else
            chooseFirst();
    });
}

bool frmSelectKeyword::takeChoice() {
    m_name = chosen(lastLevel()).name.trimmed();
    return true;
}
