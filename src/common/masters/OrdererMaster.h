// Looks orderers up in their masters: that of all orderers, and that of the agriculture ministry's bureaus.
#pragma once

#include "Database.h"

#include <array>
#include <optional>

struct Orderer {
    QStringList codes;              // of its levels in the master
    std::array<QString, 4> classes; // from the kind of body down to the office
    QString corinsCode, tecrisCode, agricultureCode;
    QString name; // as contracts have it
};

class OrdererMaster {
public:
    // Stands for the class of an orderer that has none.
    static const QString NoClass;
    // What the classes call the office together, without those that are no part of a name.
    static QString nameOf(const QStringList& classes);

    explicit OrdererMaster(const Database& master);

    std::optional<Orderer> at(const QStringList& codes) const;
    // The first one with the code. Several may share a CORINS code: the smallest class decides, when given.
    std::optional<Orderer> withCorinsCode(const QString& code,
                                          const std::optional<QString>& smallest = {}) const;
    std::optional<Orderer> withTecrisCode(const QString& code) const;
    std::optional<Orderer> withAgricultureCode(const QString& code) const;

private:
    std::optional<Orderer> find(const QString& condition, const QVariantList& values) const;

    Database m_master;
    int m_levels;
};
