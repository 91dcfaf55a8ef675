// Asks for the sides of a paper of the user's own.
#pragma once

#include <QDialog>

class NumberBox;

class frmUserSize : public QDialog {
    Q_OBJECT

public:
    frmUserSize(double shortSide, double longSide, QWidget* owner);

    // Millimetres, whichever was written into which field.
    double shortSide() const;
    double longSide() const;

private:
    NumberBox* txtL;
    NumberBox* txtS;
};
