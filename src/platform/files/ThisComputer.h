// What tells this computer from all others: two have one machine number when their disks were copied, and
// many have the name that their system proposed.
#pragma once

#include <QSysInfo>

namespace ThisComputer {

inline QByteArray id() {
    return QSysInfo::machineUniqueId() + ' ' + QSysInfo::machineHostName().toUtf8();
}

// Whether that was noted here. Earlier versions note the number alone.
inline bool isIn(const QByteArray& noted) {
    return !noted.isEmpty() && (noted == id() || noted == QSysInfo::machineUniqueId());
}

} // namespace ThisComputer
