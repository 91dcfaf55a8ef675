// The folders that each photo standard prescribes.
#pragma once

#include "FolderOutline.h"
#include "JobSettings.h"

namespace DefaultFolders {

inline constexpr int EquipmentOfBuildings = 8; // the photo standard for which the user chooses the kind

// How the folder of a building is called until the user gives it the building's name.
inline const QString anyBuilding = "(建物名称)";

struct Options {
    bool hasMachineMaking = false; // sewage works: photos from the making of machines
    bool isMechanical = false;     // equipment of buildings: mechanical, not electrical
};
FolderOutline For(const StandardSettings& standard, Options options = {});

} // namespace DefaultFolders
