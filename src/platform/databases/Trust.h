// How long something is believed that a server has said. That also ends while the computer sleeps, which
// other clocks don't notice.
#pragma once

#include <chrono>
#include <ctime>

class Trust {
public:
    explicit Trust(std::chrono::milliseconds length) : m_length(length) {}

    void renew() { m_end = now() + m_length; }
    bool isOver() const { return now() >= m_end; }

private:
    static std::chrono::nanoseconds now() {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
    }

    std::chrono::milliseconds m_length;
    std::chrono::nanoseconds m_end{}; // not yet given
};
