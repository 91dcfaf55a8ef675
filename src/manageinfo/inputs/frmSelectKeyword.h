// Chooses a keyword of an engagement.
#pragma once

#include "CodePicker.h"

class frmSelectKeyword : public CodePicker {
    Q_OBJECT

public:
    explicit frmSelectKeyword(QWidget* owner = nullptr)
        : frmSelectKeyword(PickerTables::engagementKeywords(), owner) {}

    QString SelectKeyword() const { return m_name; }
    // Chooses it when it stands on the second level, else the first entry.
    void setSelectKeyword(const QString& keyword);

protected:
    frmSelectKeyword(const PickerTable& table, QWidget* owner) : CodePicker(table, owner) {}
    bool takeChoice() override;
};
