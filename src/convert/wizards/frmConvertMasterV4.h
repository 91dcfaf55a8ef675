// Offers the masters of an older version, and takes over those that the user wants.
#pragma once

#include "OlderMasters.h"
#include "WizardFrame.h"

class QListWidget;

class frmConvertMasterV4 : public WizardFrame {
    Q_OBJECT

public:
    explicit frmConvertMasterV4(const QList<OlderMaster>& masters, QWidget* owner = nullptr);

private:
    QWidget* choicePage();
    bool mayReplace();
    QList<OlderMaster> chosen() const;
    void tickAll(bool on);
    Outcome run();

    QList<OlderMaster> m_masters;
    QListWidget* lstMaster;
};
