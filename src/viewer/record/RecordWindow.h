// The record of the medium's works or engagement, to be read and copied.
#pragma once

#include "InputHost.h"

#include <QDialog>

class OpenMedium;

class RecordWindow : public QDialog, private InputHost {
    Q_OBJECT

public:
    RecordWindow(const OpenMedium& medium, QWidget* owner);

private:
    // Nothing is typed here, and nothing picked from a master.
    QString convert(const QString& text, int, int) override { return text; }
    QString masterPath(Master) const override { return {}; }
    bool usesAgricultureCodes() const override { return false; }
};
