// Text as spreadsheets exchange it: tabs between cells, line ends between rows. A cell that holds either
// stands in quotes.
#pragma once

#include <QList>
#include <QStringList>

namespace TabText {

QString fromCells(const QList<QStringList>& rows, const QString& rowEnd);
// The same as a CSV file has it: commas between cells, CR LF behind each row.
QString toCsv(const QList<QStringList>& rows);
// Rows end at CR LF, CR or LF.
QList<QStringList> toCells(const QString& text);

} // namespace TabText
