/*
 * Fills a list of field codes through a picker window. Both button handlers go through pick(),
 * which opens the master that the host's standard calls for and returns the chosen code; an empty
 * result leaves the list as it was.
 */
#include "FieldCodeInput.h"

#include "InputHost.h"
#include "frmSelectNNBunya.h"

FieldCodeInput::FieldCodeInput(const TextRule& rule, bool isFixed, InputHost& host, QWidget* parent)
    : ListInput({.grid = "vfaBunyaCode",
                 .add = "cmdAddBunyaCode",
                 .edit = "cmdEditBunyaCode",
                 .remove = "cmdDelBunyaCode",
                 .letters = "ASL",
                 .chooseRow = "行を選択してください。",
                 .fewestRows = 3,
                 .columns = {{rule, true}},
                 .isFixed = isFixed,
                 .choose = "cmdBunyaCode"},
                host, parent) {}

QString FieldCodeInput::pick(const QString& preset) {
    const bool agriculture = m_host.usesAgricultureCodes();
    // The first call settles which kind of picker is kept, while the path of the master is asked
    // for anew each time.
    if (!m_picker) m_picker = agriculture ? new frmSelectNNBunya(this) : new frmSelectBunya(this);
    if (!m_picker->open(m_host.masterPath(agriculture ? Master::NNCode : Master::Tecris))) return {};
    m_picker->setSelectCode(preset);
    m_picker->exec();
    return m_picker->SelectCode();
}

void FieldCodeInput::pickNew() {
    const QString code = pick({});
    // Goes through addOnce(), so a code that the list already has adds no second row.
    if (!code.isEmpty()) AddBunyaCode(code);
}

void FieldCodeInput::pickInstead(int row) {
    const QString code = pick(texts(row)[0]);
    if (!code.isEmpty()) setTexts(row, {code});
}
