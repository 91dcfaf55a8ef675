/*
 * Finds an orderer by one of three kinds of code and chooses its entry. Taking a choice replaces
 * the whole orderer at once, so its codes, name and classes belong together.
 */
#include "frmSelectOrder.h"

#include "Failure.h"

void frmSelectOrder::chooseOrderer(const std::optional<Orderer>& orderer) {
    choose(orderer ? orderer->codes : QStringList());
}

void frmSelectOrder::setSelectCodeKKC(const QString& code) {
    m_orderer.corinsCode = code;
    attempt([&] { chooseOrderer(OrdererMaster(m_master).withCorinsCode(code, SelectOrder3())); });
}

void frmSelectOrder::setSelectCodeKKD(const QString& code) {
    m_orderer.tecrisCode = code;
    attempt([&] { chooseOrderer(OrdererMaster(m_master).withTecrisCode(code)); });
}

void frmSelectOrder::setSelectCodeNN(const QString& code) {
    m_orderer.agricultureCode = code;
    attempt([&] { chooseOrderer(OrdererMaster(m_master).withAgricultureCode(code)); });
}

bool frmSelectOrder::takeChoice() {
    const std::optional<Orderer> orderer = OrdererMaster(m_master).at(chosenCodes());
    // Without a record for the chosen codes the former orderer stays, and false reports it.
    if (orderer) m_orderer = *orderer;
    return orderer.has_value();
}
