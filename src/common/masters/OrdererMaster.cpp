#include "OrdererMaster.h"

const QString OrdererMaster::NoClass = "(空白)";

QString OrdererMaster::nameOf(const QStringList& classes) {
    QString name;
    for (const QString& each : classes)
        if (each != NoClass && each != u"市区町村") name += each;
    return name;
}

// The master of all orderers has four levels, that of the agriculture ministry two.
OrdererMaster::OrdererMaster(const Database& master)
    : m_master(master), m_levels(master.hasTable("tOrder4") ? 4 : 2) {}

std::optional<Orderer> OrdererMaster::find(const QString& condition, const QVariantList& values) const {
    QString codes = "Code1, Code2";
    if (m_levels == 4) codes += ", Code3, Code4";
    Query row(m_master,
              QString("SELECT * FROM tOrder%1 WHERE %2 ORDER BY %3").arg(m_levels).arg(condition, codes),
              values);
    if (!row.next()) return {};

    Orderer found{{},
                  {},
                  row.text("OrderCodeCorins"),
                  row.text("OrderCodeTecris"),
                  row.text("NNOrderCode"),
                  row.text("OrderName")};
    for (int level = 1; level <= m_levels; ++level)
        found.codes << row.text(QString("Code%1").arg(level));
    if (m_levels == 2) {
        found.classes = {row.text("OrderName1"), row.text("OrderName2"), row.text("OrderName3"),
                         row.text("Order2")};
        return found;
    }
    QString above;
    QVariantList path;
    for (int level = 1; level <= 4; ++level) {
        above += QString(level > 1 ? " AND Code%1 = ?" : "Code%1 = ?").arg(level);
        path << found.codes[level - 1];
        const QString name = m_master.text(
            QString("SELECT Order%1 FROM tOrder%1 WHERE %2").arg(QString::number(level), above), path);
        found.classes[level - 1] = name.isEmpty() ? NoClass : name;
    }
    return found;
}

std::optional<Orderer> OrdererMaster::at(const QStringList& codes) const {
    QStringList conditions;
    QVariantList values;
    for (int level = 1; level <= m_levels; ++level) {
        conditions << QString("Code%1 = ?").arg(level);
        values << codes.value(level - 1);
    }
    return find(conditions.join(" AND "), values);
}

std::optional<Orderer> OrdererMaster::withCorinsCode(const QString& code,
                                                     const std::optional<QString>& smallest) const {
    const QString sameCode = "OrderCodeCorins = ?";
    const bool shared = smallest && m_levels == 4 &&
                        m_master.number("SELECT COUNT(*) FROM tOrder4 WHERE " + sameCode, {code}) > 1;
    if (!shared) return find(sameCode, {code});
    if (*smallest == NoClass) return find(sameCode + " AND order4 IS NULL", {code});
    return find(sameCode + " AND order4 = ?", {code, *smallest});
}

std::optional<Orderer> OrdererMaster::withTecrisCode(const QString& code) const {
    return find("OrderCodeTecris = ?", {code});
}

std::optional<Orderer> OrdererMaster::withAgricultureCode(const QString& code) const {
    return find("NNOrderCode = ?", {code});
}
