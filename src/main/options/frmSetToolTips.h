// Chooses what the pop-up over a thumbnail tells.
#pragma once

#include "OptionFields.h"

#include <QDialog>

class frmSetToolTips : public QDialog {
    Q_OBJECT

public:
    explicit frmSetToolTips(QWidget* owner);

protected:
    void accept() override;

private:
    OptionFields m_fields;
};
