// Which standards the medium follows, by their full titles.
#pragma once

#include "JobSettings.h"

#include <QDialog>

class frmStandardVersion : public QDialog {
    Q_OBJECT

public:
    frmStandardVersion(const StandardSettings& medium, QWidget* owner);
};
