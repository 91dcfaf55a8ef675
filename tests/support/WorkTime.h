// How long this program itself has worked, in milliseconds: other programs on a busy machine don't count.
#pragma once

#include <ctime>

class WorkTime {
public:
    long long elapsed() const { return (std::clock() - m_start) * 1000LL / CLOCKS_PER_SEC; }

private:
    std::clock_t m_start = std::clock();
};
