#include "WorkTypeInput.h"

#include "FlexGrid.h"
#include "InputHost.h"
#include "frmSelectKosyu.h"

WorkTypeInput::WorkTypeInput(const Rules& rules, InputHost& host, QWidget* parent)
    : ListInput({.grid = "vfaKojiKosyu",
                 .add = "cmdAddKosyu",
                 .edit = "cmdEditKosyu",
                 .remove = "cmdDelKoshu",
                 .letters = "ASD",
                 .fewestRows = 5,
                 .columns = {{rules[0], false, 177}, {rules[1], false}},
                 .deleteRemovesRows = true},
                host, parent) {}

bool WorkTypeInput::pick(bool adding, const QStringList& preset) {
    if (!m_picker) {
        m_picker = new frmSelectKosyu(this);
        connect(m_picker, qOverload<const QString&, const QString&>(&CodePicker::Selected), this,
                &WorkTypeInput::AddKosyuRow);
    }
    if (!m_picker->open(m_host.masterPath(Master::Corins))) return false;
    m_picker->placeBelow(m_grid);
    m_picker->setSuccession(adding);
    m_picker->setSelectKosyu1(preset.value(0));
    m_picker->setSelectKosyu2(preset.value(1));
    m_picker->exec();
    return m_picker->Selected();
}

void WorkTypeInput::pickNew() {
    pick(true, {});
}

void WorkTypeInput::pickInstead(int row) {
    if (pick(false, texts(row))) setTexts(row, {m_picker->SelectKosyu1(), m_picker->SelectKosyu2()});
}
