/*
 * Puts an editable grid beside a column of buttons and makes them behave as one field of a form.
 * Focus given to the widget goes on to the grid, and edited cells come out as changed(). Keys that
 * the grid reports pass through keyPressed(), whose true result marks the event as accepted.
 * Derived classes override it and canGrow() to give keys a meaning of their own or to keep the
 * number of rows.
 */
#include "GridInput.h"

#include "CopiedText.h"
#include "FlexGrid.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPushButton>

GridInput::GridInput(const QString& gridName, QWidget* parent)
    : QWidget(parent), m_grid(new FlexGrid), m_buttons(new QVBoxLayout) {
    m_grid->setObjectName(gridName);
    m_grid->setEditable(true);
    m_grid->setLastColumnExtends(true);
    setFocusPolicy(Qt::StrongFocus); // or a label's shortcut leads nowhere
    setFocusProxy(m_grid);
    connect(m_grid, &FlexGrid::keyPressing, this, [this](QKeyEvent* event) {
        if (keyPressed(event)) event->accept();
    });
    // A label's shortcut brings the focus without a cell.
    connect(m_grid, &FlexGrid::focusChanged, this, [this](bool hasFocus) {
        if (hasFocus && m_grid->currentRow() < 0)
            m_grid->setCurrentCell(m_grid->fixedRows(), m_grid->fixedColumns());
    });
    connect(m_grid, &FlexGrid::cellEdited, this, &GridInput::changed);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_grid, 1);
    layout->addLayout(m_buttons);
    m_buttons->addStretch();
}

QPushButton* GridInput::addButton(const QString& name, const QString& caption) {
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    // The stretch from the constructor stays last, so the buttons line up from the top in the
    // order in which they are added.
    m_buttons->insertWidget(m_buttons->count() - 1, button);
    return button;
}

void GridInput::setReadOnly(bool readOnly) {
    m_readOnly = readOnly;
    m_grid->setEditable(!readOnly); // it can still be scrolled
    QPalette colors = palette();
    // Starts from the widget's own palette each time, so a grid that becomes writable again gets
    // its usual background back.
    if (readOnly) colors.setColor(QPalette::Base, colors.color(QPalette::Button));
    m_grid->setPalette(colors);
}

int GridInput::dataRows() const {
    return m_grid->rowCount() - m_grid->fixedRows();
}

bool GridInput::isBlank(int row) const {
    for (int column = m_grid->fixedColumns(); column < m_grid->columnCount(); ++column)
        if (!m_grid->text(row, column).trimmed().isEmpty()) return false;
    return true;
}

bool GridInput::keyPressed(QKeyEvent* event) {
    // There is a row for everything that is pasted.
    if (event->matches(QKeySequence::Paste) && canGrow() && m_grid->isEditable() &&
        m_grid->currentRow() >= 0) {
        const int pasted = int(CopiedText::cells().size());
        // With a selection that starts at row 2 and 4 pasted rows the grid needs 6; a longer one
        // keeps its rows. The false result leaves the pasting itself to the grid.
        m_grid->setRowCount(std::max(m_grid->rowCount(), m_grid->selection().top + pasted));
        return false;
    }
    // From an empty row Tab goes on to the next field: nobody wants to walk through all of them.
    const bool back = event->key() == Qt::Key_Backtab;
    if (event->key() != Qt::Key_Tab && !back) return false;
    if (m_grid->currentRow() >= 0 && !isBlank(m_grid->currentRow())) return false;
    // Qt reports Shift+Tab as Key_Backtab; the argument is true for the way forward.
    focusNextPrevChild(!back);
    return true;
}
