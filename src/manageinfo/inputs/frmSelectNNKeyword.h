// Chooses a keyword of an engagement for the agriculture ministry.
#pragma once

#include "frmSelectKeyword.h"

class frmSelectNNKeyword : public frmSelectKeyword {
    Q_OBJECT

public:
    explicit frmSelectNNKeyword(QWidget* owner = nullptr)
        : frmSelectKeyword(PickerTables::agricultureKeywords(), owner) {}
};
