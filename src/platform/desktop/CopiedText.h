// What was copied or dragged, here or in another program, as text. Files are none, though file managers give
// their addresses as one.
#pragma once

#include <QList>
#include <QStringList>

class QMimeData;

namespace CopiedText {

const QMimeData* onClipboard();

// Rows of cells, as spreadsheets have them. Lines within a cell end with CR LF.
QList<QStringList> cells(const QMimeData* data = onClipboard());
// For a field or a caption, with blanks between cells. Of other programs' texts only the letters are taken:
// their faces, tables and pictures have no place there.
QString letters(const QMimeData* data = onClipboard());

} // namespace CopiedText
