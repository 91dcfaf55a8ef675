// What drags carry between the panes of the main window: photos of this running program, or files from
// outside.
#pragma once

#include <QList>
#include <QStringList>

class QMimeData;

namespace PhotoDrag {

void setPhotos(QMimeData& data, const QList<int>& photos);
// In the order in which they were selected. None when the data holds none, or those of another program.
QList<int> photosOf(const QMimeData& data);
// With folders, and what can't be opened: an import names what it leaves out.
QStringList filesOf(const QMimeData& data);
bool hasFiles(const QMimeData& data); // at least one that isn't a folder

} // namespace PhotoDrag
