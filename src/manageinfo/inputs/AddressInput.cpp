/*
 * Edits a grid of codes and addresses in which, under GoOn, an empty code stands for the nearest
 * one above it. A change that could take this code from the rows below goes in three steps:
 * codeAbove() reads the old code, the rows are changed, and passCodeOn() writes the old code where
 * it would be lost. Under InEachRow each row stands alone and passCodeOn() does nothing.
 */
#include "AddressInput.h"

#include "FlexGrid.h"
#include "InputHost.h"
#include "frmSelectAddress.h"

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
      m_codes(codes) {
    connect(m_grid, &FlexGrid::validating, this, [this](int row) {
        m_codeBefore = codeAbove(row + 1);
        m_hadCode = !texts(row)[0].isEmpty();
    });
    connect(m_grid, &FlexGrid::cellEdited, this, [this](int row) {
        // With "01 A" above an address B without a code, correcting 01 to 02 moves B to 02 as
        // well. Clearing 01, or typing a code where there was none, leaves B with its old code.
        const bool isCorrected = m_hadCode && !texts(row)[0].isEmpty(); // also for the rows below
        if (!isCorrected) passCodeOn(m_codeBefore, row + 1);
    });
}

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
    // The last row with both code and address becomes the dialog's preset; without one the preset
    // is empty.
    for (const QStringList& row : rows())
        if (!row[0].isEmpty() && !row[1].isEmpty()) last = row;
    pick(true, last);
}

void AddressInput::pickInstead(int row) {
    // row + 1 makes the row's own code count too.
    const QString oldCode = codeAbove(row + 1);
    if (!pick(false, texts(row))) return;
    if (m_codes == InEachRow) return setTexts(row, {m_picker->SelectCode(), m_picker->SelectName()});
    // For "01,02,03" two rows are inserted: the edited row gets 01 and the address, the next two
    // get 02 and 03 alone, and the old code is passed on from the third row below.
    const QStringList codes = m_picker->SelectCode().split(',');
    const int more = int(codes.size()) - 1;
    if (more > 0) m_grid->insertRows(row + 1, more);
    for (int i = more; i > 0; --i)
        setTexts(row + i, {codes[i]});
    setTexts(row, {codes[0], m_picker->SelectName()});
    passCodeOn(oldCode, row + more + 1);
}

// Rows

void AddressInput::AddAddressRow(const QString& codes, const QString& address) {
    if (m_codes == InEachRow) return addOnce({codes, address});
    QString name = address;
    for (const QString& code : codes.split(',')) {
        addOne(code.trimmed(), name);
        // Only the first code carries the address; the others follow in rows without one.
        name.clear();
    }
}

void AddressInput::addOne(const QString& given, const QString& name) {
    const QStringList row = converted({given, name});
    const QString &code = row[0], &address = row[1];
    for (int there = 0; there < m_grid->rowCount(); ++there) // a later registration file names it again
        if (!address.isEmpty() && texts(there)[1] == address && codeAbove(there + 1) == code) return;
    const int free = blankRow();
    const QString above = codeAbove(free);
    // A code equal to the one above is left out, but only beside an address, or the row would be
    // blank.
    write(free, {code == above && !address.isEmpty() ? QString() : code, address});
    passCodeOn(above, free + 1);
}

QString AddressInput::codeAbove(int row) const {
    QString code;
    while (--row >= 0 && code.isEmpty())
        code = texts(row)[0];
    return code;
}

// An address that went on with a code that no longer stands above it gets it itself.
void AddressInput::passCodeOn(const QString& code, int row) {
    // Only the next filled row needs the code, since those after it go on from there.
    if (m_codes == InEachRow) return;
    while (row < m_grid->rowCount() && isBlank(row))
        ++row;
    if (row < m_grid->rowCount() && texts(row)[0].isEmpty() && codeAbove(row) != code)
        m_grid->setText(row, 0, code);
}

void AddressInput::removeRow(int row) {
    const QString code = codeAbove(row + 1);
    ListInput::removeRow(row);
    // Where the row is gone, the one below now has its number.
    passCodeOn(code, row);
}
