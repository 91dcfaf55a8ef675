// Asks the user for discs, over the wizard that shows the work. Before he gives up he is asked whether he
// means it, by the wizard's own question.
#pragma once

#include "DiscPrompts.h"

class WizardFrame;

class DiscWindows : public DiscPrompts {
public:
    explicit DiscWindows(WizardFrame& wizard) : m_wizard(wizard) {}

    bool insertDisc(const QString& message, Use use, QString& folder) override;
    void refuseDisc(const QString& fault) override;
    Answer decide(const QString& fault, bool canRetry) override;

private:
    WizardFrame& m_wizard;
};
