// The masters of an older version that was installed for the same user: what there is, and how it becomes
// ours.
#pragma once

#include <QList>
#include <QString>

struct OlderMaster {
    enum Kind { Plain, WorkTypes };

    QString name; // for the user
    QString source;
    QString target;
    Kind kind = Plain;
    QString photoWords = {}; // where work types had their upper levels

    void take() const; // throws
};

namespace OlderMasters {

// Nothing when there is no older version, or when its masters were taken over or declined before.
QList<OlderMaster> offered();
// Never offers them again.
void decline();

} // namespace OlderMasters
