// Keeps windows alive during work on their thread: call it as often as you like, it turns the event loop
// some twenty times a second.
#pragma once

#include <QCoreApplication>
#include <QElapsedTimer>

class LoopTurn {
public:
    void operator()() {
        if (m_since.isValid() && m_since.elapsed() < 50) return;
        QCoreApplication::processEvents();
        m_since.start();
    }

    // Whether the next call will turn the loop: what is shown needs no change before that.
    bool isDue() const { return !m_since.isValid() || m_since.elapsed() >= 50; }

private:
    QElapsedTimer m_since;
};
