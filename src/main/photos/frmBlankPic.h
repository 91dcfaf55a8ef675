// Asks how many placeholder photos are wanted.
#pragma once

#include <QDialog>

class QSpinBox;

class frmBlankPic : public QDialog {
    Q_OBJECT

public:
    explicit frmBlankPic(QWidget* owner = nullptr);

    bool Edit() const { return result() == Accepted; }
    int Value() const;

private:
    QSpinBox* udCount;
};
