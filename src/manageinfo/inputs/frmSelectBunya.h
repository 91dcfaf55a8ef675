// Chooses the field code of an engagement: seven digits.
#pragma once

#include "CodePicker.h"

// Picks a field code from a table given at construction: the public constructor takes that of
// engagements, and derived classes pass another one to the protected constructor.
class frmSelectBunya : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectBunya(QWidget* owner = nullptr)
        : frmSelectBunya(PickerTables::engagementFields(), owner) {}

    QString SelectCode() const { return m_code; }
    void setSelectCode(const QString& code) { chooseCode(code); }
    QString SelectBunya() const { return m_name; }

protected:
    frmSelectBunya(const PickerTable& table, QWidget* owner) : CodePicker(table, owner) {}
};
