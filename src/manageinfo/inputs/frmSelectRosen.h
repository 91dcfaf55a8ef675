// Chooses a river system or a road route: five digits and a name.
#pragma once

#include "CodePicker.h"

class frmSelectRosen : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectRosen(QWidget* owner = nullptr) : CodePicker(PickerTables::routes(), owner) {}

    QString SelectRosenCode() const { return m_code; }
    void setSelectRosenCode(const QString& code) { chooseCode(code); }
    QString SelectRosen() const { return m_name; }
};
