// LXCNVRT8: what older versions have left becomes data of this one: jobs of version 3 and of format 4, and
// the masters of an older installation.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXCNVRT8 {

// A wizard that converts one job.
class ConvertKoji : public QObject {
    Q_OBJECT

public:
    QString InputFile;         // the old job's database; its owner has closed it
    QString OutputFile;        // the converted job's; empty when nothing was converted
    bool OpenThisFile = false; // the user wants to go on with it

    virtual void Start(QWidget* owner) = 0; // returns when the user has closed it
};

class ConvertKojiV3 : public ConvertKoji { // into a new folder
    Q_OBJECT
};

class ConvertKojiV4 : public ConvertKoji { // in its place
    Q_OBJECT
};

class ConvertMasterV4 : public QObject {
    Q_OBJECT

public:
    virtual int Need() = 0; // how many of the older masters can be taken over; never again after InitData
    virtual void Start(QWidget* owner) = 0;
    virtual void InitData() = 0;
};

} // namespace LXCNVRT8
