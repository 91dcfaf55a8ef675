// LXUNITE8: the photos of two jobs in one.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXUNITE8 {

class Composite : public QObject {
    Q_OBJECT

public:
    QString ThisFile;          // the merged job's database; empty when nothing was merged
    bool OpenThisFile = false; // the user wants to go on with it

    // The wizard, until the user has closed it. It opens the jobs alone: their owner has closed them.
    virtual void Start(QWidget* owner) = 0;
};

} // namespace LXUNITE8
