// The editors of the masters, for any window: each gets its masters alone, and gives them back when the user
// is done. Whoever shows their words reads them again afterwards. Nothing here needs a job.
#pragma once

#include "LXMSTED8.h"

#include <QStringList>

namespace MasterEditing {

void ShowCandidate(QWidget* owner, LXMSTED8::WordList list);
// A linked product may bring words of its own, which aren't edited here.
bool AreWordsOurs();
// The names of folders of a level (1 to 5). The names, as the master has them, lead from the work type down
// to the one that is selected first.
void ShowFolderEditor(QWidget* owner, int level, const QStringList& names = {});
// What the user has just added to a list: that is what he wants from it. Else what was selected before.
QString Added(const QStringList& before, QStringList now, const QString& selected);
// Another master of such names. False when the user keeps the one in use.
bool ShowFolderSwitch(QWidget* owner);
// A new classification file. False when the old one stays.
bool ShowTaikeiFileRead(QWidget* owner);

} // namespace MasterEditing
