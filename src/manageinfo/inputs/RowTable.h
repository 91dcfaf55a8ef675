// A numbered table of a route to which rows are added at its end: river codes, banks and lines, stations and
// distance marks. It always shows a row.
#pragma once

#include "GridInput.h"

class RowTable : public GridInput {
    Q_OBJECT

public:
    void setReadOnly(bool readOnly) override;

protected:
    RowTable(const QString& gridName, const QString& addName, const QString& removeName, QWidget* parent);

    void setDataRows(int count);
    // Begins to edit the current cell.
    virtual void edit() = 0;
    void removeCurrentRow();
    // After every change of the rows: numbers and buttons.
    void refresh();

private:
    void appendRow();

    QPushButton* m_add;
    QPushButton* m_remove;
};
