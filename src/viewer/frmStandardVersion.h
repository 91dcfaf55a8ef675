// Which standards the medium follows: by their full titles, and later editions as it names them itself.
#pragma once

#include "JobSettings.h"

#include <QDialog>

struct StandardSettings;
class StandardVersion;

class frmStandardVersion : public QDialog {
    Q_OBJECT

public:
    frmStandardVersion(const StandardSettings& medium, const StandardVersion& version, QWidget* owner);
};
