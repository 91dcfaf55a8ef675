// The file format of page layouts, that of DSGNDEF.LXD and DSGNUSR.LXD.
#pragma once

#include "CDesignSheets.h"

#include <QByteArray>

namespace mdlDesignFileIO {

// No layouts when there is no file; it isn't made. A file that is damaged or cut off is a Failure, so that
// nobody writes over what he couldn't read.
CDesignSheets LoadLayoutFile(const QString& path);
// Replaces the file; without layouts it is removed. Throws Failure.
void SaveLayoutFile(const QString& path, const CDesignSheets& sheets);

CDesignSheets decode(const QByteArray& content);
QByteArray encode(const CDesignSheets& sheets);

} // namespace mdlDesignFileIO
