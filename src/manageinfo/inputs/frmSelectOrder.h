// Chooses the orderer of a job.
#pragma once

#include "CodePicker.h"
#include "OrdererMaster.h"

class frmSelectOrder : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectOrder(QWidget* owner = nullptr) : frmSelectOrder(PickerTables::orderers(), owner) {}

    // Codes of CORINS, TECRIS and the agriculture ministry. Setting one chooses its orderer.
    QString SelectCodeKKC() const { return m_orderer.corinsCode; }
    QString SelectCodeKKD() const { return m_orderer.tecrisCode; }
    QString SelectCodeNN() const { return m_orderer.agricultureCode; }
    void setSelectCodeKKC(const QString& code);
    void setSelectCodeKKD(const QString& code);
    void setSelectCodeNN(const QString& code);

    QString SelectOrderName() const { return m_orderer.name; }
    QString SelectOrder0() const { return m_orderer.classes[0]; }
    QString SelectOrder1() const { return m_orderer.classes[1]; }
    QString SelectOrder2() const { return m_orderer.classes[2]; }
    QString SelectOrder3() const { return m_orderer.classes[3]; }
    // Decides between orderers that share a CORINS code: set it first.
    void setSelectOrder3(const QString& name) { m_orderer.classes[3] = name; }

protected:
    frmSelectOrder(const PickerTable& table, QWidget* owner) : CodePicker(table, owner) {}
    bool takeChoice() override;
    void clearResults() override { m_orderer = {}; }

private:
    void chooseOrderer(const std::optional<Orderer>& orderer);

    Orderer m_orderer;
};
