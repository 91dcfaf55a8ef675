// Chooses the orderer among the agriculture ministry's bureaus for rural development.
#pragma once

#include "frmSelectOrder.h"

class frmSelectNNOrder : public frmSelectOrder {
    Q_OBJECT

public:
    explicit frmSelectNNOrder(QWidget* owner = nullptr)
        : frmSelectOrder(PickerTables::agricultureOrderers(), owner) {}
};
