// Converts a job of format 4 in its place.
#pragma once

#include "ConversionWizard.h"

class frmConvertKojiV4 : public ConversionWizard {
    Q_OBJECT

public:
    explicit frmConvertKojiV4(const QString& inputFile, QWidget* owner = nullptr);

private:
    QString summary() const;
};
