// What the codes of registration files stand for, by the masters.
#pragma once

#include "Karte.h"
#include "Masters.h"
#include "OrdererMaster.h"

#include <optional>

class InputHost;

// Eight digits as yyyy/MM/dd; empty for anything else.
QString shownDate(const QString& digits);

class CodeTexts {
public:
    // Which codes of orderers the job takes: those of TECRIS for an engagement, else those of CORINS.
    CodeTexts(const InputHost& host, bool isEngagement) : m_host(host), m_isEngagement(isEngagement) {}

    KarteText fieldOfWorks(const QString& code) const;
    KarteText trade(const QString& code) const;
    KarteText workType(const QString& code) const;
    KarteText keyword(const QString& code) const;
    KarteText mainContent(const QString& code) const;
    KarteText route(const QString& code) const;
    KarteText place(const QString& code) const;

    // The code and the classes of the orderer, for the job's kind of record. The name that the file gives
    // tells whether our table means the same one.
    void setCorinsOrderer(Karte& karte, const QString& code, bool hasOldCodes) const;
    void setTecrisOrderer(Karte& karte, const QString& code) const;

private:
    KarteText find(Master master, const QString& table, const QString& column, const QString& rest,
                   const QVariantList& codes) const;
    void setOrderer(Karte& karte, const QString& code, bool isOwnCode,
                    const std::optional<Orderer>& orderer) const;

    const InputHost& m_host;
    bool m_isEngagement;
};
