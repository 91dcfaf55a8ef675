#include "mdlTV.h"

#include "basFileExist.h"
#include "basRegCtrl2.h"

using namespace basRegCtrl2;

QString mdlTV::GetAsBuiltSystemExePath() {
    return ReadRegValue(HKEY_LOCAL_MACHINE, BasePath + "Zentrova タヴレロ\\3.0", "ExeDir").toString();
}

bool mdlTV::IsAsBuiltSystemInstalled() {
    const QString path = GetAsBuiltSystemExePath();
    return !path.isEmpty() && basFileExist::PathExists(path);
}
