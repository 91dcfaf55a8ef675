// Pictures on the clipboard, in the forms in which other programs offer and take them: metafiles beside
// bitmaps.
#pragma once

#include <QList>
#include <QString>

class QMimeData;

namespace ClipboardPictures {

struct Format {
    int number; // by which the platform's programs know it
    QString name;
    QString extension; // of a file of it
};

// Those that are there, the best one first.
QList<Format> available();
// Writes the picture into the folder; empty when it can't be had.
QString saveTo(const QString& folder, const Format& format);

// The picture as it is shown, and the metafiles beside its file.
void copy(const QString& file, int quarterTurns);

} // namespace ClipboardPictures
