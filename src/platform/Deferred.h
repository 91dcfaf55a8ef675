// A step that runs once, later, however often it is asked for in the meantime.
#pragma once

#include <QTimer>

#include <functional>

class Deferred {
public:
    // Without a delay the step runs on the next turn of the event loop; with one, each new request begins the
    // delay again.
    explicit Deferred(std::function<void()> step, int milliseconds = 0) : m_step(std::move(step)) {
        m_timer.setSingleShot(true);
        m_timer.setInterval(milliseconds);
        QObject::connect(&m_timer, &QTimer::timeout, m_step);
    }

    void request() { m_timer.start(); }
    void cancel() { m_timer.stop(); }
    // For what can't wait: the step runs now, if it was asked for.
    void finish() {
        if (!isPending()) return;
        cancel();
        m_step();
    }
    bool isPending() const { return m_timer.isActive(); }

private:
    std::function<void()> m_step;
    QTimer m_timer;
};
