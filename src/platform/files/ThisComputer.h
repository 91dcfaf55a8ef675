// What tells this computer from all others: two have one machine number when their disks were copied, and
// many have the name that their system proposed.
#pragma once

#include <QSysInfo>

namespace ThisComputer {

inline QByteArray id() {
    return QSysInfo::machineUniqueId() + ' ' + QSysInfo::machineHostName().toUtf8();
}

} // namespace ThisComputer
