// The options of the layout editor: how far the arrow keys move.
#pragma once

#include "DesignCanvas.h"

#include <QDialog>

#include <array>

class LengthBox;

class frmOption : public QDialog {
    Q_OBJECT

public:
    frmOption(const KeySteps& steps, QWidget* owner);

    KeySteps keySteps() const;

private:
    std::array<LengthBox*, 3> txtCtrlMove;
};
