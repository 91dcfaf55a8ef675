// Ends long work at one of its steps: the user gives up, or the program is killed.
#pragma once

#include "Progress.h"

#include <csignal>

class StopAt final : public Progress {
public:
    explicit StopAt(int step, bool kills = false) : m_step(step), m_kills(kills) {}
    bool step(double, const QString&, const QString&) override {
        if (--m_step > 0) return true;
        if (m_kills) raise(SIGKILL);
        return false;
    }

private:
    int m_step;
    bool m_kills;
};
