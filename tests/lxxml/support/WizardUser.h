// Presses Enter on every page of a wizard, after what the test wants to be done there.
#pragma once

#include "WizardFrame.h"

#include <QTimer>

#include <map>

class WizardUser : public QObject {
    Q_OBJECT

public:
    std::map<QString, std::function<void(WizardFrame&)>> onPage;
    QStringList pages;
    WizardFrame::Outcome outcome;

    WizardUser();

private:
    void act();

    QTimer m_hand;
    bool m_isBusy = false;
};
