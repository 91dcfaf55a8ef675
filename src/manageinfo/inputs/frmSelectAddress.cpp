#include "frmSelectAddress.h"

#include "Failure.h"

// The entry of the first level that holds the regions, and that of the second for a whole prefecture.
static const QString Regions = "51", WholePrefecture = "000";

QString frmSelectAddress::entryText(int level, const QString& code, const QString& name, bool named) const {
    return CodePicker::entryText(level, level == 0 && code == Regions ? "--" : code, name, named);
}

void frmSelectAddress::setSelectCode(const QString& code) {
    m_code = code;
    if (code.isEmpty()) return;
    QStringList parts{code.left(2)};
    if (code.size() > 3) parts << code.mid(2);
    choose(parts);
}

QString frmSelectAddress::prefecturesOf(const QString& region) const {
    QStringList codes;
    attempt([&] {
        Query row(m_master, "SELECT * FROM tAddress2 WHERE Code1 = ? AND Code2 = ?", {Regions, region});
        if (!row.next()) return;
        for (int i = 1; i <= 9; ++i) {
            const QString code = row.text(QString("c%1").arg(i));
            if (!code.isEmpty()) codes << code;
        }
    });
    return codes.join(',');
}

bool frmSelectAddress::takeChoice() {
    const Entry prefecture = chosen(0), place = chosen(1);
    m_code = prefecture.code + place.code;
    if (prefecture.code == Regions) {
        m_code = prefecturesOf(place.code);
        m_name = place.name + "管内";
    } else if (place.code == WholePrefecture) {
        m_name = prefecture.name;
    } else if (m_code == "99999") {
        m_name = place.name;
    } else {
        m_name = prefecture.name + place.name;
    }
    return true;
}
