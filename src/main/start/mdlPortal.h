// What the portal says of itself: where it keeps its data.
#pragma once

#include <QString>

namespace mdlPortal {

QString GetPortalMdbFolder();
// The folder of its jobs, as its database tells.
QString GetPortalDefaultPath();

inline const QString transactions = QStringLiteral("トランザクション情報.mdb"); // in the folder of its data

} // namespace mdlPortal
