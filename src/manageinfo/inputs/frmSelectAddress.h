// Chooses a place: a municipality, a whole prefecture, or a region, which gives the codes of its prefectures.
#pragma once

#include "CodePicker.h"

class frmSelectAddress : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectAddress(QWidget* owner = nullptr) : CodePicker(PickerTables::addresses(), owner) {}

    using CodePicker::setSuccession;
    using CodePicker::Succession;

    // Five digits; several codes, separated by commas, for a region. Setting it chooses the place.
    QString SelectCode() const { return m_code; }
    void setSelectCode(const QString& code);
    QString SelectName() const { return m_name; }
    void setSelectName(const QString& name) { m_name = name; }

protected:
    QString entryText(int level, const QString& code, const QString& name, bool named) const override;
    bool takeChoice() override;

private:
    QString prefecturesOf(const QString& region) const;
};
