// Chooses a work type and its method or model.
#pragma once

#include "CodePicker.h"

class frmSelectKosyu : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectKosyu(QWidget* owner = nullptr) : CodePicker(PickerTables::workTypes(), owner) {
        setSuccession(true);
    }

    using CodePicker::setSuccession;
    using CodePicker::Succession;

    // Setting them, the work type first, chooses their entries.
    QString SelectKosyu1() const { return m_code; }
    QString SelectKosyu2() const { return m_name; }
    void setSelectKosyu1(const QString& workType);
    void setSelectKosyu2(const QString& method);

protected:
    bool takeChoice() override; // the words take the place of code and name
};
