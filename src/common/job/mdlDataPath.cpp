/*
 * Finds the folder for the jobs' data: the one from the settings while it can be reached, else
 * 工事データ below the documents folder or, without that, below GetAppPath().
 */
#include "mdlDataPath.h"

#include "basFileExist.h"
#include "basFileIO.h"
#include "basGetSpecialFolder.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

static QString chosenPath() {
    return basRegCtrlEx::GetAppSettingText("Common", "DataPath");
}

static bool isThere(const QString& folder) {
    // Asked in this order, so that FolderExists isn't tried on a folder that doesn't answer.
    return basFileIO::AnswersInTime(folder) && basFileExist::FolderExists(folder);
}

QString mdlDataPath::GetLostPath() {
    const QString chosen = chosenPath();
    return isThere(chosen) ? QString() : chosen;
}

QString mdlDataPath::GetDataPath() {
    const QString chosen = chosenPath();
    if (isThere(chosen)) return chosen;
    const QString documents = basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL);
    const QString place = basFileExist::FolderExists(documents) ? documents : mdlLX6App::GetAppPath();
    return basFileIO::RemoveBackslash(place) + "/工事データ";
}
