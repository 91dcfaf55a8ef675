// The maker's product for as-built management, when it is installed beside this one.
#pragma once

#include <QString>

namespace mdlTV {

QString GetAsBuiltSystemExePath(); // empty without it
bool IsAsBuiltSystemInstalled();

} // namespace mdlTV
