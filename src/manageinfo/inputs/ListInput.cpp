/*
 * Runs a list of text rows that is filled by typing or from a picker, with buttons, columns and
 * number of rows given by a Kind. Typed text meets the limit on the cell's editor and then the
 * conversion in validating; picked text goes through converted() and write(). Both ways end in
 * keepRows(), which restores the number of rows that the list must have. Derived classes supply
 * pickNew() and pickInstead() for the buttons.
 */
#include "ListInput.h"

#include "Failure.h"
#include "FlexGrid.h"
#include "Messages.h"
#include "basIMEMode.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>

ListInput::ListInput(const Kind& kind, InputHost& host, QWidget* parent)
    : GridInput(kind.grid, parent),
      m_host(host),
      m_kind(kind),
      m_add(addButton(kind.add, QString("追加(&%1)...").arg(kind.letters[0]))),
      m_edit(addButton(kind.edit, QString("編集(&%1)...").arg(kind.letters[1]))),
      m_remove(addButton(kind.remove, QString("削除(&%1)").arg(kind.letters[2]))) {
    m_grid->setColumnCount(int(kind.columns.size()));
    for (int column = 0; column < kind.columns.size(); ++column)
        if (kind.columns[column].width) m_grid->setColumnWidth(column, kind.columns[column].width);
    // Room for four rows at most: a list that begins with 5 asks for four row heights, one that
    // begins with 3 for three.
    m_grid->setMinimumHeight(std::min(kind.fewestRows, 4) * m_grid->rowHeight(0) + 4);
    if (kind.isFixed) {
        m_add->hide();
        m_remove->hide();
        // A fixed list keeps this one button under another name and caption; its click still runs
        // pickInstead() for the current row.
        m_edit->setObjectName(kind.choose);
        m_edit->setText(QString("選択(&%1)...").arg(kind.letters[1]));
    }

    connect(m_grid, &FlexGrid::currentCellChanged, this, [this](int, int column) {
        if (column < 0) return;
        basIMEMode::SetIMEMode(m_grid, m_kind.columns[column].latin ? basIMEMode::Closed : basIMEMode::Open);
    });
    connect(m_grid, &FlexGrid::editorOpened, this, [this](int, int column, QWidget* editor) {
        if (auto* box = qobject_cast<QLineEdit*>(editor)) m_host.limit(box, m_kind.columns[column].rule);
    });
    connect(m_grid, &FlexGrid::validating, this, [this](int row, int column, QString& text, bool&) {
        const TextRule& rule = m_kind.columns[column].rule;
        // The text is a reference, so the converted one replaces what was typed. A cell left as it
        // was isn't converted, so a stored text survives being opened.
        if (text != m_grid->text(row, column)) text = m_host.convert(text, rule.mode, rule.limit);
    });
    connect(m_grid, &FlexGrid::cellEdited, this, &ListInput::keepRows);

    connect(m_add, &QPushButton::clicked, this, [this] {
        // Closes an open editor first, so that its text is in the grid before rows are compared or
        // filled.
        m_grid->endEdit();
        pickNew();
    });
    connect(m_edit, &QPushButton::clicked, this, [this] {
        m_grid->endEdit();
        const int row = chosenRow(m_kind.chooseRow);
        if (row >= 0) pickInstead(row);
    });
    connect(m_remove, &QPushButton::clicked, this, [this] {
        m_grid->endEdit();
        removeChosen();
    });
    keepRows();
}

void ListInput::setReadOnly(bool readOnly) {
    GridInput::setReadOnly(readOnly);
    for (QPushButton* button : {m_add, m_edit, m_remove})
        button->setEnabled(!readOnly);
}

QList<QStringList> ListInput::rows() const {
    QList<QStringList> rows;
    for (int row = 0; row < m_grid->rowCount(); ++row)
        if (!isBlank(row)) rows << texts(row);
    return rows;
}

void ListInput::setRows(const QList<QStringList>& rows) {
    m_grid->setRowCount(0);
    for (const QStringList& row : rows)
        m_grid->appendRow(row);
    keepRows();
}

// Never fewer than the list begins with, and always one to type into, unless their number is fixed.
void ListInput::keepRows() {
    if (m_grid->rowCount() < m_kind.fewestRows) m_grid->setRowCount(m_kind.fewestRows);
    if (!m_kind.isFixed) {
        if (!isBlank(m_grid->rowCount() - 1)) m_grid->appendRow();
        return;
    }
    // Goes upwards, so that a removal doesn't shift the rows still to be checked. With 3 as the
    // fewest and five rows of which 1 and 4 are blank, both go; five filled rows all stay.
    for (int row = m_grid->rowCount(); --row >= 0 && m_grid->rowCount() > m_kind.fewestRows;)
        if (isBlank(row)) m_grid->removeRows(row);
}

QStringList ListInput::texts(int row) const {
    QStringList texts;
    for (int column = 0; column < m_grid->columnCount(); ++column)
        texts << m_grid->text(row, column).trimmed();
    return texts;
}

QStringList ListInput::converted(const QStringList& texts) {
    QStringList result;
    for (int column = 0; column < m_grid->columnCount(); ++column) {
        const TextRule& rule = m_kind.columns[column].rule;
        // value() gives an empty text for a column that the caller left out, so the result has one
        // for each column, as write() needs.
        result << m_host.convert(texts.value(column), rule.mode, rule.limit);
    }
    return result;
}

void ListInput::setTexts(int row, const QStringList& texts) {
    write(row, converted(texts));
}

void ListInput::write(int row, const QStringList& texts) {
    for (int column = 0; column < m_grid->columnCount(); ++column)
        m_grid->setText(row, column, texts[column]);
    keepRows();
    m_grid->setCurrentCell(row, 0);
    emit changed();
}

int ListInput::blankRow() const {
    for (int row = 0; row < m_grid->rowCount(); ++row)
        if (isBlank(row)) return row;
    return -1;
}

void ListInput::addOnce(const QStringList& texts) {
    // Converted before the comparison, so that two spellings which the rules turn into the same
    // text count as one.
    const QStringList row = converted(texts);
    if (rows().contains(row)) return;
    const int free = blankRow();
    // Only a fixed list gets here, as keepRows() leaves a growing one with a blank last row.
    if (free < 0) throw Failure(Failure::InvalidCall);
    write(free, row);
}

int ListInput::chosenRow(const QString& otherwise) const {
    const int row = m_grid->currentRow();
    if (row < 0) Messages::warn(window(), otherwise);
    return row;
}

void ListInput::removeChosen() {
    emit changed();
    const int row = chosenRow("削除したい行を選択してください。");
    if (row < 0) return;
    m_grid->ensureSelectionVisible();
    removeRow(row);
}

void ListInput::removeRow(int row) {
    m_grid->removeRows(row);
    keepRows();
}

bool ListInput::keyPressed(QKeyEvent* event) {
    // Who has no code for the first cell types the rest: Tab goes there before it leaves an empty row.
    if (event->key() == Qt::Key_Tab && m_grid->currentColumn() < m_grid->columnCount() - 1) return false;
    // Delete together with a modifier, or in a read-only list, is left to the base class like
    // other keys.
    if (!m_kind.deleteRemovesRows || event->key() != Qt::Key_Delete || event->modifiers() || isReadOnly())
        return GridInput::keyPressed(event);
    removeChosen();
    return true;
}
