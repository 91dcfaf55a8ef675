// The windows of the library LXXMLX8 for what a check demands, for the job's standards or for others.
#pragma once

#include "JobSettings.h"

class QWidget;

namespace CheckSettingWindows {

void ShowIndexCheckSetting(const StandardSettings& standards, QWidget* owner);
void ShowPhotoCheckSetting(const StandardSettings& standards, QWidget* owner);

} // namespace CheckSettingWindows
