// Helpers for combo boxes.
#pragma once

#include <QComboBox>

namespace basComboBox {

// The text stays as it is typed, also while the list is open. Qt would complete it, and at the Enter key take
// the first item for a text that is selected.
void MakeEditable(QComboBox* combo);
// The same for whoever selects the text himself, as the editor of a table's cell: a click sets the caret.
void MakeCellEditable(QComboBox* combo);
// What is typed is a new name for what the window shows: only a choice from the list is one, not a text that
// an item has, too.
void KeepTypedNames(QComboBox* combo);
// Enter ends the typing and leaves the dialog open.
void KeepEnter(QComboBox* combo);
// 0 or less: no limit.
void SetComboMaxLength(QComboBox* combo, int length);
// Selects the item that carries the value, else the one at the fallback.
bool SelectComboItemData(QComboBox* combo, const QVariant& value, int fallbackIndex = -1);
// The text of an editable box, and with it the item that has it: arrow keys go on from there.
void SetComboText(QComboBox* combo, const QString& text);
int GetComboVisibleRows(const QComboBox* combo); // -1 without a box
void SetComboDropRows(QComboBox* combo, int rows);
// Makes the list wide enough for its texts, within the width of the window.
void FitComboDropWidth(QComboBox* combo, const QWidget* form);

} // namespace basComboBox
