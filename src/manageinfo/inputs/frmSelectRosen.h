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

protected:
    // Names of the last level are whole ones; where it has none, that of the kind stands for it.
    bool takeChoice() override {
        CodePicker::takeChoice();
        for (int level = 2; level > 0; --level)
            if (m_name = chosen(level).name; !m_name.isEmpty()) break;
        return true;
    }
};
