#include "AddressInput.h"

#include "FlexGrid.h"
#include "InputHost.h"
#include "frmSelectAddress.h"

#include <QKeyEvent>

AddressInput::AddressInput(const QString& gridName, const QString& letters, const Rules& rules,
                           InputHost& host, Codes codes)
    : ListInput({.grid = gridName,
                 .add = "cmdAddAddress",
                 .edit = "cmdEditAddress",
                 .remove = "cmdDelAddress",
                 .letters = letters,
                 .fewestRows = 2,
                 .columns = {{rules[0], true, 60}, {rules[1], false}},
                 .deleteRemovesRows = codes == InEachRow},
                host, nullptr),
      m_codes(codes) {}

// Picking

bool AddressInput::pick(bool adding, const QStringList& preset) {
    if (!m_picker) {
        m_picker = new frmSelectAddress(this);
        connect(m_picker, qOverload<const QString&, const QString&>(&CodePicker::Selected), this,
                &AddressInput::AddAddressRow);
    }
    if (!m_picker->open(m_host.masterPath(Master::Address))) return false;
    m_picker->placeBelow(m_grid);
    m_picker->setSuccession(adding);
    m_picker->setSelectCode(preset.value(0));
    m_picker->setSelectName(preset.value(1));
    m_picker->exec();
    return m_picker->Selected();
}

void AddressInput::pickNew() {
    QStringList last;
    for (const QStringList& row : rows())
        if (!row[0].isEmpty() && !row[1].isEmpty()) last = row;
    pick(true, last);
}

void AddressInput::pickInstead(int row) {
    const QString oldCode = texts(row)[0];
    if (!pick(false, texts(row))) return;
    if (m_codes == InEachRow) return setTexts(row, {m_picker->SelectCode(), m_picker->SelectName()});
    const QStringList codes = m_picker->SelectCode().split(',');
    const int more = int(codes.size()) - 1;
    if (more > 0) m_grid->insertRows(row + 1, more);
    for (int i = more; i > 0; --i)
        setTexts(row + i, {codes[i]});
    setTexts(row, {codes[0], m_picker->SelectName()});
    if (codes.last() != oldCode) passCodeOn(oldCode, row + more + 1);
}

// Rows

void AddressInput::AddAddressRow(const QString& codes, const QString& address) {
    if (m_codes == InEachRow) return addOnce({codes, address});
    QString name = address;
    for (const QString& code : codes.split(',')) {
        addOne(code.trimmed(), name);
        name.clear();
    }
}

void AddressInput::addOne(const QString& code, const QString& address) {
    const int row = blankRow();
    const QString above = codeAbove(row);
    if (code != above) passCodeOn(above, row + 1);
    setTexts(row, {code == above && !address.isEmpty() ? QString() : code, address});
}

QString AddressInput::codeAbove(int row) const {
    QString code;
    while (--row >= 0 && code.isEmpty())
        code = texts(row)[0];
    return code;
}

// An address that went on with a code that no longer stands above it gets it itself.
void AddressInput::passCodeOn(const QString& code, int row) {
    while (row < m_grid->rowCount() && isBlank(row))
        ++row;
    if (row < m_grid->rowCount() && texts(row)[0].isEmpty()) m_grid->setText(row, 0, code);
}

void AddressInput::removeRow(int row) {
    const QString code = texts(row)[0];
    ListInput::removeRow(row);
    if (m_codes == GoOn && !code.isEmpty()) passCodeOn(code, row);
}

bool AddressInput::keyPressed(QKeyEvent* event) {
    const bool cuts = event->matches(QKeySequence::Cut);
    const bool clears =
        !event->modifiers() && (event->key() == Qt::Key_Delete || event->key() == Qt::Key_Backspace);
    if (m_codes == InEachRow || isReadOnly() || !(cuts || clears)) return ListInput::keyPressed(event);
    const GridRange cleared = m_grid->selection();
    QStringList codes;
    for (int row = 0; row < m_grid->rowCount(); ++row)
        codes << texts(row)[0];
    if (cuts) m_grid->copy();
    m_grid->clearSelectedTexts();
    for (int row = cleared.bottom; row >= 0 && row >= cleared.top; --row)
        if (!codes[row].isEmpty() && isBlank(row)) passCodeOn(codes[row], row + 1);
    return true;
}
