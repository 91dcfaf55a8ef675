// Keeps every window on a screen, also while it grows or after a screen was unplugged. One that needs more
// room than there is, with large letters perhaps, scrolls; its buttons stay in view below.
#pragma once

#include "EventRules.h"

class ScreenFit : public EventRule {
public:
    ScreenFit();
    bool takes(QObject* receiver, QEvent& event) override;
};
