#include "RowTable.h"

#include "FlexGrid.h"
#include "Messages.h"
#include "basFlexGrid.h"

#include <QPushButton>

#include <algorithm>

static constexpr int NumberWidth = 28;

RowTable::RowTable(const QString& gridName, const QString& addName, const QString& removeName,
                   QWidget* parent)
    : GridInput(gridName, parent),
      m_add(addButton(addName, "行追加")),
      m_remove(addButton(removeName, "行削除")) {
    m_grid->setColumnCount(2);
    m_grid->setFixedColumns(1);
    m_grid->setColumnWidth(0, NumberWidth);
    m_grid->setAlignment(FlexGrid::All, 0, Qt::AlignRight | Qt::AlignVCenter);
    connect(m_add, &QPushButton::clicked, this, &RowTable::appendRow);
    connect(m_remove, &QPushButton::clicked, this, &RowTable::removeCurrentRow);
    connect(m_grid, &FlexGrid::cellEdited, this, &RowTable::refresh);
}

void RowTable::setReadOnly(bool readOnly) {
    GridInput::setReadOnly(readOnly);
    m_add->setEnabled(!readOnly);
    refresh();
}

void RowTable::setDataRows(int count) {
    m_grid->setRowCount(m_grid->fixedRows());
    m_grid->setRowCount(m_grid->fixedRows() + std::max(count, 1));
}

void RowTable::refresh() {
    basFlexGrid::RenumberGridColumn(*m_grid, 0);
    m_remove->setEnabled(!isReadOnly() && (dataRows() > 1 || !isBlank(m_grid->fixedRows())));
    if (!isReadOnly() || m_grid->columnCount() < 3) return;
    const int usual = m_grid->columnWidth(1); // whatever stands there can be read
    m_grid->fitColumn(1);
    m_grid->setColumnWidth(1, std::max(usual, m_grid->columnWidth(1)));
}

void RowTable::appendRow() {
    m_grid->endEdit();
    if (dataRows() > 1 || !isBlank(m_grid->fixedRows())) m_grid->appendRow();
    refresh();
    m_grid->setFocus();
    m_grid->setCurrentCell(m_grid->rowCount() - 1, 1);
    edit();
}

// The only row is emptied instead.
void RowTable::removeCurrentRow() {
    if (isReadOnly()) return;
    const int row = dataRows() == 1 ? m_grid->fixedRows() : m_grid->currentRow();
    if (row < 0) return Messages::warn(window(), "削除したい行を選択してください。");
    m_grid->endEdit(false);
    m_grid->ensureSelectionVisible();
    if (dataRows() == 1) m_grid->appendRow();
    m_grid->removeRows(row);
    refresh();
    emit changed();
}
