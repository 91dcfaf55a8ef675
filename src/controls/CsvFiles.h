// The user's choice of a CSV file, to read or to write.
#pragma once

#include <QString>
#include <QStringList>

class QWidget;

namespace CsvFiles {

// Both are empty when the user cancels. The folder (or the name) is where the choice starts.
QString toOpen(QWidget* owner, const QString& title, const QString& folder = {});
QString toSave(QWidget* owner, const QString& title, const QString& name = {}); // an existing one goes

// These files are Shift_JIS: says which characters they couldn't take. Nothing when there are none.
void tellLacking(QWidget* owner, const QString& title, const QStringList& characters);

} // namespace CsvFiles
