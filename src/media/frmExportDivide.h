// The sizes of the media over which data is divided, set by hand.
#pragma once

#include "MediaKinds.h"

#include <QDialog>

class QComboBox;
class QSpinBox;

class frmExportDivide : public QDialog {
    Q_OBJECT

public:
    // Sizes out of range are brought into it.
    frmExportDivide(QWidget* owner, MediaKinds kinds, int diskSize, int sectorSize);

    // All kinds, and behind them the user's own sizes.
    static QComboBox* kindList(MediaKinds kinds);

    int DiskSize() const;   // megabytes
    int SectorSize() const; // bytes

private:
    void takeKind(int kind);

    const MediaKinds m_kinds;
    QComboBox* cboDivide;
    QSpinBox* txtMedia;
    QSpinBox* txtCluster;
};
