// LXMNINF8: the record of a job, edited in the form that its standard asks for.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXMNINF8 {

class Info : public QObject {
    Q_OBJECT

public:
    QString DataFile;    // the job's database, which the caller has closed
    int PortalFlags = 0; // how the main program was started: by the user, or by a system that owns the record

    bool IsPortal() const { return PortalFlags == 2; }
    bool IsSekou() const { return PortalFlags == 1; }
    bool IsVorn() const { return PortalFlags == 3 || PortalFlags == 4; }

    // Returns when the user has closed the form; always 0. The cursor begins in the item of that number, by
    // which findings of a check name it.
    virtual int Show(QWidget* owner, int cursorPos = 0, int flags1 = 0, int flags2 = 0) = 0;
};

} // namespace LXMNINF8
