// Chooses the field code of an engagement for the agriculture ministry.
#pragma once

#include "frmSelectBunya.h"

class frmSelectNNBunya : public frmSelectBunya {
    Q_OBJECT

public:
    explicit frmSelectNNBunya(QWidget* owner = nullptr)
        : frmSelectBunya(PickerTables::agricultureFields(), owner) {}
};
