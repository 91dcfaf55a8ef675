#include "mdlDataPath.h"

#include "basFileExist.h"
#include "basFileIO.h"
#include "basGetSpecialFolder.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

QString mdlDataPath::GetDataPath() {
    const QString chosen = basRegCtrlEx::GetAppSettingText("Common", "DataPath");
    if (basFileIO::AnswersInTime(chosen) && basFileExist::FolderExists(chosen)) return chosen;
    const QString documents = basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL);
    const QString place = basFileExist::FolderExists(documents) ? documents : mdlLX6App::GetAppPath();
    return basFileIO::RemoveBackslash(place) + "/工事データ";
}
