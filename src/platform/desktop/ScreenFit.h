// Keeps every window on its screen, also while it grows. One that needs more room than there is, with large
// letters perhaps, scrolls; its buttons stay in view below.
#pragma once

#include "EventRules.h"

class ScreenFit : public EventRule {
public:
    bool takes(QObject* receiver, QEvent& event) override;
};
