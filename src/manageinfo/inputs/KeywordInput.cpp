/*
 * Fills a list of keywords through a picker window. pickNew() and pickInstead() both call pick(),
 * which opens the master for the host's standard, shows the dialog and returns the keyword; an
 * empty one changes nothing.
 */
#include "KeywordInput.h"

#include "InputHost.h"
#include "frmSelectNNKeyword.h"

KeywordInput::KeywordInput(const TextRule& rule, bool isFixed, InputHost& host, QWidget* parent)
    : ListInput({.grid = "vfaKeyword",
                 .add = "cmdAddKeyword",
                 .edit = "cmdEditKeyword",
                 .remove = "cmdDelKeyword",
                 .letters = "DER",
                 .chooseRow = "行を選択してください。",
                 .fewestRows = 5,
                 .columns = {{rule, false}},
                 .isFixed = isFixed,
                 .choose = "cmdKeyword"},
                host, parent) {}

QString KeywordInput::pick(const QString& preset) {
    const bool agriculture = m_host.usesAgricultureCodes();
    if (!m_picker) m_picker = agriculture ? new frmSelectNNKeyword(this) : new frmSelectKeyword(this);
    // A master that can't be opened ends the pick here, before any dialog is shown, and counts as
    // no choice.
    if (!m_picker->open(m_host.masterPath(agriculture ? Master::NNCode : Master::Tecris))) return {};
    m_picker->setSelectKeyword(preset);
    m_picker->exec();
    return m_picker->SelectKeyword();
}

void KeywordInput::pickNew() {
    const QString keyword = pick({});
    if (!keyword.isEmpty()) AddKeyword(keyword);
}

void KeywordInput::pickInstead(int row) {
    // The row's present keyword is handed to the picker as its starting choice.
    const QString keyword = pick(texts(row)[0]);
    if (!keyword.isEmpty()) setTexts(row, {keyword});
}
