/*
 * CSIDL_PERSONAL gives the documents folder; any other value gives the desktop.
 */
#include "basGetSpecialFolder.h"

#include <QStandardPaths>

QString basGetSpecialFolder::GetSpecialFolder(Folder folder) {
    return QStandardPaths::writableLocation(folder == CSIDL_PERSONAL ? QStandardPaths::DocumentsLocation
                                                                     : QStandardPaths::DesktopLocation);
}
