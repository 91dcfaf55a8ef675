// The addresses of a job: code and address.
#pragma once

#include "ListInput.h"

class frmSelectAddress;

class AddressInput : public ListInput {
    Q_OBJECT

public:
    // In a record an address without a code goes on with the code above it. Labels show single rows.
    enum Codes { GoOn, InEachRow };

    // The grid's name (vfaKojiAddress, vfaGyomuAddress) and the letters of the buttons' shortcuts.
    AddressInput(const QString& gridName, const QString& letters, const Rules& rules, InputHost& host,
                 Codes codes = GoOn);

    // As the picker gives them: several codes, separated by commas, share the address.
    void AddAddressRow(const QString& codes, const QString& address);

protected:
    void pickNew() override;
    void pickInstead(int row) override;
    void removeRow(int row) override;

private:
    bool pick(bool adding, const QStringList& preset);
    void addOne(const QString& code, const QString& address);
    QString codeAbove(int row) const;
    void passCodeOn(const QString& code, int row);

    Codes m_codes;
    QString m_codeBefore;   // with which the rows below the edited one went on
    bool m_hadCode = false; // of its own
    frmSelectAddress* m_picker = nullptr;
};
