// The addresses of a job: code and address. An address without a code goes on with the code above it.
#pragma once

#include "ListInput.h"

class frmSelectAddress;

class AddressInput : public ListInput {
    Q_OBJECT

public:
    // The grid's name (vfaKojiAddress, vfaGyomuAddress) and the letters of the buttons' shortcuts.
    AddressInput(const QString& gridName, const QString& letters, const Rules& rules, InputHost& host,
                 QWidget* parent = nullptr);

    // As the picker gives them: several codes, separated by commas, share the address.
    void AddAddressRow(const QString& codes, const QString& address);

protected:
    void pickNew() override;
    void pickInstead(int row) override;
    void removeRow(int row) override;
    bool keyPressed(QKeyEvent* event) override;

private:
    bool pick(bool adding, const QStringList& preset);
    void addOne(const QString& code, const QString& address);
    QString codeAbove(int row) const;
    void passCodeOn(const QString& code, int row);

    frmSelectAddress* m_picker = nullptr;
};
