// Asks whether the management values are to be taken over from their other form, and lets the user choose
// what happens the next times.
#pragma once

#include "Options.h"

#include <QDialog>

class frmConfirmConv : public QDialog {
    Q_OBJECT

public:
    // The setting keeps the choice: 0 never, 1 always, 2 ask.
    frmConfirmConv(const QString& message, Option setting, QWidget* owner);

private:
    void choose();

    Option m_setting;
};
