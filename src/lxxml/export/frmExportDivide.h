// The sizes of the media over which a delivery is divided, set by hand.
#pragma once

#include <QDialog>

class QComboBox;
class QSpinBox;

class frmExportDivide : public QDialog {
    Q_OBJECT

public:
    // Sizes out of range are brought into it.
    frmExportDivide(QWidget* owner, int diskSize, int sectorSize);

    int DiskSize() const;   // megabytes
    int SectorSize() const; // bytes

private:
    void takeKind(int kind);

    QComboBox* cboDivide;
    QSpinBox* txtMedia;
    QSpinBox* txtCluster;
};
