// The user's choice of a file, in the desktop's own window where it has one. On every desktop the present
// drives are offered, names are found in any letter case, and no file goes without a question.
#pragma once

#include <QStringList>

class QWidget;

// All return nothing when the user cancels. The place is a folder, or the file that is proposed. Filters are
// written as "PDF ファイル (*.pdf)".
namespace FileWindows {

QString toOpen(QWidget* owner, const QString& title, const QString& place, const QStringList& filters,
               qsizetype chosen = 0); // the filter to begin with

// The file gets the ending (".pdf") when its name has another one, or none.
QString toSave(QWidget* owner, const QString& title, const QString& place, const QStringList& filters,
               const QString& ending);
// Without a question: the file may grow.
QString toAppend(QWidget* owner, const QString& title, const QString& place, const QStringList& filters,
                 const QString& ending);

} // namespace FileWindows
